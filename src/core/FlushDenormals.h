#pragma once

#if defined(__SSE__)
#include <xmmintrin.h>
#endif

/// A scope guard that flushes denormals to zero on this thread (FTZ and DAZ). Without it, filters
/// that fade into silence cost a hundred times as much.
class FlushDenormals {
public:
#if defined(__SSE__)
    FlushDenormals() noexcept : m_before(_mm_getcsr()) { _mm_setcsr(m_before | 0x8040); }
    ~FlushDenormals() { _mm_setcsr(m_before); }
#else
    FlushDenormals() noexcept {}
#endif
    FlushDenormals(const FlushDenormals&) = delete;
    FlushDenormals& operator=(const FlushDenormals&) = delete;

private:
#if defined(__SSE__)
    unsigned m_before;
#endif
};
