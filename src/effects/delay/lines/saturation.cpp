/*
 * Bends loud sound with a tube curve or a soft clipper, then takes out the DC that a lopsided
 * curve leaves. TubeStage gets its cutoffs in onSampleRateChanged(), which must come before the
 * first process(). SoftClipper gets its cutoff in set(), so that call is needed again when the
 * rate changes.
 */
#include "effects/delay/lines/saturation.h"

#include "dsp/math/hotLoop.h"

namespace {

constexpr float kDcBlockHz = 5.0f;

/// Within 3 % of tanh, and flat from 3 on.
constexpr float bent(float x) noexcept {
    // At 3 the fraction is 3 * 36 / 108 = 1, so holding x here joins the flat part without a step.
    const float t = heldWithin(x, -3.0f, 3.0f);
    return t * (27.0f + t * t) / (27.0f + 9.0f * t * t);
}

HOT_LOOP void clip(float* sound, int frames, const Ramp ceiling, float bias, int at) noexcept {
    const float rest = bent(bias);
    // With a bias of 0.2, rest is about 0.198 and toUnity 1.041: quiet sound keeps its level,
    // while the limits become about +0.83 and -1.25 times the ceiling. The ceiling must be above
    // zero, since the sound is divided by it.
    const float toUnity = 1.0f / (1.0f - rest * rest);  // the slope of tanh at the bias
    for (int i = 0; i < frames; ++i) {
        const float top = ceiling.at(at + i);
        sound[i] = top * toUnity * (bent(sound[i] / top + bias) - rest);
    }
}

}  // namespace

TubeStage::TubeStage(int32_t tube, float inputGain, float outputGain) noexcept {
    m_curve.setPreampTube(tube);
    m_curve.setInputGain(inputGain);
    m_curve.setOutputGain(outputGain);
}

void TubeStage::onSampleRateChanged() noexcept {
    m_lowCut.setHighPassCutoff(20.0f);
    m_dcBlock.setDcBlockCutoff(kDcBlockHz);
    clear();
}

void TubeStage::clear() noexcept {
    m_lowCut.clear();
    m_dcBlock.clear();
}

void TubeStage::process(std::span<float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    m_lowCut.processHighPass(sound.data(), sound.data(), frames);
    m_curve.processPolynomial(sound.data(), sound.data(), frames);
    m_dcBlock.processDcBlock(sound.data(), sound.data(), frames);
}

void SoftClipper::set(float ceiling, float bias) noexcept {
    m_ceiling.set(ceiling);
    m_bias = bias;
    m_dcBlock.setDcBlockCutoff(kDcBlockHz);
}

void SoftClipper::process(std::span<float> sound, int at) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    clip(sound.data(), frames, m_ceiling, m_bias, at);
    m_dcBlock.processDcBlock(sound.data(), sound.data(), frames);
}
