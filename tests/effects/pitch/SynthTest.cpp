/*
 * Checks a guitar synth and its oscillator. The effect is played with its dry sound off, so that
 * the synth voice is measured alone: its pitch after leaps, its gate and its end in three modes.
 * The oscillator is then driven directly with 50 Hz at a rate of 50000 Hz, where a period is
 * exactly 1000 frames and expected values follow from the frame number.
 */
#include "effects/pitch/PitchFixture.h"
#include "effects/pitch/synth/SynthOscillator.h"
#include "effects/registry.h"

namespace {

constexpr char kKey[] = "Ulvo2.GuitarSynth";
enum { Dry = 2, Wave = 4, Mode, Pan = 13 };

class Synth : public PitchFixture {
protected:
    /// Of a sine, from the first and the last time that it rises through 0.
    static double hzOf(std::span<const float> sound) {
        std::vector<double> rises;
        for (std::size_t i = 1; i < sound.size(); ++i) {
            if (sound[i - 1] < 0.0f && sound[i] >= 0.0f) {
                // Places the crossing between two samples on a straight line: from -0.1 to 0.3 it
                // lies 0.75 of a frame before i. The divisor can't be 0, as one sample is negative
                // and the other isn't.
                rises.push_back(static_cast<double>(i) - sound[i] / (sound[i] - sound[i - 1]));
            }
        }
        if (rises.size() < 2) return 0.0;
        return g_sampleRate * static_cast<double>(rises.size() - 1) / (rises.back() - rises[0]);
    }
};

TEST_F(Synth, followsLeapsOverTheWholeNeck) {
    const std::vector<int> notes{0, 44, 1, 24, 3, 36, 7, 19, 12, 0, 31};
    for (const auto& [rate, peak] :
         {std::pair{32000.0f, 0.3f}, {44100.0f, 0.1f}, {48000.0f, 0.3f}}) {
        g_sampleRate = rate;
        const Sound out = play(kKey, {{Dry, 0.0f}}, melody(notes, 0.7f, peak));
        for (int i = 0; i < std::ssize(notes); ++i) {
            SCOPED_TRACE(testing::Message() << "note " << notes[i] << " at " << rate);
            const float from = 0.7f * static_cast<float>(i);
            const double hz = shifted(82.407, notes[i]);
            EXPECT_NEAR(1200.0 * std::log2(hzOf(part(out, from + 0.58f, from + 0.68f)) / hz), 0, 1);
            const double before = i > 0 ? shifted(82.407, notes[i - 1]) : 0.0;
            // The share of the leap that is done about 0.1 s into the note, for leaps up and down
            // alike. From 82.4 Hz to 1046.5 Hz, 0.5 is reached at 564.5 Hz. The window of 26 ms
            // spans two periods of the lowest note, enough for the two crossings that hzOf needs.
            const double way =
                (hzOf(part(out, from + 0.088f, from + 0.114f)) - before) / (hz - before);
            // The first note has nothing to glide from, so it must be there at once.
            EXPECT_GT(way, i > 0 ? 0.5 : 0.99);
        }
    }
}

TEST_F(Synth, isSilentUnderItsGateAndEndsWithTheNoteInEveryMode) {
    const Sound faint = sineTone(220.0f, 0.6f, 44100.0f, 0.006f);
    EXPECT_EQ(peakOf(play(kKey, {{Dry, 0.0f}, {Wave, 0.4f}}, faint)), 0.0f);
    Sound note = sine(220.0f, 1.0f);
    note.resize(framesOf(4.0f));
    // The middle mode plays a frequency of its own, 606.6 Hz as in the texts below, and not the
    // 220 Hz of the note.
    for (const auto& [mode, hz] : {std::pair{0.3f, 220.0}, {0.6f, 606.6}, {1.0f, 220.0}}) {
        SCOPED_TRACE(mode);
        EXPECT_EQ(peakOf(play(kKey, {{Dry, 0.0f}, {Mode, mode}}, faint)), 0.0f);
        const Sound out = play(kKey, {{Dry, 0.0f}, {Mode, mode}, {Pan, 0.0f}}, note);
        EXPECT_GT(toneLevel(part(out, 0.5f, 1.0f), hz, 44100.0), 0.1f);
        EXPECT_LT(peakOf(part(out, 3.5f, 4.0f)), 1e-4f);
    }
    const Sound even = play(kKey, {{Dry, 0.0f}, {Mode, 0.3f}, {Pan, 0.0f}}, note);
    EXPECT_NEAR(toneLevel(part(even, 0.5f, 1.0f), 220.0, 44100.0), 0.5f * 0.5f * 0.7071f, 0.002f);
    // play() returns only the first channel, so the pan at its other end leaves silence.
    EXPECT_LT(peakOf(play(kKey, {{Dry, 0.0f}, {Mode, 0.3f}, {Pan, 1.0f}}, note)), 1e-6f);
}

TEST_F(Synth, namesItsValues) {
    constexpr const wchar_t* kTexts[] = {
        L"atk 190.0 ms", L"rls 167.0 ms", L"dry 50.0",       L"wet 50.0",
        L"Sine",         L"ENV + PITCH",  L"freq 606.6",     L"shift 0.0",
        L"detune 0.0",   L"duty 0.5",     L"filter 15997.2", L"filterQ 0.8",
        L"voiceLV 0.5",  L"pan 0.5",      L"Sine",           L"ENV + PITCH"};
    const auto fx = createEffect(kKey);
    for (int i = 0; i < std::ssize(kTexts); ++i) EXPECT_EQ(fx->getParameterText(i), kTexts[i]);
    for (const auto& [value, name] : {std::pair{0.2f, L"Triangle"},
                                      {0.4f, L"Square"},
                                      {0.5f, L"White Noise"},
                                      {0.7f, L"Pink Noise"},
                                      {1.0f, L"Random Level"}}) {
        fx->setParameter(Wave, value);
        EXPECT_EQ(fx->getParameterText(Wave), name);
    }
}

TEST(SynthOscillator, drawsItsWaves) {
    using enum SynthOscillator::Wave;
    constexpr std::size_t kPeriod = 1000;
    constexpr std::size_t kFrames[] = {10, 250, 510, 900};
    // A rounded corner is 0.2 high, and a frame climbs 0.008 of it.
    // clang-format off
    constexpr std::pair<int, std::array<float, 4>> kCases[] = {
        {Sine,          { 0.063f,  1.0f,   -0.063f, -0.588f}},
        {Cosine,        { 0.998f,  0.0f,   -0.998f,  0.809f}},
        {Triangle,      {-0.96f,   0.0f,    0.96f,  -0.6f}},
        {Square,        {-1.0f,   -1.0f,    1.0f,    1.0f}},
        {RoundedSquare, { 0.912f, -1.0f,   -0.912f,  1.0f}},
        {SawUp,         {-0.978f, -0.444f,  0.133f,  1.0f}},
        {SawDown,       {-0.8f,    0.667f,  0.089f, -0.778f}},
        {10,            { 0.063f,  1.0f,   -0.063f, -0.588f}},
    };
    // clang-format on
    for (const auto& [wave, expected] : kCases) {
        SynthOscillator oscillator(1);
        oscillator.setSampleRate(50000.0f);
        oscillator.setWaveType(wave);
        oscillator.setFrequency(50.0f);
        oscillator.setAmplitude(1.0f);
        EXPECT_EQ(oscillator.getDuty(), 0.5f);
        std::vector<float> sound(3 * kPeriod);
        oscillator.process(sound);
        for (std::size_t i = 0; i < expected.size(); ++i) {
            // Reads the third period. At frame 10 the sine is sin(2π * 10 / 1000) = 0.063 and the
            // triangle -1 + 4 * 10 / 1000 = -0.96. Wave type 10 is expected to give the values of
            // the sine.
            EXPECT_NEAR(sound[2 * kPeriod + kFrames[i]], expected[i], 0.01f)
                << "wave " << wave << ", frame " << kFrames[i];
        }
    }
}

TEST(SynthOscillator, fadesToANewWave) {
    using enum SynthOscillator::Wave;
    SynthOscillator oscillator(1);
    oscillator.setSampleRate(50000.0f);
    oscillator.setFrequency(50.0f);
    oscillator.setAmplitude(1.0f);
    std::vector<float> sound(3000);
    const auto play = [&](int wave, std::size_t from, std::size_t to) {
        oscillator.setWaveType(wave);
        for (; from < to; from += 50) oscillator.process(std::span(sound).subspan(from, 50));
    };
    play(Sine, 0, 1250);  // to its top, where the triangle passes 0
    play(Triangle, 1250, 3000);
    for (std::size_t i = 1; i < sound.size(); ++i) {
        // The sine alone moves by at most 2π / 1000 = 0.0063 a frame and the triangle by 0.004,
        // while a hard switch at frame 1250 would jump by 1.
        ASSERT_NEAR(sound[i], sound[i - 1], 0.02f) << "frame " << i;
    }
    // One period after the switch the triangle is again a quarter into its cycle, where it is 0
    // and the old sine would be 1.
    EXPECT_NEAR(sound[2250], 0.0f, 0.01f);
}

}  // namespace
