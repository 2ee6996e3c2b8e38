#include "effects/modulation/WaveTable.h"

#include <algorithm>

WaveTable::WaveTable(Lfo::Waveform shape) noexcept {
    Lfo lfo(static_cast<float>(kPoints));
    lfo.setWaveform(shape);
    lfo.setRate(1.0f);
    lfo.setDepth(1.0f);
    for (int i = 0; i < 3000; ++i) lfo.value();  // rate and depth glide to 1, the time stands still
    lfo.process(m_points.data(), kPoints);
    // In phase with the sine, for a player who changes from one to the other.
    if (shape == Lfo::Triangle) {
        std::rotate(m_points.begin(), m_points.begin() + kPoints / 4, m_points.end() - 1);
    }
    m_points.back() = m_points.front();
}

const WaveTable& WaveTable::of(Lfo::Waveform shape) noexcept {
    static const std::array<WaveTable, Lfo::WaveformCount> all = [] {
        return []<std::size_t... I>(std::index_sequence<I...>) {
            return std::array{WaveTable(static_cast<Lfo::Waveform>(I))...};
        }
        (std::make_index_sequence<Lfo::WaveformCount>());
    }();
    return all[shape];
}

float WaveTable::at(double turns) const noexcept {
    const double position = turns * kPoints;
    const auto whole = static_cast<int>(position);
    const auto share = static_cast<float>(position - whole);
    const float from = m_points[whole % kPoints];
    return from + share * (m_points[whole % kPoints + 1] - from);
}
