#pragma once

#include <map>

#include "core/formats/xml.h"

class CFx;
class CFxs;

// An amp is heard through exactly one cabinet: its own, or else the first one behind it. Whoever
// puts an amp into a place calls these; loading a preset doesn't. No place is added or removed.

/// True for a head, and for a pack in which no cabinet is on. False for all that is no amp.
bool needsCabinet(CFx& fx);
/// The one that an amp at `place` switches; null for other effects.
CFx* cabinetBehind(const CFxs& chain, int place);
/// For the amp that stands at `place`; other effects switch nothing. The chain is faded out.
void switchCabinetBehind(CFxs& chain, int place);
/// The same in a preset, where `place` counts its presetElements. Without any cabinet, an amp that
/// needs one is as loud as through it.
void switchCabinetBehind(XmlDocument& preset, int place, bool isNeeded);

/// Whether `fx` is a cabinet behind an amp that brings its own.
bool isBuiltIn(const CFxs& chain, const CFx& fx);

/// Keeps the loudness while the player edits the chain. An amp that loses the cabinet that it
/// needs, such as for a real one on the stage, plays on as loud as through it; a second cabinet
/// behind an amp is switched off again. What the edit doesn't touch stays as it was loaded.
class CabinetKeeper {
public:
    explicit CabinetKeeper(const CFxs& chain);
    ~CabinetKeeper();
    CabinetKeeper(const CabinetKeeper&) = delete;
    CabinetKeeper& operator=(const CabinetKeeper&) = delete;

private:
    enum Cabinets { None, One, Two };
    /// How an amp is heard, and what a cabinet behind it adds.
    struct Heard {
        Cabinets through;
        float gain;
    };
    static Heard heard(const CFxs& chain, int place);

    const CFxs& m_chain;
    std::map<CFx*, Heard> m_before;  // of each amp
};
