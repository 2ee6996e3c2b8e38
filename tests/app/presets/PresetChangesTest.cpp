/*
 * Loops a chord through a SoundFlowModel while presets change, and checks the recorded output for
 * peaks, jumps between samples and gaps. Device feeds the blocks in and records the first output
 * channel. alone() measures slots 0 to 31 without changes in mid-chord, which gives the limits.
 * The test then loads presets from its own thread while a second one runs the device in real time;
 * the device's frame count marks where each change falls in the recording.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <numbers>
#include <random>
#include <span>
#include <thread>

#include "app/chain/SoundFlowController.h"
#include "engine/presets/PresetManager.h"
#include "support/TempHome.h"
#include "support/processorWait.h"
#include "support/sanitized.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr int kFrames = 64;

/// A chord that never ends: after about a second, its ends meet.
std::vector<float> chord() {
    // 689 blocks make 44096 samples, so a block copied from m_at can't run past the end and m_at
    // wraps to exactly 0. Each frequency is a whole number of cycles per loop, so the end meets
    // the start without a jump.
    std::vector<float> sound(689 * kFrames);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        for (const double hz : {110.0, 165.0, 220.0, 277.0, 660.0}) {
            sound[i] += static_cast<float>(
                0.06 * std::sin(2.0 * std::numbers::pi * hz * static_cast<double>(i) /
                                static_cast<double>(sound.size())));
        }
    }
    return sound;
}

/// What clicks and bangs are measured by.
struct Extremes {
    float peak = 0.0f;
    float step = 0.0f;  // between neighbours
};

/// A device that plays the chord through a chain, as fast as a real one.
class Device {
public:
    explicit Device(SoundFlowModel& chain) : m_chain(chain) {
        m_recorded.reserve(44100 * 400);
        m_chain.PushFormat({.sampleRate = 44100,
                            .bufferFrames = kFrames,
                            .channels = 2,
                            .routeType = RouteClass::Usb},
                           kAllChanged);
    }
    void playBlock(float gain = 1.0f) {
        for (int c = 0; c < 2; ++c) {
            std::copy_n(&m_chord[m_at], kFrames, m_in[c].resize(kFrames));
            // The gain moves before it is applied, and each sample closes 1/64 of what is left to
            // the target. It runs on from channel 0 into channel 1: from 0 towards 1, the first
            // ends its block near 0.63 and the second near 0.87.
            for (float& sample : m_in[c].span()) sample *= m_gain += (gain - m_gain) / kFrames;
        }
        m_at = (m_at + kFrames) % m_chord.size();
        m_chain.Process({.channels = 2, .inputs = m_in.data(), .outputs = m_out.data()});
        for (const float sample : m_out[0].span()) m_recorded.push_back(sample);
        m_frames = m_recorded.size();
    }
    void run(const std::stop_token& end) {
        // 64 frames at 44100 Hz last about 1451 microseconds. The deadline advances from the last
        // deadline, not from the current time, so after a late block the sleeps return at once
        // until the device has caught up.
        for (auto next = Clock::now(); !end.stop_requested(); next += 1451us) {
            playBlock();
            std::this_thread::sleep_until(next);
        }
    }
    std::size_t frames() const { return m_frames; }
    const std::vector<float>& recorded() const { return m_recorded; }

private:
    SoundFlowModel& m_chain;
    const std::vector<float> m_chord = chord();
    std::size_t m_at = 0;
    float m_gain = 0.0f;
    BufferBank m_in, m_out;
    std::vector<float> m_recorded;
    std::atomic<std::size_t> m_frames = 0;
};

std::filesystem::path shipped(int slot) {
    return PresetManager::defaultManager().factoryDefaultPresetDir() /
           ("Preset." + std::to_string(slot) + ".VoxariPreset");
}

void hear(Extremes& heard, std::span<const float> sound) {
    // Starts at 1 because a step needs a left neighbour. The maxima add to what heard holds, so
    // alone() can gather 64 strikes in one result.
    for (std::size_t i = 1; i < sound.size(); ++i) {
        heard.peak = std::max(heard.peak, std::abs(sound[i]));
        heard.step = std::max(heard.step, std::abs(sound[i] - sound[i - 1]));
    }
}

/// A player who strikes the chord and holds it, with one preset. Its notes beat, so that effects
/// answer to each strike in another way.
Extremes alone(int slot) {
    SoundFlowModel model;
    SoundFlowController chain(model);
    EXPECT_TRUE(chain.loadPreset(shipped(slot)));
    Device device(model);
    const auto play = [&](double seconds, float gain) {
        const std::size_t end = device.frames() + static_cast<std::size_t>(44100 * seconds);
        while (device.frames() < end) device.playBlock(gain);
    };
    Extremes heard;
    for (int strike = 0; strike < 64; ++strike) {
        play(0.5, 0.0f);
        play(0.015, 1.0f);  // a strike is a click itself
        const std::size_t begin = device.frames();
        play(strike == 0 ? 2.5 : 0.12, 1.0f);
        hear(heard, std::span(device.recorded()).subspan(begin));
    }
    return heard;
}

/// The longest time without any sound.
double silenceMs(std::span<const float> sound) {
    int silent = 0, longest = 0;
    for (const float sample : sound) {
        // Exact zeros count; 441 of them in a row give 10 ms.
        silent = sample == 0.0f ? silent + 1 : 0;
        longest = std::max(longest, silent);
    }
    return longest / 44.1;
}

}  // namespace

TEST(PresetChanges, neitherClickNorBangNorLeaveAHole) {
    if (kSanitized) GTEST_SKIP() << "needs the speed of the real thing";
    constexpr int kChanges = 64;
    std::vector<Extremes> limits;
    for (int slot = 0; slot < 32; ++slot) limits.push_back(alone(slot));

    SoundFlowModel model;
    SoundFlowController chain(model);
    ASSERT_TRUE(chain.loadPreset(shipped(0)));
    Device device(model);
    struct Change {
        std::size_t at;
        int slot;
        double waitMs = 0.0;
    };
    std::vector<Change> changes{{0, 0}};
    {
        // The end of this scope stops and joins the thread, also when an ASSERT returns early.
        // After it, the recording can be read without a lock.
        const std::jthread playing([&](const std::stop_token& end) { device.run(end); });
        std::mt19937 dice(7);
        while (changes.size() <= kChanges) {
            std::this_thread::sleep_for(60ms);
            // The position is taken before the load, so the stretch still holds the end of the old
            // preset. That is why the limits of both presets count below.
            changes.push_back({device.frames(), static_cast<int>(dice() % 32)});
            const double waitBefore = allProcessorWaitMs();
            ASSERT_TRUE(chain.loadPreset(shipped(changes.back().slot)));
            changes.back().waitMs = allProcessorWaitMs() - waitBefore;
        }
        std::this_thread::sleep_for(60ms);
    }
    // Closes the stretch of the last change; its slot is not used.
    changes.push_back({device.frames(), 0});
    std::vector<double> silences;
    for (std::size_t i = 1; i + 1 < changes.size(); ++i) {
        const auto [at, slot, waitMs] = changes[i];
        SCOPED_TRACE(testing::Message() << changes[i - 1].slot << " to " << slot);
        const std::span sound(&device.recorded()[at], changes[i + 1].at - at);
        Extremes heard;
        hear(heard, sound);
        const Extremes &before = limits[changes[i - 1].slot], &after = limits[slot];
        EXPECT_LT(heard.step, 1.3f * std::max(before.step, after.step));
        EXPECT_LT(heard.peak, 1.3f * std::max(before.peak, after.peak));
        silences.push_back(silenceMs(sound) - waitMs);
    }
    std::ranges::sort(silences);
    // Index 48 of 64 sorted values: up to 15 changes may be silent for longer.
    EXPECT_LT(silences[kChanges * 3 / 4], 60.0);
}
