/*
 * Sends short constant blocks through a MainRenderBlock whose processor merely copies, so that
 * what comes out shows the work of the block itself: choice of input, sign, level, peak, muting
 * and ceiling. The fixture keeps one block for a whole test, so fades and levels carry on from one
 * play() to the next, and the order of the calls matters. The last test checks the table by which
 * a route gets its class.
 */
#include "audio/render/MainRenderBlock.h"

#include <gtest/gtest.h>

#include <cmath>

#include "audio/devices/routeClass.h"
#include "measure/HeapWatch.h"

namespace {

/// Writes what it hears; the left side also to the right.
class Copy : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override {
        // Both outputs get the left input, so a difference between the sides afterwards was made
        // by the block.
        for (int32_t c = 0; c < buffers.channels; ++c)
            copyBuffer(buffers.inputs[0], buffers.outputs[c]);
        return 1;
    }
    std::string GetName() override { return "Copy"; }
};

class MainRenderBlockTest : public testing::Test {
protected:
    MainRenderBlockTest() {
        block.setRoot(&root);
        block.inputMuted = false;
        block.outputLevelTargetDb = 0.0f;
    }
    /// The last samples of both sides.
    std::pair<float, float> play(float left, float right) {
        std::vector<float> a(64, left);
        std::vector<float> b(64, right);
        float* const channels[] = {a.data(), b.data()};
        block.process({channels, 64, {}});
        return {a.back(), b.back()};
    }

    // Declared before the block, which keeps its address, and so destroyed after it.
    Copy root;
    MainRenderBlock block;
};

TEST_F(MainRenderBlockTest, choosesTheInput) {
    // The unknown word comes after "Right" and must leave 0.4 as it is. The mix is the mean: (0.8
    // + 0.4) / 2 = 0.6.
    const std::pair<const char*, float> kCases[] = {
        {"Left", 0.8f}, {"Right", 0.4f}, {"nonsense", 0.4f}, {"MixLeftAndRight", 0.6f}};
    float before = 0.8f;
    const auto expectFadeTo = [&](float heard) {  // within 10 ms
        for (int i = 0; i < 6; ++i) {
            const float now = play(0.8f, 0.4f).first;
            // A hard switch from 0.8 to 0.4, or from 0.6 to silence, would exceed this step.
            EXPECT_LE(std::abs(now - before), 0.22f);
            before = now;
        }
        EXPECT_FLOAT_EQ(before = play(0.8f, 0.4f).first, heard);
    };
    for (const auto& [text, heard] : kCases) {
        SCOPED_TRACE(text);
        block.setInputChannel(text);
        expectFadeTo(heard);
    }
    block.inputMuted = true;
    expectFadeTo(0.0f);
}

TEST_F(MainRenderBlockTest, turnsOneSideOverWhereTheOutputLeaksIntoTheInput) {
    for (uint32_t routeClass = 0; routeClass <= 8; ++routeClass) {
        const bool leaks = std::set<uint32_t>{1, 3, 4, 7, 8}.contains(routeClass);
        block.routeClass = RouteClass{routeClass};
        block.setOutputType("Headphone");
        // The input is on the left side alone, and the processor copies it to both. So -0.5 on the
        // right means that this side was turned over.
        EXPECT_FLOAT_EQ(play(0.5f, 0.0f).second, leaks ? -0.5f : 0.5f) << routeClass;
        block.setOutputType("Speaker");
        EXPECT_FLOAT_EQ(play(0.5f, 0.0f).second, 0.5f) << routeClass;
    }
}

TEST_F(MainRenderBlockTest, theLevelFollowsByATenthEachBlock) {
    block.outputLevelTargetDb = -100.0f;
    // Brings the level down to its target first: after 400 blocks nothing measurable is left of
    // the way.
    for (int i = 0; i < 400; ++i) play(1.0f, 1.0f);
    block.outputLevelTargetDb = 0.0f;
    for (int k = 1; k <= 44; ++k) {
        const float db = 20.0f * std::log10(play(1.0f, 1.0f).first);
        // Each block leaves nine tenths of the distance: -90 dB after the first, -81 after the
        // second, -0.97 after the 44th.
        EXPECT_NEAR(db, -100.0 * std::pow(0.9, k), 0.01) << k;
    }
}

TEST_F(MainRenderBlockTest, measuresTheHighestSampleSinceTheLastLook) {
    play(0.5f, 0.0f);
    play(0.25f, 0.0f);
    // The louder of the two blocks counts: 0.5 is -6.02 dB. Reading starts the measurement anew.
    EXPECT_NEAR(block.outputMaxVolumeInDB(), -6.02f, 0.01f);
    play(-0.5f, 0.0f);
    EXPECT_NEAR(block.outputMaxVolumeInDB(), -6.02f, 0.01f);
    // Nothing was played since the last reading, which gives the lowest value instead of a
    // logarithm of zero.
    EXPECT_EQ(block.outputMaxVolumeInDB(), -1000.0f);
    block.outputMuted = true;
    // Three blocks are 192 samples, 4.4 ms at 44100 Hz. The fourth passes the end of the fade.
    for (int i = 0; i < 3; ++i) EXPECT_GT(play(0.5f, 0.5f).first, 0.0f) << "it takes 5 ms";
    EXPECT_EQ(play(0.5f, 0.5f), std::pair(0.0f, 0.0f));
}

TEST_F(MainRenderBlockTest, aFaultIsNoLouderThanMusicAtALowVolume) {
    block.outputLevelTargetDb = -60.0f;
    // Skips the gradual approach, so that the gain is 0.001 from the first sample on.
    block.startAtTargetLevel();
    EXPECT_FLOAT_EQ(play(7.9f, 0.0f).first, 0.0079f);
    // The ceiling of 18 dB, 7.94, comes before the level: 7.94 * 0.001 = 0.00794. In the other
    // order 7.94 itself would come out.
    EXPECT_NEAR(play(1e6f, 0.0f).first, 0.00794f, 0.00001f);
}

TEST_F(MainRenderBlockTest, leavesTheHeapAlone) {
    std::vector<float> sound(64);
    float* const channels[] = {sound.data(), sound.data()};
    // Created after the vector, so that its memory isn't counted. The very first process() is.
    const HeapWatch heap;
    block.process({channels, 64, {}});
    block.process({channels, 32, {}});
    EXPECT_EQ(heap.uses(), 0);
}

TEST(classifyRoute, firstFittingRuleHolds) {
    const std::tuple<const char*, const char*, uint32_t> kCases[] = {
        {"Speaker", "MicrophoneBuiltIn", 0},  {"Headphones", "MicrophoneBuiltIn", 1},
        {"Headphones", "MicrophoneWired", 3}, {"Speaker", "USBAudio", 2},
        {"USBAudio", "USBAudio", 2},          {"Speaker", "MicrophoneWired", 6},
        {"LineOut", "USBAudio", 8},           {"", "", 8},
    };
    for (const auto& [output, input, expected] : kCases) {
        // The table names the output first, the route takes the input first.
        EXPECT_EQ(classifyRoute({input, output}, false), RouteClass{expected})
            << output << " " << input;
        // The flag outweighs both names.
        EXPECT_EQ(classifyRoute({input, output}, true), RouteClass::Usb);
    }
}

}  // namespace
