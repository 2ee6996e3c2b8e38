#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "dsp/fft/FftHelper.h"
#include "dsp/resampling/LinearResampler.h"

/// Shifts the pitch of one channel and keeps its time. It takes sound apart into frequencies and
/// puts it together at another pace. Works at any rate, made for those around 44.1 kHz. The sound
/// comes about 25 ms late, shifted up that many more as the ratio is higher.
class PitchEngine {
public:
    enum Form {
        Upward,    // by up to two octaves
        Spectral,  // stays where it is, but rises and fades at a pace of its own
    };

    /// Main thread, like reset.
    explicit PitchEngine(Form form);
    /// Silence, and the shift is where it is meant to be.
    void reset() noexcept;

    /// In semitones. Upward only; it glides there.
    void setPitchShift(float semitones) noexcept;
    /// How far a frequency follows its level upwards with each hop of 64 samples, and how far it
    /// fades. Spectral only.
    void setMagnitudeAttack(float share) noexcept { m_attack = share; }
    void setMagnitudeRelease(float share) noexcept { m_release = share; }

    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;

private:
    static constexpr int32_t kFrame = 1024;
    static constexpr int32_t kBins = kFrame / 2;
    static constexpr int32_t kHop = 64;
    static constexpr int32_t kLongestHop = 4 * kHop;
    static constexpr std::size_t kReady = 1024;  // room for what is ready

    using Frame = std::array<float, kFrame>;
    using Bins = std::array<float, kBins>;

    void adoptShift() noexcept;
    void hop() noexcept;
    void listen() noexcept;
    void resynthesise() noexcept;
    void fadeOver() noexcept;

    Form m_form;
    FftHelper m_fft;
    LinearResampler m_resampler;
    float m_target = 0.0f;  // semitones
    float m_shift = 0.0f;
    int32_t m_stride = kHop;  // samples that a hop gives, and takes
    float m_attack = 1.0f;
    float m_release = 0.1f;

    std::array<float, kLongestHop + kHop> m_waiting;
    int32_t m_waitingCount = 0;
    Frame m_heard;
    Frame m_made;                      // what is still to come of the frames so far
    std::array<float, kFrame> m_rise;  // from one frame to the next
    int32_t m_riseLength = 0;
    Bins m_magnitudes, m_smoothed, m_phases, m_before, m_turned;
    std::array<float, kReady> m_ready;
    std::size_t m_written = 0, m_read = 0;
};
