#pragma once

#include "effects/frame/FxCommon.h"
#include "effects/reverb/tanks/ReverbNetwork.h"

/// The reverberator behind most reverbs: a network for each channel, the right one with longer
/// delays, so that the two sound apart. It gives the wet sound only. Its owner tunes it to the rate
/// before the first block; values run from 0 to 1.
class revmodel : public FxCommon {
public:
    revmodel();

    /// Main thread. Clears.
    void setRate(int32_t rateHz);
    /// Gives each channel the delays of the other. Clears.
    void setSwapStereo(bool swap);
    void clear() noexcept;

    void setRoomSize(float size) noexcept;
    float getRoomSize() const noexcept { return (m_roomSize - kLeastRoom) / kRoomRange; }
    void setDamp(float damp) noexcept;
    float getDamp() const noexcept { return m_damp; }
    void setWet(float wet) noexcept { m_wet = wet * kWetGain; }
    float getWet() const noexcept { return m_wet / kWetGain; }
    void setWidth(float width) noexcept { m_width = width; }
    float getWidth() const noexcept { return m_width; }
    /// Kept for the owner, who mixes.
    void setDry(float dry) noexcept { m_dry = dry * 2.0f; }
    float getDry() const noexcept { return m_dry * 0.5f; }

    /// `in` and `out` may be the same memory. Channels don't mix; a third and further are left out.
    void processBlock(const float* const* in, float* const* out, int32_t channels,
                      int32_t frames) noexcept;
    /// 0 for the left one, 1 for the right.
    void processChannel(std::size_t channel, const float* in, float* out, int32_t frames) noexcept;
    int32_t getParameterCount() override { return 0; }
    using FxCommon::process;
    void process(float** in, float** out, int32_t frames) override {
        processBlock(in, out, 1, frames);
    }

private:
    static constexpr float kLeastRoom = 0.7f;
    static constexpr float kRoomRange = 0.28f;
    static constexpr float kWetGain = 3.0f;

    std::array<ReverbNetwork, 2> m_networks;  // left and right
    int32_t m_rateHz = 44100;
    bool m_swap = false;
    float m_roomSize = 0.84f;
    float m_damp = 0.5f;
    float m_wet = 1.0f;
    float m_dry = 0.0f;
    float m_width = 1.0f;
};
