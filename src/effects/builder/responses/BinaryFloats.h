#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Floats that come and go as bytes, in the two steps in which effects take what is large. What
/// isn't finite is refused as a whole.
class BinaryFloats {
public:
    explicit BinaryFloats(std::vector<float> initial = {}) : m_floats(std::move(initial)) {}

    /// Main thread, without the effect's lock. False: refused, and nothing is ready.
    bool prepare(const void* data, int32_t size);
    bool isReady() const noexcept { return m_isReady; }
    std::span<float> next() noexcept { return m_next; }
    /// Under the lock; frees nothing.
    void apply() noexcept;

    std::span<const float> floats() const noexcept { return m_floats; }
    int32_t size() const noexcept { return static_cast<int32_t>(4 * m_floats.size()); }
    /// False when the buffer is too small.
    bool copyTo(void* buffer, int32_t bufferSize) const noexcept;

private:
    std::vector<float> m_floats;
    std::vector<float> m_next;
    bool m_isReady = false;
};

/// A response that changes nothing.
std::vector<float> unitImpulse(std::size_t taps);
