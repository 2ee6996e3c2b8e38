/*
 * A reverberator channel: the input, turned down, feeds eight damped combs at once, and their sum
 * runs through four all-passes. `process` cuts a block so that feedback and damping are constant
 * within a part, and `processPart` cuts it again to what the delay lines can give in one piece.
 * `play` then works in groups of eight samples and finishes one by one. `tune` must come first for
 * anything to be heard.
 */
#include "effects/reverb/tanks/ReverbNetwork.h"

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

constexpr std::size_t kCombs = ReverbNetwork::kCombs, kAllPasses = ReverbNetwork::kAllPasses;

// Samples at 44.1 kHz. The right side is 46 samples longer, its second comb 52.
constexpr int kCombDelays[][kCombs] = {
    {1116, 1188, 1276, 1356, 1422, 1490, 1556, 1616},
    {1162, 1240, 1322, 1402, 1468, 1536, 1602, 1662},
};
constexpr int kAllPassDelays[][kAllPasses] = {{556, 440, 340, 224}, {602, 486, 386, 270}};

constexpr float kInputGain = 0.015f;  // eight combs add up
// Below 1, so that each trip round a comb loses something, whatever is asked for.
constexpr float kMostFeedback = 0.999f;
constexpr float kAllPassFeedback = 0.5f;

/// Rounded at each step as ever, so that some delays are a sample shorter at 44.1 kHz, too.
template <std::size_t Count>
std::array<int32_t, Count> lengthsAt(int32_t rateHz, const int (&delays)[Count]) noexcept {
    // At 48 kHz, 1116 samples become 1214.7 and are cut to 1214. A delay is at least one sample,
    // however low the rate.
    std::array<int32_t, Count> lengths;
    std::ranges::transform(delays, lengths.begin(), [=](int delay) {
        const auto seconds = static_cast<float>(delay / 44100.0);
        const float samples = static_cast<float>(rateHz) * seconds;
        return std::max(1, static_cast<int32_t>(samples));
    });
    return lengths;
}

// Each pointer is both where the old sound is read and where the new one is written, so `playAt`
// has to load before it stores.
struct Loops {
    std::array<float*, kCombs> combs;
    std::array<float*, kAllPasses> allPasses;
    float feedback, damp, gain;
};

/// `Sound` is Lanes or a single sample, and `lowPasses` the last output of each.
template <class Sound>
LANES_INLINE void playAt(int i, const Loops& loops, const DecayLanes& decay, Sound* lowPasses,
                         const float* in, float* out) noexcept {
    Sound x, heard, sum = {};
    loadLanes(in + i, x);
    x *= kInputGain;
    for (std::size_t c = 0; c < kCombs; ++c) {
        loadLanes(loops.combs[c] + i, heard);
        // Taken before the low-pass: damping shapes only what goes round again, not what is heard
        // this time.
        sum += heard;
        heard *= 1.0f - loops.damp;
        decay.step(heard, lowPasses[c]);
        storeLanes(x + loops.feedback * heard, loops.combs[c] + i);
    }
    for (float* const line : loops.allPasses) {
        loadLanes(line + i, heard);
        // Needs the sum as it came in, so the line is written before the next statement replaces
        // it with this all-pass's output.
        storeLanes(sum + kAllPassFeedback * heard, line + i);
        sum = heard - sum;
    }
    storeLanes(loops.gain * sum, out + i);
}

HOT_LOOP void play(const Loops loops, const float* in, float* out, int frames,
                   float* lowPasses) noexcept {
    const DecayLanes decay(loops.damp);
    Lanes lasts[kCombs];
    for (std::size_t c = 0; c < kCombs; ++c) lasts[c] = Lanes{} + lowPasses[c];
    int i = 0;
    for (; i + kLanes <= frames; i += kLanes) playAt(i, loops, decay, lasts, in, out);
    // Hands the state on to the single samples, and to the next call. With fewer than eight frames
    // no group has run, and the values come back as they were.
    for (std::size_t c = 0; c < kCombs; ++c) lowPasses[c] = lasts[c][0];
    for (; i < frames; ++i) playAt(i, loops, decay, lowPasses, in, out);
}

}  // namespace

void ReverbNetwork::tune(Side side, int32_t rateHz) {
    m_combs.resize(lengthsAt(rateHz, kCombDelays[side]));
    m_allPasses.resize(lengthsAt(rateHz, kAllPassDelays[side]));
}

void ReverbNetwork::clear() noexcept {
    m_combs.clear();
    m_allPasses.clear();
    m_feedback.arrive();
    m_damp.arrive();
}

void ReverbNetwork::setFeedback(float feedback) noexcept {
    m_feedback.set(std::clamp(feedback, 0.0f, kMostFeedback));
}

void ReverbNetwork::setDamp(float damp) noexcept { m_damp.set(std::clamp(damp, 0.0f, 1.0f)); }

// One glide is nested in the other, so each part has a single value of both. `in` moves along by
// the length of each part, to stay level with the output.
void ReverbNetwork::process(const float* in, float* out, int32_t frames, float gain) noexcept {
    const std::span block(out, static_cast<std::size_t>(frames));
    m_feedback.inSteps(block, [&](std::span<float> step) {
        m_damp.inSteps(step, [&](std::span<float> part) {
            processPart(in, part, gain);
            in += part.size();
        });
    });
}

void ReverbNetwork::processPart(const float* in, std::span<float> out, float gain) noexcept {
    // Combs and all-passes advance together, so the shorter reach of the two limits a run. It is 0
    // before tuning, when the loop below would never end; hence the silence.
    const int32_t most = std::min(m_combs.mostFrames(), m_allPasses.mostFrames());
    if (most == 0) return static_cast<void>(std::ranges::fill(out, 0.0f));
    const auto frames = static_cast<int32_t>(out.size());
    for (int32_t done = 0, size; done < frames; done += size) {
        size = std::min(most, frames - done);
        play({m_combs.next(size), m_allPasses.next(size), m_feedback.value(), m_damp.value(), gain},
             in + done, out.data() + done, size, m_lowPasses.data());
        m_combs.advance(size);
        m_allPasses.advance(size);
    }
}
