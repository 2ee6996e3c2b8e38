#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "effects/frame/ParamRow.h"

/// Describes a parameter's values to a panel: type 0 from a minimum to a maximum, 1 a list of
/// codes, 2 a short list of steps.
struct ParameterRange {
    int32_t type = 0;
    std::vector<float> values = {0.0f, 1.0f};
};

/// The interface of every effect. Parameters run from 0 to 1 unless an effect says otherwise.
///
/// Threads: process runs on the audio thread. Everything else runs on the main thread, under the
/// lock of whoever owns the effect; what prepares runs without it.
class IFxCommon {
public:
    struct ProcessParam {
        int32_t iChannels;
        int32_t iFrames;
        float** ppInputs;
        float** ppOutputs;          // may be the same memory as the inputs
        float** ppSideChainInputs;  // a second signal to listen to, or null
    };

    virtual ~IFxCommon() = default;

    /// The part of setParameter that takes long, such as designing an impulse response. Optional:
    /// setParameter does it itself when nobody asked before.
    virtual void prepareParameter(int32_t /*index*/, float /*value*/) {}
    virtual void setParameter(int32_t index, float value) = 0;
    virtual float getParameter(int32_t index) = 0;
    virtual std::wstring getParameterText(int32_t index) = 0;
    /// The text that the parameter would show for this value.
    virtual std::wstring getParameterText(int32_t index, float value) = 0;
    virtual int32_t getParameterCount() = 0;
    virtual std::wstring getParameterName(int32_t index) = 0;
    virtual ParameterRange getParameterRange(int32_t index) = 0;
    /// How a panel shows the parameters, in their order; empty for effects with panels of their
    /// own.
    virtual std::span<const ParamRow> parameterRows() const { return {}; }
    /// The meters of its panel. Which ones may depend on a parameter.
    virtual std::span<const MeterRow> meterRows() const { return {}; }
    /// The stops of a list or stepped knob that depend on other parameters; empty: the row's.
    virtual std::vector<float> panelStops(int32_t /*index*/) { return {}; }
    /// What the panel shows for this value or stop, where that depends on other parameters and
    /// getParameterText doesn't tell it; empty: as the row says.
    virtual std::wstring panelText(int32_t /*index*/, float /*value*/) { return {}; }

    virtual void reset() = 0;
    /// Stores the rate of the whole program. The effect adopts it with applySampleRate.
    virtual void setSampleRate(float rate) = 0;
    virtual void applySampleRate() = 0;
    virtual void process(const ProcessParam& param) = 0;
    virtual void setEnabled(bool on) = 0;
    /// Off at once. What it has settled to is how it goes on when it is switched on: a reset would
    /// have it thump until its circuit has found its bias again.
    virtual void standBy() = 0;

    virtual float getTempo() = 0;
    virtual void setTempo(float bpm) = 0;
    virtual void onTempoChanged() = 0;

    /// 1: one channel, the owner runs one instance for each. 2: all channels at once.
    virtual void getChannelType(int32_t* type) = 0;

    // Blocks of bytes, numbered by each effect for itself; sizes in bytes.
    virtual bool getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) = 0;
    virtual int32_t realtimeDataSize(int32_t dataId) = 0;
    virtual bool getBinaryData(int32_t dataId, void* buffer, int32_t bufferSize) = 0;
    virtual int32_t getBinaryDataSize(int32_t dataId) = 0;
    /// As prepareParameter.
    virtual void prepareBinaryData(int32_t /*dataId*/, const void* /*data*/, int32_t /*size*/) {}
    virtual bool setBinaryData(int32_t dataId, const void* data, int32_t size) = 0;
};
