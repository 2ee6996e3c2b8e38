/*
 * Clips the sound in chunks: a follower measures the loudness of the input, then the crossfade
 * applies drive, clipping curve and level with the settings it hands over. The loudness is taken
 * once a chunk and before the drive, so that a crossfade between two curves doesn't move the
 * follower twice. Only the choking curve reads it.
 */
#include "effects/circuit/PedalClipper.h"

#include <cmath>

#include "dsp/amp/clippers.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/multiply.h"
#include "dsp/math/powers.h"
#include "dsp/math/shareOfStep.h"

namespace {

constexpr float choking(float x, float centre) noexcept {
    const float v = heldWithin(x, -0.0193f, 0.0149f);
    const bool up = v >= 0.0f;
    const float n =
        up ? 0.00066042907f * v + 0.03688393f * v * v : 0.0009289153f * v + 0.0422018f * v * v;
    // Neither denominator has a real root, so it can't reach zero. At the upper limit, v = 0.0149,
    // the fraction is about 0.070, which a window centred on 0.01 cuts to 0.06.
    const float d =
        up ? v * v - 0.0047028214f * v + 0.00010563006f : v * v + 0.001707798f * v + 0.00014530998f;
    return heldWithin(n / d, centre - 0.05f, centre + 0.05f);
}

/// The louder it was before the drive, the lower the window that is left of the wave. As the window
/// moves, Simpson's rule finds the mean on the way between two samples.
HOT_LOOP void clipChoking(const float* from, const float* to, float* out, const float* loudness,
                          int32_t frames, float drive, float bias) noexcept {
    for (int32_t i = 0; i < frames; ++i) {
        const float db = kDbPerOctave * fastLog2(drive * loudness[i] + 1e-8f);
        const float over = db > -36.87f ? db + 36.87f : 0.0f;
        // Above -36.87 dB the centre sinks: at -20 dB, over is 16.87 and the centre about -0.0037,
        // which leaves -0.0537 to 0.0463.
        const float centre = db < 0.0f ? 0.01f - 0.00081366964f * over : 0.0f;
        const float ends = choking(from[i] + bias, centre) + choking(to[i] + bias, centre);
        const float middle = choking(0.5f * (from[i] + to[i]) + bias, centre);
        // The curve's value at the bias is taken off within the same window, so that silence stays
        // at zero while the centre moves.
        out[i] = (ends + 4.0f * middle) * (1.0f / 6.0f) - choking(bias, centre);
    }
}

}  // namespace

void PedalClipper::set(const StageNumbers& n) noexcept {
    constexpr int32_t k12AX7 = 0;
    constexpr float kSeconds = 0.003f;
    const auto [drive, bias, level, type] = n;
    Curve curve{static_cast<int>(type), drive, bias, level, {}};
    curve.triode.setPreampTubeAt(k12AX7, bias);
    if (curve.type == Triode) curve.level = -level;  // it turns the sound upside down
    m_curve.choose(curve);
    m_follows = curve.type == Choking;
    m_share = shareOfStep(rateHz() * kSeconds);
}

void PedalClipper::run(CircuitSignal& signal) noexcept {
    inParts<kChunk>(signal.now, [this](std::span<float> part) {
        Chunk loudness;
        follow(part, loudness);
        m_curve.process(
            part, [&](const Curve& curve, SampleBefore& before, std::span<float> sound) noexcept {
                multiply(sound, curve.drive);
                clip(curve, before, sound, loudness);
                multiply(sound, curve.level);
            });
    });
}

void PedalClipper::follow(std::span<const float> sound, Chunk& loudness) noexcept {
    // The mean is held, not reset: a choking curve that is still fading out keeps its window.
    if (!m_follows) return loudness.fill(m_loudness);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // The cap keeps an infinite sample from staying in the mean for good.
        m_loudness += (std::min(std::abs(sound[i]), 1e6f) - m_loudness) * m_share;
        loudness[i] = m_loudness;
    }
}

void PedalClipper::clip(const Curve& curve, SampleBefore& before, std::span<float> sound,
                        const Chunk& loudness) const noexcept {
    const float* loud = loudness.data();
    bend(before, sound, [&](const float* from, const float* to, float* out, int32_t frames) {
        switch (curve.type) {
            case Triode: curve.triode.averagePolynomial(from, to, out, frames); break;
            case Germanium: clipByGermanium(from, to, out, frames, curve.bias); break;
            case Choking:
                clipChoking(from, to, out, loud, frames, curve.drive, curve.bias);
                // Each run of frames moves the loudness on, so that it stays level with its
                // samples.
                loud += frames;
                break;
            default: clipByDiodes(from, to, out, frames, curve.bias);
        }
    });
}
