#pragma once

#include <memory>

#include "effects/frame/IFxCommon.h"

// The factories of the pitch effects, whose classes stay in their own files.
std::unique_ptr<IFxCommon> makeDigitechWhammy();
std::unique_ptr<IFxCommon> makeWhammy();
std::unique_ptr<IFxCommon> makeDelayHarmonizer();
std::unique_ptr<IFxCommon> makeOctave();
std::unique_ptr<IFxCommon> makeBassOctave();
std::unique_ptr<IFxCommon> makeOctaver();
std::unique_ptr<IFxCommon> makeBassOctaver();
std::unique_ptr<IFxCommon> makePolyOctaver();
std::unique_ptr<IFxCommon> makeGuitarSynth();
