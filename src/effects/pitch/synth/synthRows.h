#pragma once

#include <vector>

#include "effects/pitch/pitchRows.h"
#include "effects/pitch/synth/SynthOscillator.h"

/// The parameters of the synth, and what their values mean.
namespace synth {

enum Param { Attack, Release, Dry, Wet, FirstVoice };
enum VoiceParam { Wave, Mode, Frequency, Shift, Detune, Duty, Cutoff, Q, Level, Pan };
inline constexpr int kPerVoice = 10;
inline constexpr int kVoices = 3;

/// What a voice takes from the note played. "PITCH" sounds evenly as long as the note does, and
/// "ENV" plays its fixed frequency.
enum Follows { Pitch, Envelope, EnvelopeAndPitch };

std::span<const ParamRow> rows();
/// The list of a mode that has this value. "ENV + PITCH" lies at both ends of the range.
std::vector<float> modeStops(float value);
/// The text of a parameter with a word in front that names it: "atk 190.0 ms".
std::wstring namedText(int param, float value);

inline float attackSeconds(float value) { return 0.1f + 0.9f * turned(value); }
inline float releaseSeconds(float value) { return 0.02f + 0.98f * turned(value); }
inline SynthOscillator::Wave waveOf(float value) {
    using enum SynthOscillator::Wave;
    constexpr SynthOscillator::Wave kOffered[] = {Sine,       Triangle,  Square,
                                                  WhiteNoise, PinkNoise, RandomLevel};
    return kOffered[std::clamp(codeIndex(value, 6.0f), 0, 5)];
}
inline Follows modeOf(float value) {
    return value < 0.25f || value >= 0.75f ? EnvelopeAndPitch : value < 0.5f ? Pitch : Envelope;
}
inline float fixedHz(float value) { return 20.0f + 1980.0f * tapered(value); }
inline float shiftSemitones(float value) {
    return static_cast<float>(std::lround(48.0f * turned(value) - 24.0f));
}
inline float detuneCents(float value) { return 100.0f * turned(value) - 50.0f; }
inline float dutyOf(float value) { return SynthOscillator::dutyOf(turned(value)); }
inline float cutoffHz(float value) {
    return 50.0f + 15950.0f * KnobTaper::gainAt(4, turned(value));
}
inline float qOf(float value) { return 0.01f + 19.99f * KnobTaper::gainAt(4, turned(value)); }

}  // namespace synth
