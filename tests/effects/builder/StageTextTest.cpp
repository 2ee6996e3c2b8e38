/*
 * Builds effects by their key, turns some controls and checks what the effect then reports: the
 * text of a control, its value or the number of controls. No sound is played. The text cases each
 * start from a new effect, while the tonestack test keeps one effect and switches its type again
 * and again, because there the change itself is under test.
 */
#include <gtest/gtest.h>

#include "effects/registry.h"

// What players read, letter for letter.
TEST(BuilderStages, sayWhereTheirControlsStand) {
    // One line of the table: turn these controls, then read that one. With empty settings the text
    // is that of the effect as it begins, so a changed default fails here too.
    struct Case {
        const char* key;
        // Applied from left to right, and a control may come twice. That is how a value that is
        // not taken up is tested: control 12 of the preamp set to 0.001 and then to 0.0015 must
        // leave the cutoff at 127.5Hz, just as 0.001 alone does.
        std::vector<std::pair<int, float>> settings;
        // Need not be among the controls that were set. Some texts follow another control: in the
        // transformer, setting control 9 to 0.001 moves control 3 from 2.782 to 7.740, and setting
        // control 1 to 1 moves control 6 from -12.50dB to -18.50dB.
        int control;
        // Spaces and units are part of the text, as in the leading space of " On" or in "0.0 dB
        // (Master)" beside "0.0dB".
        const wchar_t* text;
    };
    // clang-format off
    const Case cases[] = {
        {"olvex.preamp", {}, 0, L"Filter Off"},  {"olvex.preamp", {{0, 0.3f}}, 0, L"Filter Off"},
        {"olvex.preamp", {}, 1, L"0.00dB"},      {"olvex.preamp", {}, 8, L"5.0"},
        {"olvex.preamp", {{9, 0.45f}}, 9, L"Bright Off"}, {"olvex.preamp", {}, 10, L"0.000"},
        {"olvex.preamp", {}, 11, L"Tube Type: 12AX7"},    {"olvex.preamp", {{12, 0.004f}}, 12, L"Tube Type: 12BH7"},
        {"olvex.preamp", {}, 13, L"6.0"},
        {"olvex.preamp", {}, 14, L"Tube Stage: 1"},       {"olvex.preamp", {{14, 0.3f}}, 14, L"Tube Stage: 2"},
        {"olvex.preamp", {{14, 0.7f}}, 14, L"Tube Stage: 4"}, {"olvex.preamp", {{14, 1.0f}}, 14, L"Tube Stage: 5"},
        {"olvex.preamp", {}, 16, L"Low Cutoff: 77.5Hz"},  {"olvex.preamp", {{12, 0.001f}}, 16, L"Low Cutoff: 127.5Hz"},
        {"olvex.preamp", {{12, 0.001f}, {12, 0.0015f}}, 16, L"Low Cutoff: 127.5Hz"},
        {"olvex.preamp", {}, 17, L"High Cutoff: 5409.9Hz"},
        {"olvex.glassypreamp", {}, 0, L"Bright Off"},     {"olvex.glassypreamp", {}, 1, L"4.00dB"},
        {"olvex.glassypreamp", {}, 4, L"5.5"},            {"olvex.glassypreamp", {}, 5, L"Tube Stage: 2"},
        {"olvex.bluespreamp", {{4, 0.003f}}, 4, L"0.1uf"}, {"olvex.bluespreamp", {{5, 1.0f}}, 5, L"Boost"},
        {"olvex.basspreamp", {{6, 0.001f}}, 6, L"Tube Stage: 2"}, {"olvex.basspreamp", {{6, 0.5f}}, 6, L"Tube Stage: 4"},
        {"olvex.crunchpreamp", {{5, 0.0012f}}, 5, L"Tube Type: 12AT7"}, {"olvex.crunchpreamp", {}, 10, L"Diode Off"},
        {"olvex.crunchpreamp", {}, 1, L"125.00Hz"},       {"olvex.crunchpreamp", {{2, 1.0f}}, 2, L" On"},
        {"olvex.metalpreamp", {{5, 0.4f}}, 5, L"Tube Stage: 5"}, {"olvex.metalpreamp", {{5, 0.39f}}, 5, L"Tube Stage: 4"},
        {"olvex.metalpreamp", {{10, 0.0f}}, 10, L"500.00Hz"}, {"olvex.metalpreamp", {}, 10, L"750.00Hz"},
        {"olvex.poweramp", {}, 0, L"Topology: Push Pull"}, {"olvex.poweramp", {{0, 0.3f}}, 0, L"Topology: Split Load"},
        {"olvex.poweramp", {{0, 0.7f}}, 0, L"Topology: Push Pull"}, {"olvex.poweramp", {{0, 0.71f}}, 0, L"Topology: Solid State"},
        {"olvex.poweramp", {{3, 0.003f}}, 3, L"Tube Type: EL 84"}, {"olvex.poweramp", {}, 4, L"5.0"},
        {"olvex.poweramp", {}, 6, L"0.0dB"},              {"olvex.poweramp", {}, 11, L"Presence: Vintage"},
        {"olvex.poweramp", {{11, 0.5f}}, 11, L"5.0"},     {"olvex.poweramp", {{12, 1.0f}}, 12, L"Resonate: Push"},
        {"olvex.crunchpoweramp", {{0, 0.0007f}}, 0, L"Tube Type: 6V6GT"}, {"olvex.crunchpoweramp", {}, 1, L"Topology: CLASS AB"},
        {"olvex.glassypoweramp", {{1, 0.65f}}, 1, L"Topology: Split Load"}, {"olvex.glassypoweramp", {}, 7, L"Presence: Modern"},
        {"olvex.bluespoweramp", {}, 13, L"5.0"},          {"olvex.bluespoweramp", {{13, 0.002f}}, 13, L"SAG"},
        {"olvex.bluespoweramp", {}, 6, L"Presence: Focus"}, {"olvex.metalpoweramp", {}, 6, L"Resonate: Normal"},
        {"olvex.basspoweramp", {}, 0, L"Topology: Solid State"}, {"olvex.basspoweramp", {{4, 1.0f}}, 4, L"Contour: Push"},
        {"olvex.transformer", {}, 0, L"Rectifier Type: Solid State"}, {"olvex.transformer", {}, 1, L"Rectifier Tube: GZ 34"},
        {"olvex.transformer", {}, 2, L"0.00dB"},          {"olvex.transformer", {}, 3, L"2.782"},
        {"olvex.transformer", {}, 4, L"4.737ms"},         {"olvex.transformer", {}, 5, L"90.149ms"},
        {"olvex.transformer", {}, 6, L"-12.50dB"},        {"olvex.transformer", {{1, 1.0f}}, 6, L"-18.50dB"},
        {"olvex.transformer", {{9, 0.001f}}, 3, L"7.740"}, {"olvex.transformer", {{9, 0.001f}}, 4, L"6.602ms"},
        {"olvex.transformer", {{8, 0.003f}}, 8, L"Transformer Type: Pure"}, {"olvex.transformer", {}, 10, L"0.0"},
        {"olvex.tonestack", {{0, 0.009f}}, 0, L"9.0"},    {"olvex.tonestack", {{0, 0.009f}}, 1, L"0.0dB"},
        {"olvex.tonestack", {{0, 0.02f}, {2, 1.0f}}, 2, L"2996.6Hz"}, {"olvex.tonestack", {{0, 0.01f}, {2, 1.0f}}, 2, L"800.0Hz"},
        {"olvex.peaveyeq", {}, 8, L"0.0dB"},              {"olvex.eq", {}, 0, L"100.0%"}, {"olvex.eq", {}, 1, L"0.0dB"},
        {"olvex.eq5", {{1, 1.0f}}, 1, L"6.0dB"},          {"XD.GEQ", {{7, 250.0f}}, 7, L"2500.0"},
        {"olvex.cab2", {}, 0, L"noname"},                 {"olvex.cab2", {{0, 0.015f}}, 0, L"IIRCabAcousticI"},
        {"olvex.cab2", {}, 2, L"0.0 dB (Master)"},        {"olvex.cab2", {{2, 0.0f}}, 2, L"-Inf dB (Master)"},
        {"olvex.cab2", {{5, 0.25f}}, 5, L"-60.0 dB (Mic1)"}, {"olvex.cab2", {{11, 1.0f}}, 11, L"15.0 dB (Mic2)"},
        {"olvex.cab2", {{1, 1.0f}}, 1, L"Close Back"},    {"olvex.cab2", {{6, 1.0f}}, 6, L"Mute (Mic1)"},
        {"olvex.cab2", {{0, 0.015f}, {0, 0.05f}}, 0, L"IIRCabAcousticI"},  // beyond the list
        {"olvex.cab2", {{4, 0.002f}, {4, 0.007f}}, 4, L"MD421"}, {"olvex.cab2celestion", {{0, 0.013f}, {0, 0.05f}}, 0, L"1x12 Vintage 30"},
        {"olvex.cab2", {{4, 0.002f}}, 4, L"MD421"},       {"olvex.cab2", {}, 10, L"Bypass"}, {"olvex.cab2", {}, 7, L"2.0"},
        {"olvex.cab2celestion", {{0, 0.0f}}, 0, L"1x12 G12-65"}, {"olvex.cab2celestion", {{4, 0.004f}}, 4, L"C414"},
        {"olvex.cab2celestion", {{10, 0.003f}, {10, 0.0f}}, 10, L"R121"},
        {"olvex.IRLoader", {}, 1, L"off"},                {"olvex.IRLoader", {{1, 1.0f}}, 1, L"700Hz"},
        {"olvex.IRLoader", {}, 3, L"off"},                {"olvex.IRLoader", {{3, 0.0f}}, 3, L"3.0kHz"},
        {"olvex.IRLoader", {}, 5, L"-12.0dB"},            {"olvex.IRLoader", {{6, 0.5f}}, 6, L"10.0ms"},
        {"XD.PreDist", {}, 1, L"20Hz"},                   {"XD.PreDist", {{1, 1.0f}}, 1, L"1250Hz"},
        {"XD.PreDist", {}, 3, L"8000Hz"},                 {"XD.PreDist", {}, 4, L"Vintage"},
        {"XD.PostDist", {}, 9, L"Tilt"},                  {"XD.PostDist", {}, 12, L"100%"},
        {"XD.Power", {}, 0, L"18V"},                      {"XD.Power", {{0, 0.004f}}, 0, L"??V"},
        {"XD.Power", {}, 1, L"MID"},                      {"XD.Power", {{3, 0.7f}}, 3, L"4:1"},
    };
    // clang-format on
    for (const auto& [key, settings, control, text] : cases) {
        // A new effect for each case keeps the settings of one line from showing in the next, so
        // lines can be added or moved freely.
        const auto fx = createEffect(key);
        for (const auto& [param, value] : settings) fx->setParameter(param, value);
        // The key and the control are printed on failure because many lines share the same key,
        // and the text alone would not tell which line failed.
        EXPECT_EQ(fx->getParameterText(control), text) << key << ", control " << control;
    }
}

// Setting control 0 to 0 must not be stored as 0: reading it back gives the code of the first
// cabinet in that effect's list, 0.001 for one effect and 0.01 for the other. What is remembered
// is therefore a value that can be set again.
TEST(BuilderStages, rememberTheirFirstCabinetInPlaceOfNone) {
    // Only the first pair names its type. The list takes its element type from it, and the plain
    // braces after it are converted to that type.
    for (const auto& [key, first] :
         {std::pair{"olvex.cab2", 0.001f}, {"olvex.cab2celestion", 0.01f}}) {
        const auto cabinet = createEffect(key);
        cabinet->setParameter(0, 0.0f);
        // Compared exactly and not within a tolerance, so the effect has to hand back the very
        // float that the literal gives.
        EXPECT_EQ(cabinet->getParameter(0), first);
    }
}

// The number of controls depends on the type held in control 0, so code that walks through the
// controls has to ask for the count again after it has set that one.
TEST(olvexTonestack, showsTheControlsThatItsTypeHas) {
    // One effect serves all types. The count goes 4, 5, 5, 4, 7, 5, so it has to shrink as well as
    // grow, and rows left over from the type before would show.
    const auto tonestack = createEffect("olvex.tonestack");
    // 0.0094 lies between two codes and must give the same five controls as 0.009.
    for (const auto& [type, controls] :
         {std::pair{0.004f, 4}, {0.009f, 5}, {0.0094f, 5}, {0.012f, 4}, {0.014f, 7}, {0.02f, 5}}) {
        tonestack->setParameter(0, type);
        EXPECT_EQ(tonestack->getParameterCount(), controls) << type;
        // The count and the rows are two ways to ask the same thing and must agree, since callers
        // use the one as the limit for an index into the other. The signed size compares cleanly
        // with the int.
        EXPECT_EQ(std::ssize(tonestack->parameterRows()), controls);
    }
}
