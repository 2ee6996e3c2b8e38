#include <future>

#include "SongBench.h"
#include "dsp/fft/RealFft.h"

namespace {

/// From the first rising zero crossing to the last.
double frequencyOf(std::span<const float> tone, int rateHz) {
    std::vector<double> crossings;
    for (std::size_t i = 1; i < tone.size(); ++i) {
        if (tone[i - 1] >= 0.0f || tone[i] < 0.0f) continue;
        crossings.push_back(double(i) - tone[i] / (tone[i] - tone[i - 1]));
    }
    if (crossings.size() < 2) return 0.0;
    return rateHz * double(crossings.size() - 1) / (crossings.back() - crossings.front());
}

}  // namespace

TEST(SongStretch, tonesKeepTheirLevelAndSideAndGoToThePitchAskedFor) {
    constexpr std::pair<float, float> kCases[] = {{0.25f, 5}, {0.8f, 0}, {1, -1}, {2, -5}};
    constexpr double kTones[] = {82.41, 440.0};  // on one side; the other is silent
    for (const int rateHz : kSongRates) {
        for (const int side : {0, 1}) {
            SongBench bench(rateHz, 8.0, [&](double seconds, int channel) {
                return channel == side ? sineAt(kTones[side], seconds) : 0.0f;
            });
            bench.model.play();
            for (const auto& [speed, pitch] : kCases) {
                SCOPED_TRACE(testing::Message() << rateHz << " Hz, " << speed << "x, " << pitch);
                bench.model.setSpeed(speed);
                bench.model.setPitch(pitch);
                bench.run(0.7 + 0.6);  // it is heard within 0.7 s
                const double hz = frequencyOf(bench.last(0.6, side), rateHz);
                EXPECT_NEAR(1200.0 * std::log2(hz / kTones[side]), 100.0 * pitch, 2.0);
                EXPECT_NEAR(levelDb(bench.last(0.6, side)), 0.0, 1.0);
                EXPECT_LT(levelDb(bench.last(0.6, 1 - side)), -20.0);
            }
        }
    }
}

TEST(SongStretch, aNoteIsHeardWhenSpeedAndPositionSaySo) {
    const auto note = [](double t, int) {
        return std::abs(t - 0.6) < 0.05 ? sineAt(440, t) : 0.0f;
    };
    constexpr std::pair<float, float> kCases[] = {{0.25f, -5}, {1, 0}, {2, 5}};
    for (const int rateHz : kSongRates) {
        for (const auto& [speed, pitch] : kCases) {
            SCOPED_TRACE(testing::Message() << rateHz << " Hz, " << speed << "x, " << pitch);
            SongBench bench(rateHz, 2.0, note);
            bench.model.setSpeed(speed);
            bench.model.setPitch(pitch);
            bench.model.play();
            bench.run(0.6 / speed);
            EXPECT_NEAR(bench.model.getPosition(), bench.frames(0.6), bench.frames(0.03));
            bench.run(0.2 / speed);
            double power = 0.0, moment = 0.0;
            for (int i = 0; const float sample : bench.heard[0]) {
                power += sample * sample;
                moment += sample * sample * i++ / double(rateHz);
            }
            EXPECT_NEAR(moment / power * speed, 0.6, 0.02);
        }
    }
}

TEST(SongStretch, aJumpLeavesTheOldPlaceBehind) {
    const auto halfSilent = [](double t, int) { return t < 1.0 ? sineAt(440, t) : 0.0f; };
    for (const int rateHz : kSongRates) {
        SongBench bench(rateHz, 3.0, halfSilent);
        bench.model.setSpeed(0.5f);
        bench.model.play();
        bench.run(0.5);
        bench.model.setPosition(bench.frames(2.0));
        bench.run(0.22);  // the old sound fades out first
        EXPECT_LT(levelDb(bench.last(0.2)), -80.0) << rateHz << " Hz";
    }
}

TEST(SongStretch, sweepingTheKnobsThroughTheirMiddleLeavesNoGapAndNoClick) {
    for (const int rateHz : kSongRates) {
        SCOPED_TRACE(rateHz);
        SongBench bench(rateHz, 8.0, [](double t, int) { return sineAt(440, t); });
        bench.model.play();
        bench.run(0.1);
        for (int step = 0; step < 70; ++step) {
            const bool rests = step / 10 % 2;
            bench.settle();
            bench.model.setSpeed(rests ? 1.0f : 1.0f + 0.7f * std::sin(0.3f * float(step)));
            bench.model.setPitch(rests ? 0.0f : 3.0f * std::sin(0.4f * float(step)));
            bench.run(0.05);
            ASSERT_NEAR(levelDb(bench.last(0.02)), 0.0, 4.0) << step;
        }
        EXPECT_LT(sharpestBend(bench.last(3.5)), 0.01f);
    }
}

TEST(SongStretch, theLightEngineSnapsDownToASemitoneAndIsBypassedNearTheMiddle) {
    constexpr std::pair<float, int> kSnaps[] = {{-0.3f, -1}, {0.995f, 1}, {1.9f, 1}, {0.3f, 0}};
    const auto wave = [](double t, int) { return sineAt(440, t); };
    SongBench bench(32000, 2.0, wave);
    bench.model.setSpeed(1.01f);
    for (const auto& [pitch, semitones] : kSnaps) {
        bench.model.setPitch(pitch);
        bench.model.setPosition(0);
        bench.model.play();
        bench.run(1.0);
        bench.model.pause();
        const double hz = frequencyOf(bench.last(0.5), 32000);
        EXPECT_NEAR(12.0 * std::log2(hz / 440.0), semitones, 0.02) << pitch;
        bench.run(0.02);
    }
    SongBench direct(32000, 1.0, wave);
    direct.model.setSpeed(1.01f);
    direct.model.play();
    direct.run(1.0);
    for (int i = 256; i < 32000; ++i) ASSERT_NEAR(direct.heard[0][i], wave(i / 32000.0, 0), 1e-6);
}

TEST(SongStretch, playsWhileFiltersAreDesigned) {
    // The engine may use FFTW, too, whose planner is for one thread at a time.
    const auto designed = std::async(std::launch::async, [] {
        std::vector<std::unique_ptr<FftWorkArea>> areas(2000);
        for (auto& area : areas) area = FftWorkPool::get(8);
        for (auto& area : areas) FftWorkPool::release(std::move(area));
    });
    do {
        SongBench bench(44100, 0.5, [](double t, int) { return sineAt(440, t); });
        bench.model.play();
        bench.run(0.3);
        EXPECT_NEAR(levelDb(bench.last(0.1)), 0.0, 1.0);
    } while (designed.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
}
