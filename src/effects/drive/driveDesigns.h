#pragma once

#include "effects/circuit/Stage.h"

// clang-format off
extern const CircuitDesign
    FxTS9, fxRMPage1Classic, fxOverdrivePro, fxKlonCentaur,
    fxDistortionTS9, fxOverdrive, fxDistortionOCD, fxFulltoneOCD, FxMetalZoneMT2, FxProCoRat,
    fxBKTubeDriver, fxBKTubeDriverVantle2, fxShredMasterVantle2,
    fxFuzz, fxFuzzBasic, fxFuzzBasicVantle2, fxHarmonixBigMuff, fxRMOctaviaClassic,
    FxBooster, FxTrebleBooster, fxVoxV810ValveTone,
    fxSansamp, fxBassDIDrive, fxBassDeluxe;
// clang-format on
