#pragma once

#include "effects/builder/cabinets/MicCabinet.h"
#include "effects/builder/cabinets/olvexAmp2CabSim.h"

/// Any cabinet of the list, with its back open or closed, before two microphones.
class olvexAmp2Cab final : public MicCabinet {
public:
    olvexAmp2Cab();
    /// There is always a cabinet: the place of none stands for the first one.
    void setParameter(int32_t index, float value) override;
    using MicCabinet::getParameterText;
    std::wstring getParameterText(int32_t index) override;

private:
    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    void playSpeakers(std::span<float> first, std::span<float> second) noexcept override;

    olvexAmp2CabSim m_cabinet;
};
