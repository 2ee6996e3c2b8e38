/*
 * Checks how an ALSA device is opened, buffered and timed. The first test runs real ALSA code on
 * files: numbered samples go in, the player turns one channel over, and the played file is
 * searched for periods that came through unharmed. The others need no sound system, since
 * withAmpleBuffer() gets a lambda that makes plain cards and framesAt() is plain arithmetic.
 */
#include "audio/devices/alsa/AlsaDevice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <thread>

#include "audio/devices/alsa/ampleBuffer.h"
#include "audio/devices/alsa/openPcm.h"
#include "support/TempHome.h"

namespace {

using namespace std::chrono_literals;

/// Turns the right channel over, and asks for no more than a period each millisecond.
class Inverter : public DevicePlayer {
public:
    void playBlock(const DeviceBlock& block) noexcept override {
        std::copy_n(block.in[0], block.frames, block.out[0]);
        std::transform(block.in[1], block.in[1] + block.frames, block.out[1], std::negate());
        std::this_thread::sleep_for(1ms);
        // Counted only after the block is filled, so a test that has waited for 30 periods knows
        // that 30 were really written.
        ++periods;
    }
    std::atomic<int> periods = 0;
};

std::vector<float> readSamples(const std::filesystem::path& path) {
    std::vector<float> samples(std::filesystem::file_size(path) / sizeof(float));
    std::ifstream(path, std::ios::binary)
        .read(reinterpret_cast<char*>(samples.data()),
              static_cast<std::streamsize>(samples.size() * sizeof(float)));
    return samples;
}

/// ALSA's plug-in "file" stands in for a card: it records from one file and plays into another.
/// Both are always ready, so that the device leaves some periods out.
TEST(AlsaDevice, whatIsRecordedIsPlayedInOrderAndOnItsSide) {
    const auto recorded = tempHome.path / "recorded", played = tempHome.path / "played";
    std::vector<float> sound(2 * 256 * 40);
    // Each sample has a value of its own, from 1/65536 up to 20480/65536 = 0.3125, and floats hold
    // these exactly. One value heard therefore tells its place in the recording, and silence,
    // being 0, matches none.
    for (std::size_t i = 0; i < sound.size(); ++i) sound[i] = static_cast<float>(i + 1) / 65536.0f;
    std::ofstream(recorded, std::ios::binary)
        .write(reinterpret_cast<const char*>(sound.data()),
               static_cast<std::streamsize>(sound.size() * sizeof(float)));
    const auto config = tempHome.path / "asound.conf";
    std::ofstream(config)
        << "pcm.nothing { type null }\n"
        << "pcm.in { type file slave.pcm nothing format raw file /dev/null infile " << recorded
        << " }\npcm.out { type file slave.pcm nothing format raw file " << played
        << " }\npcm.default { type asym playback.pcm out capture.pcm in }\n";
    // ALSA reads this variable when it loads its configuration, so it has to be set before the
    // device is opened. It is taken away right after, so that it doesn't stay set for the tests
    // that follow.
    setenv("ALSA_CONFIG_PATH", config.c_str(), 1);
    auto device = openAlsaDefault({44100, 256});
    unsetenv("ALSA_CONFIG_PATH");
    ASSERT_TRUE(device) << device.error();
    EXPECT_EQ((*device)->format(), (DeviceFormat{44100, 256}));
    Inverter player;
    (*device)->start(player);
    while (player.periods < 30) std::this_thread::sleep_for(1ms);
    EXPECT_TRUE((*device)->isAlive());
    // The device goes before the file is read, and also before the player: player was declared
    // later, so at the end of the scope it would be destroyed while the device still had a
    // reference to it.
    device->reset();

    // Periods that were left out leave a fade behind.
    const std::vector<float> heard = readSamples(played);
    constexpr std::size_t kPeriod = 2 * 256;
    int whole = 0;
    for (std::size_t at = 0; at + kPeriod <= heard.size(); at += kPeriod) {
        const auto first = std::ranges::find(sound, heard[at]);
        // A value that isn't found gives end(), a distance of 0, and is skipped. The same test
        // keeps first[i] inside the recording when the match lies in its last period.
        if (sound.end() - first < static_cast<std::ptrdiff_t>(kPeriod)) continue;
        bool isWhole = true;
        for (std::size_t i = 0; i < kPeriod; ++i) {
            const float expected = first[static_cast<std::ptrdiff_t>(i)];
            // Samples alternate left and right, so odd places must come back negated. Swapped
            // channels would fail here even with all values present.
            isWhole = isWhole && heard[at + i] == (i % 2 ? -expected : expected);
        }
        whole += isWhole;
    }
    EXPECT_GE(whole, 3);
}

TEST(AlsaDevice, aCardThatRunsDryGetsALongerBuffer) {
    struct Card {
        unsigned periods, enough;
        bool keepsPlaying() const { return periods >= enough; }
    };
    constexpr std::pair<unsigned, unsigned> kCases[] = {{2, 3}, {3, 3}, {4, 6}, {12, 12}, {99, 12}};
    for (const auto& [enough, given] : kCases) {
        // The cards tell which sizes are tried: where 2 are enough the answer is still 3, where 4
        // are enough it is 6, and where 99 would be needed the card with 12 is kept rather than
        // none.
        const auto card = withAmpleBuffer([enough = enough](unsigned periods) {
            return Result<std::unique_ptr<Card>>(std::make_unique<Card>(Card{periods, enough}));
        });
        EXPECT_EQ((*card)->periods, given) << "where " << enough << " are enough";
    }
    int attempts = 0;
    EXPECT_FALSE(withAmpleBuffer([&attempts](unsigned) -> Result<std::unique_ptr<Card>> {
        ++attempts;
        return Failure{"Another program is using it."};
    }));
    // A card that can't be opened at all isn't tried again with a longer buffer.
    EXPECT_EQ(attempts, 1);
}

TEST(AlsaDevice, aPeriodLastsAtLeastHalfAsLongAsWishedAtAnyRate) {
    const struct {
        DeviceFormat wish;
        int32_t rateHz, frames;
    } kCases[] = {{{44100, 256}, 44100, 256}, {{44100, 256}, 48000, 256},
                  {{44100, 256}, 96000, 512}, {{44100, 128}, 192000, 512},
                  {{32000, 256}, 96000, 512}, {{44100, 256}, 32000, 256}};
    // For example, 256 frames at 44100 Hz last 5.8 ms. At 48000 Hz they still last 5.3 ms and
    // stay, but at 96000 Hz only 2.7 ms, less than half, so they double to 512.
    for (const auto& [wish, rateHz, frames] : kCases) {
        EXPECT_EQ(framesAt(rateHz, wish), frames) << wish.frames << " wished, at " << rateHz;
    }
}

}  // namespace
