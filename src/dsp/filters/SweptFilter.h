#pragma once

#include <array>

/// A time-varying biquad for sweeps: its coefficients are designed anew for every sample. Responses
/// after the Audio EQ Cookbook.
class SweptFilter {
public:
    static constexpr int kLongest = 256;  // samples at a time
    using Curve = std::array<float, kLongest>;

    /// Where the filter stands at each sample. Frequencies below a quarter of the rate.
    struct Path {
        Curve hz;
        Curve q;
        Curve amplitude;  // of a peak: the root of its gain; of a low-pass: its gain; else unused
    };

    /// y = b0*x + b1*x1 + b2*x2 - a1*y1 - a2*y2 at each sample.
    struct Design {
        Curve b0, b1, b2;
        std::array<double, kLongest> a1, a2;
    };

    // In place.
    void processPeaking(float* sound, int frames, const Path& path) noexcept;
    void processLowPass(float* sound, int frames, const Path& path) noexcept;
    void processHighPass(float* sound, int frames, const Path& path) noexcept;
    /// With a peak of 0 dB.
    void processBandPass(float* sound, int frames, const Path& path) noexcept;
    void clear() noexcept { m_s1 = m_s2 = 0.0; }

private:
    using Designer = void (*)(const Path& path, int frames, float perHz, Design& to) noexcept;
    void run(float* sound, int frames, const Path& path, Designer designer) noexcept;

    double m_s1 = 0.0;
    double m_s2 = 0.0;
};
