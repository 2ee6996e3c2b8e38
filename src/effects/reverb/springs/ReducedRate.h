#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "dsp/fir/Convolver.h"
#include "dsp/resampling/LinearResampler.h"

/// Takes a sound to 22,050 Hz and back, for a model that is tuned to that rate. The resampling runs
/// on across the blocks, and delays the sound by a few samples.
class ReducedRate {
public:
    static constexpr float kRateHz = 22050.0f;
    static constexpr std::size_t kMostFrames = 64;    // at once
    static constexpr std::size_t kMostReduced = 192;  // what they become, from 8 kHz on

    /// What a filter is designed with, so that it acts at `hz` at the reduced rate.
    static float designHz(float hz) noexcept;

    /// Main thread. Clears.
    void onSampleRateChanged();
    void clear() noexcept;

    /// `model` works in place on the reduced sound, which may be empty.
    template <class Model>
    void process(std::span<float> sound, Model&& model) noexcept {
        std::array<float, kMostReduced> memory;
        m_antiAlias.process(sound);
        const auto reduced = std::span(memory).first(m_down.process(sound, memory));
        model(reduced);
        raise(reduced, sound);
    }

private:
    void raise(std::span<const float> reduced, std::span<float> out) noexcept;

    Convolver m_antiAlias, m_antiImage;
    LinearResampler m_down, m_up;
    std::array<float, 2 * kMostFrames> m_waiting;  // raised, but not yet asked for
    std::size_t m_waitingCount = 0;
};
