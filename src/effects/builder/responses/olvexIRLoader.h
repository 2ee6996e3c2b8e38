/*
 * Holds one loaded impulse response for both channels and hands it back on request. Each channel
 * keeps its own filter, delay line, cuts and glides, so left and right share m_loaded but no
 * running state.
 */
#pragma once

#include "dsp/delay/DelayLine.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/fir/LiveFir.h"
#include "effects/builder/responses/BinaryFloats.h"
#include "effects/builder/responses/EndCuts.h"
#include "effects/frame/TableFx.h"

/// Plays through the impulse response that the player brings, as binary data 0: floats.
class olvexIRLoader final : public StereoFx {
public:
    olvexIRLoader();
    void onSampleRateChanged() override;
    void prepareBinaryData(int32_t dataId, const void* data, int32_t size) override;
    bool setBinaryData(int32_t dataId, const void* data, int32_t size) override;
    // Any id but 0 has size 0, in line with getBinaryData(), which returns false for it.
    int32_t getBinaryDataSize(int32_t id) override { return id == 0 ? m_loaded.size() : 0; }
    bool getBinaryData(int32_t id, void* buffer, int32_t bufferSize) override {
        return id == 0 && m_loaded.copyTo(buffer, bufferSize);
    }

private:
    struct Channel {
        LiveFir response;
        DelayLine past;
        Glide delay{0.02f};  // in samples
        EndCuts cuts;
        MixGlide mix;
        void process(std::span<float> block) noexcept;
    };

    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    void run(std::span<float> left, std::span<float> right) noexcept override;
    void prepareResponse(std::span<const float> loaded, float lengthKnob, float rateHz);

    // Until data is set this is a unit impulse, so a query for id 0 finds that.
    BinaryFloats m_loaded{unitImpulse(256)};
    std::array<Channel, 2> m_channels;
};
