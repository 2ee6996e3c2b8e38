#pragma once

#include <array>
#include <atomic>
#include <type_traits>

/// A wait-free triple buffer. It hands the newest value of one thread to one other thread, whole,
/// and keeps neither waiting.
template <class T>
requires std::is_trivially_copyable_v<T>
class LatestValue {
public:
    explicit LatestValue(const T& value = T()) { m_slots.fill(value); }

    /// Called by the producer thread.
    void set(const T& value) noexcept {
        m_slots[m_written] = value;
        m_written = m_between.exchange(m_written | kIsNew) & ~kIsNew;
    }
    /// Called by the consumer thread. The reference holds until it asks again.
    const T& get() noexcept {
        if (m_between.load() & kIsNew) m_read = m_between.exchange(m_read) & ~kIsNew;
        return m_slots[m_read];
    }

private:
    static constexpr unsigned kIsNew = 4;

    std::array<T, 3> m_slots;
    unsigned m_written = 0;
    std::atomic<unsigned> m_between = 1;
    unsigned m_read = 2;
};
