#include "audio/devices/alsa/AlsaDevice.h"

#include <chrono>
#include <functional>

#include "audio/devices/PlayedDevice.h"
#include "audio/devices/alsa/CardOutput.h"
#include "audio/devices/alsa/CardReservation.h"
#include "audio/devices/alsa/ClockBridge.h"
#include "audio/devices/alsa/ampleBuffer.h"
#include "audio/devices/alsa/inParts.h"
#include "audio/devices/alsa/openPcm.h"
#include "audio/devices/cardUse.h"

namespace {

using Pcm = std::unique_ptr<Alsa_pcmi>;
using Route = std::function<AudioRoute()>;

/// A card, or one that plays and another that records.
class AlsaDevice : public PlayedDevice {
public:
    AlsaDevice(Pcm output, Pcm input, Route route);

    /// Silent until it has a player.
    Result<void> run(bool hasOneClock);
    /// Whether its output has enough to play from one period to the next. Takes a moment.
    bool keepsPlaying() const;
    /// Ends when the cards are closed, and closes them when somebody else comes first.
    void hold(std::shared_ptr<CardReservation> reservation) { m_reservation = reservation; }

    DeviceFormat format() const override { return {m_output.pcm().fsamp(), m_frames}; }
    int32_t delayFrames() const override {
        return m_output.pcm().nfrag() * m_frames + m_bridge.delayFrames();
    }
    AudioRoute route() override { return m_route(); }
    bool isAlive() override {
        return PlayedDevice::isAlive() && !(m_reservation && m_reservation->isWanted());
    }
    void noteRecording(bool isRecording) override {
        if (m_reservation) m_reservation->noteRecording(isRecording);
    }

private:
    void followInput() noexcept;
    void followOutput() noexcept;
    void bringRecorded() noexcept;

    std::shared_ptr<CardReservation> m_reservation;
    CardOutput m_output;
    const Pcm m_input;
    const Route m_route;
    ClockBridge m_bridge;  // between two clocks
    std::jthread m_thread;
};

AlsaDevice::AlsaDevice(Pcm output, Pcm input, Route route)
    : PlayedDevice(output->fsize()),
      m_output(std::move(output)),
      m_input(std::move(input)),
      m_route(std::move(route)) {}

Result<void> AlsaDevice::run(bool hasOneClock) {
    if (!hasOneClock && !m_bridge.init(m_input->fsamp(), m_output.pcm().fsamp(), m_frames)) {
        return Failure{"The sample rates of input and output don't fit."};
    }
    if (m_input->pcm_start() != 0 || m_output.pcm().pcm_start() != 0) {
        return Failure{"It doesn't start."};
    }
    m_thread = repeat([this, hasOneClock] {
        hasOneClock ? followInput() : followOutput();
        return m_input->state() == Alsa_pcmi::STATE_OPEN &&
               m_output.pcm().state() == Alsa_pcmi::STATE_OPEN;
    });
    return {};
}

bool AlsaDevice::keepsPlaying() const {
    constexpr int kBuffers = 6;
    const double frames = m_output.pcm().nfrag() * m_frames;
    std::this_thread::sleep_for(
        std::chrono::duration<double>(kBuffers * frames / m_output.pcm().fsamp()));
    return m_output.timesRunDry() <= 1;  // once is a busy machine
}

/// Left and right; the only channel for both. `to` gets a sample at every `step`.
void read(Alsa_pcmi& pcm, std::array<float*, 2> to, int32_t frames, int32_t step) noexcept {
    inParts(
        frames, [&pcm](int32_t count) { return pcm.capt_init(static_cast<unsigned>(count)); },
        [&](int32_t at, int32_t count) {
            pcm.capt_chan(0, to[0] + at * step, count, step);
            pcm.capt_chan(pcm.ncapt() > 1 ? 1 : 0, to[1] + at * step, count, step);
            pcm.capt_done(count);
        });
}

/// With one clock, what was recorded sets the pace: so the delay is no longer than the output's
/// buffer.
void AlsaDevice::followInput() noexcept {
    auto waiting = static_cast<int32_t>(m_input->pcm_wait());
    while (waiting >= m_frames) {
        read(*m_input, {m_in[0].data(), m_in[1].data()}, m_frames, 1);
        waiting -= m_frames;
        playPeriod();
        m_output.writeInStep(m_out, waiting);
    }
}

/// With two clocks, the output sets the pace.
void AlsaDevice::followOutput() noexcept {
    for (int32_t room = m_output.wait(); room >= m_frames; room -= m_frames) {
        bringRecorded();
        m_bridge.follow(room - m_frames);
        const float* const period = m_bridge.give();
        for (std::size_t i = 0; i < m_in[0].size(); ++i) {
            m_in[0][i] = period[2 * i];
            m_in[1][i] = period[2 * i + 1];
        }
        playPeriod();
        m_output.write(m_out);
    }
}

void AlsaDevice::bringRecorded() noexcept {
    StereoQueue& recorded = m_bridge.recorded();
    const int32_t ready = m_input->capt_avail();
    if (ready < 0) m_input->pcm_wait();  // which begins anew
    const int32_t frames = std::clamp(ready, 0, recorded.room());
    read(*m_input, {recorded.end(), recorded.end() + 1}, frames, 2);
    recorded.added(frames);
}

struct Way {
    std::string pcm;   // "hw:USB,0"
    std::string card;  // for the player
};

/// The output holds so many periods.
Result<std::unique_ptr<AlsaDevice>> open(const Way& out, const Way& in, const DeviceFormat& wish,
                                         const Route& route, unsigned periods = kFewestPeriods) {
    const bool isOneCard = out.pcm == in.pcm;
    const auto refusal = [isOneCard](const Way& way, const std::string& reason) {
        return Failure{isOneCard ? reason : way.card + ": " + reason};
    };
    auto output = openPcm(out.pcm, SND_PCM_STREAM_PLAYBACK, wish, periods);
    if (!output) return refusal(out, output.error());
    const DeviceFormat found{(*output)->fsamp(), (*output)->fsize()};
    constexpr unsigned kAmple = 8;  // what is recorded waits without a delay
    auto input = openPcm(in.pcm, SND_PCM_STREAM_CAPTURE, found, kAmple);
    if (!input) return refusal(in, input.error());
    const bool hasOneClock = isOneCard && (*input)->fsamp() == found.rateHz;
    auto device = std::make_unique<AlsaDevice>(std::move(*output), std::move(*input), route);
    if (auto runs = device->run(hasOneClock); !runs) return Failure{runs.error()};
    return device;
}

}  // namespace

Result<std::unique_ptr<AudioDevice>> openCards(const CardPair& cards, const DeviceFormat& wish) {
    for (const CardDevice& one : {cards.input, cards.output}) {
        if (auto allowed = mayOpenCard(one.card); !allowed) return Failure{allowed.error()};
        if (isOpenHere(one)) return Failure{"It doesn't answer."};
        // A song that plays on the speakers goes on; only interfaces are taken from the desktop.
        const bool isTaken = accessTo(CardPair{one, one}, "") == Access::Taken;
        if (isTaken && one.place() > GuitarPlace::Board)
            return Failure{"Another program is using it."};
    }
    auto reservation = CardReservation::make(cards);
    if (!reservation) return Failure{reservation.error()};
    const auto way = [](const CardDevice& card) { return Way{"hw:" + card.address, card.name}; };
    const Route route = [cards] { return routeOf(cards); };
    auto device = withAmpleBuffer([&](unsigned periods) {
        return open(way(cards.output), way(cards.input), wish, route, periods);
    });
    if (!device) return Failure{device.error()};
    (*device)->hold(std::move(*reservation));
    return {std::move(*device)};
}

Result<std::unique_ptr<AudioDevice>> openAlsaDefault(const DeviceFormat& wish) {
    const Way standard{"default", "ALSA"};
    auto device = open(standard, standard, wish, [] { return playedRoute(soundCards()); });
    if (!device) return Failure{device.error()};
    return {std::move(*device)};
}
