#pragma once

#include <cstdint>

#if defined(__SSE__)
#include <xmmintrin.h>
#endif

/// A scope guard that flushes denormals to zero on this thread. Without it, filters that fade into
/// silence cost a hundred times as much.
class FlushDenormals {
public:
    FlushDenormals() noexcept : m_before(mode()) { setMode(m_before | kFlush); }
    ~FlushDenormals() { setMode(m_before); }
    FlushDenormals(const FlushDenormals&) = delete;
    FlushDenormals& operator=(const FlushDenormals&) = delete;

private:
#if defined(__SSE__)
    static constexpr uint64_t kFlush = 0x8040;  // FTZ and DAZ of MXCSR
    static uint64_t mode() noexcept { return _mm_getcsr(); }
    static void setMode(uint64_t bits) noexcept { _mm_setcsr(static_cast<unsigned>(bits)); }
#elif defined(__aarch64__)
    static constexpr uint64_t kFlush = 1 << 24;  // FZ of FPCR
    static uint64_t mode() noexcept {
        uint64_t bits;
        asm volatile("mrs %0, fpcr" : "=r"(bits));
        return bits;
    }
    static void setMode(uint64_t bits) noexcept {
        asm volatile("msr fpcr, %0" ::"r"(bits) : "memory");
    }
#else
    static constexpr uint64_t kFlush = 0;
    static uint64_t mode() noexcept { return 0; }
    static void setMode(uint64_t) noexcept {}
#endif

    uint64_t m_before;
};
