/*
 * Checks the reading and writing of WAV files against the ffmpeg program, which has to be
 * installed. A small sound is written, converted by ffmpeg to several sample formats and read back
 * for comparison. The second test covers files that can't be read and sounds that can't be
 * written.
 */
#include "media/wav.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "TempFolder.h"

namespace {

int run(const std::string& command) { return std::system(command.c_str()); }

}  // namespace

TEST(Wav, survivesTheWayThroughAnotherProgramInEveryKindOfSamples) {
    const TempFolder folder;
    // The channels differ, so swapped or mixed channels would show.
    Sound sound{48000, {{0.0f, 0.5f, -0.25f, 0.75f}, {-1.0f, 0.125f, 0.0f, 0.5f}}};
    const auto ours = folder / "ours.wav";
    const auto theirs = folder / "theirs.wav";
    ASSERT_TRUE(writeWav(ours, sound));
    for (const char* codec : {"pcm_f32le", "pcm_s16le", "pcm_s24le", "pcm_s32le"}) {
        SCOPED_TRACE(codec);
        ASSERT_EQ(run("ffmpeg -v error -y -i " + ours.string() + " -c:a " + codec + " " +
                      theirs.string()),
                  0);
        const auto read = readWav(theirs);
        ASSERT_TRUE(read) << read.error();
        EXPECT_EQ(read->rateHz, 48000);
        // The sizes are asserted, not just expected, because the loops below index by them.
        ASSERT_EQ(read->channels.size(), 2u);
        ASSERT_EQ(read->frames(), 4u);
        for (int c = 0; c < 2; ++c) {
            for (int i = 0; i < 4; ++i) {
                // One step of a 16-bit sample is 1/32768, about 3.1e-5, so the tolerance allows
                // for one step of the coarsest format.
                EXPECT_NEAR(read->channels[c][i], sound.channels[c][i], 4e-5f);
            }
        }
    }
}

TEST(Wav, refusesWhatIsNoWholeWavFile) {
    const TempFolder folder;
    const auto file = folder / "broken.wav";
    ASSERT_TRUE(writeWav(file, Sound{44100, {std::vector<float>(100, 0.5f)}}));
    std::filesystem::resize_file(file, 300);
    EXPECT_FALSE(readWav(file));  // cut
    // Opening without an append flag empties the file first, so it holds just these eight
    // characters.
    std::ofstream(file) << "a letter";
    EXPECT_FALSE(readWav(file));
    EXPECT_FALSE(readWav(folder / "missing.wav"));

    EXPECT_FALSE(writeWav("/no/such/folder.wav", {44100, {{0.0f}}}));
    EXPECT_FALSE(writeWav(file, {44100, {{0.0f}, {0.0f, 1.0f}}}));  // uneven channels
}
