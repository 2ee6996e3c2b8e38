#pragma once

#include <array>

#include "dsp/envelopes/Lfo.h"

/// One period of an Lfo, drawn once. Any number of voices read it, each at its own phase, and the
/// rate may change at any time without a jump.
class WaveTable {
public:
    static const WaveTable& of(Lfo::Waveform shape) noexcept;

    /// From -1 to 1. `turns` are periods, from 0 on.
    float at(double turns) const noexcept;

private:
    static constexpr int kPoints = 256;
    explicit WaveTable(Lfo::Waveform shape) noexcept;

    std::array<float, kPoints + 1> m_points;
};

/// Where the LFO is.
class Phase {
public:
    void clear() noexcept { m_turns = 0.0; }
    void advance(double hz, double seconds) noexcept {
        m_turns += hz * seconds;
        m_turns -= static_cast<double>(static_cast<long>(m_turns));
    }
    double turns() const noexcept { return m_turns; }

private:
    double m_turns = 0.0;  // from 0 to 1
};
