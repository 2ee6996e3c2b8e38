/*
 * Exports a stereo sound with one sample far above full scale at half volume, then reads the file
 * back to compare levels.
 */
#include "practice/exportSound.h"

#include <gtest/gtest.h>

#include "media/SoundStream.h"
#include "media/TempFolder.h"
#include "media/wav.h"

TEST(ExportSound, isAsLoudAsTheOutputAndClipsNoAttack) {
    const TempFolder folder;
    Sound sound{44100, {std::vector(8000, 0.5f), std::vector(8000, 0.5f)}};
    sound.channels[0][4000] = 5.0f;
    SoundStream stream(sound);
    ASSERT_TRUE(exportSound(stream, folder / "a.wav", 0.5f, {}));
    const auto written = readWav(folder / "a.wav");
    ASSERT_TRUE(written);
    EXPECT_NEAR(written->channels[1][3999], 0.25f, 1e-4f);
    EXPECT_NEAR(written->channels[0][4000], 0.966f, 1e-3f);
    // 0.25 * 0.966 / 2.5: the peak turns down both channels by the same factor.
    EXPECT_NEAR(written->channels[1][4000], 0.0966f, 1e-3f);
}
