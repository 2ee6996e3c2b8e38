#include "audio/devices/alsa/AlsaDevice.h"

#include <functional>
#include <optional>

#include "audio/devices/PlayerSlot.h"
#include "audio/devices/PlayingThread.h"
#include "audio/devices/alsa/ClockBridge.h"
#include "audio/devices/alsa/openPcm.h"

namespace {

using Pcm = std::unique_ptr<Alsa_pcmi>;
using Route = std::function<AudioRoute()>;
using Period = std::array<std::vector<float>, 2>;  // left and right

/// `sound` begins as `before`, and ends as itself.
void fadeFrom(const Period& before, Period& sound) noexcept {
    for (std::size_t side = 0; side < sound.size(); ++side) {
        const float step = 1.0f / static_cast<float>(sound[side].size());
        for (std::size_t i = 0; i < sound[side].size(); ++i) {
            const float old = before[side][i];
            sound[side][i] = old + step * static_cast<float>(i) * (sound[side][i] - old);
        }
    }
}

/// A card, or one that plays and another that records.
class AlsaDevice : public AudioDevice {
public:
    AlsaDevice(Pcm output, Pcm input, Route route);

    /// Silent until it has a player.
    Result<void> run(bool hasOneClock);

    DeviceFormat format() const override { return {m_output->fsamp(), m_frames}; }
    AudioRoute route() override { return m_route(); }
    Result<void> start(DevicePlayer& player) override {
        m_player.set(&player);
        return {};
    }
    void stop() override { m_player.set(nullptr); }
    bool isAlive() override { return !m_thread->deviceHasGone(); }
    bool isServer() const override { return false; }

private:
    void followInput() noexcept;
    void followOutput() noexcept;
    void playPeriod() noexcept;
    void bringRecorded() noexcept;
    void send(int32_t waiting) noexcept;
    void write(const Period& sound) noexcept;

    const Pcm m_output;
    const Pcm m_input;
    const Route m_route;
    const int32_t m_frames;
    ClockBridge m_bridge;   // between two clocks
    float m_excess = 0.0f;  // frames on their way beyond those that should be, smoothed
    Period m_in;
    Period m_out;
    Period m_before;  // the period before
    bool m_isLeftOut = false;
    PlayerSlot m_player;
    std::optional<PlayingThread> m_thread;  // ends before all that it uses
};

AlsaDevice::AlsaDevice(Pcm output, Pcm input, Route route)
    : m_output(std::move(output)),
      m_input(std::move(input)),
      m_route(std::move(route)),
      m_frames(m_output->fsize()) {
    for (Period* one : {&m_in, &m_out, &m_before}) {
        one->fill(std::vector<float>(static_cast<std::size_t>(m_frames)));
    }
}

Result<void> AlsaDevice::run(bool hasOneClock) {
    if (!hasOneClock && !m_bridge.init(m_input->fsamp(), m_output->fsamp(), m_frames)) {
        return Failure{"The sample rates of input and output don't fit."};
    }
    if (m_input->pcm_start() != 0 || m_output->pcm_start() != 0) {
        return Failure{"It doesn't start."};
    }
    m_thread.emplace([this, hasOneClock] {
        hasOneClock ? followInput() : followOutput();
        return m_input->state() == Alsa_pcmi::STATE_OPEN &&
               m_output->state() == Alsa_pcmi::STATE_OPEN;
    });
    return {};
}

/// The card's memory is a ring: what is asked for may come in two parts.
template <class Begin, class Copy>
void inParts(int32_t frames, const Begin& begin, const Copy& copy) noexcept {
    for (int32_t done = 0, part = 0; done < frames; done += part) {
        part = begin(frames - done);
        if (part <= 0) return;
        copy(done, part);
    }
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

void AlsaDevice::playPeriod() noexcept {
    m_player.play({{m_in[0].data(), m_in[1].data()}, {m_out[0].data(), m_out[1].data()}, m_frames});
}

/// With one clock, what was recorded sets the pace: so the delay is no longer than the output's
/// buffer.
void AlsaDevice::followInput() noexcept {
    auto waiting = static_cast<int32_t>(m_input->pcm_wait());
    while (waiting >= m_frames) {
        read(*m_input, {m_in[0].data(), m_in[1].data()}, m_frames, 1);
        waiting -= m_frames;
        playPeriod();
        send(waiting);
    }
}

/// After either way stood still for a moment, more or less is on its way than before. That would
/// stay: the guitar would come late, or be torn by the least delay of this thread. So a period is
/// left out or put in, without a click.
void AlsaDevice::send(int32_t waiting) noexcept {
    const int32_t room = m_output->play_avail();
    if (room < 0) {
        m_output->pcm_wait();  // which begins anew, with a full buffer
        m_excess = 0.0f;
        return;
    }
    constexpr float kSmoothing = 1.0f / 16.0f;  // USB tells its position in steps of a millisecond
    const int32_t wanted = (m_output->nfrag() - 1) * m_frames;
    const int32_t excess = m_output->play_delay() + waiting - wanted;
    m_excess += kSmoothing * (static_cast<float>(excess) - m_excess);
    const float limit = 0.75f * static_cast<float>(m_frames);
    const bool isTooMuch = m_excess > limit || room < m_frames;
    const bool isTooLittle = m_excess < -limit;
    if (isTooMuch || isTooLittle) m_excess = 0.0f;

    if (m_isLeftOut) fadeFrom(m_before, m_out);
    m_isLeftOut = isTooMuch;
    if (isTooLittle) {
        fadeFrom(m_out, m_before);
        write(m_before);
    }
    if (!isTooMuch) write(m_out);
    std::swap(m_before, m_out);
}

/// With two clocks, the output sets the pace.
void AlsaDevice::followOutput() noexcept {
    auto room = static_cast<int32_t>(m_output->pcm_wait());
    for (; room >= m_frames; room -= m_frames) {
        bringRecorded();
        m_bridge.follow(room - m_frames);
        const float* const period = m_bridge.give();
        for (std::size_t i = 0; i < m_in[0].size(); ++i) {
            m_in[0][i] = period[2 * i];
            m_in[1][i] = period[2 * i + 1];
        }
        playPeriod();
        write(m_out);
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

void AlsaDevice::write(const Period& sound) noexcept {
    inParts(
        m_frames,
        [this](int32_t count) { return m_output->play_init(static_cast<unsigned>(count)); },
        [&](int32_t at, int32_t count) {
            for (int i = 0; i < m_output->nplay(); ++i) {
                i < 2
                    ? m_output->play_chan(i, sound[static_cast<std::size_t>(i)].data() + at, count)
                    : m_output->clear_chan(i, count);
            }
            m_output->play_done(count);
        });
}

using Opened = Result<std::unique_ptr<AudioDevice>>;

struct Way {
    std::string pcm;
    std::string card;  // for the player; "" if there is only one
};

Opened open(const Way& out, const Way& in, const DeviceFormat& wish, unsigned periods,
            Route route) {
    const auto refusal = [](const Way& way, const std::string& reason) {
        return Failure{way.card.empty() ? reason : way.card + ": " + reason};
    };
    auto output = openPcm(out.pcm, SND_PCM_STREAM_PLAYBACK, wish, periods);
    if (!output) return refusal(out, output.error());
    const DeviceFormat found{(*output)->fsamp(), (*output)->fsize()};
    constexpr unsigned kAmple = 8;  // what is recorded waits without a delay
    auto input = openPcm(in.pcm, SND_PCM_STREAM_CAPTURE, found, kAmple);
    if (!input) return refusal(in, input.error());
    const bool hasOneClock = out.card.empty() && (*input)->fsamp() == found.rateHz;
    auto device =
        std::make_unique<AlsaDevice>(std::move(*output), std::move(*input), std::move(route));
    if (auto runs = device->run(hasOneClock); !runs) return Failure{runs.error()};
    return std::unique_ptr<AudioDevice>(std::move(device));
}

}  // namespace

Opened openCards(const CardPair& cards, const DeviceFormat& wish) {
    for (const CardDevice& one : {cards.input, cards.output}) {
        if (auto allowed = mayOpenCard(one.card); !allowed) return Failure{allowed.error()};
    }
    const auto way = [&cards](const CardDevice& card) {
        return Way{"hw:" + card.address, cards.isOneCard() ? "" : card.name};
    };
    // USB takes its sound in pieces of a millisecond: with two periods, less than one would be left
    // to spare.
    const unsigned periods = cards.output.kind == CardKind::UsbAudio ? 3 : 2;
    return open(way(cards.output), way(cards.input), wish, periods,
                [cards] { return routeOf(cards); });
}

Opened openAlsaDefault(const DeviceFormat& wish) {
    const Way standard{"default", ""};
    return open(standard, standard, wish, 3, [] { return likelyRoute(soundCards()); });
}
