#pragma once

#include <functional>
#include <vector>

#include "core/formats/xml.h"

class CFx;
class CFxs;

// An amp is heard through exactly one cabinet: its own, or else one behind it. Whoever puts an
// amp into a place calls these; loading a preset doesn't. No place is added or removed.

/// True for a head, and for a pack in which no cabinet is on. False for all that is no amp.
bool needsCabinet(CFx& fx);
/// For the amp that stands at `place`; other effects switch nothing. The chain is faded out.
void switchCabinetBehind(CFxs& chain, int place);
/// The same in a preset, where `place` counts its presetElements. Without any cabinet, an amp that
/// needs one is as loud as through it.
void switchCabinetBehind(XmlDocument& preset, int place, bool isNeeded);

/// Whether `fx` is a cabinet behind an amp that brings its own.
bool isBuiltIn(const CFxs& chain, const CFx& fx);

/// What amps and cabinets know of an effect, and what they change.
struct FxPart {
    const CFx* fx = nullptr;  // only to tell which it is: it may be gone
    bool isAmp = false, needsCabinet = false, isCabinet = false;
    float gain = 1.0f;  // of a cabinet, compared with none
    bool isOn = false;
    float trim = 1.0f;
};
using FxParts = std::vector<FxPart>;

FxParts partsOf(const CFxs& chain);
/// Their switches and trims.
void putInto(const CFxs& chain, const FxParts& parts);

/// Whatever the player edits in the chain. An amp that loses the cabinet that it needs, such as for
/// a real one on the stage, plays on as loud as through it. A second cabinet behind an amp switches
/// off the first, or goes off again if the amp brings its own. What the edit doesn't touch stays as
/// it was loaded.
void keepLoudness(const CFxs& chain, const std::function<void()>& edit);
void keepLoudness(FxParts& chain, const std::function<void()>& edit);
