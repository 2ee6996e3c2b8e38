/*
 * Checks octave effects with sines, a chord and a plucked melody: pitch and onset of single
 * voices, loudness beside the input, folding of high notes, tone control and attack. Where one
 * voice is tested, only() turns up its level parameter and shuts the others, and the fixture plays
 * the sound and cuts out the stretch to measure. Tests that don't set g_sampleRate but write 44100
 * in their formulas need that rate at their start.
 */
#include <numeric>

#include "effects/pitch/PitchFixture.h"
#include "effects/registry.h"

namespace {

class Octaves : public PitchFixture {
protected:
    static constexpr const char* kPoly = "Ulvo2.POG2PolyOctaver";
    /// Of the first `levels` parameters only this one is up.
    static Values only(int voice, int levels) {
        Values values;
        // Parameters from `levels` on keep their start values, so two levels for BassOctaveEBS
        // leave its tone, parameter 2, alone.
        for (int i = 0; i < levels; ++i) values.emplace_back(i, i == voice ? 1.0f : 0.0f);
        return values;
    }
};

TEST_F(Octaves, everyVoiceIsInTuneAndInTime) {
    constexpr struct {
        const char* key;
        int voice, levels;
        float semitones, withinMs;
    } kVoices[] = {
        {"Octave", 0, 3, -24, 15},
        {"Octave", 2, 3, -12, 15},
        {"BassOctaveEBS", 1, 2, -12, 15},
        {"Ulvo2.BassOctaver", 2, 3, -12, 45},
        {"Ulvo2.Octaver", 0, 3, 0, 1},
        {"Ulvo2.Octaver", 1, 3, -12, 45},
        {"Ulvo2.Octaver", 2, 3, 12, 55},
        {kPoly, 0, 5, 0, 1},
        {kPoly, 1, 5, -24, 60},
        {kPoly, 2, 5, -12, 45},
        {kPoly, 3, 5, 12, 55},
        {kPoly, 4, 5, 24, 100},
    };
    for (const auto& [key, voice, levels, semitones, withinMs] : kVoices) {
        for (const float rate : kRates) {
            SCOPED_TRACE(testing::Message() << key << ", voice " << voice << " at " << rate);
            g_sampleRate = rate;
            const Sound out = play(key, only(voice, levels), sine(330.0f, 0.8f));
            const double hz = shifted(330.0, semitones);
            EXPECT_NEAR(centsFrom(part(out, 0.3f, 0.8f), hz, rate), 0.0f, 1.0f);
            // A voice can be in tune and yet nearly gone; 0.02 is a tenth of the sine's peak.
            EXPECT_GT(toneLevel(part(out, 0.3f, 0.8f), hz, rate), 0.02f);
            EXPECT_LT(onsetMs(out), withinMs);
        }
    }
}

TEST_F(Octaves, areAsLoudAsTheNotesThatWerePlayed) {
    const std::vector<int> scale{0, 2, 4, 5, 7, 9, 11, 12, 17, 16, 14, 12, 24, 21, 19, 12};
    struct Case {
        const char* key;
        Values values;
        // Seconds by which the output window trails the input window, to make up for the latency
        // of the voice.
        float lateBy;
        float trimDb = 0.0f;
    };
    std::vector<Case> cases{
        {"Ulvo2.Octaver", only(1, 3), 0.03f},
        {"Ulvo2.Octaver", only(2, 3), 0.035f},
        {"Ulvo2.BassOctaver", {{0, 0.0f}, {1, 0.0f}, {2, 1.0f}}, 0.03f},
        {kPoly, only(1, 5), 0.04f},
        {kPoly, only(2, 5), 0.03f},
        {kPoly, only(3, 5), 0.035f},
    };
    // All that are offered, as they are picked.
    for (const char* key : {"Octave", "BassOctaveEBS", "Ulvo2.BassOctaver", "Ulvo2.Octaver", kPoly,
                            "Ulvo2.DelayHarmonizer", "Ulvo2.DigitechWhammy", "Whammy"}) {
        const EffectEntry& entry = *findEffect(key);
        const Values values = startValues(entry.create()->parameterRows());
        cases.push_back({key, values, 0.015f, entry.startDb});
    }
    // Sums energy without dividing by the length, which is fair only because both windows last one
    // note. The 0.0 makes the sum run in double.
    const auto levelDb = [](std::span<const float> sound) {
        return 10.0 *
               std::log10(std::inner_product(sound.begin(), sound.end(), sound.begin(), 0.0));
    };
    for (const float seconds : {0.4f, 0.15f}) {
        const Sound in = melody(scale, seconds);
        for (const auto& [key, values, late, trimDb] : cases) {
            const Sound out = play(key, values, in);
            for (std::size_t i = 0; i < scale.size(); ++i) {
                // melody() leaves one empty slot at the end, so the delayed window of the last
                // note stays inside the sound.
                const float from = seconds * i, to = from + seconds;
                EXPECT_NEAR(levelDb(part(out, from + late, to + late)) + trimDb,
                            levelDb(part(in, from, to)), 3.0)
                    << key << ", note " << i << " of " << seconds << " s, late by " << late;
            }
        }
    }
}

TEST_F(Octaves, highsThatTheSecondOctaveCantHoldDontFoldBack) {
    for (const float rate : kRates) {
        g_sampleRate = rate;
        const float hz = 0.24f * rate;  // four times as fast, it would be heard at 0.04 of the rate
        // At 44100 Hz the sine lies at 10584 Hz and two octaves up at 42336 Hz, which would fold
        // to 1764 Hz. The limit of 0.005 is 32 dB under the input's peak of 0.2.
        const Sound out = play(kPoly, only(4, 5), sine(hz, 0.5f));
        EXPECT_LT(peakOf(part(out, 0.2f, 0.5f)), 0.005f) << rate;
    }
}

TEST_F(Octaves, keepAllNotesOfAChord) {
    constexpr float kChord[] = {261.63f, 329.63f, 392.0f};
    Sound in(framesOf(1.5f));
    for (const float hz : kChord)
        std::ranges::transform(in, sine(hz, 1.5f), in.begin(), std::plus());
    for (const auto& [voice, ratio] : {std::pair{1, 0.5}, {2, 2.0}}) {
        // None of the shifted tones falls on a note of the chord, so leftover input can't pass for
        // a voice: an octave down gives about 131, 165 and 196 Hz.
        const Sound out = play("Ulvo2.Octaver", only(voice, 3), in);
        for (const float hz : kChord) {
            EXPECT_GT(toneLevel(part(out, 0.5f, 1.5f), ratio * hz, 44100.0), 0.03f) << ratio * hz;
        }
    }
}

TEST_F(Octaves, bassPedalsMiddleToneIsFlat) {
    const Sound in = sine(110.0f, 0.5f);
    EXPECT_NEAR(peakOf(part(play("BassOctaveEBS", {{0, 0}, {1, 0}, {2, 0.5f}}, in), 0.3f, 0.5f)),
                0.2f * 0.7f * 0.7f, 0.002f);  // two low-passes at their corner
}

TEST_F(Octaves, bassPedalsToneIsLowBelowTheMiddleAndHighAboveIt) {
    const Sound in = sine(110.0f, 0.3f);
    const auto withTone = [&](float tone) { return play("BassOctaveEBS", {{2, tone}}, in); };
    // Exact equality shows that the tone works as a switch with three positions: 0.4 already acts
    // as 0, and 0.505 as 1.
    EXPECT_TRUE(withTone(0.4f) == withTone(0.0f));
    EXPECT_TRUE(withTone(0.505f) == withTone(1.0f));
    EXPECT_GT(peakOf(withTone(0.0f)), 1.5f * peakOf(withTone(0.5f)));
}

TEST_F(Octaves, attackSwellsInAndVoicesComeBackFromRest) {
    const Sound in = sine(330.0f, 2.0f);
    Values values = only(3, 5);
    // Voice 3 sounds an octave up, so 330 Hz has to return as 660 Hz after its level was 0 from
    // 0.2 to 1.0 s.
    const Sound back = play(kPoly, values, in, {{0.2f, 3, 0.0f}, {1.0f, 3, 1.0f}});
    EXPECT_LT(peakOf(part(back, 0.5f, 1.0f)), 1e-5f);
    EXPECT_GT(toneLevel(part(back, 1.2f, 2.0f), 660.0, 44100.0), 0.05f);
    values.emplace_back(7, 0.7f);
    const Sound slow = play(kPoly, values, in);
    EXPECT_LT(peakOf(part(slow, 0.0f, 0.15f)), 0.25f * peakOf(part(slow, 1.5f, 2.0f)));
}

}  // namespace
