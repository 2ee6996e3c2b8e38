#pragma once

#include <span>

/// The unit of cost: one channel, state in local variables, no more than the formula.
[[gnu::noinline]] inline void plainBiquad(std::span<float> block,
                                          std::span<float, 4> state) noexcept {
    constexpr float b0 = 0.2f, b1 = 0.4f, b2 = 0.2f, a1 = -0.4f, a2 = 0.2f;
    float x1 = state[0], x2 = state[1], y1 = state[2], y2 = state[3];
    for (float& sample : block) {
        const float x = sample;
        const float y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        sample = y;
    }
    state[0] = x1, state[1] = x2, state[2] = y1, state[3] = y2;
}
