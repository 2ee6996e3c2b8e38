#pragma once

/// Counts what this thread allocates and frees while it lives. What works on sound does neither.
/// Sees nothing under a sanitizer, which keeps a heap of its own.
class HeapWatch {
public:
    HeapWatch() noexcept;
    ~HeapWatch();
    HeapWatch(const HeapWatch&) = delete;
    HeapWatch& operator=(const HeapWatch&) = delete;

    int uses() const noexcept;
};
