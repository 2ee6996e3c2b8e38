/*
 * Checks the amplifiers, most tests by playing a signal through FxPlayer and measuring the result.
 * The amps are taken from the registry, so a new entry is covered without a change here, and
 * messages carry its key or name. Usual order is to set the controls, let the player settle, and
 * then play; where a switch is tested, it is moved between two plays of the same player. The
 * global g_sampleRate must be 44100 again when a test ends.
 */
#include "effects/amps/ClassicAmp.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <numbers>
#include <random>

#include "EffectTest.h"
#include "circuitReference.h"
#include "dsp/math/peakOf.h"
#include "dsp/response.h"
#include "dsp/sampleRate.h"
#include "effects/families.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "measure/loudness.h"
#include "measure/tone.h"

namespace {

std::vector<std::string> classicAmps() {
    std::vector<std::string> keys;
    for (const std::string& key : listEffectKeys()) {
        // The category is looked at first, which spares creating the effects that are no amps.
        if (findEffect(key)->category != Category::Amp) continue;
        if (dynamic_cast<ClassicAmp*>(createEffect(key).get())) keys.push_back(key);
    }
    return keys;
}

}  // namespace

TEST(ClassicAmp, isTheProductOfItsStagesWhenPlayedLoud) {
    const std::vector<std::string> keys = classicAmps();
    // Guards the search itself: with an empty list the comparison below would pass without testing
    // anything.
    EXPECT_GE(keys.size(), 45u);
    expectAsCalculated(keys, [](IFxCommon& fx) {
        const AmpDesign& amp = dynamic_cast<ClassicAmp&>(fx).design();
        // Cabinet, make-up and gain belong to the amp's design and not to its stages, so they are
        // handed over separately.
        return describe(fx, amp, {amp.cabinet, amp.makeUp(), amp.gain});
    });
}

TEST(ClassicAmp, pushPullTubesCancelEvenHarmonics) {
    constexpr int kSamples = 8192;
    // Whole periods in the block, 41 in 8192 samples or about 221 Hz, let it repeat without a seam
    // and keep one harmonic from leaking into the measurement of another.
    constexpr int kPeriods = 41;
    const auto phase = [](int i) { return 2.0 * std::numbers::pi * kPeriods * i / kSamples; };
    FxPlayer::Channels tone(1, std::vector<float>(kSamples));
    for (int i = 0; i < kSamples; ++i) tone[0][i] = static_cast<float>(0.5 * std::sin(phase(i)));
    for (const char* key : {"Twin", "Deluxe65", "Bassman", "RolandJC120", "DrZ", "PowerAmp", "SVT",
                            "GK800", "GK700RBII", "RedHead", "Ulvo2.TwinYsk"}) {
        FxPlayer player(key);
        player.settle();
        // Four rounds, about 0.74 seconds, let the start of the tone die away before the fifth is
        // measured.
        for (int round = 0; round < 4; ++round) player.play(tone, 64);
        const auto out = player.play(tone, 64);
        const auto levelDb = [&](int harmonic) {
            std::complex<double> sum = 0.0;
            for (int i = 0; i < kSamples; ++i)
                sum += std::polar(1.0 * out[0][i], harmonic * phase(i));
            return 20.0 * std::log10(std::abs(sum));
        };
        // The third harmonic proves that the tubes do distort; an amp that stayed linear would
        // have no even harmonics either.
        EXPECT_GT(levelDb(3), levelDb(1) - 80.0) << key;
        for (const int even : {2, 4, 6}) EXPECT_LT(levelDb(even), levelDb(1) - 95.0) << key;
    }
}

TEST(ClassicAmp, keepsSilenceAndStaysWithinBounds) {
    // The fixed seed gives the same noise on each run, while the three rates draw different parts
    // of the sequence.
    std::minstd_rand random(5);
    for (const float rate : {32000.0f, 44100.0f, 48000.0f}) {
        g_sampleRate = rate;
        FxPlayer::Channels noise(1, std::vector<float>(4096));
        for (float& sample : noise[0]) sample = std::uniform_real_distribution(-1.0f, 1.0f)(random);
        for (const std::string& key : classicAmps()) {
            SCOPED_TRACE(key);
            for (const float knobs : {0.0f, 0.5f, 1.0f}) {
                // A new player for each knob position keeps the tail of the previous noise out of
                // the silence test.
                FxPlayer player(key);
                for (int i = 0; i < player.fx().getParameterCount(); ++i) {
                    player.fx().setParameter(i, knobs);
                }
                player.settle();
                // Silence is played before the noise for the same reason: afterwards the filters
                // would still be ringing.
                EXPECT_LT(peakOf(player.play({std::vector<float>(4096)}, 64)[0]), 1e-5f);
                EXPECT_LT(peakOf(player.play(noise, 64)[0]), 200.0f);
            }
        }
    }
    g_sampleRate = 44100.0f;
}

TEST(ClassicAmp, switchesWithoutAClick) {
    // Whole periods let one play follow another without a jump, which would count as a bend of its
    // own.
    const FxPlayer::Channels tone{sineTone(100.0f, 0.2f, 44100.0f, 0.1f)};  // 20 periods
    const auto play = [&](FxPlayer& player) {
        const std::vector<float> out = player.play(tone, 64)[0];
        return std::pair{sharpestBend(out), peakOf(out)};
    };
    for (const EffectEntry& entry : ampEffects()) {
        FxPlayer player(entry.key);
        player.settle();
        const auto rows = player.fx().parameterRows();
        for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
            if (rows[i].control != Control::Switch) continue;
            // Going to 0, 1 and 0 again covers both directions, whichever position the switch
            // starts in.
            for (const float to : {0.0f, 1.0f, 0.0f}) {
                play(player);
                // The play before this one lets the amp come to rest, so this is the bend of the
                // steady tone in the old position.
                const float before = play(player).first;
                player.fx().setParameter(i, to);
                const auto [bend, peak] = play(player);
                play(player);
                const float after = play(player).first;
                // A switch may bend the wave half as much again as the sharper of the two steady
                // tones, or by a fifth of the peak. With bends of 0.02 and 0.04 and a peak of 0.5
                // the limit is max(0.06, 0.1) = 0.1.
                EXPECT_LT(bend, std::max(1.5f * std::max(before, after), 0.2f * peak))
                    << entry.key << ", " << rows[i].label << " to " << to;
            }
            // The next switch is tested with this one back in its initial position.
            player.fx().setParameter(i, rows[i].initial);
        }
    }
}

TEST(ClassicAmp, isAsLoudWithoutASection) {
    const FxPlayer::Channels guitar{testGuitar(44100.0f)};
    const auto lufs = [&](const EffectEntry& head, std::span<const int> off) {
        // Both are created anew for each measurement, so nothing carries over from one set of
        // sections to the next.
        FxPlayer amp(head.key), cabinet("olvex.cab2");
        for (const auto& [index, value] : startValues(amp.fx().parameterRows())) {
            amp.fx().setParameter(index, value);
        }
        // Sections go off after the start values are set, which would otherwise overwrite them.
        for (const int section : off) amp.fx().setParameter(section, 0.0f);
        amp.settle();
        cabinet.settle();
        return loudness(cabinet.play(amp.play(guitar, 64), 64), 44100.0);
    };
    int heads = 0;
    for (const EffectEntry& entry : ampEffects()) {
        std::vector<int> sections;
        const auto amp = createEffect(entry.key);
        const auto rows = amp->parameterRows();
        for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
            const std::string_view label = rows[i].label;
            if (label == "Preamp" || label == "Tone" || label == "Power") sections.push_back(i);
        }
        // Only heads that can switch all three sections are compared; the count at the end makes
        // sure that some were found.
        if (sections.size() != 3) continue;
        ++heads;
        const double whole = lufs(entry, {});
        // The loop variable is a reference because its address serves below as a span of one
        // section.
        for (const int& section : sections) {
            EXPECT_NEAR(lufs(entry, {&section, 1}), whole, 6.0)
                << entry.name << " without " << rows[section].label;
        }
        EXPECT_NEAR(lufs(entry, sections), whole, 6.0) << entry.name << " without all three";
    }
    EXPECT_EQ(heads, 6);
}

TEST(ClassicAmp, changesItsChannelWithoutABurst) {
    constexpr int kGain = 4, kDrive = 5;
    const std::vector<float> tone = sineTone(110.0f, 0.25f, 44100.0f, 0.1f);
    for (const float gain : {0.25f, 0.5f, 1.0f}) {
        FxPlayer player("OrangeAD30");
        const auto peak = [&] { return peakOf(player.play({tone}, 64)[0]); };
        player.fx().setParameter(kGain, gain);
        player.settle();
        for (const float to : {0.0f, 1.0f}) {
            // Peaks are taken in the old position, during the change and, after one play to die
            // out, in the new position. With 0.2 before and 0.3 after, the change may reach 2.5 *
            // 0.3 = 0.75.
            const float before = peak();
            player.fx().setParameter(kDrive, to);
            const float changing = peak();
            peak();
            EXPECT_LT(changing, 2.5f * std::max(before, peak())) << gain << " to " << to;
        }
    }
}

TEST(ClassicAmp, someToneCircuitsFollowTheirOwnRules) {
    const auto sounds = [](FxPlayer& player) { return player.play({{1e-3f, 0.0f, 0.0f}}, 64); };
    // Between its two channels the tone circuit stays where it was.
    FxPlayer between("Deluxe57"), first("Deluxe57");
    between.fx().setParameter(0, 0.5f);
    between.fx().setParameter(1, 0.1f);
    for (FxPlayer* player : {&between, &first}) player->settle();
    // The second control was moved as well, yet the samples must be identical: halfway between the
    // channels it has no say.
    EXPECT_EQ(sounds(between), sounds(first));
}

TEST(ClassicAmp, toneKnobsLiftWhatTheirLabelsSay) {
    constexpr std::pair<std::string_view, double> kKnobs[] = {
        {"Bass", 80.0}, {"Middle", 500.0}, {"Treble", 5000.0}};
    std::vector<float> click(8192);
    click[0] = 1e-4f;  // too soft to distort
    for (const EffectEntry& entry : ampEffects()) {
        const auto rows = createEffect(entry.key)->parameterRows();
        for (int i = 0; i < std::ssize(rows); ++i) {
            const auto knob =
                std::ranges::find(kKnobs, rows[i].label, [](auto& one) { return one.first; });
            if (knob == std::end(kKnobs)) continue;
            // Each answer comes from a new player that has only this knob set.
            const auto answer = [&](float value) {
                return playerOf(entry.key, {{i, value}}).play({click}, 64)[0];
            };
            // Both answers are rendered once, when the lambda is made, and then used for several
            // frequencies. Their ratio cancels the height of the click and whatever the knob does
            // not change.
            const auto lift = [up = answer(1.0f), down = answer(0.0f)](double hz) {
                return gainAt(up, hz, 44100.0) / gainAt(down, hz, 44100.0);
            };
            // A knob has to lift its own frequency more than the other two: for Bass, the gain
            // from 0 to 1 must be larger at 80 Hz than at 500 and at 5000 Hz.
            for (const auto& [other, hz] : kKnobs) {
                if (other == knob->first) continue;
                EXPECT_GT(lift(knob->second), lift(hz))
                    << entry.key << ": " << rows[i].label << " does what " << other << " should";
            }
        }
    }
}

TEST(ClassicAmp, answersWithTheNamesThatOthersKnow) {
    const auto amp = createEffect("AC Boost");
    EXPECT_EQ(amp->getParameterName(0), L"PreampVol");
    // The name given out keeps this spelling, while the label of the same row is Boost.
    EXPECT_EQ(amp->getParameterName(5), L"Boost Swtich");
    EXPECT_EQ(amp->getParameterName(6), L"Knob");
    EXPECT_EQ(amp->getParameterText(5), L"10.0");
    EXPECT_STREQ(amp->parameterRows()[5].label, "Boost");

    const auto bass = createEffect("SVT");
    EXPECT_EQ(bass->getParameterText(2), L"5.0");
    // One control has two texts: getParameterText gives a plain number, the row gives the
    // frequency.
    EXPECT_EQ(bass->parameterRows()[2].shown(0.5f), L"400Hz");  // on the panel
}
