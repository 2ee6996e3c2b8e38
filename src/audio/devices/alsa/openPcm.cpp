/*
 * Opens one direction of an ALSA device by trying formats from the most to the least wanted. A
 * short trial open comes first, since it yields an error that people can be told. Then openPcm
 * goes through rates, period lengths and kWays, and returns the first that opens.
 */
#include "audio/devices/alsa/openPcm.h"

#include <cerrno>

#include "core/Free.h"

namespace {

/// Some cards have all their channels or none, and some fewer bits at high rates.
constexpr unsigned kWays[] = {Alsa_pcmi::FORCE_2CH, 0, Alsa_pcmi::FORCE_2CH | Alsa_pcmi::FORCE_16B,
                              Alsa_pcmi::FORCE_16B};

/// With the reason, which the library below keeps to itself.
Result<void> mayOpen(const char* name, snd_pcm_stream_t direction) {
    snd_pcm_t* opened = nullptr;
    const int error = snd_pcm_open(&opened, name, direction, SND_PCM_NONBLOCK);
    // Closes the trial on return, before openPcm opens the card itself.
    const std::unique_ptr<snd_pcm_t, Free<snd_pcm_close>> pcm(opened);
    if (pcm) return {};
    if (error == -EBUSY) return Failure{"Another program is using it."};
    if (error == -ENODEV || error == -ENOENT) return Failure{"It isn't plugged in."};
    return Failure{std::string(snd_strerror(error)) + "."};
}

}  // namespace

int32_t framesAt(int32_t rateHz, const DeviceFormat& wish) {
    // A wish of 256 frames at 44.1 kHz lasts 5.8 ms; at 96 kHz 512 frames last 5.3 ms, so it
    // becomes 512. The wish must be above zero, or the doubling wouldn't end.
    int32_t frames = wish.frames;
    while (2.0 * frames / rateHz <= 1.0 * wish.frames / wish.rateHz) frames *= 2;
    return frames;
}

Result<std::unique_ptr<Alsa_pcmi>> openPcm(const std::string& name, snd_pcm_stream_t direction,
                                           const DeviceFormat& wish, unsigned periods) {
    if (auto allowed = mayOpen(name.c_str(), direction); !allowed) return Failure{allowed.error()};
    const bool plays = direction == SND_PCM_STREAM_PLAYBACK;
    for (const int32_t rateHz : {wish.rateHz, 44100, 48000, 96000}) {
        const int32_t fewest = framesAt(rateHz, wish);
        // Tries one, two, four and eight times the shortest period before it moves to another
        // rate.
        for (int32_t frames = fewest; frames <= 8 * fewest; frames *= 2) {
            for (const unsigned way : kWays) {
                auto pcm = std::make_unique<Alsa_pcmi>(
                    plays ? name.c_str() : nullptr, plays ? nullptr : name.c_str(), nullptr,
                    static_cast<unsigned>(rateHz), static_cast<unsigned>(frames), periods, way);
                if (pcm->state() == Alsa_pcmi::STATE_OPEN) return pcm;
            }
        }
    }
    return Failure{"It knows no format that Voxari can play."};
}
