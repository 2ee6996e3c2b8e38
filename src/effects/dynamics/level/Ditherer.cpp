/*
 * Draws random noise in steps of a 24-bit sound, filters it with the taps of the chosen shape and,
 * for one shape, adds feedback. Past samples stay in the object between blocks, so the filters run
 * on without a seam; a block may have at most kLongest samples.
 */
#include "effects/dynamics/level/Ditherer.h"

#include <algorithm>

#include "dsp/fir/firBlock.h"

namespace {

// clang-format off
/// The feed-forward taps of each noise-shaping filter.
constexpr float kShapeTaps[Ditherer::kShapes][10] = {
    {1},
    {1, -0.95f},
    {0, 1, -1.1474f, 0.5383f, -0.352f, 0.3475f},
    {1, -2.033f, 2.165f, -1.959f, 1.59f, -0.6149f},
    {1, -2.847f, 4.685f, -6.214f, 7.184f, -6.639f, 5.032f, -3.263f, 1.632f, -0.4191f},
};
// clang-format on
constexpr int kRecursiveShape = 2;  // the only one with feedback

}  // namespace

// A new shape starts from silence, as the old past belongs to another filter; the same shape again
// leaves the past alone.
void Ditherer::setShape(int shape) noexcept {
    if (shape == m_shape) return;
    m_shape = shape;
    m_white = {};
    m_shaped = {};
}

void Ditherer::setDepth(int targetBits, int steps) noexcept {
    // For 16 bits and 1 step this is 2 to the power of 9, so 512 values that fill() centres to
    // -256 to 255: one 16-bit step of 256 either way.
    m_range = 1 << (steps + std::max(kSourceBits - targetBits, 0));
}

void Ditherer::fill(std::span<float> noise) noexcept {
    constexpr float kStep = 1.0f / (1 << (kSourceBits - 1));
    const std::span white(m_white.data() + kTaps - 1, noise.size());
    for (float& sample : white) {
        int32_t drawn = m_type == Type::None ? 0 : draw();
        // The mean of two draws makes middle values likelier than the ends.
        if (m_type == Type::Triangular) drawn = (drawn + draw()) / 2;
        sample = kStep * static_cast<float>(drawn - m_range / 2);
    }
    firBlock(kShapeTaps[m_shape], kTaps, white.data(), noise.data(),
             static_cast<int32_t>(noise.size()));
    // The last 9 samples move to the front, where the filter finds them before the next block.
    std::shift_left(m_white.begin(), m_white.begin() + kTaps - 1 + std::ssize(noise),
                    std::ssize(noise));
    if (m_shape == kRecursiveShape) feedBack(noise);
}

void Ditherer::feedBack(std::span<float> noise) noexcept {
    auto [y1, y2, y3, y4] = m_shaped;
    for (float& sample : noise) {
        sample = sample + 0.2738f * y4 + 0.6054f * y3 - 0.0676f * y2 - 1.0587f * y1;
        y4 = y3, y3 = y2, y2 = y1, y1 = sample;
    }
    m_shaped = {y1, y2, y3, y4};
}
