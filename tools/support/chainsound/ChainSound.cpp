/*
 * Measures a chain by playing a guitar through it in blocks of 64 frames. ChainSound::of first
 * fades the chain out and in again over silence, then records both channels of its output; lufs
 * and peakDb read that recording. typicalLoudness does this for each way to play and takes the
 * mean. Player pushes the format when it is made, so it must exist before the first block.
 */
#include "chainsound/ChainSound.h"

#include <algorithm>
#include <cmath>

#include "core/threads/FlushDenormals.h"
#include "measure/guitar.h"
#include "measure/loudness.h"

namespace {

constexpr int kRateHz = 44100;
constexpr std::size_t kFrames = 64;

struct Player {
    explicit Player(SoundFlowModel& chain) : chain(chain) {
        chain.PushFormat({.sampleRate = kRateHz,
                          .bufferFrames = kFrames,
                          .channels = 2,
                          .tempo = 120.0f,
                          .routeType = RouteClass::Usb},
                         kAllChanged);
    }
    void play(std::span<const float> guitar) {
        for (AutoBuffer* channel : {&in[0], &in[1]}) {
            channel->resize(static_cast<int32_t>(guitar.size()));
            std::ranges::copy(guitar, channel->span().begin());
        }
        chain.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
    }

    SoundFlowModel& chain;
    BufferBank in, out;
};

}  // namespace

ChainSound ChainSound::of(SoundFlowModel& chain, std::span<const float> guitar) {
    const FlushDenormals flush;
    Player player(chain);
    const std::vector<float> silence(kFrames);
    while (!chain.IsFadedOut()) {
        chain.FadeOut();  // again, as the chain may be fading in
        player.play(silence);
    }
    chain.FadeIn();
    // 32 blocks of 64 frames are 2048 frames, about 46 ms at 44,100 Hz.
    for (int block = 0; block < 32; ++block) player.play(silence);  // it comes back slowly

    ChainSound sound{{2, std::vector<float>(guitar.size())}};
    for (std::size_t at = 0; at < guitar.size(); at += kFrames) {
        // The last block may be shorter: 100 frames go in as 64 and 36.
        player.play(guitar.subspan(at, std::min(kFrames, guitar.size() - at)));
        for (std::size_t c = 0; c < 2; ++c) {
            std::ranges::copy(player.out[c].span(), sound.channels[c].begin() + at);
        }
    }
    return sound;
}

double ChainSound::lufs() const { return loudness(channels, kRateHz); }

double ChainSound::peakDb() const {
    float peak = 0.0f;
    for (const auto& channel : channels) {
        for (const float sample : channel) peak = std::max(peak, std::abs(sample));
    }
    // Half of full scale gives -6.0 dB, and pure silence minus infinity.
    return 20.0 * std::log10(peak);
}

double typicalLoudness(SoundFlowModel& chain) {
    // Made at the first call and kept, so later chains hear the same playing.
    static const auto ways = waysToPlay(kRateHz);
    double sum = 0.0;
    for (const std::vector<float>& guitar : ways) sum += ChainSound::of(chain, guitar).lufs();
    return sum / static_cast<double>(ways.size());
}
