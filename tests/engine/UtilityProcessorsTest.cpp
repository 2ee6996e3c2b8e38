#include <gtest/gtest.h>

#include <complex>
#include <numbers>

#include "EngineFx.h"
#include "engine/graph/BassBoost.h"
#include "engine/graph/CMonoToMultiAudioProcessorAdapter.h"
#include "engine/graph/OutputStage.h"

namespace {

/// Writes a 1 to the first channel when it is on.
class Click : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override {
        if (!active) return 0;
        channels = buffers.channels;
        buffers.outputs[0].resize(buffers.frames())[0] = 1.0f;
        return 1;
    }
    std::string GetName() override { return "Click"; }
    int32_t channels = 0;
};

}  // namespace

TEST(CMonoToMultiAudioProcessorAdapter, copiesOneChannelToTheOthers) {
    Click click;
    Player player;
    CMonoToMultiAudioProcessorAdapter adapter;
    const Sound silence(4, {0});
    player.play(adapter, silence);
    EXPECT_FALSE(player.wrote);
    adapter.setInnerAudioProcessor(&click);
    player.play(adapter, silence);
    EXPECT_FALSE(player.wrote);

    int told = 0;
    adapter.AddActiveStatusListener([&] { ++told; }, &told);
    click.Activate();
    EXPECT_TRUE(adapter.active);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(player.play(adapter, silence), (Sound{{1}, {1}, {1}, {1}}));
    EXPECT_EQ(click.channels, 1);
    adapter.invertOutput = true;
    EXPECT_EQ(player.play(adapter, silence), (Sound{{1}, {-1}, {1}, {-1}}));
    adapter.Deactivate();
    EXPECT_FALSE(click.active);
    EXPECT_EQ(told, 2);

    adapter.PushFormat({.sampleRate = 32000, .channels = 2, .tempo = 90.0f}, kAllChanged);
    EXPECT_EQ(click.format, (SystemParam{.sampleRate = 32000, .channels = 1, .tempo = 90.0f}));
}

TEST(OutputStage, changesNothingUntilDesigned) {
    OutputStage stage;
    Player player;
    EXPECT_EQ(player.play(stage, {{1, -0.5f, 0.25f}})[0], (std::vector{1.0f, -0.5f, 0.25f}));
}

TEST(BassBoost, liftsTheBassAndLowersTheTreble) {
    BassBoost boost;
    for (const float rate : {44100.0f, 32000.0f}) {
        g_sampleRate = rate;
        boost.PushFormat({}, kRateChanged);
        Player player;
        std::vector<float> impulse(8192);
        impulse[0] = 1.0f;
        player.play(boost, {std::vector<float>(8192)});
        const auto response = player.play(boost, {impulse})[0];
        const std::pair<float, float> kPoints[] = {
            {20, 3.0f}, {110, 1.5f}, {1000, 0.0f}, {4500, -1.5f}, {15000, -3.0f}};
        for (const auto& [hz, db] : kPoints) {
            std::complex<double> sum = 0.0;
            const double step = 2.0 * std::numbers::pi * hz / rate;
            for (std::size_t i = 0; i < response.size(); ++i) {
                sum += std::polar<double>(response[i], -step * static_cast<double>(i));
            }
            EXPECT_NEAR(20.0 * std::log10(std::abs(sum)), db, 0.15) << hz << " Hz at " << rate;
        }
    }
    g_sampleRate = 44100.0f;
}
