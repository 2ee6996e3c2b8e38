/*
 * Checks the effects that are built as a CircuitFx, from a design made of stages. circuits finds
 * them in the registry, and their output is compared with a separate calculation or with a second
 * player. Other tests build a small circuit by hand, read the control texts, or turn the drive
 * down. Several tests change the global g_sampleRate and set it back to 44100 at the end, because
 * later tests in the same program read it.
 */
#include "effects/circuit/CircuitFx.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "circuitReference.h"
#include "dsp/response.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"

namespace {

std::vector<std::string> circuits() {
    std::vector<std::string> keys;
    std::set<const CircuitDesign*> designs;  // some have two keys
    for (const std::string& key : listEffectKeys()) {
        const auto fx = createEffect(key);
        const auto* circuit = dynamic_cast<CircuitFx*>(fx.get());
        // A design is known by its address, and insert reports true only the first time, so a
        // design with two keys is listed under the first. The pointers are compared, not followed,
        // after the effect is gone.
        if (circuit && designs.insert(&circuit->design()).second) keys.push_back(key);
    }
    return keys;
}

}  // namespace

TEST(CircuitFx, isTheProductOfItsStagesWhenPlayedLoud) {
    expectAsCalculated(circuits(), [](IFxCommon& fx) {
        // The cast to a reference would throw for another kind of effect, but circuits lists only
        // those that pass it.
        const std::string stages = describe(fx, dynamic_cast<CircuitFx&>(fx).design());
        // The description decides: one that names OctaveUp is held back, since there is no formula
        // to compare it with.
        const bool hasFormula = stages.find("OctaveUp") == std::string::npos;
        return hasFormula ? stages : "";
    });
}

TEST(CircuitFx, oversampledFiltersAreHeardWhereTheirRowsSay) {
    // At its corner a low pass lets half the power through, which is 10 * log10(0.5) = -3.01 dB.
    // The peak filter reaches its full 6 dB at its centre.
    for (const auto& [filter, dbAt1000] : {std::pair{stage::lowPass(1000, 0.70711f), -3.01},
                                           {stage::onePoleLowPass(1000), -3.01},
                                           {stage::peak(6, 1000, 1), 6.0}}) {
        // Between up and down the filter runs at another rate than the one outside. Coefficients
        // worked out for the outer rate would move its corner away from 1000 Hz.
        const Stage stages[] = {stage::up(), filter, stage::down()};
        const CircuitDesign design({}, stages);
        for (const float rate : {32000.0f, 44100.0f}) {
            g_sampleRate = rate;
            Circuit circuit(design);
            circuit.onSampleRateChanged({});
            std::vector<float> response(8192);
            response[0] = 1.0f;
            circuit.run(response);
            // Dividing by the gain at 10 Hz, where these filters are nearly flat, removes any
            // constant gain of the resampling stages.
            const double lows = gainAt(response, 10, rate);
            EXPECT_NEAR(decibels(gainAt(response, 1000, rate) / lows), dbAt1000, 0.1) << rate;
        }
    }
    g_sampleRate = 44100.0f;
}

TEST(CircuitFx, tellsWhereItsControlsStand) {
    struct Case {
        const char* key;
        int control;
        float value;
        const wchar_t* text;
    };
    // The bands of the EQ run in a straight line from -15 to 15 dB, so 0.2 gives 30 * 0.2 - 15 =
    // -9 dB. Control 11 does so from 2 to 500 Hz, where 0.1 gives 2 + 49.8 = 51.8 Hz.
    for (const auto& [key, control, value, text] : {
             Case{"VANTLE.TS9", 0, 0.35f, L"3.5"},
             Case{"VANTLE.OverdrivePro", 4, 0.0f, L"ON"},  // the boost is on at 0
             Case{"VANTLE.OverdrivePro", 4, 1.0f, L"OFF"},
             Case{"VANTLE.FulltoneOCD", 3, 0.5f, L"LP"},
             Case{"SABdriver", 3, 1.0f, L"HP"},
             Case{"MetalZoneMT2", 1, 0.6f, L"3.0dB"},
             Case{"MetalZoneMT2", 3, 1.0f, L"4994Hz"},
             Case{"Ulvo2.SparkBooster", 4, 1.0f, L"Mid"},
             Case{"Ulvo2.FuzzModeler", 0, 0.5f, L"Octave OFF"},
             Case{"Ulvo2.FuzzModeler", 4, 0.05f, L"Muffin"},
             Case{"VANTLE.EQ10", 0, 0.5f, L"+0.00dB"},
             Case{"VANTLE.EQ10", 9, 1.0f, L"+15.0dB"},
             Case{"VANTLE.EQ10", 4, 0.2f, L"-9.00dB"},
             Case{"VANTLE.EQ10", 4, 0.0f, L"-15.0dB"},
             Case{"VANTLE.EQ10", 11, 0.0f, L"2.00Hz"},
             Case{"VANTLE.EQ10", 11, 0.1f, L"51.8Hz"},
             Case{"VANTLE.EQ10", 11, 1.0f, L"500Hz"},
             Case{"VANTLE.EQ10", 12, 0.0f, L"5000.0Hz"},
         }) {
        const auto fx = createEffect(key);
        // This asks for the text of a value the control does not need to have yet; the second
        // check reads the text of the value it was set to.
        EXPECT_EQ(fx->getParameterText(control, value), text) << key;
        fx->setParameter(control, value);
        EXPECT_EQ(fx->getParameterText(control), text) << key;
    }
}

TEST(CircuitFx, closesOrStaysOpenAtTheLowEndOfItsDrive) {
    for (const auto& [key, drive, isOpen] : {std::tuple{"VANTLE.TS9", 0, true},
                                             {"Overdrive", 2, true},
                                             {"Ulvo2.ShredMaster", 0, true},
                                             {"SABdriver", 2, false},
                                             {"MetalZoneMT2", 5, false},
                                             {"ProCoRat", 0, false}}) {
        FxPlayer player(key);
        player.fx().setParameter(drive, 0.0f);
        player.settle();
        const auto heard = player.play({testGuitar(44100.0f)}, 64)[0];
        // Some circuits still pass the guitar at the lowest drive and others fall silent; a peak
        // of 0.001 divides the two.
        EXPECT_EQ(std::ranges::max(heard) > 0.001f, isOpen) << key;
    }
}

TEST(CircuitFx, adoptsAnotherRateAfterItWasHeard) {
    FxPlayer::Channels guitar{testGuitar(96000.0f)};
    guitar[0].resize(200000);
    for (const std::string& key : circuits()) {
        // The rate has to go back for every key, or moved would start at 96000 and have nothing to
        // adopt.
        g_sampleRate = 44100.0f;
        FxPlayer moved(key);
        moved.settle();
        moved.fx().setSampleRate(96000.0f);
        moved.fx().applySampleRate();
        // Nothing in this test hands born a rate, so it must be created after the change has been
        // applied to moved.
        FxPlayer born(key);
        for (FxPlayer* player : {&moved, &born}) player->settle();
        const auto expected = born.play(guitar, 64)[0];
        // Whatever is left over from the old rate, such as a coefficient or a filter's memory,
        // would show up as a difference from the player that started at the new one.
        EXPECT_LT(differenceDb(moved.play(guitar, 64)[0], {expected.begin(), expected.end()}),
                  -60.0)
            << key;
    }
    g_sampleRate = 44100.0f;
}
