/*
 * Buffers 0 and 1 carry branch A and buffers 2 and 3 branch B, and the tests check how effects
 * exchange, mix and split the two, then how a stereo imager treats the first pair. Each buffer
 * gets its own noise, so a sound in the wrong place can't pass for the right one. Plain routing
 * must match sample for sample; mixed or filtered sound is worked out here in double precision and
 * compared in dB.
 */
#include "effects/MultiChannelFx.h"
#include "effects/utility/StereoImager.h"
#include "studio.h"

using namespace studio;

namespace {

using Routing = studio::Test;
using Imager = studio::Test;
using Branches = std::array<Sound, 4>;

Branches fourNoises() {
    return {noise(0.05f, 1), noise(0.05f, 2), noise(0.05f, 3), noise(0.05f, 4)};
}

/// In place, as one block.
Branches routed(IFxCommon& fx, Branches sound, int channels = 2) {
    // `sound` is a copy, so the caller keeps the input for comparison. All four pointers are
    // handed over whatever `channels` is, because branch B lies beyond the counted channels.
    float* buffers[] = {sound[0].data(), sound[1].data(), sound[2].data(), sound[3].data()};
    fx.process({channels, static_cast<int>(sound[0].size()), buffers, buffers, nullptr});
    return sound;
}

}  // namespace

TEST_F(Routing, exchangesTheMiddleBuffersAndBack) {
    FxPlayer before = playerOf("Ulvo2.MiddleFxInputRouting"),
             behind = playerOf("Ulvo2.MiddleFxOutputRouting");
    const Branches in = fourNoises(), between = routed(before.fx(), in);
    EXPECT_EQ(between, (Branches{in[0], in[2], in[1], in[3]}));
    EXPECT_EQ(routed(behind.fx(), between), in);
    EXPECT_EQ(routed(before.fx(), in, 1), in);

    FxPlayer off("Ulvo2.MiddleFxInputRouting");
    off.load({in[0], in[1], in[2], in[3]}, 0, 64);
    off.process();
    for (int c = 0; c < 4; ++c) EXPECT_TRUE(std::ranges::equal(off.input(c), off.output(c)));
}

TEST_F(Routing, mixersWeighDelayAndPanEachBranch) {
    const Values values = {{0, 0.76f}, {1, 0.2f}, {2, 1.0f}, {3, 1.0f}, {4, 0.9f}};
    const Branches in = fourNoises();
    for (const bool isStereoOut : {false, true}) {
        for (const int channels : {1, 2}) {
            SCOPED_TRACE(testing::Message() << isStereoOut << ", " << channels << " channels");
            // The stereo-out mixer halves the sum of a pair but has 6.03265 dB more gain: for two
            // channels 0.5 * 1 lies close to the 1 * 0.4993 of the plain mixer.
            const double raisedDb = isStereoOut ? 6.03265 : 0.0;
            const double a = gainOf(raisedDb - 6.03265), b = gainOf(raisedDb + 5.9953);
            // `first` is the left buffer of a branch, 0 for A and 2 for B. A negative `at` is the
            // time before the delayed branch begins.
            const auto branch = [&](int first, int at) -> double {
                if (at < 0) return 0.0;
                if (channels == 1) return in[first][at];
                return (isStereoOut ? 0.5 : 1.0) * (in[first][at] + in[first + 1][at]);
            };
            const bool pans = isStereoOut || channels == 2;
            Sound left, right;
            for (int i = 0; i < std::ssize(in[0]); ++i) {
                const double x = a * branch(0, i - 132), y = b * branch(2, i);
                // The shares of a branch add up to 1: A gives 0.8 to the left and 0.2 to the
                // right, B 0.1 and 0.9. Without panning, buffer 1 must keep its input.
                left.push_back(pans ? 0.8 * x + 0.1 * y : x + y);
                right.push_back(pans ? 0.2 * x + 0.9 * y : in[1][i]);
            }
            const Branches out =
                routed(playerOf(isStereoOut ? "Ulvo2.MixerStereoOut" : "Ulvo2.Mixer", values).fx(),
                       in, channels);
            EXPECT_LT(differenceDb(left, out[0]), -90.0);
            EXPECT_LT(differenceDb(right, out[1]), -90.0);
        }
    }
    EXPECT_EQ(peakOf(routed(playerOf("Ulvo2.MixerStereoOut", {{0, 0}, {3, 0}}).fx(), in)[0]), 0.0f);
}

TEST_F(Routing, theSplitterDividesBySignalFrequencyOrLevel) {
    const Branches in = fourNoises();
    const Sound none(in[0].size());
    const Branches onlyA = {in[0], in[1], none, none}, onlyB = {none, none, in[0], in[1]};
    const auto split = [&](const Values& values) {
        return routed(playerOf("Ulvo2.Splitter", values).fx(), in);
    };
    EXPECT_EQ(split({}), onlyB);
    EXPECT_EQ(split({{1, 0.0f}}), onlyA);
    EXPECT_EQ(split({{1, 0.001f}}), (Branches{in[0], in[1], in[0], in[1]}));

    const Branches bands = split({{0, 0.001f}, {2, 1.0f}});
    for (int c = 0; c < 4; ++c) {
        // Highs go to A and lows to B. `c % 2` picks the source: buffers 0 and 2 both come from
        // input 0, each through a state that starts at zero.
        const Biquad filter = (c < 2 ? cookbook::highPass : cookbook::lowPass)(1951.1666, 4);
        std::array<double, 2> state{};
        Sound expected;
        for (const float x : in[c % 2]) expected.push_back(filter.step(x, state));
        EXPECT_LT(differenceDb(expected, bands[c]), -80.0) << c;
    }

    FxPlayer byLevel = playerOf("Ulvo2.Splitter", {{0, 0.002f}, {3, 0.5f}});
    play(byLevel, Sound(frames(1.5)));
    const Sound toA = play(byLevel, Sound(frames(0.6), 0.5f));
    EXPECT_NEAR(toA[0], 0.0f, 0.001f);
    // After a quarter of a second A has half of the 0.5 put in, so the change is a fade.
    EXPECT_NEAR(toA[frames(0.25)], 0.25f, 0.005f);
    // Needs the same player: its fade to A must be over after the 0.6 s of loud sound.
    EXPECT_EQ(routed(byLevel.fx(), in), onlyA);
}

TEST_F(Routing, passesTheSoundInAChain) {
    for (const char* key : {"Ulvo2.Splitter", "VANTLE.Mixer", "Ulvo2.MixerStereoOut",
                            "Ulvo2.MiddleFxInputRouting", "Ulvo2.MiddleFxOutputRouting"}) {
        // The splitter, the stereo-out mixer and the exchanges alter the buffers in the tests
        // above, but inside a MultiChannelFx they must leave all four alone.
        DSPLib::MultiChannelFx fx(key);
        fx.setChannels(2);
        fx.setEnabled(true);
        EXPECT_EQ(routed(fx, fourNoises()), fourNoises()) << key;
        fx.clear();
        fx.settle();
        EXPECT_EQ(routed(fx, fourNoises()), fourNoises()) << key << ", renewed";
    }
}

TEST_F(Imager, takesItsStepsInOrder) {
    const Branches in = fourNoises();
    for (int switches = 0; switches < 16; ++switches) {
        const bool swaps = switches & 1, isMono = switches & 2;
        const bool invertsLeft = switches & 4, invertsRight = switches & 8;
        const double width = switches / 15.0, a = 0.7, b = 0.9;
        // The side goes from -12 dB at width 0 to +12 dB at 1. The middle stays at 1 up to width
        // 0.5, then falls to 0.707.
        const double sideGain = gainOf(24 * width - 12),
                     midGain = std::min(1.0, 1.293 - 0.586 * width);
        const Biquad crossover = cookbook::lowPass(215.5, 3);
        std::array<double, 2> states[2] = {};
        Sound left, right;
        for (std::size_t i = 0; i < in[0].size(); ++i) {
            const double lowL = crossover.step(in[0][i], states[0]),
                         lowR = crossover.step(in[1][i], states[1]);
            // The highs are what the low pass leaves, so the bands add up to the input. Only highs
            // reach the side; the lows stay in the middle at every width.
            const double highL = in[0][i] - lowL, highR = in[1][i] - lowR;
            const double mid = 0.707 * ((highL + highR) * (isMono ? 1 : midGain) + lowL + lowR);
            const double side = isMono ? 0 : 0.707 * sideGain * (highL - highR);
            const double l = mid + side, r = mid - side;
            // Inversion follows panning, so it also turns the share that came from the other
            // channel. `a` is 1 - 0.3 and `b` is 0.9, from values 2 and 3.
            left.push_back((invertsLeft ? -1 : 1) * (a * l + (1 - b) * r));
            right.push_back((invertsRight ? -1 : 1) * (b * r + (1 - a) * l));
        }
        FxPlayer player = playerOf("mastering.stereoImaging", {{0, 0.5f},
                                                               {1, width},
                                                               {2, 0.3f},
                                                               {3, 0.9f},
                                                               {4, swaps},
                                                               {5, isMono},
                                                               {6, invertsLeft},
                                                               {7, invertsRight}});
        const Branches out = routed(player.fx(), in);
        // The swap comes last: `swaps` as an index is 0 or 1, the buffer in which the left one
        // ends up.
        EXPECT_LT(differenceDb(left, out[swaps]), -90.0) << switches;
        EXPECT_LT(differenceDb(right, out[!swaps]), -90.0) << switches;
        EXPECT_EQ(routed(player.fx(), in, 1), in);
    }
}

TEST_F(Imager, ignoresWhatIsOutOfRangeAndHasNoJumpAtTheCentre) {
    const auto heard = [](auto set) {
        StereoImager imager;
        set(imager);
        float left = 1.0f, right = 0.0f;
        imager.process({&left, 1}, {&right, 1});
        return std::pair{left, right};
    };
    const std::pair mono = {0.707f, 0.707f};
    EXPECT_EQ(heard([](StereoImager& imager) { imager.setWidth(1.2f), imager.setPan(0.5f, 1.5f); }),
              mono);
    EXPECT_EQ(heard([](StereoImager& imager) { imager.setWidth(0.5f); }), std::pair(1.414f, 0.0f));
    // Width 0.5 alone gives 0.707 + 0.707 on the left and 0.707 - 0.707 on the right. 0 is the
    // centre for `setPan`, which shares the 1.414 equally.
    EXPECT_EQ(heard([](StereoImager& imager) { imager.setWidth(0.5f), imager.setPan(0, 0); }),
              mono);
}
