#pragma once

#include "effects/amps/AmpDesign.h"

// clang-format off
extern const AmpDesign
    ampPlexi, ampPlexiNewCtrl, ampJCM800, ampJCM900, ampLaneyGH50,
    ampAC30TB, ampMatchlessDC30, ampHiwatt103, ampAD30,
    ampTwin, ampTwinNewCtrl, ampTwinYsk, ampTwinYskUlvo2,
    ampDeluxe57, ampDeluxe65, ampBassman, ampDrZ,
    ampJC120, ampJC120Brannt, ampJC120BranntUlvo2,
    ampRectifier, ampRectifierNewCtrl, ampRectifierYsk, ampRectifierYskUlvo2,
    ampENGL, ampENGLOrrel, ampENGLOrrelUlvo2, ampENGLBrannt, ampENGLBranntUlvo2,
    ampBogner, ampEVH, ampEVHOrrel, ampEvhOrrelUlvo2,
    ampGurusClean, ampGurusCrunch, ampGurusSexy,
    ampSVT, ampAD200, ampB15, ampGK800, ampGK700,
    ampSuperBassman, ampAcoustic360, ampPoweramp, ampRedhead;
// clang-format on
