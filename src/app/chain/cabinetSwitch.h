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

/// Why a cabinet that is off can't come on, in words that follow "The cabinet is"; else "".
const char* whyOff(const CFxs& chain, const CFx& fx);

/// What amps and cabinets know of an effect, and what they change.
struct FxPart {
    const CFx* fx = nullptr;  // only to tell which it is: it may be gone
    bool isAmp = false, needsCabinet = false, isCabinet = false;
    float level = 1.0f;  // at which a cabinet is set
    bool isOn = false;
    float trim = 1.0f;
};
using FxParts = std::vector<FxPart>;

FxParts partsOf(const CFxs& chain);
/// Their switches and trims.
void putInto(const CFxs& chain, const FxParts& parts);

/// Whatever the player edits in the chain. An amp that is no longer heard through a cabinet, such
/// as for a real one on the stage, plays on as loud as through it, and so does the next one in its
/// place. A second cabinet goes off again. What the edit doesn't touch stays as it was loaded, or
/// `before`.
void keepLoudness(const CFxs& chain, const std::function<void()>& edit,
                  const FxParts* before = nullptr);
void keepLoudness(FxParts& chain, const std::function<void()>& edit);
