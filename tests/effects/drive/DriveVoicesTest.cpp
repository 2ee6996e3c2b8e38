// The drive pedals that are voiced by ear: each is a sound of its own, at a level that fits.

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <valarray>

#include "core/threads/FlushDenormals.h"
#include "dsp/fft/RealFft.h"
#include "dsp/math/gain.h"
#include "dsp/sampleRate.h"
#include "effects/families.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "measure/tone.h"
#include "support/sanitized.h"

namespace {

constexpr float kRate = 44100.0f;
// Times the test guitar, whose peaks are at -10 dBFS.
constexpr float kHard = 3.0f, kUsual = 1.0f, kSoft = 0.25f;

// clang-format off
constexpr std::string_view kVoices[] = {
    "Ulvo2.FulltoneOCD", "Ulvo2.HarmonixBigMuff", "Ulvo2.KlonCentaur", "Ulvo2.TrebleBooster",
    "TrebleBooster", "Ulvo2.Booster", "Ulvo2.SparkBooster", "OverdriveBrannt", "Ulvo2.MorningGloryV4",
    "Ulvo2.Distortion", "VANTLE.DsOne", "Ulvo2.DsOne", "DistortionOrrel", "Ulvo2.PSA1", "GuitarMuff",
    "BassBigMuff", "MaestroBassmaster", "VANTLE.Octavia", "VANTLE.Axis", "VANTLE.Spitfire",
    "VANTLE.Voodoo1", "VANTLE.VoodooAxe", "VANTLE.VoodooBlues",
};
// clang-format on

std::vector<float> guitar(float fromSeconds, float toSeconds, float strength) {
    // The recording is made once, on the first call, and each call copies its piece from it. Both
    // times must lie within the recording; they aren't checked.
    static const std::vector<float> whole = testGuitar(kRate);
    std::vector<float> part(whole.begin() + static_cast<int>(fromSeconds * kRate),
                            whole.begin() + static_cast<int>(toSeconds * kRate));
    for (float& sample : part) sample *= strength;
    return part;
}

std::vector<float> through(std::string_view key, const std::vector<float>& sound, int control = -1,
                           float value = 0.0f) {
    // A new player on each call, so sounds can be compared without one leaving traces in the next.
    // Without a control the index -1 is passed on as it is, and callers count on that leaving the
    // pedal at its defaults.
    FxPlayer player(key);
    player.fx().setParameter(control, value);
    player.settle();
    return player.play({sound}, 256)[0];
}

double powerDb(const std::vector<float>& sound) {
    // The sum of the squares, not their mean, so two results can be compared only for sounds of
    // equal length. Starting from 1e-20 gives silence a finite -200 dB.
    return 10.0 * std::log10(std::inner_product(sound.begin(), sound.end(), sound.begin(), 1e-20));
}

/// In dB, from 80 Hz to 8 kHz.
std::valarray<double> thirdOctaves(const std::vector<float>& sound) {
    constexpr int kLog2 = 13, kSize = 1 << kLog2;
    const auto area = FftWorkPool::get(kLog2);
    // A valarray takes the value first and the count second, the other way round from a vector:
    // power is 4096 times 1e-20, which keeps the logarithm at the end finite. The others start as
    // zeros.
    std::valarray<double> window(kSize), bins(kSize), power(1e-20, kSize / 2), bands(21);
    for (int i = 0; i < kSize; ++i) window[i] = 1.0 - std::cos(2.0 * std::numbers::pi * i / kSize);
    // Blocks of 8192 frames that overlap by half, which evens out the window's fading at their
    // edges. What is left at the end and doesn't fill a block is dropped.
    for (std::size_t at = 0; at + kSize <= sound.size(); at += kSize / 2) {
        for (int i = 0; i < kSize; ++i) bins[i] = window[i] * sound[at + i];
        RealFft::transform(*area, 1, &bins[0]);
        // After the transform, elements 2k and 2k + 1 belong to bin k, and the sum of their
        // squares is its power. The first pair is left out.
        for (int i = 2; i < kSize; ++i) power[i / 2] += bins[i] * bins[i];
    }
    for (int bin = 1; bin < kSize / 2; ++bin) {
        // Band 11 is centred on 1 kHz, with three bands to the octave. Bin 186 is at 1001 Hz and
        // gives 11; bin 1, at 5.4 Hz, gives -12 and is dropped, and so is what lies above band 20,
        // which is centred on 8 kHz.
        const long band = 11 + std::lround(3.0 * std::log2(bin * kRate / kSize / 1000.0));
        if (band >= 0 && band < 21) bands[band] += power[bin];
    }
    return 10.0 * std::log10(bands);
}

// Sets the rate for each test and flushes denormals for as long as the test lives. A skip in
// SetUp() also keeps the test's body from running.
class DriveVoices : public testing::Test {
    void SetUp() override {
        if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
        g_sampleRate = kRate;
    }
    const FlushDenormals m_flush;
};

TEST_F(DriveVoices, areUnlikeAnyOtherPedalAndNoShock) {
    // Three times is 9.5 dB more, which takes the peaks to about -0.5 dBFS, still short of full
    // scale; a quarter brings them down to about -22 dBFS.
    for (const float strength : {kHard, kUsual, kSoft}) {
        const std::vector<float> dry = guitar(0.0f, 22.0f, strength);
        std::map<std::string_view, std::valarray<double>> spectra;
        for (const EffectEntry& entry : driveEffects()) {
            if (!entry.offered) continue;
            const std::vector<float> heard = through(entry.key, dry);
            // Stored before the level check can skip the rest, because the comparison further down
            // needs the spectra of all offered drive pedals, not just of the voiced ones.
            spectra.emplace(entry.key, thirdOctaves(heard));
            // What sustains a note can't help lifting a soft one further.
            if (strength == kSoft || std::ranges::count(kVoices, entry.key) == 0) continue;
            // From 0 to 12 dB louder than the dry guitar. A voiced pedal may not make it quieter.
            EXPECT_NEAR(powerDb(heard) - powerDb(dry), 6.0, 6.0) << entry.key << ", " << strength;
        }
        for (const std::string_view key : kVoices) {
            for (const auto& [other, spectrum] : spectra) {
                // The booster is let off as the first of a pair but still turns up as the second,
                // so the other voices must differ from it. Only its likeness to pedals outside
                // kVoices goes unchecked.
                if (other == key || key == "Ulvo2.Booster") continue;
                // at() throws for a missing key, so a voice that isn't offered fails here. The
                // type is spelled out because auto would keep an unevaluated valarray expression.
                std::valarray<double> apart = spectra.at(key) - spectrum;
                // Without the mean over the 21 bands, loudness doesn't count: a pedal that is
                // merely 6 dB louder throughout comes out as 0. What remains must differ by more
                // than 1 dB RMS.
                apart -= apart.sum() / 21;
                EXPECT_GT(std::sqrt((apart * apart).sum() / 21), 1.0)
                    << key << " and " << other << ", " << strength;
            }
        }
    }
}

/// How much a control that is turned up does of what its label says, in dB.
double promisedDb(std::string_view label, const std::valarray<double>& rise) {
    // Bands 1, 10 and 18 are centred near 99 Hz, 794 Hz and 5 kHz. Tone controls are judged by the
    // difference of two of them, so a change in overall level cancels out.
    const double lows = rise[1], middle = rise[10], highs = rise[18];
    if (label == "Tone" || label == "Treble" || label == "High" || label == "Crunch") {
        return highs - lows;
    }
    if (label == "Bass" || label == "Low" || label == "Buzz" || label == "Bright Cut") {
        return lows - highs;
    }
    if (label == "Middle" || label == "Punch" || label == "Voice") return middle - lows;
    // A label not named above only has to raise some band, which fits controls for gain or level.
    // A new tone control with another label would land here and be judged too mildly.
    return rise.max();
}

TEST_F(DriveVoices, haveControlsThatDoWhatTheirLabelsSay) {
    for (const float strength : {kHard, kUsual, kSoft}) {
        const std::vector<float> dry = guitar(14.0f, 17.5f, strength);
        for (const std::string_view key : kVoices) {
            const auto rows = createEffect(key)->parameterRows();
            // The row number serves as the parameter index too. Each control is played at 1 and at
            // 0 with the others at their defaults, so switches are tested in the same way as
            // knobs.
            for (int i = 0; i < std::ssize(rows); ++i) {
                // Spelled out as a valarray so that the difference is worked out at once. With
                // auto it could still refer to the two spectra, which are gone after this
                // statement.
                const std::valarray<double> rise = thirdOctaves(through(key, dry, i, 1.0f)) -
                                                   thirdOctaves(through(key, dry, i, 0.0f));
                EXPECT_GT(promisedDb(rows[i].label, rise), 2.0)
                    << key << ", " << rows[i].label << ", " << strength;
            }
        }
    }
}

TEST_F(DriveVoices, leaveNoOffset) {
    std::vector<float> sound = sineTone(441.0f, 1.0f, kRate, 3.0f);
    // One second of tone, then one second of silence. At three times full scale the tone drives
    // the clippers hard, which is where lopsided ones build up an offset.
    sound.resize(2 * 44100);
    for (const std::string_view key : kVoices) {
        const std::vector<float> heard = through(key, sound);
        // A period of 441 Hz is exactly 100 frames, so 10000 frames hold 100 whole periods. The
        // tone and its overtones average to nothing, and what is left is the offset.
        EXPECT_NEAR(std::accumulate(&heard[30000], &heard[40000], 0.0) / 10000, 0.0, 1e-4) << key;
        EXPECT_NEAR(heard.back(), 0.0f, 1e-6f) << key;
    }
}

TEST_F(DriveVoices, theRectifiedOctaveIsStrongerThanTheNote) {
    for (const float strength : {kHard, kUsual, kSoft}) {
        // Start times of single notes in the test guitar, with their pitches. Rectifying a sine
        // leaves only even multiples of its frequency, so the octave should outweigh the note
        // itself, at each of the three strengths.
        for (const auto& [seconds, hz] : {std::pair{0.2f, 82.41},
                                          {1.5f, 110.0},
                                          {2.7f, 196.0},
                                          {3.9f, 329.63},
                                          {6.4f, 880.0}}) {
            const auto heard = through("VANTLE.Octavia", guitar(seconds, seconds + 0.4f, strength));
            EXPECT_GT(toneLevel(heard, 2.0 * hz, kRate), toneLevel(heard, hz, kRate)) << hz;
        }
    }
}

TEST_F(DriveVoices, forBassesKeepTheLowE) {
    for (const char* key : {"BassBigMuff", "MaestroBassmaster"}) {
        for (const float amplitude : {0.3f, 0.08f}) {
            const auto heard = through(key, sineTone(41.2f, 1.0f, kRate, amplitude));
            // Level out against level in, at 41.2 Hz alone, so added overtones can't make up for a
            // lost fundamental. Between half and double is allowed, for a loud note and a soft
            // one.
            EXPECT_NEAR(gainToDb(toneLevel(heard, 41.2, kRate) / amplitude), 0.0f, 6.0f) << key;
        }
    }
}

}  // namespace
