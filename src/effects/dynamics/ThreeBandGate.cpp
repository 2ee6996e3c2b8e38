/*
 * Splits the sound into three bands and fades each in or out by the same band of a key, which is
 * the side chain or else the sound itself. The fades in m_open carry over between blocks.
 */
#include "dsp/math/inParts.h"
#include "effects/dynamics/ThreeBandGate.h"

#include <algorithm>
#include <cmath>

ThreeBandGate::ThreeBandGate(const GateDesign& design)
    : TableFx(design.controls), m_design(design) {
    onSampleRateChanged();
    setDefaults();
}

// Both splits need the same corners, so that a band of the key governs the same band of the sound.
void ThreeBandGate::onSampleRateChanged() {
    for (Split* split : {&m_key, &m_sound}) {
        split->upperFilter.setLowPassCutoff(m_design.upperHz);
        split->lowerFilter.setLowPassCutoff(m_design.lowerHz);
    }
    apply(0, value(0));
}

void ThreeBandGate::apply(int, float) {
    const auto knob = [this](int param) { return std::clamp(value(param), 0.0f, 1.0f); };
    m_settings = m_design.settings(knob(0), knob(1));
}

void ThreeBandGate::process(const ProcessParam& param) {
    processInPlace(param, 1, [&] {
        const float* key = param.ppSideChainInputs ? param.ppSideChainInputs[0] : nullptr;
        const std::span block(param.ppOutputs[0], static_cast<std::size_t>(param.iFrames));
        inParts<kChunk>(block, [&](std::span<float> part) {
            // Without a side chain the key is the memory being written, so gate has to read key[i]
            // before it writes sound[i].
            gate(part, key ? key : part.data());
            if (key) key += part.size();
        });
    });
}

void ThreeBandGate::Split::process(std::span<const float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    upperFilter.process(sound.data(), upper.data(), frames);
    lowerFilter.process(sound.data(), lower.data(), frames);
}

void ThreeBandGate::gate(std::span<float> sound, const float* key) noexcept {
    m_key.process({key, sound.size()});
    m_sound.process(sound);
    const GateSettings to = m_settings;
    GateBands open = m_open;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const float keyUpper = m_key.upper[i], keyLower = m_key.lower[i];
        // The bands are differences, so with the gates fully open they add up to the input: 0.9
        // with low-passes at 0.5 and 0.2 gives 0.4 + 0.3 + 0.2.
        const GateBands heard = {key[i] - keyUpper, keyUpper - keyLower, keyLower};
        for (std::size_t band = 0; band < open.size(); ++band) {
            // Compares the sample itself, so even a loud wave counts as closing near its zero
            // crossings.
            const bool closes = std::abs(heard[band]) < to.thresholds[band];
            const float share = closes ? to.closing[band] : to.opening[band];
            // Moves a share of the way to 1 or 0: opening from 0 with share 0.1 gives 0.1, then
            // 0.19.
            open[band] = (1.0f - share) * open[band] + (closes ? 0.0f : share);
        }
        const float upper = m_sound.upper[i], lower = m_sound.lower[i];
        sound[i] = open[0] * (sound[i] - upper) + open[1] * (upper - lower) + open[2] * lower;
    }
    m_open = open;
}
