// The drive pedals that are modelled number by number, and what their switches and octaves do.

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <sstream>

#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "dsp/resampling/FiltAliasing.h"
#include "dsp/sampleRate.h"
#include "effects/circuitReference.h"
#include "effects/families.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "measure/tone.h"

namespace {

constexpr float kRate = 44100.0f;

// Knob values go to parameters 0, 1, 2 and so on by position. A list shorter than the pedal's
// controls leaves the remaining ones as the effect was created, so an empty list means a pedal at
// its defaults.
struct Setting {
    const char* key;
    std::vector<float> knobs;  // from the first on
};

// The knobs go in before settle(), so the player handed back has had time to arrive at them. The
// index in the list is the parameter index; a list that leaves out a knob in the middle would
// shift the ones behind it.
FxPlayer settled(const Setting& setting) {
    FxPlayer player(setting.key);
    for (int i = 0; i < std::ssize(setting.knobs); ++i) {
        player.fx().setParameter(i, setting.knobs[i]);
    }
    player.settle();
    return player;
}

// clang-format off
const Setting kModelled[] = {
    {"Ulvo2.MoonShineV2", {0.03, 0.2, 0.3, 0.1, 0}},
    {"Ulvo2.MoonShineV2", {0.6, 0.8, 0.7, 0.2, 0}},
    {"Ulvo2.MoonShineV2", {0.95, 0.97, 0.46, 0.6, 0.5}},
    {"Ulvo2.Crayon", {0.25, 0.1, 0.499, 0, 1}},
    {"Ulvo2.Crayon", {0.7, 0.4, 0.5, 0.5, 0}},
    {"Ulvo2.Crayon", {0.95, 0.9, 0.9, 1, 0.5}},
    {"Ulvo2.Crayon", {0.45, 0.12, 0.2, 1, 1}},
    {"Ulvo2.AngryCharlieV3", {0.1, 0.05, 0.1, 0.05, 0.3}},
    {"Ulvo2.AngryCharlieV3", {0.3, 0.1, 0.7, 0.15, 0.8}},
    {"Ulvo2.AngryCharlieV3", {0.6, 0.3, 0.3, 0.3, 0.5}},
    {"Ulvo2.AngryCharlieV3", {0.7, 0.7, 0.5, 0.85, 0.5}},
    {"Ulvo2.AngryCharlieV3", {0.85, 0.95, 0.9, 0.7, 0.5}},
    {"Ulvo2.AngryCharlieV3", {1, 0.9, 1, 0.97, 0.5}},
    {"Ulvo2.SuperBoltV2", {0.2, 0.1, 0.2, 0.5}},
    {"Ulvo2.SuperBoltV2", {0.42, 0.4, 0.5, 1}},
    {"Ulvo2.SuperBoltV2", {0.7, 0.7, 0.8, 0}},
    {"Ulvo2.SuperBoltV2", {0.95, 0.95, 0.6, 1}},
    {"VANTLE.ShredMaster", {0.8, 0.2, 0.9, 0.7, 0.4}},
    {"Ulvo2.FuzzFactory", {0.8, 0.3, 0.2, 0.7, 0}},
    {"Ulvo2.FuzzFactory", {0.4, 0.9, 0.9, 1, 0}},
    {"Ulvo2.FuzzModeler", {1, 0, 0.3, 0.3, 0,   1, 0.2, 0.9, 0.3, 0.8, 0.6, 0.8, 0.5}},
    {"Ulvo2.FuzzModeler", {0, 1, 0.7, 0.3, 0.1, 1, 0.7, 0.1, 0.6, 0.3, 0.2, 1,   0.5}},
    {"Ulvo2.FuzzModeler", {1, 0, 0.8, 0.8, 0.2, 1, 0.5, 0.5, 0.5, 0.5, 0.5, 0.3, 0.9}},
    {"Ulvo2.FuzzModeler", {0, 0, 0.2, 0.8, 0.3, 1, 0.5, 0.5, 0.5, 0.5, 0.5, 1,   0.5}},
    {"Ulvo2.FuzzModeler", {1, 0, 0.6, 1,   0.4, 1, 0.5, 0.5, 0.5, 0.5, 0.5, 1,   0.5}},
    {"Ulvo2.FuzzModeler", {1, 0, 0.6, 0.5, 0.7, 1, 0.5, 0.5, 0.5, 0.5, 0.5, 1,   0.5}},
    {"Ulvo2.FuzzModeler", {1, 0, 0.6, 0.5, 0.3, 0, 0.9, 0.5, 0.5, 0.5, 0.5, 0.7, 0.5}},
};
// clang-format on

TEST(DriveModels, followTheirFormulas) {
    // The global rate is set before the guitar is made and before settled() builds its players.
    // The loop ends on 44100, which is what it leaves behind for tests that run later in the same
    // process.
    for (const float rate : {32000.0f, kRate}) {
        g_sampleRate = rate;
        const std::vector<float> guitar = testGuitar(rate);
        // 8192 frames of a chord, from 14.5 s on: frame 464000 at 32 kHz and frame 639450 at 44.1
        // kHz. The excerpt lasts 256 ms at the lower rate and 186 ms at the higher.
        const auto chord = guitar.begin() + static_cast<int>(14.5f * rate);
        const std::vector<float> sound(chord, chord + 8192);
        std::ostringstream lines;
        // Nine significant digits are enough to bring a float back unchanged, so the script
        // computes with the same knob values as the pedal. 0.2f is written as 0.200000003.
        lines.precision(9);
        // The text for the script has one line of filter taps, then one line per setting with key,
        // rate and knobs, such as "Ulvo2.SuperBoltV2 44100 0.200000003 0.100000001 0.200000003
        // 0.5". The line break comes before a setting and not after it, so the text doesn't end in
        // an empty line.
        lines << "taps";
        const FiltAliasing antiAlias;
        for (const float tap : antiAlias.taps()) lines << ' ' << tap;
        for (const auto& [key, knobs] : kModelled) {
            lines << '\n' << key << ' ' << rate;
            for (const float knob : knobs) lines << ' ' << knob;
        }
        const auto expected = calculate(lines.str(), sound, "drive/models.py");
        // Results are matched to settings by position alone. The loop below runs over the results
        // and indexes kModelled with the same number, so a differing count has to stop the test
        // here.
        ASSERT_EQ(expected.size(), std::size(kModelled));
        for (std::size_t i = 0; i < expected.size(); ++i) {
            // A new player for each setting, so no filter state is carried from one to the next.
            // -70 dB leaves room for an error of about 0.03 % of the signal's amplitude.
            EXPECT_LT(differenceDb(settled(kModelled[i]).play({sound}, 64)[0], expected[i]), -70.0)
                << kModelled[i].key << ", setting " << i << ", at " << rate;
        }
    }
}

// The two forms of getParameterText() are told apart here. With the index alone it describes the
// stored value in the pedal's own words; with a value as well it gives the plain knob scale, ten
// times the value with one decimal, so 0.45 reads 4.5 even where the stored text is "empty".
TEST(DriveModels, tellTheirStoredValuesInWords) {
    struct Case {
        const char* key;
        int control;
        float value;
        const wchar_t* stored;
        const wchar_t* preview;
    };
    for (const auto& [key, control, value, stored, preview] : {
             Case{"Ulvo2.MoonShineV2", 4, 0.5f, L"-", L"5.0"},
             Case{"Ulvo2.Crayon", 3, 0.5f, L"ON", L"5.0"},
             Case{"Ulvo2.Crayon", 4, 0.0f, L"200Hz", L"0.0"},
             Case{"Ulvo2.SuperBoltV2", 3, 0.5f, L"Low", L"5.0"},
             Case{"Ulvo2.FuzzModeler", 3, 0.2f, L"Fuzz 80% Oct 20%", L"2.0"},
             Case{"Ulvo2.FuzzModeler", 4, 0.45f, L"empty", L"4.5"},
             Case{"Ulvo2.FuzzModeler", 7, 0.25f, L"-6.0 dB", L"2.5"},
             Case{"Ulvo2.FuzzModeler", 11, 0.75f, L"Dry 50%  Wet 100%", L"7.5"},
             Case{"Ulvo2.FuzzModeler", 13, 0.1f, L"empty", L"1.0"},
         }) {
        // A new effect for each case, so the text depends on the one control that is set and on
        // the defaults of the others.
        const auto fx = createEffect(key);
        fx->setParameter(control, value);
        EXPECT_EQ(fx->getParameterText(control), stored) << key;
        EXPECT_EQ(fx->getParameterText(control, value), preview) << key;
    }
}

TEST(DriveModels, addAnOctaveThatTheirControlTakesAway) {
    g_sampleRate = kRate;
    // The number beside a setting is the control that, turned to 0, has to take the octave away.
    const std::pair<Setting, int> cases[] = {
        {{"Ulvo2.FuzzFactory", {0.6, 0.6, 0.5, 1, 1}}, 4},
        {{"Ulvo2.FuzzModeler", {1, 0, 0.5, 0.8, 0.4}}, 0},
        {{"Ulvo2.FuzzModeler", {1, 1, 0.5, 0.8, 0.4}}, 0},
    };
    for (const auto& [setting, control] : cases) {
        FxPlayer player = settled(setting);
        // A 220 Hz tone goes in and the level at 440 Hz is measured, one octave up. Of the 26460
        // frames only the last 8192 count, so the start of the tone and the change of the control
        // have passed by then.
        const auto octaveDb = [&] {
            const auto heard = player.play({sineTone(220.0f, 0.6f, kRate, 0.2f)}, 64)[0];
            return gainToDb(toneLevel(std::span(heard).last(8192), 440.0, kRate));
        };
        // Measured before the control is turned, because both measurements use the same player.
        // Taking the octave away must lower 440 Hz by more than 15 dB, a factor of about 5.6.
        const float with = octaveDb();
        player.fx().setParameter(control, 0.0f);
        EXPECT_GT(with, octaveDb() + 15.0f) << setting.key;
    }
}

// A part that is switched out may still hold what it last played. Each case plays loudly with the
// part in, switches it out, plays on, lets the rest die away in silence and then switches it back
// in: what comes out then can only be old sound.
TEST(DriveModels, playNothingOldWhenACircuitOrAnOctaveStartsAgain) {
    g_sampleRate = kRate;
    const FxPlayer::Channels loud{sineTone(220.0f, 0.5f, kRate)};
    const FxPlayer::Channels silence{std::vector<float>(16384)};
    struct Case {
        Setting setting;
        int control;
        float away;
    };
    // The first four cases turn a control to 0. The last three move one control between positions
    // of its range, from 0, 0.1 or 0.2 to 0.4 and back. The control's index must lie within the
    // setting's knobs, since its first value is read from there when it is turned back.
    for (const auto& [setting, control, away] : {
             Case{{"Ulvo2.FuzzFactory", {0.6, 0.6, 0.5, 1, 1}}, 4, 0},
             Case{{"Ulvo2.FuzzFactory", {0.6, 0.6, 0.5, 1, 1}}, 3, 0},
             Case{{"Ulvo2.FuzzModeler", {1, 1, 0.5, 0.5, 0.3, 1}}, 1, 0},
             Case{{"Ulvo2.FuzzModeler", {1, 1, 0.5, 0.5, 0.3, 1}}, 5, 0},
             Case{{"Ulvo2.FuzzModeler", {1, 0, 0.5, 0.5, 0}}, 4, 0.4},
             Case{{"Ulvo2.FuzzModeler", {1, 0, 0.5, 0.5, 0.1}}, 4, 0.4},
             Case{{"Ulvo2.FuzzModeler", {1, 0, 0.5, 0.5, 0.2}}, 4, 0.4},
         }) {
        FxPlayer player = settled(setting);
        player.play(loud, 64);
        player.fx().setParameter(control, away);
        player.play(loud, 64);
        // 16384 silent frames, 372 ms, for the tail of what is still switched in. Without them
        // that tail would be counted below as old sound.
        player.play(silence, 64);
        player.fx().setParameter(control, setting.knobs[control]);
        // Below 0.001, or -60 dBFS, from the first frame after the control is back.
        EXPECT_LT(peakOf(player.play(silence, 64)[0]), 0.001f)
            << setting.key << ", " << control << " back at " << setting.knobs[control];
    }
}

TEST(DriveModels, switchWithoutAClick) {
    g_sampleRate = kRate;
    // One period is 400 frames, so the part holds whole periods and can be played again and again
    // as one unbroken tone. A part with a fraction of a period would put a jump of its own exactly
    // where the switch is thrown.
    constexpr std::size_t kPart = 16400;  // 41 periods; the switch is thrown near a crest
    std::vector<float> tone = sineTone(kRate / 400.0f, 1.0f, kRate, 0.02f);
    const FxPlayer::Channels part{{tone.begin() + 100, tone.begin() + 100 + kPart}};
    for (const char* key :
         {"Ulvo2.MoonShineV2", "Ulvo2.Crayon", "Ulvo2.SuperBoltV2", "Ulvo2.FuzzModeler",
          "Ulvo2.MorningGloryV4", "Ulvo2.SparkBooster", "Ulvo2.FulltoneOCD", "MaestroBassmaster",
          "OlvexPedal.SideChainMixer", "olvex.preamp", "olvex.crunchpreamp", "olvex.poweramp",
          "XD.PreDist", "XD.PostDist", "olvex.cab", "olvex.CabAMCombine"}) {
        FxPlayer player = settled({key, {}});
        const auto rows = player.fx().parameterRows();
        std::vector<float> heard = player.play(part, 64)[0];
        for (int i = 0; i < std::ssize(rows); ++i) {
            // Only controls with separate positions are switched. Knobs are skipped, since they
            // have no list of stops to go through.
            if (rows[i].control == Control::Knob || rows[i].control == Control::CentredKnob)
                continue;
            std::vector<float> stops(rows[i].choices().begin(), rows[i].choices().end());
            // After going through the stops in order, it jumps from the last back to the first and
            // from there to the last. With 0, 0.5 and 1 the path is 0, 0.5, 1, 0, 1. The control
            // stays at its last stop while the next ones are tested.
            stops.insert(stops.end(), {stops.front(), stops.back()});
            for (const float stop : stops) {
                player.fx().setParameter(i, stop);
                // Keeps the last 2000 frames, five periods, from before the switch and appends the
                // new part, so the switch lies at frame 2000 of 18400.
                heard.erase(heard.begin(), heard.end() - 2000);
                std::ranges::copy(player.play(part, 64)[0], std::back_inserter(heard));
                const std::span all(heard);
                // The pedal's own sharpness on either side of the switch: the first 2000 frames
                // still have the old position, and the last 2000, from frame 16400 on, have the
                // new one after it has settled.
                const float steady =
                    std::max(sharpestBend(all.first(2000)), sharpestBend(all.subspan(kPart)));
                // Starts two frames before the switch, so that a bend made of samples from both
                // sides of it is counted, and ends where the settled stretch begins.
                const float turned = sharpestBend(all.subspan(1998, kPart - 1998));
                // Twice the steady bend allows for distortion that is sharp by itself. The 2 % of
                // the peak keeps the limit usable for a sound so smooth that its steady bend is
                // close to nothing.
                EXPECT_LT(turned, 2.0f * steady + 0.02f * peakOf(heard))
                    << key << ", " << rows[i].label << " to " << stop;
            }
        }
    }
}

TEST(SideChainMixer, goesFromItsInputToItsSideChain) {
    struct Case {
        float mix, invert;
        bool hasSideChain;
        float expected;
    };
    // A quarter of the way with the side chain inverted, 0.75 * 0.2 - 0.25 * 0.6 is 0, so the two
    // cancel. With no side chain connected the input comes through unchanged, even with the mix
    // turned fully over.
    for (const auto& [mix, invert, hasSideChain, expected] :
         {Case{0, 1, true, 0.2f}, Case{1, 0, true, 0.6f}, Case{0.25f, 1, true, 0.0f},
          Case{1, 1, false, 0.2f}}) {
        FxPlayer player = settled({"OlvexPedal.SideChainMixer", {mix, 0.5f, invert}});
        float sound = 0.2f, side = 0.6f;
        float *sounds = &sound, *sides = &side;
        // Called directly, with one channel of one frame, and with the same buffer for input and
        // output. The result is therefore read back from the variable that held the input.
        player.fx().process({1, 1, &sounds, &sounds, hasSideChain ? &sides : nullptr});
        EXPECT_NEAR(sound, expected, 1e-6f) << "mix " << mix;
    }
}

}  // namespace
