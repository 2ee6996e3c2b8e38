/*
 * Checks the parameters of the studio effects from two sides: the sound while a stepped control
 * changes, and the texts that describe a value. The sound test walks through the stops of
 * switches, lists and stepped knobs on one player per case and measures how abruptly a steady sine
 * breaks at the change. The text tests play nothing; the table cases get a fresh effect each, so
 * no value leaks from one to the next. Effects are made by key, and the number of a panel row
 * serves as the parameter index.
 */
#include "effects/registry.h"
#include "studio.h"

using namespace studio;

namespace {

using StudioControls = studio::Test;

/// How far the sound leaves the course of a sine of 441 Hz within one sample.
float sharpestStep(const Sound& sound) {
    // Samples of a sine obey x[n] = 2 * cos(w) * x[n-1] - x[n-2] at whatever level and phase. At
    // 44100 Hz a period of 441 Hz has 100 samples, so w is 2 * pi / 100; another rate would need
    // another constant.
    const double twiceCosine = 2.0 * std::cos(2.0 * std::numbers::pi / 100.0);
    double most = 0.0;
    for (std::size_t i = 2; i < sound.size(); ++i) {
        // The remainder is near 0 for an undisturbed sine, while a jump by d shows up as about d,
        // so a click stands out even under a loud tone.
        most = std::max(most, std::abs(sound[i] - twiceCosine * sound[i - 1] + sound[i - 2]));
    }
    return static_cast<float>(most);
}

struct ShownText {
    const char* key;
    int index;
    float value;
    const wchar_t* text;
};

}  // namespace

TEST_F(StudioControls, switchesAndListsFade) {
    // clang-format off
    const std::pair<const char*, Values> cases[] = {
        {"Ulvo2.WahHD", {{6, 0}, {7, 0}, {8, 1}}}, {"Ulvo2.AdvComp", {{6, 0.5f}}}, {"Ulvo2.HumReduct", {}},
        {"Ulvo2.EQ3B", {}}, {"Ulvo2.ManleyEQ", {{0, 1}, {4, 1}}}, {"MuTron", {}}, {"Ulvo2.MuTronIII", {}},
        {"QTron", {}}, {"Ulvo2.BassEnvelopeFilter", {}}, {"Ulvo2.CompRack", {{3, 0.3f}}}, {"Ulvo2.LA2A", {}},
        {"Ulvo2.NoiseGate", {}}, {"NoisegateOrrel", {}}, {"Ulvo2.AutoGain", {}}, {"Ulvo2.AcousticPreamp", {}},
        {"mastering.multiComp", {{5, 120}, {14, 1000}, {23, 5000}}}, {"mastering.stereoImaging", {}},
        {"mastering.linearPhaseEQ", {{2, 500}, {3, 9}}}, {"mastering.Dithering", {}}, {"Ulvo2.Splitter", {}},
    };
    // clang-format on
    const Sound tone = sine(441, -12, 0.2f);
    // 4412 is 12 samples into a period of 100, at about 43 degrees, so a jump in level and a jump
    // in slope both show.
    constexpr std::size_t kSwitched = 4412;  // where neither the tone nor its slope is 0
    const Sound before(tone.begin(), tone.begin() + kSwitched);
    // Ends after 88 whole periods, so the next play of `before` continues the sine and the test
    // tone itself adds no click between two stops.
    const Sound after(tone.begin() + kSwitched, tone.begin() + 8800);
    for (const auto& [key, values] : cases) {
        FxPlayer player = playerOf(key, values);
        const auto rows = player.fx().parameterRows();
        for (int i = 0; i < std::ssize(rows); ++i) {
            const Control kind = rows[i].control;
            if (kind != Control::Switch && kind != Control::List && kind != Control::SteppedKnob)
                continue;
            Sound stops(rows[i].choices().begin(), rows[i].choices().end());
            // Returning to the first stop also tests the way from last to first, and leaves the
            // row there while the later rows are tried.
            stops.push_back(stops.front());
            for (const float stop : stops) {
                Sound heard = play(player, before);
                // Keeps five periods of the old setting, which puts the seam inside the measured
                // sound but leaves out the settling after the previous stop.
                heard.erase(heard.begin(), heard.end() - 500);
                player.fx().setParameter(i, stop);
                for (const float sample : play(player, after)) heard.push_back(sample);
                // The limit grows with the output, because the remainders do too. The floor of
                // 0.25 holds it at 0.00625 or more, so a nearly silent output does not fail for
                // tiny steps.
                EXPECT_LT(sharpestStep(heard), 0.025f * std::max(peakOf(heard), 0.25f))
                    << key << ", " << rows[i].label << " to " << stop;
            }
        }
    }
}

TEST_F(StudioControls, showTheirTexts) {
    // clang-format off
    constexpr ShownText kCases[] = {
        {"Ulvo2.MixerStereoOut", 0, 0.76f, L"+0.0 dB"}, {"Ulvo2.MixerStereoOut", 3, 0, L"-inf"},
        {"Ulvo2.MixerStereoOut", 0, 1, L"+12 dB"},      {"Ulvo2.Mixer", 0, 1, L"+6.0dB"},
        {"Ulvo2.Mixer", 1, 0.25f, L"25L"},  {"Ulvo2.Mixer", 4, 0.505f, L"0"}, {"Ulvo2.Mixer", 1, 1, L"50R"},
        {"Ulvo2.Splitter", 2, 1, L"1.95KHz"},           {"Ulvo2.Splitter", 1, 0.5f, L"RightOut"},
        {"Ulvo2.AdvComp", 1, 0, L"0dB"},                {"Ulvo2.AdvComp", 3, 0.25f, L"0.31ms"},
        {"Ulvo2.AdvComp", 4, 1, L"1100ms"},             {"Ulvo2.AdvComp", 11, 1, L"10000Hz"},
        {"Ulvo2.AdvComp", 6, 0.3f, L"30%"},             {"Ulvo2.ThreeBandComp", 7, 1, L"10.0:1"},
        {"Ulvo2.ThreeBandComp", 12, 0, L"6.0dB"},       {"Ulvo2.ManleyEQ", 5, 0.006f, L"8.0kHz"},
        {"Ulvo2.ManleyEQ", 16, 0.5f, L"20kHz"},         {"Ulvo2.ManleyEQ", 1, 0.0004f, L"20Hz"},
        {"Ulvo2.ManleyEQ", 1, 0.0005f, L"30Hz"},        {"GraphicalEQ7", 3, 0, L"-15.0"},
        {"Ulvo2.EQ3B", 0, 0.5f, L"High Pass: Off"},     {"Ulvo2.EQ3B", 6, 0.5f, L"1.0kHz"},
        {"Ulvo2.EQ3B", 1, 1, L"+12.0dB"},               {"MuTron", 3, 0.4f, L"HIGH"},
        {"MuTron", 4, 0.4f, L"UP"},                     {"Ulvo2.MuTronIII", 3, 0, L"LOW"},
        {"Ulvo2.MuTronIII", 0, 0.65f, L"N"},            {"QTron", 0, 0.9f, L"MIX"},
        {"Ulvo2.CompRack", 0, 0.0046f, L"ALL"},         {"Ulvo2.CompRack", 3, 1, L"-0.0dB"},
        {"Ulvo2.CompRack", 3, 0.5f, L"-30dB"},          {"Ulvo2.LA2A", 3, 1, L"Output +4"},
        {"mastering.multiComp", 3, 1, L"8.0:1"},        {"mastering.multiComp", 36, 2, L"Band 3"},
        {"mastering.multiComp", 36, 0.5f, L"Band 1"},   {"mastering.multiComp", 5, 120, L""},
        {"NoisegateOrrel", 2, 0.5f, L"REDUC"},          {"Ulvo2.ISPDecimator", 0, 0, L"-70dB"},
        {"Ulvo2.AutoGain", 0, 2, L"On"},                {"Ulvo2.AutoGain", 1, 0.25f, L"4.0 sec"},
        {"mastering.Dithering", 2, 1, L"1000.00ms"},    {"Ulvo2.EQ6", 0, 0.5f, L"+0.00dB"},
        {"Ulvo2.EQ6", 6, 0, L"-15.0dB"},                {"Ulvo2.AcousticEQ", 0, 1, L"12.0dB"},
        {"HPFPRObass", 0, 0.6f, L"134Hz"},              {"mastering.linearPhaseEQ", 2, 1000, L"1000.00Hz"},
        {"Ulvo2.BassEnvelopeFilter", 1, 0.5f, L"MIX"},  {"Ulvo2.AcousticPreamp", 9, 0.5f, L"Low-mid-cut"},
        {"mastering.stereoImaging", 2, 0.5f, L"0.0L"},  {"mastering.stereoImaging", 3, 0, L"100.0L"},
        // Behind the last parameter
        {"Ulvo2.CompRack", 7, 0, L""},                  {"Ulvo2.ThreeBandComp", 18, 0, L""},
        {"mastering.linearPhaseEQ", 40, 0, L""},        {"mastering.stereoImaging", 8, 0, L""},
        {"Ulvo2.WahHD", 12, 0, L"empty"},               {"Ulvo2.LA2A", 4, 0, L"0.0"},
    };
    // clang-format on
    for (const auto& [key, index, value, text] : kCases) {
        const auto fx = createEffect(key);
        // The last rows of the table use an index behind the last parameter, so setting and
        // reading both have to cope with one.
        fx->setParameter(index, value);
        // Two rows for Ulvo2.ManleyEQ pin the rounding of list codes: 0.0004 is 0.4 thousandths
        // and selects entry 0, 20 Hz, while 0.0005 rounds up to entry 1, 30 Hz.
        EXPECT_EQ(fx->getParameterText(index), text) << key << ' ' << index;
    }
}

TEST_F(StudioControls, panelsTellWhatActs) {
    constexpr ShownText kCases[] = {
        {"mastering.multiComp", 3, 1, L"10.0:1"}, {"Ulvo2.ISPDecimator", 0, 0, L"-100dB"},
        {"Ulvo2.ISPDecimator", 0, 1, L"-60dB"},   {"XD.PreDist", 8, 0.004f, L"Tube"},
        {"XD.PostDist", 5, 0, L"Choking"},        {"olvex.cab", 0, 0.003f, L"2x12 Green25"},
        {"olvex.CabAMCombine", 0, 0, L"Bypass"},  {"Ulvo2.BassDeluxe", 5, 0, L"125Hz"},
        {"Ulvo2.BassDeluxe", 6, 1, L"10.0kHz"},
    };
    for (const auto& [key, index, value, text] : kCases) {
        // The row gets the value directly, not through setParameter, and its text may differ from
        // getParameterText: parameter 3 of mastering.multiComp at 1 reads 10.0:1 here and 8.0:1
        // there. The temporary effect lives until the comparison is done.
        EXPECT_EQ(createEffect(key)->parameterRows()[index].shown(value), text) << key;
    }
}

// A list on the panel shows the stop that is nearest to the stored value.
TEST_F(StudioControls, listsShowTheModeThatPlays) {
    for (const char* key : {"MuTron", "Ulvo2.MuTronIII", "QTron"}) {
        const auto fx = createEffect(key);
        const ParamRow& row = fx->parameterRows()[0];
        // Starting at half a step keeps the values midway between hundredths, away from ties and
        // switching points at round hundredths.
        for (float value = 0.005f; value < 1.0f; value += 0.01f) {
            const auto distance = [value](float stop) { return std::abs(stop - value); };
            // The projection compares distances but returns the stop itself; of two equally near
            // stops the first wins.
            const float nearest = std::ranges::min(row.choices(), {}, distance);
            EXPECT_EQ(row.text(nearest), row.text(value)) << key << ' ' << value;
        }
    }
}
