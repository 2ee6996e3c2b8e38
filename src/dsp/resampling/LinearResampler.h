#pragma once

#include <cstdint>
#include <span>

/// A sample rate converter with linear interpolation.
class LinearResampler {
public:
    enum Parameter : int32_t { Ratio = 1 };

    LinearResampler() = default;
    /// More exact than a `Ratio`: two of these, there and back, don't drift apart.
    LinearResampler(double fromHz, double toHz) noexcept : m_step(fromHz / toHz) {}

    /// `Ratio`: output samples per input sample. What isn't above 0 is ignored, like other ids.
    void setParameter(int32_t id, float value) noexcept;

    /// Carries on where the last block ended and answers how many samples it wrote: the ratio times
    /// those it read, one more or less. What `out` has no room for is left out; time runs on.
    int32_t process(std::span<const float> in, std::span<float> out) noexcept;

    /// Makes exactly out.size() samples of exactly in.size().
    void resampleBlock(std::span<const float> in, std::span<float> out) noexcept;

private:
    double m_step = 1.0;      // input samples per output sample
    double m_position = 0.0;  // of the next output, counted from the next input sample
    float m_last = 0.0f;      // the input sample before that
};
