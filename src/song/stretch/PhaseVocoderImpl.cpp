/*
 * Changes speed and pitch in two steps: frames are stretched by speed and pitch together, then
 * resampled, which sets the pitch and takes the surplus length away again. start() lines the first
 * frames up with the first sample, and stretch() then copies from the current hop, calling
 * makeHop() whenever that is used up. Both channels go through the same hops and ratios, so the
 * output size of the first holds for both.
 */
#include "song/stretch/PhaseVocoderImpl.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

float snappedPitch(float ratio) {
    constexpr double kLeeway = 0.01;  // semitones: a knob seldom stands exactly on a step
    // The pitch goes down to the semitone below: a ratio of 1.5 is 7.02 semitones and becomes 7.
    // With the leeway, 0.999 still counts as 1.
    const double semitones = std::floor(12.0 * std::log2(ratio) + kLeeway);
    return static_cast<float>(std::exp2(std::clamp(semitones, -12.0, 12.0) / 12.0));
}

float snappedSpeed(float speed) { return speed > 0.98f && speed < 1.02f ? 1.0f : speed; }

}  // namespace

int PhaseVocoderImpl::analysisHop() const {
    // An octave up at speed 1 gives a hop of 512: it is stretched to 1024 samples, which the
    // resampler turns back into about 512. The lower limit keeps the hop from being zero, as the
    // phases are divided by it.
    const float ratio = snappedSpeed(speed()) / snappedPitch(pitch());
    return std::clamp(static_cast<int>(kHop * ratio), 1, kSize);
}

/// Three frames overlap the first sample: that which is centred on it, and its neighbours. What
/// they finish lies before it.
void PhaseVocoderImpl::start() {
    for (Channel& channel : m_channels) {
        channel.input.fill(0.0f);
        channel.frames.reset();
        channel.resampler.reset(snappedPitch(pitch()));
        channel.output = {};
    }
    m_isFirstHop = true;
    m_lastHop = analysisHop();
    // At a hop of 1024 each of the three calls takes 1024 frames, and the first sample moves from
    // index 3072 to 2048, the middle of the frame, and on to 1024.
    takeFrame(std::max(kSize / 2 - analysisHop(), 0));
    takeFrame(std::min(kSize / 2, analysisHop()));
    takeFrame(analysisHop());
}

double PhaseVocoderImpl::stretch(float** channels, int frames) {
    double input = 0.0;
    for (int done = 0; done < frames;) {
        if (m_channels[0].output.empty()) makeHop();
        const int count = std::min(frames - done, static_cast<int>(m_channels[0].output.size()));
        for (int c = 0; Channel & channel : m_channels) {
            std::copy_n(channel.output.begin(), count, channels[c++] + done);
            channel.output = channel.output.subspan(static_cast<std::size_t>(count));
        }
        done += count;
        input += count * m_inputPerFrame;
    }
    return input;
}

/// The samples that a frame finishes lie between the centres of the two frames before it.
void PhaseVocoderImpl::makeHop() {
    // The speed may have changed since, so the sound that comes out now is counted by the hop of
    // the frame before.
    const int heardHop = std::exchange(m_lastHop, analysisHop());
    takeFrame(m_lastHop);
    for (Channel& channel : m_channels) {
        channel.output = channel.resampler.process(channel.stretched, snappedPitch(pitch()));
    }
    // On its first hop the resampler keeps some samples back, so the output stands for that much
    // less input. Later hops give out what was held before.
    const int held = std::exchange(m_isFirstHop, false) ? m_channels[0].resampler.heldSamples() : 0;
    const double input = static_cast<double>(heardHop) * (kHop - held) / kHop;
    m_inputPerFrame = input / static_cast<double>(m_channels[0].output.size());
}

void PhaseVocoderImpl::takeFrame(int newFrames) {
    std::array<float*, kChannels> ends;
    for (std::size_t c = 0; Channel & channel : m_channels) {
        float* const input = channel.input.data();
        std::shift_left(input, input + kSize, newFrames);
        ends[c++] = input + kSize - newFrames;
    }
    // The new frames go to the end of both channels at once, so both have to be shifted before
    // this.
    pull(ends.data(), newFrames);
    // Both values are exactly 1 here, so the hop is kHop, as the bypass requires.
    const bool bypass = snappedSpeed(speed()) == 1.0f && snappedPitch(pitch()) == 1.0f;
    for (Channel& channel : m_channels) {
        channel.frames.process(channel.input, analysisHop(), bypass, channel.stretched);
    }
}
