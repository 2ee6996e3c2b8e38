#pragma once

#include <atomic>
#include <cstddef>
#include <optional>
#include <type_traits>
#include <vector>

/// A wait-free ring buffer between one producer and one consumer thread (SPSC). Only the
/// constructor allocates, so either end may be the audio thread.
template <class T>
requires std::is_trivially_copyable_v<T>
class BoundedQueue {
public:
    explicit BoundedQueue(std::size_t capacity) : m_slots(capacity) {}

    /// The producer. False, and nothing is queued, when it is full.
    [[nodiscard]] bool push(const T& item) noexcept {
        const std::size_t pushed = m_pushed.load(std::memory_order_relaxed);
        if (pushed - m_popped.load(std::memory_order_acquire) == capacity()) return false;
        m_slots[pushed % capacity()] = item;
        m_pushed.store(pushed + 1, std::memory_order_release);
        return true;
    }

    /// The consumer: the oldest item, which stays in place until it is dropped; null when empty.
    const T* front() const noexcept {
        const std::size_t popped = m_popped.load(std::memory_order_relaxed);
        if (popped == m_pushed.load(std::memory_order_acquire)) return nullptr;
        return &m_slots[popped % capacity()];
    }
    /// The consumer, after front() has shown an item.
    void drop() noexcept { m_popped.fetch_add(1, std::memory_order_release); }
    /// The consumer.
    std::optional<T> pop() noexcept {
        const T* oldest = front();
        if (!oldest) return std::nullopt;
        const T item = *oldest;
        drop();
        return item;
    }

    /// Either end. The other one may have moved on by the time this returns.
    std::size_t size() const noexcept {
        const std::size_t popped = m_popped.load(std::memory_order_acquire);
        return m_pushed.load(std::memory_order_acquire) - popped;
    }
    std::size_t capacity() const noexcept { return m_slots.size(); }

private:
    std::vector<T> m_slots;
    std::atomic<std::size_t> m_pushed = 0;
    std::atomic<std::size_t> m_popped = 0;
};
