#pragma once

#include <span>

#include "dsp/cabinets/voice.h"

/// A cabinet with a name, under the number by which amplifiers and presets know it.
struct NamedCabinet {
    int bank;
    int entry;
    CabinetVoice voice;
    float classicDb = 14.0f;
    float classicPlace = 0.0f;
};

std::span<const NamedCabinet> namedCabinets();

/// The numbers are those of speakerResponse.
CabinetVoice capturedVoice(int speaker, bool closedBack, int microphone);
