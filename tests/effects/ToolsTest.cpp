// The measuring programs, as other programs call them.

#include <gtest/gtest.h>

#include <algorithm>

#include "buildPaths.h"
#include "core/files/files.h"
#include "media/TempFolder.h"
#include "media/wav.h"
#include "support/shell.h"

namespace {

// Error output is joined to the normal output, so `text` holds both. Only the folder is quoted;
// the shell splits the rest at spaces, so paths in `command` must have none.
ShellAnswer run(const std::string& command) {
    return runShell(quoted(VOXARI_BIN_DIR) + "/" + command + " 2>&1");
}

TEST(Fxrun, givesTheInputsLengthAndTheEffectsChannels) {
    struct Case {
        const char* arguments;
        std::size_t channelsIn, channelsOut;
    };
    const TempFolder folder;
    const std::string from = (folder / "in.wav").string(), to = (folder / "out.wav").string();
    const std::string files = from + " " + to;
    for (const auto& [arguments, channelsIn, channelsOut] :
         {Case{"ChorusAnalog", 1, 2},
          {"ChorusAnalog", 2, 2},
          {"Tremolo", 1, 1},
          {"Tremolo", 2, 2},
          {"--block 100 --tempo 90 --set 0=1 --set 1=0.5 Tremolo", 1, 1}}) {
        SCOPED_TRACE(arguments);
        // 4567 is no multiple of the block of 100: 45 blocks leave 67 samples, and the file must
        // neither lose them nor be filled up.
        const std::vector<float> steady(4567, 0.25f);
        // Written anew for each case, as the number of channels changes.
        ASSERT_TRUE(writeWav(folder / "in.wav", {32000, std::vector(channelsIn, steady)}));
        const ShellAnswer answer = run(std::string("fxrun ") + arguments + " " + files);
        ASSERT_EQ(answer.status, 0) << answer.text;
        const auto out = readWav(folder / "out.wav");
        ASSERT_TRUE(out);
        EXPECT_EQ(out->rateHz, 32000);
        EXPECT_EQ(out->frames(), steady.size());
        ASSERT_EQ(out->channels.size(), channelsOut);
        EXPECT_GT(std::abs(out->channels[0][0]), 0.01f);  // past its fade-in
    }
    // The input is still the file of the last case at 32000 Hz; the option has to win over the
    // file's rate.
    ASSERT_EQ(run("fxrun --rate 48000 Tremolo " + files).status, 0);
    EXPECT_EQ(readWav(folder / "out.wav")->rateHz, 48000);
}

TEST(Fxrun, setsParametersOnTheWayAndHandsOverData) {
    const TempFolder folder;
    const std::string files = (folder / "in.wav").string() + " " + (folder / "out.wav").string();
    ASSERT_TRUE(writeWav(folder / "in.wav", {32000, {std::vector<float>(6400, 0.25f)}}));
    const auto lastWith = [&](const std::vector<float>& analysis) {
        // The file is the bare memory of the floats, four bytes each, with no header.
        const auto* bytes = reinterpret_cast<const char*>(analysis.data());
        EXPECT_TRUE(writeWhole(folder / "data", {bytes, 4 * analysis.size()}));
        const ShellAnswer answer =
            run("fxrun --block 100 --at 0.051:0=1 --at 0.01:0=0.75 --data 0=" +
                (folder / "data").string() + " Ulvo2.GuitarModeling " + files);
        if (answer.status != 0) return 0.0f;
        const std::vector<float> out = readWav(folder / "out.wav")->channels[0];
        // 0.051 s is sample 1632. Parameters change between blocks of 100, so the sound first
        // differs at 1700. The change at 0.01 s is given second but comes first, and must not be
        // heard.
        EXPECT_EQ(std::ranges::find_if(out, [](float x) { return x != 0.25f; }) - out.begin(),
                  1700);
        return out.back();
    };
    // Data twice as large makes the output half as loud, so the quotient is 2.
    EXPECT_NEAR(lastWith(std::vector(2048, 10.0f)) / lastWith(std::vector(2048, 20.0f)), 2.0f,
                0.02f);
    // 100 values instead of 2048 are refused: the program fails, and the helper answers 0.
    EXPECT_EQ(lastWith(std::vector(100, 10.0f)), 0.0f);
}

TEST(Fxrun, refusesWithOneLineAndStatus2) {
    const TempFolder folder;
    ASSERT_TRUE(writeWav(folder / "in.wav", {44100, {std::vector<float>(64)}}));
    const std::string in = (folder / "in.wav").string(), out = (folder / "out.wav").string();
    // The plain literals are wrapped in std::string because all elements of a braced list in such
    // a loop must have one type.
    for (const std::string& arguments :
         {"Nobody " + in + " " + out, "--set 99=1 Tremolo " + in + " " + out,
          "Tremolo " + out + " " + out, "--tempo 0 Tremolo " + in + " " + out,
          std::string("--describe Nobody"), std::string("--wrong"), std::string()}) {
        const ShellAnswer answer = run("fxrun " + arguments);
        EXPECT_EQ(answer.status, 2) << arguments;
        EXPECT_EQ(std::ranges::count(answer.text, '\n'), 1) << answer.text;
        // Nothing writes this file in any of the cases, so one refusal that comes too late, after
        // the output was opened, shows up here.
        EXPECT_FALSE(std::filesystem::exists(out));
    }
}

TEST(Fxrun, tellsOfEffectsAndParametersBetweenTabs) {
    // The line breaks on both sides make this match a whole row, not a part of a longer name.
    EXPECT_NE(run("fxrun --list").text.find("\nTremolo\tMOD\tPulse\t1\n"), std::string::npos);
    EXPECT_EQ(run("fxrun --describe Tremolo").text,
              "0\tDepth\t0.6\t6.0\tknob\n1\tSpeed\t0.6\t6.0\tknob\n");
    EXPECT_TRUE(run("fxrun --describe Noisegate").text.ends_with("\thidden\n"));
}

TEST(Fxbench, printsFiveColumnsForAnEffect) {
    const ShellAnswer answer = run("fxbench --block 128 Tremolo");
    EXPECT_EQ(answer.status, 0);
    EXPECT_TRUE(answer.text.starts_with("Tremolo\t")) << answer.text;
    // Four tabs in the whole text mean five columns and also a single row.
    EXPECT_EQ(std::ranges::count(answer.text, '\t'), 4);
}

TEST(Pluck, writesTheSameGuitarEachTime) {
    const TempFolder folder;
    for (const char* name : {"one.wav", "two.wav"}) {
        ASSERT_EQ(run("pluck " + (folder / name).string()).status, 0);
    }
    const auto one = readWav(folder / "one.wav"), two = readWav(folder / "two.wav");
    ASSERT_TRUE(one && two);
    // The samples must be exactly equal, so the guitar may not depend on the clock or a changing
    // seed.
    EXPECT_EQ(one->channels, two->channels);
    EXPECT_EQ(one->channels.size(), 1u);
    // A peak of 0.316 is 10 dB below full scale.
    EXPECT_NEAR(std::ranges::max(one->channels[0]), 0.316f, 0.05f);
}

}  // namespace
