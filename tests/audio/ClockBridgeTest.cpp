/*
 * Checks that ClockBridge turns sound recorded by one clock into periods of another without
 * breaks, growing delay or heap use. For each period a simulated card fills the queue, then
 * follow() learns how late the period is, and give() hands out the sound. The newest half second
 * is kept for measuring the tone.
 */
#include "audio/devices/alsa/ClockBridge.h"

#include <gtest/gtest.h>

#include <random>

#include "measure/HeapWatch.h"
#include "support/sanitized.h"
#include "tone.h"

namespace {

constexpr double kToneHz = 440.0;

/// A card that records a tone and hands over a millisecond at a time, as USB does.
class RecordingCard {
public:
    RecordingCard(int32_t nominalHz, double drift) : m_hz(nominalHz * (1.0 + drift)) {}

    void bring(double untilSeconds, StereoQueue& to) {
        // Rounds down to whole milliseconds: at 5.8 s/1000 and 44108.82 Hz, 5 ms have arrived,
        // which makes 220 frames.
        const auto until = static_cast<int64_t>(std::floor(1000.0 * untilSeconds) * m_hz / 1000.0);
        for (; m_done < until; ++m_done) {
            const double turns = kToneHz * static_cast<double>(m_done) / m_hz;
            to.end()[0] = static_cast<float>(0.5 * std::sin(2.0 * std::numbers::pi * turns));
            to.end()[1] = to.end()[0];
            to.added(1);
        }
    }

private:
    const double m_hz;
    int64_t m_done = 0;
};

TEST(ClockBridge, twoClocksGiveOneSoundWithoutABreak) {
    // A drift of 200e-6 over 600 s at 44100 Hz adds up to some 5300 frames, far beyond the limit
    // on the queue below, so an uncorrected drift can't go unnoticed.
    const double kLong = kSanitized ? 20.0 : 600.0;
    const struct {
        int32_t fromHz, toHz, frames;
        double drift, seconds;
    } kCases[] = {
        {44100, 44100, 256, 200e-6, kLong},
        {44100, 44100, 128, -200e-6, 20.0},
        {48000, 44100, 256, 200e-6, 20.0},
        {44100, 48000, 256, 0.0, 20.0},
    };
    for (const auto& [fromHz, toHz, frames, drift, seconds] : kCases) {
        SCOPED_TRACE(testing::Message() << fromHz << " to " << toHz << " Hz, " << drift);
        ClockBridge bridge;
        ASSERT_TRUE(bridge.init(fromHz, toHz, frames));
        RecordingCard card(fromHz, drift);
        std::mt19937 random(1);
        std::uniform_real_distribution<double> lateSeconds(0.0, 0.002);
        // In a pure sine each sample is turn times the one before, less the one before that. What
        // remains in the loop below is the break.
        const double turn = 2.0 * std::cos(2.0 * std::numbers::pi * kToneHz / toHz);
        std::vector<float> heard(static_cast<std::size_t>(toHz / 2 + frames));
        int breaks = 0;
        int32_t most = 0;
        const auto periods = static_cast<int64_t>(seconds * toHz / frames);
        for (int64_t period = 1; period <= periods; ++period) {
            const double late = lateSeconds(random);
            card.bring(static_cast<double>(period * frames) / toHz + late, bridge.recorded());
            // Begins after the card has filled the queue and is read before heard changes, so it
            // counts the bridge's own work.
            const HeapWatch heap;
            bridge.follow(static_cast<int32_t>(late * toHz));
            const float* sound = bridge.give();
            ASSERT_EQ(heap.uses(), 0);
            heard.erase(heard.begin(), heard.begin() + frames);
            for (int32_t i = 0; i < frames; ++i) heard.push_back(sound[2 * i]);
            most = std::max(most, bridge.recorded().count());
            if (period * frames < toHz) continue;  // the beginning
            // Looks at the new period, but reaches back two samples into the old one, so the seam
            // is checked too.
            for (std::size_t i = heard.size() - static_cast<std::size_t>(frames); i < heard.size();
                 ++i) {
                breaks += std::abs(heard[i] - turn * heard[i - 1] + heard[i - 2]) > 0.002;
            }
        }
        EXPECT_EQ(breaks, 0);
        // At 44100 Hz this is 352 frames, or 8 ms.
        EXPECT_LT(most, 0.008 * fromHz) << "the guitar would come late";
        EXPECT_LT(findTone(heard, kToneHz, toHz).restDb, -35.0) << "it wavers";
    }
}

}  // namespace
