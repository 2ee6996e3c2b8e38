/*
 * Plays plucked scales and sines through a four-voice harmonizer and checks its pitch, octave
 * changes, tap times and texts. The level and interval of a voice are addressed as a base number
 * plus 3 per voice, so voice 1 has its level at 11 and its interval at 12. In the scale test the
 * expected pitches come from a scale that the test builds itself, not from the effect.
 */
#include "effects/pitch/PitchFixture.h"
#include "effects/registry.h"

namespace {

constexpr char kKey[] = "Ulvo2.DelayHarmonizer";
enum { Sync, Time, Swing, Feedback, Mix, Scale, Key, Level = 8, Interval };

using Harmonizer = PitchFixture;

TEST_F(Harmonizer, followsScalesFromTheLowEUpwards) {
    constexpr std::array kMajor = {2, 2, 1, 2, 2, 2, 1}, kMinor = {2, 1, 2, 2, 1, 2, 2};
    constexpr struct {
        float rate;
        bool isMinor;
        int interval, voice;
    } kCases[] = {{44100, false, 3, 0}, {32000, true, -3, 0}, {48000, true, 6, 1}};
    for (const auto& [rate, isMinor, interval, voice] : kCases) {
        g_sampleRate = rate;
        std::vector<int> scale{-12};  // in E, from an octave below the guitar
        const std::array steps = isMinor ? kMinor : kMajor;
        // Index 7 is the open low E at 0, since -12 plus one octave of steps is 0. The 41 entries
        // reach far enough past the last note played, index 31, for the five steps of the widest
        // interval.
        for (int i = 0; i < 40; ++i) scale.push_back(scale[i] + steps[i % 7]);
        const std::vector<int> notes(scale.begin() + 7, scale.begin() + 32);
        const Sound out =
            play(kKey,
                 {{Mix, 1.0f},
                  {Key, 0.004f},
                  {Scale, isMinor},
                  {Level, 0.0f},
                  {Level + 3 * voice, 1.0f},
                  {Interval + 3 * voice, 0.5f + 0.05f * static_cast<float>(interval)}},
                 melody(notes, 0.4f));
        for (int i = 0; i < std::ssize(notes); ++i) {
            // Intervals count the note itself, so a third is two steps: on the first note,
            // interval 3 reads scale[9], 4 semitones up in major, and -3 reads scale[5].
            const int harmony = scale[7 + i + interval - (interval > 0 ? 1 : -1)];
            // A partial of a low note tells its pitch in a short time.
            const double hz = shifted(82.41, harmony) * (harmony < 12 ? 3.0 : 1.0);
            EXPECT_NEAR(centsFrom(part(out, 0.4f * i + 0.15f, 0.4f * i + 0.3f), hz, rate), 0, 15)
                << "note " << notes[i] << ", interval " << interval;
        }
    }
}

TEST_F(Harmonizer, keepsItsShiftOutsideTheKey) {
    // E takes G in C major; F sharp keeps the minor third, also an octave higher.
    const Sound out = play(kKey, {{Mix, 1.0f}, {10, 1.0f}}, melody({24, 26}, 0.4f));
    EXPECT_NEAR(centsFrom(part(out, 0.55f, 0.75f), shifted(82.41, 26 + 15), 44100.0), 0, 15);
}

TEST_F(Harmonizer, anotherOctaveMakesNoClick) {
    constexpr int kOctave = Interval + 1;
    const Sound out = play(kKey, {{Mix, 1.0f}}, sine(329.6f, 1.2f),
                           {{0.4f, kOctave, 1.0f}, {0.5f, kOctave, 0.0f}, {0.6f, kOctave, 1.0f}});
    EXPECT_LT(sharpestBend(part(out, 0.4f, 0.8f)), 2.5f * sharpestBend(part(out, 0.8f, 1.2f)));
}

TEST_F(Harmonizer, tapsLieAtQuartersOfTheTime) {
    g_sampleRate = 32000.0f;
    const Sound in = sine(440.0f, 1.2f);
    const auto onsetOf = [&](int voice, Values values) {
        // For voice 0 both level entries name parameter 8, so the 1 must come last to win.
        values.insert(values.end(),
                      {{Mix, 1.0f}, {Interval, 0.5f}, {Level, 0.0f}, {Level + 3 * voice, 1.0f}});
        return onsetMs(play(kKey, values, in));
    };
    // What remains of this onset after 0.25 ms for the tap itself counts as latency, which the
    // taps below share.
    const float lag = onsetOf(0, {}) - 0.25f;
    EXPECT_LT(lag, 30.0f);
    // A quarter note at 60 BPM; the swing moves the first and the third tap by half a step.
    constexpr float kTapsMs[] = {374.9f, 500.0f, 874.9f, 1000.0f};
    for (int voice = 0; voice < 4; ++voice) {
        EXPECT_NEAR(onsetOf(voice, {{Sync, 1}, {Time, 0.56f}, {Swing, 0.006f}}) - lag,
                    kTapsMs[voice], 1.0f);
    }
}

TEST_F(Harmonizer, textsFollowScaleAndSync) {
    const auto fx = createEffect(kKey);
    fx->setParameter(Time, 0.5f);
    fx->setParameter(Key, 0.005f);
    EXPECT_EQ(fx->getParameterText(Time), L"703 ms");
    EXPECT_EQ(fx->getParameterText(Interval), L"+3");
    fx->setParameter(Sync, 1.0f);
    fx->setParameter(Scale, 1.0f);
    EXPECT_EQ(fx->getParameterText(Time), L"1/8d");
    EXPECT_EQ(fx->getParameterText(Key), L"F Min");
    // A value passed in is named without being set; 0.012 reads as C major although the scale is
    // on minor.
    EXPECT_EQ(fx->getParameterText(Key, 0.012f), L"C Maj");
}

}  // namespace
