#pragma once

/// A deleter that lets a unique_ptr own what a C library made: std::unique_ptr<snd_hctl_t,
/// Free<snd_hctl_close>>.
template <auto free>
struct Free {
    void operator()(auto* one) const { free(one); }
};
