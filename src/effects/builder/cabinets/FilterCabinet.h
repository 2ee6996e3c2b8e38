#pragma once

#include "dsp/filters/FilterChain.h"

/// A cabinet made of filters instead of an impulse response: two acoustic guitars, four basses.
class FilterCabinet {
public:
    static constexpr int kCount = 6;
    static const wchar_t* nameOf(int cabinet) noexcept;

    void set(int cabinet) noexcept;
    void process(std::span<float> block) noexcept { m_filters.process(block); }

private:
    FilterChain<8> m_filters;
};
