#pragma once

#include <span>

#include "dsp/cabinets/voice.h"

/// A cabinet with a name, under the number by which amplifiers and presets know it.
struct NamedCabinet {
    int bank;
    int entry;
    CabinetVoice voice;
};

std::span<const NamedCabinet> namedCabinets();

/// The numbers are those of speakerResponse.
CabinetVoice capturedVoice(int speaker, bool closedBack, int microphone);
