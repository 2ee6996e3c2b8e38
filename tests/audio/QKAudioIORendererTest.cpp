/*
 * Follows the gain of a QKAudioIORenderer through its fades, with no device behind it. The fixture
 * passes one block after the other and counts the time stamp on by hand, so a test can also leave
 * a gap in time. Mode and gain persist between blocks, which is why most checks depend on how many
 * were played before.
 */
#include "audio/io/QKAudioIORenderer.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

/// Blocks of ones: what comes out is the gain.
class RendererTest : public testing::Test {
protected:
    float play() {
        std::vector<float> sound(frames, 1.0f);
        float* const channels[] = {sound.data()};
        renderer.performThru({channels, frames, {time}});
        time += frames;
        first = sound.front();
        return sound.back();
    }
    int blocksUntil(QKAudioIORenderer::FadeMode mode) {
        int count = 1;
        // The block that reaches the mode is counted too. The limit of 1000 ends a fade that never
        // gets there.
        for (play(); renderer.fadeMode() != mode && count < 1000; ++count) play();
        return count;
    }

    int frames = 256;
    QKAudioIORenderer renderer;
    double time = 0.0;
    float first = 0.0f;
};

TEST_F(RendererTest, fadesInALineOfOneSecond) {
    renderer.fadeIn();
    float before = play();
    EXPECT_EQ(first, 0.0f);
    const float step = 1.0f / 44100.0f;
    // 44100 / 256 = 172.3: after 172 blocks the fade still runs, and the 173rd ends it. The step
    // is checked across the block borders.
    for (int i = 1; i < 172; ++i) {
        const float last = play();
        EXPECT_NEAR(first - before, step, 1e-6f) << i;
        before = last;
    }
    EXPECT_EQ(renderer.fadeMode(), QKAudioIORenderer::FadingIn);
    play();  // the 173rd
    EXPECT_EQ(renderer.fadeMode(), QKAudioIORenderer::Steady);
    EXPECT_EQ(play(), 1.0f);
}

TEST_F(RendererTest, aSecondFadeInDoesntStartAgain) {
    renderer.fadeIn();
    for (int i = 0; i < 80; ++i) play();
    renderer.fadeIn();
    // 81 blocks make 0.47. A fade that began again would be at 0.006.
    EXPECT_GT(play(), 0.45f);
}

TEST_F(RendererTest, fadesOutFromWhereItIs) {
    play();
    EXPECT_TRUE(renderer.fadeOut());
    EXPECT_FALSE(renderer.fadeOut());
    EXPECT_EQ(blocksUntil(QKAudioIORenderer::Silent), 173);
    EXPECT_EQ(play(), 0.0f);
    EXPECT_FALSE(renderer.fadeOut());

    renderer.stopped();
    // A block of 256 samples is longer than the 5 ms, about 220 samples, that the way back takes.
    EXPECT_GT(play(), 0.9f);  // without a fade-in, one block brings it back
    EXPECT_EQ(first, 0.0f);

    renderer.fadeIn();
    // 43 blocks reach a gain of 0.25, from which the way down is just as long as the way up was.
    for (int i = 0; i < 43; ++i) play();
    renderer.fadeOut();
    EXPECT_LE(blocksUntil(QKAudioIORenderer::Silent), 44);
}

TEST_F(RendererTest, theWayBackTakesFiveMillisecondsHoweverShortTheBlocks) {
    frames = 32;
    const auto expectRise = [this] {
        for (int done = 0; done < 192; done += frames) {
            // The last sample of a block is number done + 31: the first block ends at 31 / 220.5 =
            // 0.14. The seventh passes 220.5, so the eighth is at full gain.
            EXPECT_NEAR(play(), (done + 31) / 220.5f, 1e-4f);
        }
        play();
        EXPECT_EQ(play(), 1.0f);
    };
    renderer.fadeOutSeconds = 0.1f;
    renderer.fadeOut();
    blocksUntil(QKAudioIORenderer::Silent);
    renderer.stopped();
    expectRise();

    renderer.startSilent();  // the device was cut off at full level
    expectRise();
}

TEST_F(RendererTest, aFadeInThatIsTakenBackIsNeverHeard) {
    renderer.fadeIn();
    // Taken back before a block was played, so the gain never left zero.
    EXPECT_TRUE(renderer.fadeOut());
    EXPECT_EQ(play(), 0.0f);
    renderer.fadeIn();
    play();
    EXPECT_EQ(first, 0.0f);
}

TEST_F(RendererTest, fadesInAfterMoreThanASecondWithoutSound) {
    play();
    // The gap counts from the end of the last block. Exactly one second is still borne; one sample
    // more brings a fade-in.
    time += 44100.0;
    EXPECT_EQ(play(), 1.0f);
    time += 44101.0;
    EXPECT_LT(play(), 0.01f);
    renderer.stopped();
    play();
    EXPECT_EQ(play(), 1.0f);
}

}  // namespace
