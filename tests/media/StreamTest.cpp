/*
 * Tests two sources of samples through the calls of a stream: a loop laid over a sound in memory,
 * and a reader of sampler files that the test writes itself. Both use a ramp whose samples equal
 * their own index, so a sample's value tells which frame it was read from.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "SoundStream.h"
#include "TempFolder.h"
#include "media/AudioReadableLoopStream.h"
#include "media/SamplerFileReader.h"

TEST(AudioReadableLoopStream, jumpsAfterTheBlockThatCrossedTheEnd) {
    std::vector<float> ramp(50000);
    for (std::size_t i = 0; i < ramp.size(); ++i) ramp[i] = static_cast<float>(i);
    SoundStream sound({44100, {ramp}});
    AudioReadableLoopStream loop(&sound);
    loop.setLoop(true, 10, 44100);
    float block[512];
    float* channels[] = {block};
    // 86 blocks end at frame 44032, short of the loop's end at 44100. The 87th runs on to 44544,
    // so its last sample is 44543 and the jump back to 10 waits for the next block.
    for (int i = 0; i < 87; ++i) ASSERT_EQ(loop.getSamples(channels, 512), 512);
    EXPECT_EQ(block[511], 44543.0f);  // whole, though the loop ended in it
    loop.getSamples(channels, 512);
    EXPECT_EQ(block[0], 10.0f);
    // 43588 + 512 is exactly 44100, and reaching the end doesn't jump yet.
    loop.setPosition(44100 - 512);
    loop.getSamples(channels, 512);
    EXPECT_EQ(loop.getPosition(), 44100);  // at the end, not past it
    EXPECT_EQ(AudioReadableLoopStream().getSamples(channels, 512), 0);
}

TEST(SamplerFileReader, readsTakesAndRefusesDamagedOnes) {
    const TempFolder folder;
    const auto write = [&](SamplerFileHead head, int samples) {
        std::string bytes(reinterpret_cast<const char*>(&head), sizeof head);
        bytes.resize(SamplerFileHead::kSize);
        for (int i = 0; i < samples; ++i) {
            const auto sample = static_cast<float>(i);
            bytes.append(reinterpret_cast<const char*>(&sample), 4);
        }
        // The unnamed stream closes at the end of this statement, so the bytes are written before
        // the reader opens the file.
        std::ofstream(folder / "take.sam", std::ios::binary) << bytes;
        return SamplerFileReader::open(folder / "take.sam");
    };
    // 900 and 100 add up to the 1000 samples that the file must hold; with 999 it is refused
    // below.
    const auto take = write({32000, 128, 90.0f, 4, 900, 100}, 1000);
    ASSERT_TRUE(take) << take.error();
    auto& reader = **take;
    EXPECT_EQ(reader.getLength(), 1000);
    EXPECT_EQ(reader.getSampleRate(), 32000);
    float block[600];
    float* channels[] = {block};
    reader.setPosition(500);
    EXPECT_EQ(reader.getSamples(channels, 600), 500);
    EXPECT_EQ(block[0], 500.0f);
    EXPECT_EQ(reader.getSamples(channels, 600), 0);
    reader.setPosition(999);
    EXPECT_EQ(reader.getSamples(channels, 600), 1);

    EXPECT_FALSE(write({0, 128, 90.0f, 4, 900, 100}, 1000));     // no rate
    EXPECT_FALSE(write({32000, 128, 90.0f, 4, 900, 100}, 999));  // cut
    EXPECT_EQ(SamplerFileReader::open(folder / "missing.sam").error(),
              "missing.sam can't be read: No such file or directory");
}
