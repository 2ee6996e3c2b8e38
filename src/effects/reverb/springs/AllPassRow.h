#pragma once

#include <array>
#include <span>
#include <utility>

#include "dsp/filters/biquadDesign.h"

/// The denominator of a second-order all-pass; its numerator is the same backwards.
struct AllPassPoles {
    float a1, a2;
};

/// The dispersion of a spring: all-passes in series, which delay each frequency by another time and
/// so turn a click into a chirp.
///
/// The sections run side by side in vector lanes, each on what the one before gave a sample
/// earlier. That delays the sound by `latency()`, which the owner takes off its delay line.
class AllPassRow {
public:
    static constexpr std::size_t kMostGroups = 7;  // of eight sections

    explicit AllPassRow(std::span<const AllPassPoles> sections) noexcept;
    int latency() const noexcept { return m_last; }
    void clear() noexcept { m_state = {}; }
    void process(std::span<float> sound) noexcept;

    /// Section k lies in lane k / groups of group k % groups: so a group feeds the next as it is.
    using Groups = std::array<std::array<float, 8>, kMostGroups>;
    struct Poles {
        Groups a1 = {}, a2 = {};
    };
    struct State {
        Groups y1 = {}, y2 = {}, y3 = {};       // the last three outputs
        std::array<float, 8> x1 = {}, x2 = {};  // the last two inputs of the first group
    };

private:
    int m_last;  // the index of the last section
    int m_groups;
    Poles m_poles;
    State m_state;
};

/// One section of such a row, sample by sample and in double precision.
class sprAllPass {
public:
    /// A plain gain of 3, until it has coefficients.
    void reset() noexcept { *this = {}; }
    void setCoefficients(double b0, double b1, double b2, double a1, double a2) noexcept {
        m_c = {b0, b1, b2, a1, a2};
    }
    double processSample(double x) noexcept {
        const double y =
            m_c.b0 * x + m_c.b1 * m_x1 + m_c.b2 * m_x2 - (m_c.a1 * m_y1 + m_c.a2 * m_y2);
        m_x2 = std::exchange(m_x1, x);
        m_y2 = std::exchange(m_y1, y);
        return y;
    }
    double process(double x) noexcept { return processSample(x); }

private:
    BiquadCoefficients m_c{.b0 = 3.0};
    double m_x1 = 0.0, m_x2 = 0.0, m_y1 = 0.0, m_y2 = 0.0;
};
