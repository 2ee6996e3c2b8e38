/*
 * Keeps the squares of the last samples in a ring and their sum beside it; each sample adds its
 * square and takes out the one it replaces.
 */
#include "dsp/envelopes/RmsWindow.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "dsp/math/hotLoop.h"

namespace {

HOT_LOOP void toRoots(std::span<float> sums, float scale) noexcept {
    for (float& sum : sums) sum = std::sqrt(std::max(sum, 0.0f) * scale);
}

}  // namespace

void RmsWindow::resize(int samples) {
    *this = {};
    // An empty ring would never let process() finish.
    m_squares.resize(static_cast<std::size_t>(std::max(samples, 1)));
}

void RmsWindow::process(std::span<float> block) noexcept {
    for (std::span<float> rest = block; !rest.empty();) {
        // A piece stops at the end of the ring, so that the sums can be swapped there.
        const std::size_t count = std::min(rest.size(), m_squares.size() - m_at);
        float* const squares = &m_squares[m_at];
        double sum = m_sum, freshSum = m_freshSum;  // in registers
        for (std::size_t i = 0; i < count; ++i) {
            const float square = rest[i] * rest[i];
            sum += static_cast<double>(square) - std::exchange(squares[i], square);
            freshSum += square;
            rest[i] = static_cast<float>(sum);
        }
        const bool isRound = m_at + count == m_squares.size();
        m_at = isRound ? 0 : m_at + count;
        // The fresh sum now holds exactly the squares in the ring, without the rounding errors of
        // subtraction.
        m_sum = isRound ? freshSum : sum;
        m_freshSum = isRound ? 0.0 : freshSum;
        rest = rest.subspan(count);
    }
    toRoots(block, 1.0f / static_cast<float>(m_squares.size()));
}
