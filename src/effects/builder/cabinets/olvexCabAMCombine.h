#pragma once

#include "dsp/envelopes/MixGlide.h"
#include "dsp/fir/LiveFir.h"
#include "effects/builder/cabinets/ClassicMicrophone.h"
#include "effects/builder/cabinets/FilterCabinet.h"
#include "effects/builder/cabinets/cabinetList.h"
#include "effects/builder/responses/BandTone.h"
#include "effects/builder/responses/BinaryFloats.h"
#include "effects/builder/responses/EndCuts.h"
#include "effects/frame/TableFx.h"

/// A cabinet whose impulse response comes with the amplifier, as binary data 0: floats. It plays
/// behind the microphone, or alone between two cuts.
class olvexCabAMCombine final : public TableFx {
public:
    olvexCabAMCombine();
    void onSampleRateChanged() override;
    void prepareBinaryData(int32_t dataId, const void* data, int32_t size) override;
    bool setBinaryData(int32_t dataId, const void* data, int32_t size) override;
    int32_t getBinaryDataSize(int32_t id) override { return id == 0 ? m_taps.size() : 0; }
    bool getBinaryData(int32_t id, void* buffer, int32_t bufferSize) override {
        return id == 0 && m_taps.copyTo(buffer, bufferSize);
    }

private:
    void apply(int param, float value) override;
    void run(std::span<float> block) noexcept override;
    void runPart(std::span<float> block) noexcept;

    BinaryFloats m_taps{unitImpulse(512)};
    LiveFir m_response;
    const ListedCabinet* m_cabinet = listedCabinet(0);
    FilterCabinet m_filters;
    ClassicMicrophone m_microphone;
    EndCuts m_cuts;
    MixGlide m_alone;
    BandTone m_tone;
    MixGlide m_all;

    bool m_isAlone = false;
    Glide m_audible;
};
