#include "effects/dynamics/PeakRider.h"

#include <array>

#include "dsp/math/gain.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/powers.h"
#include "dsp/sampleRate.h"

namespace {

constexpr std::size_t kChunk = 256;
constexpr float kSilence = 1e-9f;

struct Bend {
    float ratio;
    float knee;
};

HOT_LOOP void turnDown(float* sound, const float* level, const float* threshold, const Bend bend,
                       std::size_t frames) noexcept {
    const float slope = 1.0f / bend.ratio - 1.0f;
    for (std::size_t i = 0; i < frames; ++i) {
        const float over = fastLog2(level[i] + kSilence) - threshold[i];
        sound[i] *= fastExp2(0.5f * slope * (over + std::abs(over)));  // 1 up to the threshold
    }
}

HOT_LOOP void turnDownInKnee(float* sound, const float* level, const float* threshold,
                             const Bend bend, std::size_t frames) noexcept {
    const float slope = 1.0f / bend.ratio - 1.0f;
    const float curvature = 0.5f / bend.knee;
    for (std::size_t i = 0; i < frames; ++i) {
        const float into = fastLog2(level[i] + kSilence) - threshold[i] + 0.5f * bend.knee;
        const float up = into > 0.0f ? into : 0.0f;
        const float within = up < bend.knee ? up : bend.knee;
        sound[i] *= fastExp2(slope * (curvature * within * within + (up - within)));
    }
}

HOT_LOOP void turnDownSoftly(float* sound, const float* level, const float* threshold,
                             const Bend bend, std::size_t frames) noexcept {
    const float rest = 1.0f / (bend.ratio - 1.0f);
    const float scale = 1.0f / (1.0f + rest);
    for (std::size_t i = 0; i < frames; ++i) {
        const float kept = threshold[i] / (level[i] + kSilence);
        sound[i] *= ((kept < 1.0f ? kept : 1.0f) + rest) * scale;
    }
}

constexpr decltype(&turnDown) kCurves[] = {turnDown, turnDownInKnee, turnDownSoftly};

}  // namespace

void PeakRider::set(const Settings& to) noexcept {
    m_curve = to.curve;
    m_ratio = to.ratio;
    m_knee = std::max(to.kneeDb / kDbPerOctave, 0.001f);
    m_threshold.setTarget(to.curve == Curve::Amplitudes ? dbToGain(to.thresholdDb)
                                                        : to.thresholdDb / kDbPerOctave);
    m_level.setTimes(to.attackSeconds, to.releaseSeconds, g_sampleRate);
}

void PeakRider::process(std::span<float> block) noexcept {
    inParts<kChunk>(block, [this](std::span<float> part) { processPart(part); });
}

void PeakRider::processPart(std::span<float> block) noexcept {
    std::array<float, kChunk> levels, thresholds;
    LevelMeter level = m_level;  // in registers
    Glide threshold = m_threshold;
    for (std::size_t i = 0; i < block.size(); ++i) {
        levels[i] = level.step(block[i]);
        thresholds[i] = threshold.step();
    }
    m_level = level;
    m_threshold = threshold;
    kCurves[static_cast<int>(m_curve)](block.data(), levels.data(), thresholds.data(),
                                       {m_ratio, m_knee}, block.size());
}

float PeakRider::gainAt(float level) const noexcept {
    float gain = 1.0f;
    const float threshold = m_threshold.value();
    kCurves[static_cast<int>(m_curve)](&gain, &level, &threshold, {m_ratio, m_knee}, 1);
    return gain;
}
