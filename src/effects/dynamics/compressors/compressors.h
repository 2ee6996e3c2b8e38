#pragma once

#include "effects/dynamics/compressors/PeakCompressor.h"

extern const CompressorDesign FxRedComp, fxCompressor, fxBBEOpticalComp, FxBlueCompVantle,
    FxLA2AComp, FxBlueComp, FxComp, fxKeeleyComp;

/// Stores its first knob within its range.
class FxBassComp final : public PeakCompressor {
public:
    FxBassComp();
    void setParameter(int32_t index, float value) override;
};
