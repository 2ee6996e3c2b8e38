#pragma once

#include "effects/builder/cabinets/ChosenFilters.h"

/// A cabinet made of filters instead of an impulse response: two acoustic guitars, four basses.
class FilterCabinet {
public:
    static constexpr int kCount = 6;
    static const wchar_t* nameOf(int cabinet) noexcept;

    void set(int cabinet) noexcept;
    /// Nothing but a gain.
    void setNone(float gain = 1.0f) noexcept { m_filters.choose({}, gain); }
    void process(std::span<float> block) noexcept { m_filters.process(block); }

private:
    ChosenFilters<8> m_filters;
};
