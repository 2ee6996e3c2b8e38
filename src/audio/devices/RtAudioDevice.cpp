/*
 * Plays through RtAudio: on a pair of ALSA cards, on ALSA's default or through PulseAudio. The
 * three openers at the end differ in how they choose the devices and in the sign that tells
 * whether a card is still there; the template `open` does the rest and turns a thrown RtAudioError
 * into a Failure. The stream runs until the device is destroyed, and `start` and `stop` only
 * change who fills it. RtAudio's thread comes in by `onBlock` and goes on to `play`, which also
 * feeds the watch that `isAlive` asks.
 */
#include "audio/devices/RtAudioDevice.h"

#include <rtaudio/RtAudio.h>
#include <unistd.h>

#include <algorithm>

#include "audio/devices/PlayerSlot.h"
#include "audio/devices/StreamWatch.h"

namespace {

using Route = std::function<AudioRoute()>;

/// Of the stream that this thread plays: the library tells an error without saying whose it is.
thread_local StreamWatch* t_watch = nullptr;

// On a thread that hasn't played a block, such as the one that opens the stream, the pointer is
// null and the error is dropped; `open` checks for itself whether the stream runs.
void onError(RtAudioError::Type, const std::string&) {
    if (t_watch) t_watch->noteError();
}

class RtAudioDevice : public AudioDevice {
public:
    RtAudioDevice(RtAudio::Api api, Route route, std::filesystem::path sign)
        : m_audio(api), m_route(std::move(route)), m_sign(std::move(sign)) {
        m_audio.showWarnings(false);
    }
    ~RtAudioDevice() override;

    /// The stream runs from here on, silent until it has a player. Throws RtAudioError.
    void open(unsigned outputId, unsigned inputId, const DeviceFormat& wish,
              RtAudioStreamFlags flags);

    DeviceFormat format() const override {
        return {static_cast<int32_t>(m_rateHz), static_cast<int32_t>(m_frames)};
    }
    AudioRoute route() override { return m_route(); }
    Result<void> start(DevicePlayer& player) override;
    void stop() override { m_player.set(nullptr); }
    bool isAlive() override;
    bool mayReturn() const override { return m_sign.empty(); }
    bool isServer() const override { return false; }

private:
    static int onBlock(void* out, void* in, unsigned frames, double, RtAudioStreamStatus,
                       void* device);
    void play(float* out, const float* in, unsigned frames) noexcept;

    // Declared before the player, the watch and the spare channel, so those are destroyed first:
    // the destructor must have closed the stream by then.
    RtAudio m_audio;
    const Route m_route;
    const std::filesystem::path m_sign;  // is there as long as the card is
    unsigned m_rateHz = 0;
    unsigned m_frames = 0;
    unsigned m_inputs = 2;
    unsigned m_outputs = 2;
    std::vector<float> m_spare;  // a right channel that a mono output doesn't have
    PlayerSlot m_player;
    StreamWatch m_watch;
};

/// "RtApiAlsa::openStream: what has happened" begins with what nobody needs to know.
Failure reasonOf(const RtAudioError& error) {
    const std::string& text = error.getMessage();
    // "RtApiAlsa::openStream: no such device" becomes "no such device". The texts thrown in this
    // file lack the prefix and stay whole.
    const std::size_t colon = text.starts_with("RtApi") ? text.find(": ") : text.npos;
    return {colon == text.npos ? text : text.substr(colon + 2)};
}

/// Ours if both ways know it, else the one that needs the least calculation.
unsigned rateFor(const RtAudio::DeviceInfo& output, const RtAudio::DeviceInfo& input,
                 int32_t wishHz) {
    const auto knows = [](const RtAudio::DeviceInfo& info, unsigned rate) {
        return std::ranges::find(info.sampleRates, rate) != info.sampleRates.end();
    };
    // With a wish of 96000, an output that knows 44100 and 48000 and an input that knows only
    // 48000, the result is 48000.
    for (const unsigned rate : {static_cast<unsigned>(wishHz), 44100u, 48000u}) {
        if (knows(output, rate) && knows(input, rate)) return rate;
    }
    return output.preferredSampleRate ? output.preferredSampleRate : 48000;
}

void RtAudioDevice::open(unsigned outputId, unsigned inputId, const DeviceFormat& wish,
                         RtAudioStreamFlags flags) {
    const RtAudio::DeviceInfo output = m_audio.getDeviceInfo(outputId);
    const RtAudio::DeviceInfo input = inputId == outputId ? output : m_audio.getDeviceInfo(inputId);
    if (!output.probed || !input.probed) {
        throw RtAudioError(m_sign.empty() ? "It doesn't answer." : "Another program is using it.");
    }
    m_outputs = std::clamp(output.outputChannels, 1u, 2u);
    m_inputs = std::clamp(input.inputChannels, 1u, 2u);
    m_rateHz = rateFor(output, input, wish.rateHz);
    m_frames = static_cast<unsigned>(wish.frames);
    RtAudio::StreamParameters to{outputId, m_outputs, 0};
    RtAudio::StreamParameters from{inputId, m_inputs, 0};
    RtAudio::StreamOptions options;
    // Without interleaving each channel lies in one piece, which `play` counts on when it looks
    // for the right one `frames` further on.
    options.flags = RTAUDIO_NONINTERLEAVED | RTAUDIO_MINIMIZE_LATENCY | flags;
    options.numberOfBuffers = 2;
    options.streamName = "Voxari";
    // RtAudio may change `m_frames` to what the device takes, so the spare channel gets its size
    // only afterwards, but before the start, while no block can be using it.
    m_audio.openStream(&to, &from, RTAUDIO_FLOAT32, m_rateHz, &m_frames, onBlock, this, &options,
                       onError);
    m_spare.resize(m_frames);
    m_audio.startStream();
    // With an error callback set, a failed start may be told to `onError` instead of being thrown,
    // so the state is asked.
    if (!m_audio.isStreamRunning()) throw RtAudioError("It doesn't start.");
}

RtAudioDevice::~RtAudioDevice() {
    try {
        // Aborting doesn't wait until the queued sound has played. An exception that left the
        // destructor would end the program.
        if (m_audio.isStreamRunning()) m_audio.abortStream();
    } catch (const RtAudioError&) {
        // A card that was pulled out can't be stopped, but its thread has ended.
    }
    // Its thread may still be in the last block, and uses what goes next.
    if (m_audio.isStreamOpen()) m_audio.closeStream();
}

Result<void> RtAudioDevice::start(DevicePlayer& player) {
    m_player.set(&player);
    return {};
}

bool RtAudioDevice::isAlive() {
    return !m_watch.isDead() && (m_sign.empty() || std::filesystem::exists(m_sign));
}

int RtAudioDevice::onBlock(void* out, void* in, unsigned frames, double, RtAudioStreamStatus,
                           void* device) {
    static_cast<RtAudioDevice*>(device)->play(static_cast<float*>(out),
                                              static_cast<const float*>(in), frames);
    return 0;
}

void RtAudioDevice::play(float* out, const float* in, unsigned frames) noexcept {
    // Set in each block because the library makes this thread, and errors that follow on it need
    // to find their watch.
    t_watch = &m_watch;
    m_watch.noteCall(static_cast<double>(frames) / m_rateHz, StreamWatch::Clock::now());
    if (m_watch.needsBrake()) usleep(2000);
    // A mono input is heard on both sides. Of a mono output only the left is played; the right
    // still needs a place to be written to.
    m_player.play({{in, m_inputs > 1 ? in + frames : in},
                   {out, m_outputs > 1 ? out + frames : m_spare.data()},
                   static_cast<int32_t>(frames)});
}

using Opened = Result<std::unique_ptr<AudioDevice>>;

/// `ids` asks for the numbers of the output and the input.
template <class Ids>
Opened open(RtAudio::Api api, Route route, const std::filesystem::path& sign,
            const DeviceFormat& wish, RtAudioStreamFlags flags, const Ids& ids) {
    try {
        auto device = std::make_unique<RtAudioDevice>(api, std::move(route), sign);
        // A second RtAudio, only to ask for the numbers. `device` uses them in its own, so both
        // have to count alike.
        RtAudio lister(api);
        lister.showWarnings(false);
        const auto [output, input] = ids(lister);
        device->open(output, input, wish, flags);
        return std::unique_ptr<AudioDevice>(std::move(device));
    } catch (const RtAudioError& error) {
        return reasonOf(error);
    }
}

AudioRoute serversRoute() { return likelyRoute(soundCards()); }

}  // namespace

Opened openCards(const CardPair& cards, const DeviceFormat& wish) {
    for (const int card : {cards.input.card, cards.output.card}) {
        if (auto allowed = mayOpenCard(card); !allowed) return Failure{allowed.error()};
    }
    const std::pair numbers(static_cast<unsigned>(cards.output.index),
                            static_cast<unsigned>(cards.input.index));
    // An input on card 1 gives the sign "/proc/asound/card1", which goes away when the card is
    // pulled out.
    return open(
        RtAudio::LINUX_ALSA, [cards] { return routeOf(cards); },
        "/proc/asound/card" + std::to_string(cards.input.card), wish, 0,
        [numbers](RtAudio&) { return numbers; });
}

Opened openAlsaDefault(const DeviceFormat& wish) {
    return open(RtAudio::LINUX_ALSA, serversRoute, {}, wish, RTAUDIO_ALSA_USE_DEFAULT,
                [](RtAudio& all) {
                    const unsigned count = all.getDeviceCount();
                    // Has to come first: with a count of 0, the unsigned `count - 1` would wrap
                    // round to the largest number.
                    if (count == 0) throw RtAudioError("There is no sound card.");
                    return std::pair(count - 1, count - 1);
                });
}

Opened openPulse(const DeviceFormat& wish) {
    return open(RtAudio::LINUX_PULSE, serversRoute, {}, wish, 0, [](RtAudio& all) {
        return std::pair(all.getDefaultOutputDevice(), all.getDefaultInputDevice());
    });
}
