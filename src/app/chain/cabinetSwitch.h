#pragma once

#include "core/formats/xml.h"

class CFx;
class CFxs;

// An amp is heard through exactly one cabinet: its own, or else the first one behind it. Whoever
// puts an amp into a place calls these; loading a preset doesn't. No place is added or removed.

/// True for a head, and for a pack in which no cabinet is on. False for all that is no amp.
bool needsCabinet(CFx& fx);
/// The one that an amp at `place` switches; null for other effects.
CFx* cabinetBehind(CFxs& chain, int place);
/// For the amp that stands at `place`; other effects switch nothing. The chain is faded out.
void switchCabinetBehind(CFxs& chain, int place);
/// The same in a preset, where `place` counts its presetElements.
void switchCabinetBehind(XmlDocument& preset, int place, bool isNeeded);
