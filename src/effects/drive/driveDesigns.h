#pragma once

#include "effects/circuit/Stage.h"

// Where the defaults make the guitar much louder or softer, a pedal that is picked starts with
// another level: it then adds 5 dB at most, and a booster for the highs about nothing.

// clang-format off
extern const CircuitDesign
    FxTS9, fxRMPage1Classic, fxOverdrivePro, fxKlonCentaur,
    fxDistortionTS9, fxOverdrive, fxDistortionOCD, fxFulltoneOCD, FxMetalZoneMT2, FxProCoRat,
    fxBKTubeDriver, fxBKTubeDriverVantle2, fxShredMasterVantle2,
    fxFuzz, fxFuzzBasic, fxFuzzBasicVantle2, fxHarmonixBigMuff, fxRMOctaviaClassic,
    FxBooster, FxTrebleBooster, fxVoxV810ValveTone,
    fxSansamp, fxBassDIDrive, fxBassDeluxe, fxPSA1,
    fxKlonCentaurVantle2, fxFulltoneOCDVantle2, fxShredMaster, fxDistortionOrrel,
    FxTrebleBoosterVantle2, FxBoosterTreble, FxBoosterBasic, fxSparkBooster,
    fxRMVoodooBlues, fxOverdriveBrannt, fxRMVoodoo1, fxRMVoodooAxe, fxRMAxis, fxRMSpitfire,
    fxDistortionBasic,
    FxDsOne, FxDsOneVantle2, fxHarmonixBigMuffVantle2, fxBigMuff, fxBassBigMuff,
    fxZvexFuzzFactory, fxRMOctavia, fxBrassMaster,
    FxJHSMoonShineV2, FxJHSCrayon, FxJHSAngryCharlieV3, FxJHSSuperBoltV2, FxJHSMorningGloryV4;
// clang-format on
