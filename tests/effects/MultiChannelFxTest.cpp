/*
 * Checks how MultiChannelFx spreads an effect over channels: a mono effect gets one instance for
 * each, which must share settings and run in step, while a stereo effect gets both channels at
 * once. CountFx makes differences audible, since its output depends on its gain and on every
 * sample it has run; its count of living instances shows whether they are freed. Further tests
 * play effects from the registry through the same wrapper and pass calls through a DecoratorFx.
 */
#include "effects/MultiChannelFx.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <stdexcept>

#include "effects/frame/DecoratorFx.h"
#include "effects/frame/TableFx.h"
#include "effects/registry.h"

namespace {

constexpr ParamRow kParams[] = {{"Gain", 1.0f}, {"Tone", 0.5f}};

/// Adds the count of the samples it has seen, times its gain, to the sound: an LFO that never
/// turns.
class CountFx : public TableFx {
public:
    CountFx() : TableFx(kParams) {
        setDefaults();
        ++s_alive;
    }
    ~CountFx() override { --s_alive; }
    // Four bytes, the size of m_seen, which getRealtimeData() copies out.
    int32_t realtimeDataSize(int32_t id) override { return id == 5 ? 4 : 0; }
    bool getRealtimeData(int32_t, void* to, int32_t size) override {
        std::memcpy(to, &m_seen, static_cast<std::size_t>(size));
        return true;
    }
    int32_t getBinaryDataSize(int32_t) override { return static_cast<int32_t>(m_data.size()); }
    bool getBinaryData(int32_t, void* to, int32_t size) override {
        std::memcpy(to, m_data.data(), static_cast<std::size_t>(size));
        return true;
    }
    bool setBinaryData(int32_t, const void* from, int32_t size) override {
        m_data.assign(static_cast<const char*>(from), static_cast<std::size_t>(size));
        return true;
    }
    // Shared by all instances. Each test that uses it expects 0 once its effects are gone.
    static inline int s_alive = 0;

protected:
    void run(std::span<float> block) noexcept override {
        // Counts even at a gain of 0, so an instance that is turned down still keeps step.
        for (float& sample : block) sample += value(0) * static_cast<float>(++m_seen);
    }

private:
    int32_t m_seen = 0;
    std::string m_data;
};

class Both : public StereoFx {
public:
    Both() : StereoFx(kParams) { setDefaults(); }

protected:
    void run(std::span<float> left, std::span<float> right) noexcept override {
        // Possible just if one instance gets both channels, so swapped sides prove it.
        std::ranges::swap_ranges(left, right);
    }
};

template <class Effect>
DSPLib::MultiChannelFx wrapped() {
    // The wrapper gets a way to make effects, not an effect, as it needs another instance when
    // channels are added.
    return DSPLib::MultiChannelFx([] { return std::make_unique<Effect>(); });
}

using Channels = std::vector<std::vector<float>>;

// Needs at least one channel, and all as long as the first, whose length counts for the whole
// block.
Channels play(DSPLib::MultiChannelFx& fx, Channels in) {
    Channels out = in;
    std::vector<float*> ins, outs;
    for (std::size_t c = 0; c < in.size(); ++c) {
        ins.push_back(in[c].data());
        outs.push_back(out[c].data());
    }
    fx.process({static_cast<int32_t>(in.size()), static_cast<int32_t>(in[0].size()), ins.data(),
                outs.data(), nullptr});
    return out;
}

}  // namespace

TEST(MultiChannelFx, runsOneInstanceForEachChannel) {
    {
        auto fx = wrapped<CountFx>();
        fx.setParameter(0, 0.7f);
        fx.setTempo(90.0f);
        fx.setBinaryData(0, "abc", 3);
        fx.setEnabled(true);
        // The first instance has run for 1000 samples before the second exists. Without a common
        // restart their counts would stay apart.
        play(fx, {std::vector<float>(1000)});
        fx.setChannels(2);
        EXPECT_EQ(CountFx::s_alive, 2);
        EXPECT_EQ(fx.getParameter(0, 1), 0.7f);
        EXPECT_EQ(fx.getParameterText(0, 1), L"7.0");
        // Three bytes from each instance, added up.
        EXPECT_EQ(fx.getBinaryDataSize(0), 6) << "the second has the data, too";

        // Lets the fades pass before anything is compared.
        for (int i = 0; i < 3; ++i) play(fx, Channels(2, std::vector<float>(300)));
        const auto out = play(fx, Channels(2, std::vector<float>(4)));
        EXPECT_GT(out[0][0], 1.0f) << "both are on";
        EXPECT_EQ(out[0], out[1]) << "both started together";

        fx.setParameter(0, 0.0f, 1);
        // Gain 0 on the second channel alone adds nothing, so its 0.5 comes out unchanged.
        EXPECT_EQ(play(fx, Channels(2, std::vector<float>(4, 0.5f)))[1][3], 0.5f);
        int32_t seen[2] = {};
        // Each instance fills its own four bytes, one after the other, which makes seen[0] and
        // seen[1].
        EXPECT_EQ(fx.realtimeDataSize(5), 8);
        EXPECT_TRUE(fx.getRealtimeData(5, seen, 8));
        EXPECT_GT(seen[0], 0);
        EXPECT_EQ(seen[0], seen[1]);

        fx.setChannels(1);
        EXPECT_EQ(CountFx::s_alive, 1);
    }
    EXPECT_EQ(CountFx::s_alive, 0);
}

// Presets may hold outputs that were separated for a second branch, which a chain doesn't have.
TEST(MultiChannelFx, separatedOutputsLeaveBothChannelsWhole) {
    // The number is the index of the parameter that separates the outputs.
    for (const auto& [key, separated] :
         {std::pair{"OlvexDelay.StandardDelay", 12}, {"OlvexDelay.CustomBeat", 56}}) {
        std::vector<Channels> heard;
        for (const float value : {0.0f, 1.0f}) {
            DSPLib::MultiChannelFx fx(key);
            fx.setParameter(separated, value);
            fx.setChannels(2);
            fx.setEnabled(true);
            fx.settle();
            heard.push_back(
                play(fx, {std::vector<float>(2000, 0.1f), std::vector<float>(2000, 0.2f)}));
        }
        // The right channel gets 0.2 and the left 0.1, so more than 0.15 at the end means that the
        // right one came through itself.
        EXPECT_GT(heard[0][1].back(), 0.15f) << key;
        EXPECT_EQ(heard[0], heard[1]) << key;
    }
}

// Or a mono guitar would wander between the speakers: LFOs and noise must run together.
TEST(MultiChannelFx, theInstancesOfEveryEffectPlayAlike) {
    std::vector<float> pluck(4096);
    for (std::size_t i = 0; i < pluck.size(); ++i) {
        pluck[i] = 0.3f * std::sin(0.03f * static_cast<float>(i)) *
                   std::exp(-0.001f * static_cast<float>(i));
    }
    for (const std::string& key : listEffectKeys()) {
        DSPLib::MultiChannelFx fx(key);
        // One instance serves both channels there, so there is no pair to compare.
        if (fx.isStereo()) continue;
        fx.setEnabled(true);
        play(fx, {pluck});  // the second comes later
        fx.setChannels(2);
        // Played but not compared: the second instance has just joined, and the fades need time to
        // end.
        play(fx, {pluck, pluck});
        const auto out = play(fx, {pluck, pluck});
        EXPECT_EQ(out[0], out[1]) << key;
    }
}

TEST(MultiChannelFx, leavesAllChannelsToAStereoEffect) {
    auto fx = wrapped<Both>();
    int32_t type = 0;
    fx.getChannelType(&type);
    EXPECT_EQ(type, 2);
    fx.setChannels(2);
    fx.setEnabled(true);
    fx.settle();
    EXPECT_EQ(play(fx, {{1, 2}, {3, 4}}), (Channels{{3, 4}, {1, 2}}));
    // A stereo effect has a single instance, so channel 1 has none to ask. The call ends the
    // process, which is why this is a death test.
    EXPECT_DEATH(fx.getParameter(0, 1), "access out of bound channel");
}

TEST(MultiChannelFx, refusesAnUnknownKey) {
    try {
        DSPLib::MultiChannelFx fx("no such key");
        FAIL();
    } catch (const std::invalid_argument& error) {
        EXPECT_STREQ(error.what(), "invalid fxid");
    }
}

TEST(DecoratorFx, passesEverythingOnButTheRange) {
    struct Plain : DSPLib::DecoratorFx {
        using DecoratorFx::DecoratorFx;
    };
    {
        // With true the decorator owns the effect and deletes it, as the count after the block
        // confirms.
        Plain fx(new CountFx, true);
        fx.setParameter(1, 0.3f);
        EXPECT_EQ(fx.getParameterText(1), L"3.0");
        EXPECT_EQ(fx.getParameterCount(), 2);
        EXPECT_EQ(fx.parameterRows().size(), 2u);
        EXPECT_EQ(fx.getParameterRange(1).type, 0);
    }
    EXPECT_EQ(CountFx::s_alive, 0);
}
