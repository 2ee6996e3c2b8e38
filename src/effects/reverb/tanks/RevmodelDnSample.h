#pragma once

#include "effects/frame/FxCommon.h"
#include "effects/reverb/tanks/ReverbNetwork.h"

/// A reverberator for one channel at a reduced rate. Its damping is a frequency.
class RevmodelDnSample : public FxCommon {
public:
    static constexpr int32_t kLowestRate = 22050, kHighestRate = 48000;

    RevmodelDnSample();

    /// Main thread. Clears; rates outside the two above are ignored.
    void setRate(int32_t rateHz);
    void clear() noexcept { m_network.clear(); }
    void setRoomSize(float size) noexcept { m_network.setFeedback(size * 0.28f + 0.7f); }
    /// At the rate there is: set it again after another.
    void setDamp(float hz) noexcept;
    void setWet(float wet) noexcept { m_wet = wet * 3.0f; }

    /// Hears the middle of two channels and gives both the same; they may be the same memory.
    void processBlock(const float* const* in, float* const* out, int32_t channels,
                      int32_t frames) noexcept;
    int32_t getParameterCount() override { return 0; }
    using FxCommon::process;
    void process(float** in, float** out, int32_t frames) override {
        m_network.process(in[0], out[0], frames, m_wet);
    }

private:
    ReverbNetwork m_network;
    int32_t m_rateHz = kLowestRate;
    float m_wet = 1.0f;
};
