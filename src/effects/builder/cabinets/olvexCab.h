#pragma once

#include "dsp/fades/Crossfade.h"
#include "effects/builder/cabinets/ClassicMicrophone.h"
#include "effects/builder/cabinets/olvexAmp2CabSim.h"
#include "effects/frame/TableFx.h"

/// The older cabinet: one of thirty, before one microphone.
class olvexCab final : public TableFx {
public:
    olvexCab();
    void onSampleRateChanged() override;

private:
    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    void run(std::span<float> block) noexcept override;

    olvexAmp2CabSim m_cabinet;
    ClassicMicrophone m_microphone;
    Crossfade<bool> m_isMiked;
};
