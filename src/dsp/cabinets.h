#pragma once

#include <span>

// The impulse responses of miked loudspeaker cabinets, at the current rate. Designed when first
// asked for, which takes about a millisecond, then kept for good: a span stays valid. For any
// thread but the audio thread. What doesn't exist is empty.

/// Bank 0 holds the cabinets of the classic amplifiers, 1 to 48; the others add those of
/// amplifiers that players build.
std::span<const float> cabinetResponse(int bank, int entry);

/// Speakers by name, in the cabinets and before the microphones of a capture session: 1 to 45 are
/// fifteen speakers in a 1x12, a 2x12 and a 4x12; microphone 0 is an SM57, 1 an MD421, 2 an R121.
std::span<const float> speakerResponse(int speaker, bool closedBack, int microphone);
