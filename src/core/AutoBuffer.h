#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

/// A scratch buffer of floats. A change of size clears it; the memory behind it only ever grows, so
/// that blocks of changing length don't allocate once the longest has been seen.
class AutoBuffer {
public:
    /// The first float. Contents stay when the size is the same, else all n are 0.
    float* resize(int32_t n) {
        if (n != size) {
            m_floats.assign(static_cast<std::size_t>(n), 0.0f);
            size = n;
        }
        return buffer();
    }
    /// Allocates for blocks of up to n floats, so that resize doesn't have to.
    void reserve(int32_t n) { m_floats.reserve(static_cast<std::size_t>(n)); }
    void release() {
        m_floats = {};
        size = 0;
    }
    float* buffer() noexcept { return size > 0 ? m_floats.data() : nullptr; }
    const float* buffer() const noexcept { return size > 0 ? m_floats.data() : nullptr; }
    std::span<float> span() noexcept { return m_floats; }
    std::span<const float> span() const noexcept { return m_floats; }

    int32_t size = 0;

private:
    std::vector<float> m_floats;
};
