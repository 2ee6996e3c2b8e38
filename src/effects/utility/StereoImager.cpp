#include "effects/utility/StereoImager.h"

#include <algorithm>

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"

void StereoImager::setCrossover(float hz) noexcept {
    m_isSplit = hz > 0.0f;
    for (Signal* signal : {&m_mid, &m_side}) signal->lowPass.designLowPass(0.0f, hz, 3.0f);
    update();
}

void StereoImager::setWidth(float width) noexcept {
    if (!(width >= 0.0f && width <= 1.0f)) return;
    m_sideGain = dbToGain(24.0f * width - 12.0f);
    m_midGain = 1.0f - 0.586f * std::max(width - 0.5f, 0.0f);
    update();
}

void StereoImager::setPan(float left, float right) noexcept {
    if (!(std::abs(left) <= 1.0f && std::abs(right) <= 1.0f)) return;
    m_positions = {left, right};
    update();
}

void StereoImager::setInvert(bool left, bool right) noexcept {
    m_signs = {left ? -1.0f : 1.0f, right ? -1.0f : 1.0f};
    update();
}

void StereoImager::setSwap(bool on) noexcept {
    m_isSwapped = on;
    update();
}

void StereoImager::setMono(bool on) noexcept {
    m_isMono = on;
    update();
}

void StereoImager::clear() noexcept {
    for (Signal* signal : {&m_mid, &m_side}) signal->lowPass.clear();
}

// All steps are linear, so they fold into a few gains: a switch then fades like a knob.
void StereoImager::update() noexcept {
    const float mid = m_isMono ? 1.0f : m_midGain, side = m_isMono ? 0.0f : m_sideGain;
    m_mid.whole.set(mid);
    m_side.whole.set(side);
    m_mid.lows.set(m_isSplit ? 1.0f - mid : 0.0f);  // below the crossover all mid, and no side
    m_side.lows.set(m_isSplit ? -side : 0.0f);

    const auto [leftAt, rightAt] = m_positions;
    const float centre = 0.5f * (leftAt + rightAt), spread = 0.5f * (rightAt - leftAt);
    (m_isSwapped ? m_mid.toRight : m_mid.toLeft).set(m_signs[0] * (1.0f - centre));
    (m_isSwapped ? m_mid.toLeft : m_mid.toRight).set(m_signs[1] * (1.0f + centre));
    (m_isSwapped ? m_side.toRight : m_side.toLeft).set(m_signs[0] * spread);
    (m_isSwapped ? m_side.toLeft : m_side.toRight).set(m_signs[1] * -spread);
}

void StereoImager::process(std::span<float> left, std::span<float> right) noexcept {
    inParts<kLongest>(left, [&](std::span<float> part) {
        processPart(part, right.first(part.size()));
        right = right.subspan(part.size());
    });
}

void StereoImager::processPart(std::span<float> left, std::span<float> right) noexcept {
    std::array<float, kLongest> mid, side, lows;
    for (std::size_t i = 0; i < left.size(); ++i) {
        mid[i] = 0.707f * (left[i] + right[i]);
        side[i] = 0.707f * (left[i] - right[i]);
    }
    std::ranges::fill(left, 0.0f);
    std::ranges::fill(right, 0.0f);
    for (const auto& [signal, samples] : {std::pair{&m_mid, mid.data()}, {&m_side, side.data()}}) {
        const std::span sound(samples, left.size());
        signal->lowPass.process(samples, lows.data(), static_cast<int32_t>(sound.size()));
        signal->whole.scale(sound);
        signal->lows.addTo(sound, lows.data());
        signal->toLeft.addTo(left, samples);
        signal->toRight.addTo(right, samples);
    }
}
