#include "audio/devices/AlsaDevice.h"

#include <zita-alsa-pcmi.h>

#include <cerrno>
#include <functional>
#include <optional>

#include "audio/devices/ClockBridge.h"
#include "audio/devices/PlayerSlot.h"
#include "audio/devices/PlayingThread.h"
#include "core/Free.h"

namespace {

using Pcm = std::unique_ptr<Alsa_pcmi>;

/// ALSA's names for the way out and the way in: "hw:USB,0".
struct PcmNames {
    std::string output;
    std::string input;
};

/// Fails at once, and with the reason, which the library below keeps to itself.
Result<void> mayOpenPcm(const std::string& name, snd_pcm_stream_t direction) {
    snd_pcm_t* opened = nullptr;
    const int error = snd_pcm_open(&opened, name.c_str(), direction, SND_PCM_NONBLOCK);
    const std::unique_ptr<snd_pcm_t, Free<snd_pcm_close>> pcm(opened);
    if (pcm) return {};
    if (error == -EBUSY) return Failure{"Another program is using it."};
    if (error == -ENODEV || error == -ENOENT) return Failure{"It isn't plugged in."};
    return Failure{std::string(snd_strerror(error)) + "."};
}

/// What is nearest to the wish among all that the card can do. An empty name leaves that way out.
Result<Pcm> openPcm(const PcmNames& names, const DeviceFormat& wish, unsigned periods) {
    const auto orNull = [](const std::string& name) {
        return name.empty() ? nullptr : name.c_str();
    };
    for (const auto& [name, direction] : {std::pair(names.output, SND_PCM_STREAM_PLAYBACK),
                                          std::pair(names.input, SND_PCM_STREAM_CAPTURE)}) {
        if (name.empty()) continue;
        if (auto allowed = mayOpenPcm(name, direction); !allowed) return Failure{allowed.error()};
    }
    constexpr unsigned kFirstTwoChannels = Alsa_pcmi::FORCE_2CH;
    for (const int32_t rateHz : {wish.rateHz, 44100, 48000, 96000}) {
        for (int32_t frames = wish.frames; frames <= 8 * wish.frames; frames *= 2) {
            // Some cards have all their channels or none, or fewer bits at high rates.
            for (const unsigned bits : {0u, 0u + Alsa_pcmi::FORCE_16B}) {
                for (const unsigned channels : {kFirstTwoChannels, 0u}) {
                    auto pcm = std::make_unique<Alsa_pcmi>(
                        orNull(names.output), orNull(names.input), nullptr,
                        static_cast<unsigned>(rateHz), static_cast<unsigned>(frames), periods,
                        bits | channels);
                    if (pcm->state() == Alsa_pcmi::STATE_OPEN) return pcm;
                }
            }
        }
    }
    return Failure{"It knows no format that Voxari can play."};
}

/// A card, or one that plays and another that records.
class AlsaDevice : public AudioDevice {
public:
    using Route = std::function<AudioRoute()>;

    /// `input` is null if `output` records, too.
    AlsaDevice(Pcm output, Pcm input, Route route);

    /// Silent until it has a player.
    Result<void> run();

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
    bool playPeriods() noexcept;
    void record() noexcept;
    bool recordOnOtherCard(int32_t late) noexcept;
    void play() noexcept;

    const Pcm m_output;
    const Pcm m_input;
    const Route m_route;
    const int32_t m_frames;
    ClockBridge m_bridge;  // from the other card
    std::array<std::vector<float>, 2> m_in;
    std::array<std::vector<float>, 2> m_out;
    PlayerSlot m_player;
    std::optional<PlayingThread> m_thread;  // ends before all that it uses
};

AlsaDevice::AlsaDevice(Pcm output, Pcm input, Route route)
    : m_output(std::move(output)),
      m_input(std::move(input)),
      m_route(std::move(route)),
      m_frames(m_output->fsize()) {
    for (auto* both : {&m_in, &m_out}) both->fill(std::vector<float>(m_frames));
}

Result<void> AlsaDevice::run() {
    if (m_input && !m_bridge.init(m_input->fsamp(), m_output->fsamp(), m_frames)) {
        return Failure{"The sample rates of the two sound cards don't fit."};
    }
    if ((m_input && m_input->pcm_start() != 0) || m_output->pcm_start() != 0) {
        return Failure{"It doesn't start."};
    }
    m_thread.emplace([this] { return playPeriods(); });
    return {};
}

/// Mostly one. After the card has run out of sound, none: then both ways begin anew, in step.
bool AlsaDevice::playPeriods() noexcept {
    auto ready = static_cast<int32_t>(m_output->pcm_wait());
    for (; ready >= m_frames; ready -= m_frames) {
        if (!m_input) {
            record();
        } else if (!recordOnOtherCard(ready - m_frames)) {
            return false;
        }
        m_player.play(
            {{m_in[0].data(), m_in[1].data()}, {m_out[0].data(), m_out[1].data()}, m_frames});
        play();
    }
    return m_output->state() == Alsa_pcmi::STATE_OPEN;
}

/// The card's memory is a ring: a period may come in two parts.
template <class Begin, class Part>
void inParts(int32_t frames, const Begin& begin, const Part& copy) noexcept {
    for (int32_t done = 0, part = 0; done < frames; done += part) {
        part = begin(frames - done);
        if (part <= 0) return;
        copy(done, part);
    }
}

void AlsaDevice::record() noexcept {
    const int last = m_output->ncapt() - 1;
    inParts(
        m_frames, [this](int32_t frames) { return m_output->capt_init(frames); },
        [&](int32_t at, int32_t frames) {
            for (int i = 0; i < 2; ++i) {
                m_output->capt_chan(std::min(i, last), m_in[i].data() + at, frames);
            }
            m_output->capt_done(frames);
        });
}

bool AlsaDevice::recordOnOtherCard(int32_t late) noexcept {
    StereoQueue& recorded = m_bridge.recorded();
    const int last = m_input->ncapt() - 1;
    const int32_t ready = m_input->capt_avail();
    if (ready < 0) m_input->pcm_wait();  // which begins anew
    inParts(
        std::min(ready, recorded.room()),
        [this](int32_t frames) { return m_input->capt_init(frames); },
        [&](int32_t, int32_t frames) {
            for (int i = 0; i < 2; ++i) {
                m_input->capt_chan(std::min(i, last), recorded.end() + i, frames, 2);
            }
            m_input->capt_done(frames);
            recorded.added(frames);
        });
    m_bridge.follow(late);
    const float* const period = m_bridge.give();
    for (int32_t i = 0; i < m_frames; ++i) {
        m_in[0][i] = period[2 * i];
        m_in[1][i] = period[2 * i + 1];
    }
    return m_input->state() == Alsa_pcmi::STATE_OPEN;
}

void AlsaDevice::play() noexcept {
    inParts(
        m_frames, [this](int32_t frames) { return m_output->play_init(frames); },
        [this](int32_t at, int32_t frames) {
            for (int i = 0; i < m_output->nplay(); ++i) {
                i < 2 ? m_output->play_chan(i, m_out[i].data() + at, frames)
                      : m_output->clear_chan(i, frames);
            }
            m_output->play_done(frames);
        });
}

using Opened = Result<std::unique_ptr<AudioDevice>>;

Opened run(Pcm output, Pcm input, AlsaDevice::Route route) {
    auto device =
        std::make_unique<AlsaDevice>(std::move(output), std::move(input), std::move(route));
    if (auto runs = device->run(); !runs) return Failure{runs.error()};
    return std::unique_ptr<AudioDevice>(std::move(device));
}

/// How many periods wait to be played. USB takes them in pieces of a millisecond, so that with two
/// there would be less than one to spare.
unsigned periodsFor(const CardDevice& card) { return card.kind == CardKind::UsbAudio ? 3 : 2; }

}  // namespace

Opened openCards(const CardPair& cards, const DeviceFormat& wish) {
    for (const CardDevice& one : {cards.input, cards.output}) {
        if (auto allowed = mayOpenCard(one.card); !allowed) return Failure{allowed.error()};
    }
    const std::string out = "hw:" + cards.output.address;
    const std::string in = "hw:" + cards.input.address;
    const auto route = [cards] { return routeOf(cards); };
    const unsigned periods = periodsFor(cards.output);
    if (cards.isOneCard()) {
        auto both = openPcm({out, in}, wish, periods);
        return both ? run(std::move(*both), nullptr, route) : Opened(Failure{both.error()});
    }
    auto output = openPcm({out, ""}, wish, periods);
    if (!output) return Failure{cards.output.name + ": " + output.error()};
    constexpr unsigned kAmple = 8;  // what is recorded waits without a delay
    auto input = openPcm({"", in}, wish, kAmple);
    if (!input) return Failure{cards.input.name + ": " + input.error()};
    return run(std::move(*output), std::move(*input), route);
}

Opened openAlsaDefault(const DeviceFormat& wish) {
    auto both = openPcm({"default", "default"}, wish, 3);
    if (!both) return Failure{both.error()};
    return run(std::move(*both), nullptr, [] { return likelyRoute(soundCards()); });
}
