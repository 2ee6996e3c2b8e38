#include "SongBench.h"
#include "buildPaths.h"
#include "core/files/files.h"
#include "media/ffmpegTool.h"
#include "support/shell.h"

namespace {

class Songrun : public testing::Test {
protected:
    /// Its status.
    int run(const std::string& arguments) {
        return runShell("cd " + quoted(folder / "") + " && " + quoted(VOXARI_BIN_DIR) +
                        "/songrun " + arguments + " >out.txt 2>error.txt")
            .status;
    }
    std::string textOf(const char* file) const { return *readWhole(folder / file, 1 << 20); }

    const TempFolder folder;
};

}  // namespace

TEST_F(Songrun, doesItsStepsAtTheirBlocksAndPrintsNothingElse) {
    ASSERT_TRUE(writeWav(folder / "song.wav", {32000, {std::vector(32000, 0.25f)}}));
    ASSERT_TRUE(writeWav(folder / "in.wav", {32000, {std::vector(9000, 0.5f)}}));
    ASSERT_EQ(
        run("--rate 32000 --in in.wav --to out.wav song.wav 0.1:play 0.25:block=64 0.28:quit"), 0);
    EXPECT_EQ(textOf("out.txt"),
              "3328\tplaying\t0\t32000\n"
              "6400\tplaying\t3072\t32000\n"
              "8192\tplaying\t4864\t32000\n"
              "8960\tplaying\t5632\t32000\n");
    const auto out = readWav(folder / "out.wav");
    ASSERT_TRUE(out);
    ASSERT_EQ(out->frames(), 8960u);
    EXPECT_EQ(out->channels[1][3327], 0.5f);
    EXPECT_NEAR(out->channels[1][3328 + 256], 0.75f, 1e-6f);
}

TEST_F(Songrun, refusesAWrongCommandLineInOneLine) {
    makeSound(folder / "a.mp3", "-metadata title=Tune");
    for (const char* rest :
         {"none.mp3 1:quit", "a.mp3 0:play", "a.mp3 2:play 1:quit", "a.mp3 0:jump 1:quit",
          "a.mp3 0:speed=x 1:quit", "a.mp3 0:loop=1 1:quit", "a.mp3 1:quit 2:play",
          "--rate 40000 a.mp3 1:quit"}) {
        EXPECT_EQ(run(std::string("--to out.wav ") + rest), 2) << rest;
        EXPECT_EQ(std::ranges::count(textOf("error.txt"), '\n'), 1) << rest;
        EXPECT_EQ(textOf("out.txt"), "");
        EXPECT_FALSE(exists(folder / "out.wav"));
    }
    EXPECT_EQ(run("--library ."), 0);
    EXPECT_TRUE(textOf("out.txt").starts_with("Tune\tUnknown\tUnknown\t3.0"));
}
