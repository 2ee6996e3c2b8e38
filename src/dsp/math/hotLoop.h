#pragma once

/// Function multiversioning for SIMD. Put it before a function that is one long loop over samples:
/// it is compiled for the baseline, AVX2 and AVX-512, and the program picks at start. All three
/// give the same samples. Only for plain functions in a .cpp file; what it calls must be inline.
/// (The thread sanitizer crashes on it.)
#if defined(__x86_64__) && !defined(__SANITIZE_THREAD__)
#define HOT_LOOP __attribute__((target_clones("default", "arch=x86-64-v3", "arch=x86-64-v4")))
#else
#define HOT_LOOP
#endif
