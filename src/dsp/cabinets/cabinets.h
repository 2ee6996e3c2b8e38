#pragma once

#include <span>

// The impulse responses of miked loudspeaker cabinets, at the current rate. Designed when first
// asked for, which takes about a millisecond, then kept for good: a span stays valid. For any
// thread but the audio thread. What doesn't exist is empty.

/// As amplifiers that players build have them: heard from the brightest place, before the cap, and
/// all equally loud, with a mean gain of 5. Bank 0 holds those of the classic amplifiers, 1 to 48.
std::span<const float> cabinetResponse(int bank, int entry);

/// Bank 0 as the classic amplifiers play it: heard from a place that suits them, and as loud as it
/// takes to make them equally loud.
std::span<const float> classicCabinetResponse(int entry);

/// Speakers by name, in the cabinets and before the microphones of a capture session: 1 to 45 are
/// fifteen speakers in a 1x12, a 2x12 and a 4x12; microphone 0 is an SM57, 1 an MD421, 2 an R121.
std::span<const float> speakerResponse(int speaker, bool closedBack, int microphone);
