/*
 * Renders one channel through an effect and cuts, times and measures the result. Tests set
 * g_sampleRate first, because the sounds, the cuts and the onset times are computed from its value
 * at the moment of the call; a change in between would mix two time scales.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "dsp/math/peakOf.h"
#include "effects/EffectTest.h"
#include "measure/PluckedString.h"
#include "measure/tone.h"

/// Plays sound through a pitch effect at the current rate, and listens.
class PitchFixture : public EffectTest {
protected:
    using Sound = std::vector<float>;
    static constexpr float kRates[] = {32000.0f, 44100.0f, 48000.0f};
    static constexpr float kOpenHz[] = {82.41f, 110.0f, 146.83f, 196.0f, 246.94f, 329.63f};

    static std::size_t framesOf(float seconds) { return seconds * g_sampleRate; }
    static Sound sine(float hz, float seconds) { return sineTone(hz, seconds, g_sampleRate, 0.2f); }
    static double shifted(double hz, double semitones) { return hz * std::exp2(semitones / 12.0); }
    // A view, so the sound must outlive it. Both ends go through framesOf, so neighbouring parts
    // meet without gap or overlap; `from` must not exceed `to`, as the unsigned difference would
    // wrap.
    static std::span<const float> part(const Sound& sound, float from, float to) {
        return std::span(sound).subspan(framesOf(from), framesOf(to) - framesOf(from));
    }

    static Sound play(const char* key, const Values& values, const Sound& in,
                      std::vector<FxPlayer::Turn> turns = {}) {
        return playerOf(key, values).play({in}, 64, std::move(turns))[0];
    }

    /// From the start until the sound reaches a quarter of its peak.
    static float onsetMs(const Sound& sound) {
        const float quarter = 0.25f * peakOf(sound);
        const auto at = std::ranges::find_if(sound, [&](float x) { return std::abs(x) > quarter; });
        // Silence never exceeds its quarter of 0, so it yields the whole length and fails any
        // upper limit shorter than the sound.
        return 1000.0f * static_cast<float>(at - sound.begin()) / g_sampleRate;
    }

    /// Single notes, in semitones above the low E, each on the highest string that has it.
    static Sound melody(const std::vector<int>& notes, float secondsEach, float peak = 0.3f) {
        constexpr int kOpen[] = {0, 5, 10, 15, 19, 24};
        Sound sound(framesOf(secondsEach * static_cast<float>(notes.size() + 1)));
        for (std::size_t i = 0; i < notes.size(); ++i) {
            // Note 7 passes over the strings at 24, 19, 15 and 10 and lands on the one at 5, at
            // fret 2.
            std::size_t string = std::size(kOpen) - 1;
            while (string > 0 && kOpen[string] > notes[i]) --string;
            PluckedString(kOpenHz[string], notes[i] - kOpen[string], 0.8f, false, g_sampleRate)
                .addTo(std::span(sound).subspan(framesOf(secondsEach * i)), secondsEach - 0.01f);
        }
        // One gain for the whole melody keeps the loudness of the notes relative to each other.
        const float gain = peak / peakOf(sound);
        for (float& sample : sound) sample *= gain;
        return sound;
    }
};
