#include "effects/reverb/tanks/ReverbNetwork.h"

#include <algorithm>
#include <numeric>

namespace {

// Samples at 44.1 kHz: the combs, then the all-passes. The right side is 46 samples longer, its
// second comb 52.
constexpr int kDelays[][12] = {
    {1116, 1188, 1276, 1356, 1422, 1490, 1556, 1616, 556, 440, 340, 224},
    {1162, 1240, 1322, 1402, 1468, 1536, 1602, 1662, 602, 486, 386, 270},
};

constexpr float kInputGain = 0.015f;  // eight combs add up
constexpr float kMostFeedback = 0.999f;

/// Rounded at each step as ever, so that some delays are a sample shorter at 44.1 kHz, too.
int32_t lengthAt(int delay, int32_t rateHz) noexcept {
    const auto seconds = static_cast<float>(delay / 44100.0);
    const float samples = static_cast<float>(rateHz) * seconds;
    return std::max(1, static_cast<int32_t>(samples));
}

}  // namespace

ReverbNetwork::ReverbNetwork() {
    for (revAllPass& allPass : m_allPasses) allPass.setFeedback(0.5f);
}

void ReverbNetwork::tune(Side side, int32_t rateHz) {
    std::array<int32_t, 12> lengths;
    std::ranges::transform(kDelays[side], lengths.begin(),
                           [&](int delay) { return lengthAt(delay, rateHz); });
    m_memory.assign(std::accumulate(lengths.begin(), lengths.end(), std::size_t{0}), 0.0f);
    float* next = m_memory.data();
    const int32_t* length = lengths.data();
    const auto attach = [&](auto& element) {
        element.setBuffer(next, *length);
        next += *length++;
    };
    std::ranges::for_each(m_combs, attach);
    std::ranges::for_each(m_allPasses, attach);
}

void ReverbNetwork::clear() noexcept { std::ranges::fill(m_memory, 0.0f); }

void ReverbNetwork::setFeedback(float feedback) noexcept {
    for (revComb& comb : m_combs) comb.setFeedback(std::clamp(feedback, 0.0f, kMostFeedback));
}

void ReverbNetwork::setDamp(float damp) noexcept {
    for (revComb& comb : m_combs) comb.setDamp(std::clamp(damp, 0.0f, 1.0f));
}

void ReverbNetwork::process(const float* in, float* out, int32_t frames, float gain) noexcept {
    if (m_memory.empty()) return static_cast<void>(std::fill_n(out, frames, 0.0f));
    constexpr int32_t kChunk = 128;
    std::array<float, kChunk> scaled, sum;
    for (int32_t done = 0, size; done < frames; done += size) {
        size = std::min(kChunk, frames - done);
        std::transform(in + done, in + done + size, scaled.begin(),
                       [](float x) { return x * kInputGain; });
        std::fill_n(sum.begin(), size, 0.0f);
        for (revComb& comb : m_combs) comb.addBlock(scaled.data(), sum.data(), size);
        for (revAllPass& pass : m_allPasses) pass.processBlock(sum.data(), sum.data(), size);
        std::transform(sum.begin(), sum.begin() + size, out + done,
                       [=](float x) { return x * gain; });
    }
}
