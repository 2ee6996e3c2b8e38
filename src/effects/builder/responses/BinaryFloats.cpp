/*
 * Keeps floats in two vectors: incoming bytes are copied and checked in the waiting one, which is
 * later swapped with the one that is read.
 */
#include "effects/builder/responses/BinaryFloats.h"

#include <cstring>
#include <utility>

#include "dsp/math/allFinite.h"

bool BinaryFloats::prepare(const void* data, int32_t size) {
    constexpr int32_t kLargest = 1 << 24;  // a response of a minute and a half
    m_isReady = false;
    if (!data || size < 0 || size > kLargest) return false;
    // Bytes after the last whole float are dropped: a size of 10 gives 2 floats.
    m_next.resize(static_cast<std::size_t>(size) / sizeof(float));
    if (!m_next.empty()) std::memcpy(m_next.data(), data, m_next.size() * sizeof(float));
    m_isReady = allFinite(m_next);
    return m_isReady;
}

void BinaryFloats::apply() noexcept {
    // Clearing the flag makes a second call do nothing instead of swapping the old floats back.
    if (std::exchange(m_isReady, false)) m_floats.swap(m_next);
}

bool BinaryFloats::copyTo(void* buffer, int32_t bufferSize) const noexcept {
    if (!buffer || bufferSize < size()) return false;
    if (!m_floats.empty()) std::memcpy(buffer, m_floats.data(), m_floats.size() * sizeof(float));
    return true;
}

std::vector<float> unitImpulse(std::size_t taps) {
    std::vector<float> response(taps);
    if (taps > 0) response[0] = 1.0f;
    return response;
}
