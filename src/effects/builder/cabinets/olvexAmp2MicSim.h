#pragma once

#include "effects/builder/cabinets/ChosenFilters.h"

/// A microphone before a speaker: its colour, and what its place and its distance do.
class olvexAmp2MicSim : public LibCommon {
public:
    static constexpr int kTypes = 5;
    static constexpr bool exists(int type) noexcept { return type >= 0 && type < kTypes; }
    static const wchar_t* nameOf(int type) noexcept;

    /// An unknown type changes nothing.
    void setMicType(int type) noexcept;
    const wchar_t* getName() const noexcept { return nameOf(m_type); }
    /// The centre of the speaker is at 0.5, 0.5; its edge half a unit away.
    void setPosition(float x, float y, float distance) noexcept;
    void process(std::span<float> block) noexcept;

private:
    int m_type = 1;
    ChosenFilters<4> m_colour;
    FilterChain<7> m_place;
};
