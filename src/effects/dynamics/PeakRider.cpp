/*
 * Measures the peaks of a key and turns the sound down by one of three static curves. For each
 * part of a block, process first fills arrays with the level, threshold and slope at each sample,
 * then hands them to a curve loop that keeps no state. The meter, the glides and the release mark
 * carry over from block to block.
 */
#include "effects/dynamics/PeakRider.h"

#include <array>

#include "dsp/math/gain.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/powers.h"
#include "dsp/sampleRate.h"

namespace {

constexpr std::size_t kChunk = 256;
// Keeps the logarithm and the division below finite when the level is 0.
constexpr float kSilence = 1e-9f;

/// max(x, 0) without a branch.
inline float aboveZero(float x) noexcept { return 0.5f * (x + std::abs(x)); }

/// The static curve at each sample.
struct Bend {
    const float* threshold;
    const float* slope;
    const float* knee;
};

// Works in octaves of amplitude. With ratio 4 the slope is -0.75: a level 2 octaves over is turned
// down by 1.5, which leaves 2 / 4 = 0.5.
HOT_LOOP void turnDown(float* __restrict sound, const float* level, const Bend bend,
                       std::size_t frames) noexcept {
    for (std::size_t i = 0; i < frames; ++i) {
        const float over = fastLog2(level[i] + kSilence) - bend.threshold[i];
        sound[i] *= fastExp2(bend.slope[i] * aboveZero(over));
    }
}

HOT_LOOP void turnDownInKnee(float* __restrict sound, const float* level, const Bend bend,
                             std::size_t frames) noexcept {
    for (std::size_t i = 0; i < frames; ++i) {
        const float knee = bend.knee[i];
        // Counts from the lower edge of the knee. With a knee of 2, a level at the threshold gives
        // into 1 and a bend of 0.25 octaves; one octave above, into is 2 and the bend 1, just as
        // without a knee.
        const float into = fastLog2(level[i] + kSilence) - bend.threshold[i] + 0.5f * knee;
        const float beyond = aboveZero(into - knee);
        const float within = aboveZero(into) - beyond;
        sound[i] *= fastExp2(bend.slope[i] * (0.5f * within * within / knee + beyond));
    }
}

HOT_LOOP void turnDownSoftly(float* __restrict sound, const float* level, const Bend bend,
                             std::size_t frames) noexcept {
    for (std::size_t i = 0; i < frames; ++i) {
        // With threshold 0.25, level 1 and slope -0.75 the gain is 1 - 0.75 * 0.75 = 0.4375, which
        // is 0.25 plus a quarter of the 0.75 above it.
        const float kept = bend.threshold[i] / (level[i] + kSilence);
        sound[i] *= 1.0f + bend.slope[i] * aboveZero(1.0f - kept);
    }
}

// Indexed by the value of Curve, so the order must match the enum.
constexpr decltype(&turnDown) kCurves[] = {turnDown, turnDownInKnee, turnDownSoftly};

}  // namespace

void PeakRider::set(const Settings& to) noexcept {
    m_curve = to.curve;
    m_slope.set(1.0f / to.ratio - 1.0f);
    // turnDownInKnee divides by the knee, so it must not reach 0.
    m_knee.set(std::max(to.kneeDb / kDbPerOctave, 0.001f));
    m_threshold.set(to.curve == Curve::Amplitudes ? dbToGain(to.thresholdDb)
                                                  : to.thresholdDb / kDbPerOctave);
    m_level.setTimes(to.attackSeconds, to.releaseSeconds, g_sampleRate);
    // This second meter lends just its times. The level itself lives in m_level and survives the
    // reset.
    m_slowTimes.reset();
    if (to.slowReleaseSeconds > 0.0f) {
        m_slowTimes.emplace().setTimes(to.attackSeconds, to.slowReleaseSeconds, g_sampleRate);
    }
}

void PeakRider::process(std::span<float> block, const float* key) noexcept {
    inParts<kChunk>(block, [&](std::span<float> part) {
        // The arrays start uninitialised; knees is filled for the one curve that reads it.
        alignas(64) std::array<float, kChunk> levels, thresholds, slopes, knees;
        const std::size_t frames = part.size();
        // The levels are taken before the part is changed, so the key may be the block itself.
        m_slowTimes ? followInTwoStages(key, {levels.data(), frames})
                    : follow(key, {levels.data(), frames});
        m_threshold.fill({thresholds.data(), frames});
        m_slope.fill({slopes.data(), frames});
        if (m_curve == Curve::Knee) m_knee.fill({knees.data(), frames});
        kCurves[static_cast<int>(m_curve)](
            part.data(), levels.data(), {thresholds.data(), slopes.data(), knees.data()}, frames);
        key += frames;
    });
}

void PeakRider::follow(const float* key, std::span<float> levels) noexcept {
    LevelMeter detector = m_level;  // in registers
    for (float& level : levels) level = detector.step(*key++);
    m_level = detector;
}

void PeakRider::followInTwoStages(const float* key, std::span<float> levels) noexcept {
    const LevelMeter fast = m_level, slow = *m_slowTimes;
    double value = m_level.value(), mark = m_releaseMark;
    for (float& level : levels) {
        const LevelMeter& stage = value > mark ? fast : slow;
        // This is where the level would fall in silence. If the key holds it higher, the mark
        // moves to half the new level: after a peak of 0.8 the fast release runs down to 0.4, and
        // the slow one takes over.
        const double released = stage.after(value, 0.0f);
        value = stage.after(value, *key++);
        level = static_cast<float>(value);
        if (value > released) mark = 0.5 * value;
    }
    m_level.setValue(value);
    m_releaseMark = mark;
}

// Runs the curve on a single sample of 1 with the glides where they stand, so it agrees with
// process and moves nothing.
float PeakRider::gainAt(float level) const noexcept {
    float gain = 1.0f;
    const float threshold = m_threshold.value(), slope = m_slope.value(), knee = m_knee.value();
    kCurves[static_cast<int>(m_curve)](&gain, &level, {&threshold, &slope, &knee}, 1);
    return gain;
}

float PeakRider::reductionDb() const noexcept { return gainToDb(gainAt(level())); }
