#pragma once

#include <fftw3.h>

#include <memory>
#include <type_traits>

#include "core/threads/CppLock.h"

/// FFTW makes and frees plans for one thread at a time. Using them is safe anywhere.
inline CppLock g_fftwPlanner;

/// The deleter for what FFTW has made.
struct FftwFree {
    void operator()(fftw_plan plan) const noexcept {
        const ScopeLock hold(g_fftwPlanner);
        fftw_destroy_plan(plan);
    }
    void operator()(fftwf_plan plan) const noexcept {
        const ScopeLock hold(g_fftwPlanner);
        fftwf_destroy_plan(plan);
    }
    void operator()(void* memory) const noexcept { fftw_free(memory); }
};

/// A plan, or the memory that it works on: FftwOwned<fftwf_plan>, FftwOwned<float*>.
template <class Pointer>
using FftwOwned = std::unique_ptr<std::remove_pointer_t<Pointer>, FftwFree>;

/// The plan that `make` returns.
template <class Make>
auto makeFftwPlan(Make make) {
    const ScopeLock hold(g_fftwPlanner);
    return FftwOwned<decltype(make())>(make());
}
