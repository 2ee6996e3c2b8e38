/*
 * Splits the sound into highs, middle and lows and fades each band in or out, depending on how
 * loud the key is in that band. A change of knob or rate goes through apply, which turns the knobs
 * into m_settings. For sound, process cuts the block into chunks and gate runs gateBands over
 * them, while m_state carries filters and gains from one chunk to the next. A low-pass behind the
 * gate is faded in when the settings ask for it.
 */
#include "effects/dynamics/noise/ThreeBandGate.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "effects/frame/knobLaws.h"

namespace {

using Bands = ThreeBandGate::Bands;

// The fourth lane gets a threshold and speeds of 0, so its gain never leaves 0.
Bands lanesOf(const GateBands& of) noexcept { return Bands{of[0], of[1], of[2], 0.0f}; }

/// From all that lies below the upper edge of each band to the bands themselves.
Bands bandsOf(Bands below) noexcept {
    // From lanes a, u, l, 0 come a-u, u-l, l, 0. They add up to a again, so three open bands give
    // back the sound as it was.
    return below - __builtin_shufflevector(below, below, 1, 2, 3, 3);
}

/// The bands stand side by side in vector lanes, so that no branch depends on the sound. It is one
/// loop: each gain must wait for the one before it, and all else is done meanwhile. `upper` and
/// `lower` are the sound below the crossovers, or null for the one-poles.
HOT_LOOP void gateBands(const GateSettings& settings, ThreeBandGate::State& state, const float* key,
                        const float* upper, const float* lower, std::span<float> sound) noexcept {
    const Bands thresholds = lanesOf(settings.thresholds), squares = thresholds * thresholds;
    const Bands opening = lanesOf(settings.opening), closing = lanesOf(settings.closing);
    const Bands keptOpening = 1.0f - opening, keptClosing = 1.0f - closing;
    const Bands toFloor = settings.floor * closing, poles = 1.0f - state.lowPasses;
    ThreeBandGate::State now = state;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // The key may be the very buffer of the sound, so it has to be read before the output
        // overwrites this sample.
        now.key = now.lowPasses * key[i] + poles * now.key;
        now.sound = upper ? Bands{sound[i], upper[i], lower[i], 0.0f}
                          : now.lowPasses * sound[i] + poles * now.sound;
        const Bands heard = bandsOf(now.key);
        const auto closes = heard * heard < squares;
        // The gain goes a share of the way to 1 or to the floor. With closing 0.01 and floor 0.1,
        // a gain of 1 becomes 0.99 + 0.001 = 0.991.
        now.open = (closes ? keptClosing : keptOpening) * now.open + (closes ? toFloor : opening);
        const Bands gated = now.open * bandsOf(now.sound);
        sound[i] = gated[0] + gated[1] + gated[2];
    }
    state = now;
}

}  // namespace

ThreeBandGate::ThreeBandGate(const GateDesign& design)
    : TableFx(design.controls), m_design(design) {
    onSampleRateChanged();
    setDefaults();
}

void ThreeBandGate::onSampleRateChanged() {
    const float upper = FiltOnePole::lowPassCoefficient(m_design.upperHz);
    const float lower = FiltOnePole::lowPassCoefficient(m_design.lowerHz);
    // A coefficient of 1 lets the whole sound through the first lane; 0 keeps the spare lane
    // silent.
    m_state.lowPasses = Bands{1.0f, upper, lower, 0.0f};
    m_steepUpper.designLowPass(0.0f, m_design.upperHz, 0.7f);
    m_steepLower.designLowPass(0.0f, m_design.lowerHz, 0.7f);
    // The speeds in m_settings depend on the rate as well.
    apply(0, value(0));
}

void ThreeBandGate::apply(int, float) {
    // Knobs that a design lacks stay 0. A table of more than four rows would write past the end.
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

void ThreeBandGate::gate(std::span<float> sound, const float* key) noexcept {
    if (m_design.crossovers == GateDesign::OnePole) {
        return gateBands(m_settings, m_state, key, nullptr, nullptr, sound);
    }
    // Room for one chunk, which is why process must not pass more than kChunk samples.
    std::array<float, kChunk> upper, lower;
    const auto frames = static_cast<int32_t>(sound.size());
    m_steepUpper.process(sound.data(), upper.data(), frames);
    m_steepLower.process(sound.data(), lower.data(), frames);
    gateBands(m_settings, m_state, key, upper.data(), lower.data(), sound);
}
