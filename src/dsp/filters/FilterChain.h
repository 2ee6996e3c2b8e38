#pragma once

#include <array>
#include <span>

#include "dsp/filters/FiltBiquad.h"

/// The design of one biquad, as tables hold it. `shape` is a Q or a slope.
struct FilterRow {
    BiquadCoefficients (*design)(float gainDb, float freqHz, float shape) noexcept;
    float gainDb;
    float freqHz;
    float shape;
};

/// A cascade of biquads in series.
template <std::size_t Most>
class FilterChain {
public:
    void set(std::span<const FilterRow> rows) noexcept {
        m_count = rows.size();
        for (std::size_t i = 0; i < m_count; ++i) {
            const auto& [design, gainDb, freqHz, shape] = rows[i];
            m_filters[i].setCoefficients(design(gainDb, freqHz, shape));
        }
    }
    void process(std::span<float> block) noexcept {
        for (FiltBiquad& filter : std::span(m_filters).first(m_count)) {
            filter.process(block.data(), block.data(), static_cast<int32_t>(block.size()));
        }
    }

private:
    std::array<FiltBiquad, Most> m_filters;
    std::size_t m_count = 0;
};
