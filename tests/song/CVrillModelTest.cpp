#include <random>
#include <thread>

#include "SongBench.h"

namespace {

float tone(double seconds, int) { return sineAt(440, seconds); }

}  // namespace

TEST(CVrillModel, addsTheSongToTheGuitarAtItsVolumeAndFoldsForAHeadset) {
    SongBench bench(32000, 3.0, [](double t, int channel) { return channel ? 0.0f : tone(t, 0); });
    bench.guitar = {0.0f, 0.125f};
    bench.block = 32;
    bench.model.play();
    constexpr std::pair<float, double> kLevels[] = {
        {0, -24.08}, {7, 24.08}, {NAN, 24.08}, {0.5f, 0}};
    for (const auto& [volume, db] : kLevels) {
        bench.model.setVolume(volume);
        bench.run(0.2);
        EXPECT_NEAR(levelDb(bench.last(0.1)), db, 0.01) << volume;
    }
    EXPECT_LT(sharpestBend(bench.heard[0]), 0.05f);  // 0.03 are the tone's own, at +24 dB
    EXPECT_EQ(bench.heard[1], std::vector(bench.heard[1].size(), 0.125f));

    bench.format.routeType = RouteClass::Headset;
    bench.model.PushFormat(bench.format, kAllChanged);
    bench.run(0.2);
    EXPECT_TRUE(std::ranges::equal(bench.last(0.1, 0), bench.last(0.1, 1)));
    bench.model.pause();
    bench.run(0.2);
    EXPECT_EQ(bench.heard[0].back(), 0.0f);
    EXPECT_EQ(bench.heard[1].back(), 0.125f);
    EXPECT_EQ(bench.heapUses, 0);
}

TEST(CVrillModel, playsFromTheFirstSoundThroughSilenceToTheLastAndRewinds) {
    const auto ends = [](double t, int) { return t < 0.05 || t > 3.05 ? tone(t, 0) : 0.0f; };
    for (const int rateHz : kSongRates) {
        SCOPED_TRACE(rateHz);
        SongBench bench(rateHz, 3.1, ends);
        bench.model.setSpeed(1.25f);
        bench.model.play();
        bench.run(0.04);
        EXPECT_GT(levelDb(bench.last(0.04)), -6.0);
        bench.run(2.4);
        EXPECT_TRUE(bench.model.active);
        bench.run(0.04);
        EXPECT_GT(levelDb(bench.last(0.04)), -6.0);
        bench.run(0.1);
        EXPECT_FALSE(bench.model.active);
        EXPECT_EQ(bench.model.getPosition(), 0);
        bench.model.play();
        bench.run(0.04);
        EXPECT_GT(levelDb(bench.last(0.04)), -6.0);
    }
}

TEST(CVrillModel, pausesAndSeeksWithoutAClickAndWithoutLosingItsPlace) {
    const auto clock = [](double t, int channel) { return channel ? float(t) : tone(t, 0); };
    SongBench bench(32000, 5.0, clock);  // its right side tells the time
    bench.block = 32;
    bench.model.play();
    bench.run(0.5);
    bench.model.pause();
    bench.run(1.0);
    EXPECT_NEAR(bench.model.getPosition(), bench.frames(0.5), 256);
    bench.model.play();
    bench.block = 128;
    bench.run(0.1);
    EXPECT_NEAR(bench.heard[1].back(), 0.6, 0.01);

    bench.model.setPosition(bench.frames(1.0));
    bench.model.setPosition(bench.frames(3.0));
    EXPECT_EQ(bench.model.getPosition(), bench.frames(3.0));
    bench.run(0.4);
    EXPECT_NEAR(bench.heard[1].back(), 3.4 - 256.0 / 32000, 0.001);  // the old sound faded first
    EXPECT_LT(sharpestBend(bench.heard[0]), 0.005f);
    EXPECT_EQ(bench.heapUses, 0);
}

TEST(CVrillModel, loopsBetweenItsFlagsInAnyOrderOrOverTheWholeSong) {
    struct Case {
        int start, end;
        int period;  // 0: the song ends
    };
    constexpr Case kCases[] = {
        {4000, 9001, 5001}, {9001, 4000, 5001}, {6000, 16000, 10000}, {4000, 4255, 0}};
    for (const auto& [start, end, period] : kCases) {
        SCOPED_TRACE(testing::Message() << start << " to " << end);
        SongBench bench(32000, 0.5, tone);
        bench.model.setLoop(true, start, end);
        bench.model.play();
        bench.run(2.0);
        ASSERT_EQ(bench.model.active, period > 0);
        if (period == 0) continue;
        EXPECT_GT(levelDb(bench.last(1.0)), -12.0);
        EXPECT_LT(sharpestBend(bench.heard[0]), 0.005f);
        const std::vector<float>& sound = bench.heard[0];
        for (int i = 20000; i < 30000; ++i) ASSERT_NEAR(sound[i], sound[i + 3 * period], 0.01) << i;
    }
}

TEST(CVrillModel, keepsToALoopThatWasSetBehindTheReadAhead) {
    for (const double end : {0.4, 0.6}) {  // it has read to the song's end
        SongBench bench(32000, 0.6, tone);
        bench.model.play();
        bench.run(0.3);
        bench.settle();
        bench.model.setLoop(true, 0, bench.frames(end));
        for (int step = 0; step < 100; ++step) {
            bench.run(0.01);
            ASSERT_LE(bench.model.getPosition(), bench.frames(end));
        }
        EXPECT_TRUE(bench.model.active);
    }
}

TEST(CVrillModel, goesOnAtANewRateFromItsPlaceInItsLoop) {
    for (const bool plays : {true, false}) {
        SongBench bench(32000, 2.0, [](double t, int) { return static_cast<float>(t / 4); });
        bench.model.setLoop(true, bench.frames(0.5), bench.frames(1.5));
        bench.model.setPosition(bench.frames(1.0));
        bench.model.play();
        bench.run(0.2);
        if (!plays) bench.model.pause();
        for (const int rateHz : {44100, 11025, 32000, 44100}) {  // 11025 stands for no device
            bench.model.PushFormat({.sampleRate = rateHz, .bufferFrames = 64}, kAllChanged);
            EXPECT_TRUE(bench.model.hasSong());
            EXPECT_EQ(bench.model.active, plays);
        }
        bench.settle();
        EXPECT_EQ(bench.model.getSongLength(), 88200);
        EXPECT_NEAR(bench.model.getPosition(), 44100 * 1.2, 600);
        EXPECT_TRUE(bench.model.getLoop().isOn);
        EXPECT_NEAR(bench.model.getLoop().start, 22050, 2);
        EXPECT_NEAR(bench.model.getLoop().end, 66150, 2);
        bench.model.play();
        bench.run(0.1);  // by the clock of 32 kHz
        EXPECT_NEAR(bench.heard[0].back(), (1.2 + 3200.0 / 44100) / 4, 0.01);
    }
}

TEST(CVrillModel, hasNoSongWhereNoneOpens) {
    SongBench bench(32000, 2.0, tone);

    bench.model.loadSong(bench.folder / "missing.wav");
    bench.model.play();
    bench.settle();
    EXPECT_FALSE(bench.model.active || bench.model.hasSong() || bench.model.isLoading());
}

TEST(CVrillModel, goesOnWithLoadsSeeksAndKnobsFlyingWhileBlocksAreRendered) {
    for (const int rateHz : kSongRates) {
        SongBench bench(rateHz, 20.0, tone);
        {
            const std::jthread renderer([&](const std::stop_token& stop) {
                for (; !stop.stop_requested(); bench.render()) {
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
                }
            });
            std::mt19937 random(1);
            const auto upTo = [&](float most) { return most * float(random() % 1000) / 1000.0f; };
            for (int turn = 0; turn < 100; ++turn) {
                if (turn % 25 == 0) bench.model.loadSong(bench.file);
                if (turn % 7 == 0) bench.model.pause();
                bench.model.play();
                if (turn % 3 == 0) bench.model.setPosition(bench.frames(upTo(5.0f)));
                bench.model.setSpeed(upTo(2.0f));
                bench.model.setPitch(upTo(10.0f) - 5.0f);
                bench.model.setVolume(0.3f + upTo(0.2f));
                bench.model.setLoop(true, bench.frames(upTo(2.0f)), bench.frames(3 + upTo(5.0f)));
                std::this_thread::sleep_for(std::chrono::milliseconds(random() % 8));
                bench.model.poll();
                ASSERT_TRUE(bench.model.active);
            }
        }
        bench.run(1.0);
        EXPECT_GT(levelDb(bench.last(0.5)), -25.0);
        EXPECT_EQ(bench.heapUses, 0);
    }
}

TEST(CVrillModel, aSlowSongThatBreaksOffEndsWithoutAClick) {
    for (const int rateHz : kSongRates) {
        SongBench bench(rateHz, 0.3, tone);
        bench.model.setSpeed(0.25f);
        bench.model.play();
        bench.run(1.3);
        EXPECT_FALSE(bench.model.active);
        EXPECT_LT(sharpestBend(bench.last(0.5)), 0.03f) << rateHz;  // cut off, it is 0.1
    }
}
