/*
 * Colours a block as a microphone would: the simulated microphone first, then a mix of its sound
 * with a duller copy, then two peaks that depend on its place.
 */
#include "effects/builder/cabinets/ClassicMicrophone.h"

#include <array>
#include <cmath>

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "effects/frame/knobLaws.h"

void ClassicMicrophone::onSampleRateChanged() noexcept {
    m_offAxis.designHighShelf(-6.0f, 4500.0f, 4.0f);
}

void ClassicMicrophone::setLevel(float knob) noexcept {
    m_level.set(dbToGain(30.0f * turned(knob) - 15.0f));
}

void ClassicMicrophone::setPlace(float x, float y) noexcept {
    // In the centre away is 0, which gives +12 dB of highs and +3 dB of lows. Half a turn off
    // along one axis it is 0.667, which gives -4 and -1 dB.
    const float away = std::hypot(turned(x) - 0.5f, turned(y) - 0.5f) * 1.3333334f;
    m_high.designPeaking(12.0f - 24.0f * away, 6000.0f, 1.5f);
    m_low.designPeaking(3.0f - 6.0f * away, 110.0f, 1.0f);
}

void ClassicMicrophone::setOffAxis(float knob) noexcept {
    m_onAxis.set(1.0f - 0.75f * turned(knob));
}

void ClassicMicrophone::process(std::span<float> block) noexcept {
    // Parts of at most 256 samples, the size of the buffer in processPart.
    inParts<256>(block, [this](std::span<float> part) { processPart(part); });
}

void ClassicMicrophone::processPart(std::span<float> block) noexcept {
    float* const sound = block.data();
    const auto frames = static_cast<int32_t>(block.size());
    std::array<float, 256> dull;
    m_microphone.process(sound, sound, frames);
    m_offAxis.process(sound, dull.data(), frames);
    m_level.scale(block);  // the level turns what is on the axis alone
    // Subtracting first and adding back later mixes both sounds with a single run of the m_onAxis
    // glide. With a as its value, the result is a * level * sound + (1 - a) * dull; a fully turned
    // knob makes a 0.25.
    for (std::size_t i = 0; i < block.size(); ++i) block[i] -= dull[i];
    m_onAxis.scale(block);
    for (std::size_t i = 0; i < block.size(); ++i) block[i] += dull[i];
    m_high.process(sound, sound, frames);
    m_low.process(sound, sound, frames);
}

void ClassicMicrophone::processWithout(std::span<float> block) noexcept { m_level.scale(block); }
