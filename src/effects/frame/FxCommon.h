#pragma once

#include <algorithm>
#include <vector>

#include "dsp/LibCommon.h"
#include "effects/frame/IFxCommon.h"

/// The base class of nearly every effect: neutral answers to everything, and a bypass switch that
/// never clicks. A switch fades the sound out over 3 ms, resets the effect in the silence, unless it
/// stood by, and fades in again.
class FxCommon : public LibCommon, public IFxCommon {
public:
    FxCommon() { buildRamp(); }

    void setParameter(int32_t, float) override {}
    float getParameter(int32_t) override { return 0.0f; }
    std::wstring getParameterText(int32_t index) override;
    std::wstring getParameterText(int32_t index, float value) override;
    std::wstring getParameterName(int32_t index) override;
    ParameterRange getParameterRange(int32_t) override { return {}; }

    void reset() override {}
    void setSampleRate(float rate) override { g_sampleRate = rate; }
    void applySampleRate() override;
    void process(const ProcessParam& param) override {
        process(param.ppInputs, param.ppOutputs, param.iFrames);
    }
    /// For effects that work on the first channel only, or on a fixed pair.
    virtual void process(float** /*in*/, float** /*out*/, int32_t /*frames*/) {}
    void setEnabled(bool on) override;
    void standBy() override;

    float getTempo() override { return m_fTempo; }
    void setTempo(float bpm) override;
    void onTempoChanged() override {}
    void getChannelType(int32_t* type) override { *type = 1; }

    bool getRealtimeData(int32_t, void*, int32_t) override { return false; }
    int32_t realtimeDataSize(int32_t) override { return 0; }
    bool getBinaryData(int32_t, void*, int32_t) override { return false; }
    int32_t getBinaryDataSize(int32_t) override { return 0; }
    bool setBinaryData(int32_t, const void*, int32_t) override { return false; }

protected:
    /// Runs `body`, which reads `in` and writes `out`, unless the effect is off, with the fades of
    /// a switch around it. The fade-in of a freshly reset effect scales `in` in place.
    template <class Body>
    void processBuffersWithBypass(float** in, float** out, int32_t frames, int32_t channels,
                                  Body&& body) {
        if (m_bBypassed) {
            for (int32_t c = 0; c < channels; ++c) {
                if (in[c] != out[c]) std::copy_n(in[c], frames, out[c]);
            }
        } else {
            if (m_bFadeIn) fadeInput(in, frames, channels);
            body();
        }
        if (m_bRampDown || m_bRampUp) rampOutput(out, frames, channels);
    }
    template <class Body>
    void processWithBypass(const ProcessParam& param, Body&& body) {
        processBuffersWithBypass(param.ppInputs, param.ppOutputs, param.iFrames, param.iChannels,
                                 std::forward<Body>(body));
    }

private:
    void buildRamp();
    void fadeInput(float** in, int32_t frames, int32_t channels) noexcept;
    void rampOutput(float** out, int32_t frames, int32_t channels) noexcept;
    void fadeOut(float** out, int32_t frames, int32_t channels) noexcept;
    void fadeIn(float** out, int32_t frames, int32_t channels) noexcept;

    float m_fTempo = 60.0f;
    bool m_bRequestedOn = false;
    bool m_bBypassed = true;
    bool m_standsBy = false;
    bool m_bRampUp = false;
    bool m_bRampDown = false;
    int32_t m_iRampPos = 0;  // shared by both output ramps
    bool m_bFadeIn = false;
    int32_t m_iFadeInPos = 0;
    bool m_bResetPending = false;
    std::vector<float> m_rampTable;  // i / N
};
