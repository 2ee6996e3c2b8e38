#include "effects/dynamics/noise/ThreeBandGate.h"

#include <algorithm>
#include <cmath>

#include "dsp/math/inParts.h"
#include "effects/frame/knobLaws.h"

ThreeBandGate::ThreeBandGate(const GateDesign& design)
    : TableFx(design.controls), m_design(design) {
    onSampleRateChanged();
    setDefaults();
}

void ThreeBandGate::onSampleRateChanged() {
    for (Split* split : {&m_key, &m_sound}) {
        split->upperFilter.setLowPassCutoff(m_design.upperHz);
        split->lowerFilter.setLowPassCutoff(m_design.lowerHz);
    }
    m_steepUpper.designLowPass(0.0f, m_design.upperHz, 0.7f);
    m_steepLower.designLowPass(0.0f, m_design.lowerHz, 0.7f);
    apply(0, value(0));
}

void ThreeBandGate::apply(int, float) {
    GateDesign::Knobs knobs{};
    std::ranges::transform(values(), knobs.begin(), turned);
    m_settings = m_design.settings(knobs);
    m_dull.choose(m_settings.isDull);
}

void ThreeBandGate::process(const ProcessParam& param) {
    processInPlace(param, 1, [&] {
        const bool hasKey = m_design.key == GateDesign::SideChain && param.ppSideChainInputs;
        const float* key = hasKey ? param.ppSideChainInputs[0] : nullptr;
        const std::span block(param.ppOutputs[0], static_cast<std::size_t>(param.iFrames));
        inParts<kChunk>(block, [&](std::span<float> part) {
            gate(part, key ? key : part.data());
            if (key) key += part.size();
            m_dull.process(part, [this](bool isDull, FiltOnePole& lowPass, std::span<float> sound) {
                if (!isDull) return;
                lowPass.setLowPassCutoff(m_design.upperHz);
                lowPass.process(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
            });
        });
    });
}

void ThreeBandGate::Split::process(std::span<const float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    upperFilter.process(sound.data(), upper.data(), frames);
    lowerFilter.process(sound.data(), lower.data(), frames);
}

void ThreeBandGate::splitSound(std::span<const float> sound) noexcept {
    if (m_design.crossovers == GateDesign::OnePole) return m_sound.process(sound);
    const auto frames = static_cast<int32_t>(sound.size());
    m_steepUpper.process(sound.data(), m_sound.upper.data(), frames);
    m_steepLower.process(sound.data(), m_sound.lower.data(), frames);
}

void ThreeBandGate::gate(std::span<float> sound, const float* key) noexcept {
    m_key.process({key, sound.size()});
    splitSound(sound);
    // The three bands stand side by side in vector lanes, so that no branch depends on the sound.
    using Bands [[gnu::vector_size(16)]] = float;
    const auto lanesOf = [](const GateBands& of) { return Bands{of[0], of[1], of[2], 0.0f}; };
    const Bands thresholds = lanesOf(m_settings.thresholds), squares = thresholds * thresholds;
    const Bands opening = lanesOf(m_settings.opening), closing = lanesOf(m_settings.closing);
    const Bands toFloor = m_settings.floor * closing;
    Bands open = lanesOf(m_open);
    std::array<Bands, kChunk> gains;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const float upper = m_key.upper[i], lower = m_key.lower[i];
        const Bands heard = {key[i] - upper, upper - lower, lower, 0.0f};
        const auto closes = heard * heard < squares;
        gains[i] = open =
            (1.0f - (closes ? closing : opening)) * open + (closes ? toFloor : opening);
    }
    m_open = {open[0], open[1], open[2]};
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const float upper = m_sound.upper[i], lower = m_sound.lower[i];
        sound[i] =
            gains[i][0] * (sound[i] - upper) + gains[i][1] * (upper - lower) + gains[i][2] * lower;
    }
}
