#include "effects/circuit/PedalClipper.h"

#include <array>
#include <cmath>

#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/multiply.h"
#include "dsp/math/powers.h"
#include "dsp/math/shareOfStep.h"
#include "dsp/sampleRate.h"

namespace {

constexpr float diodes(float x) noexcept {
    const float magnitude = x < 0.0f ? -x : x;
    const float a = magnitude < 1.0f ? magnitude : 1.0f;
    const float y =
        (0.5f * a - 0.14147711f * a * a) / (0.0011872788f + 0.2602066f * a - 0.0825595f * a * a);
    return x < 0.0f ? -y : y;
}

constexpr float germanium(float x) noexcept {
    const float v = heldWithin(x, -0.0297f, 0.03f);
    const bool up = v >= 0.0f;
    const float n =
        up ? 0.001954424f * v - 0.0047656572f * v * v : 0.0013227719f * v - 0.00038257623f * v * v;
    const float d =
        up ? v * v - 0.0048186826f * v + 0.001343147f : v * v + 0.006007706f * v + 0.00088650425f;
    return n / d;
}

constexpr float choking(float x, float centre) noexcept {
    const float v = heldWithin(x, -0.0193f, 0.0149f);
    const bool up = v >= 0.0f;
    const float n =
        up ? 0.00066042907f * v + 0.03688393f * v * v : 0.0009289153f * v + 0.0422018f * v * v;
    const float d =
        up ? v * v - 0.0047028214f * v + 0.00010563006f : v * v + 0.001707798f * v + 0.00014530998f;
    return heldWithin(n / d, centre - 0.05f, centre + 0.05f);
}

HOT_LOOP void clipByDiodes(float* sound, std::size_t frames, float bias) noexcept {
    const float rest = diodes(bias);
    for (std::size_t i = 0; i < frames; ++i) sound[i] = diodes(sound[i] + bias) - rest;
}

HOT_LOOP void clipByGermanium(float* sound, std::size_t frames, float bias) noexcept {
    const float rest = germanium(bias);
    for (std::size_t i = 0; i < frames; ++i) sound[i] = germanium(sound[i] + bias) - rest;
}

/// The louder it was before the drive, the lower the window that is left of the wave.
HOT_LOOP void clipChoking(float* sound, const float* loudness, std::size_t frames, float drive,
                          float bias) noexcept {
    for (std::size_t i = 0; i < frames; ++i) {
        const float db = kDbPerOctave * fastLog2(drive * loudness[i] + 1e-8f);
        const float over = db > -36.87f ? db + 36.87f : 0.0f;
        const float centre = db < 0.0f ? 0.01f - 0.00081366964f * over : 0.0f;
        sound[i] = choking(sound[i] + bias, centre) - choking(bias, centre);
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
    m_share = shareOfStep(kOver * g_sampleRate * kSeconds);
}

void PedalClipper::run(CircuitSignal& signal) noexcept {
    inParts<kChunk>(signal.now, [this](std::span<float> part) {
        Chunk loudness;
        follow(part, loudness);
        m_curve.process(part, [&loudness](const Curve& curve, std::span<float> sound) noexcept {
            bend(curve, sound, loudness);
        });
    });
}

void PedalClipper::follow(std::span<const float> sound, Chunk& loudness) noexcept {
    if (!m_follows) return loudness.fill(m_loudness);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        m_loudness += (std::min(std::abs(sound[i]), 1e6f) - m_loudness) * m_share;
        loudness[i] = m_loudness;
    }
}

void PedalClipper::bend(const Curve& curve, std::span<float> sound,
                        const Chunk& loudness) noexcept {
    float* const samples = sound.data();
    const std::size_t size = sound.size();
    multiply(sound, curve.drive);
    switch (curve.type) {
        case Triode:
            curve.triode.processPolynomial(samples, samples, static_cast<int32_t>(size));
            break;
        case Germanium: clipByGermanium(samples, size, curve.bias); break;
        case Choking: clipChoking(samples, loudness.data(), size, curve.drive, curve.bias); break;
        default: clipByDiodes(samples, size, curve.bias);
    }
    multiply(sound, curve.level);
}
