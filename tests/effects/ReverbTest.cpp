/*
 * Sends clicks and tones through the reverbs and checks the output against a formula, a list of
 * delays or a decay time. clickThrough or FxPlayer makes the sound; measuredAt then reduces it to
 * one point of its spectrum, or decaySeconds to the time it rings. The tests that use the global
 * g_sampleRate set it before they build an effect or a player, and decaySeconds divides by it too,
 * so it must still hold the rate of the sound when the decay is measured. Tests that move it away
 * from 44100 put it back at the end, since later tests share it.
 */
#include <gtest/gtest.h>

#include <complex>
#include <numbers>

#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "effects/reverb/ambient/AmbientDelay.h"
#include "effects/reverb/rack/FDNReverb.h"
#include "effects/reverb/tanks/RevmodelDnSample.h"
#include "effects/reverb/tanks/revmodel.h"
#include "measure/FxPlayer.h"
#include "measure/tone.h"

namespace {

using Complex = std::complex<double>;

/// Eight combs and four all-passes, in samples.
struct Network {
    int combs[8];
    int allPasses[4];
};
constexpr Network kLeft44 = {{1116, 1188, 1276, 1356, 1422, 1490, 1556, 1615},
                             {556, 440, 340, 223}};
constexpr Network kRight44 = {{1162, 1240, 1322, 1401, 1468, 1536, 1602, 1662},
                              {602, 486, 385, 270}};
// The 44100 Hz lengths times 48000 / 44100, cut to whole samples: 1162 becomes 1264.8 and so 1264,
// and 602 becomes 655.2 and so 655.
constexpr Network kRight48 = {{1264, 1349, 1438, 1525, 1597, 1671, 1743, 1808},
                              {655, 528, 420, 293}};
// Half of kLeft44, rounded down: 1615 / 2 = 807.5 becomes 807.
constexpr Network kLeft22 = {{558, 594, 638, 678, 711, 745, 778, 807}, {278, 220, 170, 111}};

/// The transfer function, written down from the drawing of the network.
Complex responseAt(const Network& network, double turnsPerFrame, double feedback, double damp) {
    // A delay only turns the phase: at 0.05 turns per frame, 10 frames are half a turn, which
    // gives -1.
    const auto delayed = [&](int frames) {
        return std::polar(1.0, -2.0 * std::numbers::pi * turnsPerFrame * frames);
    };
    // A one-pole low-pass inside the loop of each comb. Its gain at 0 Hz is 1 for whatever damp,
    // so there the feedback alone sets the level.
    const Complex lowPass = (1.0 - damp) / (1.0 - damp * delayed(1));
    Complex sum = 0.0;
    // The combs run side by side, so their answers add up. At 0 Hz with a feedback of 0.812 each
    // gives 1 / 0.188 = 5.32, and the eight give 42.6.
    for (const int n : network.combs) sum += delayed(n) / (1.0 - feedback * lowPass * delayed(n));
    // These stages follow one another, so they multiply. Their gain is not flat: it is 1 where the
    // delay makes whole turns and 2.5 / 1.5 = 1.67 where it makes half a turn.
    for (const int n : network.allPasses)
        sum *= (1.5 * delayed(n) - 1.0) / (1.0 - 0.5 * delayed(n));
    return 0.015 * sum;
}

// One point of the Fourier sum, with its phase. The sound has to have died away by its end,
// because a tail that is cut off would count as a difference from the formula.
Complex measuredAt(const std::vector<float>& impulseResponse, double turnsPerFrame) {
    Complex sum = 0.0;
    for (std::size_t i = 0; i < impulseResponse.size(); ++i) {
        const double turns = turnsPerFrame * static_cast<double>(i);
        // Only the fraction of a turn matters, and dropping the whole turns keeps the angle small
        // and exact late in a long sound.
        sum += static_cast<double>(impulseResponse[i]) *
               std::polar(1.0, -2.0 * std::numbers::pi * (turns - std::floor(turns)));
    }
    return sum;
}

/// Blocks of many lengths, the first sample of `left` and `right` a click.
template <class Model>
std::vector<std::vector<float>> clickThrough(Model& model, int frames) {
    const FlushDenormals flush;
    std::vector<std::vector<float>> sound(2, std::vector<float>(static_cast<std::size_t>(frames)));
    sound[0][0] = sound[1][0] = 1.0f;
    // The sizes run 1, 8, 15 and so on, wrap round after 300 and never pass 306. The last block is
    // cut to what is left, so that `done` ends exactly on `frames`.
    for (int done = 0, size = 1; done < frames; done += size, size = size % 300 + 7) {
        size = std::min(size, frames - done);
        // Input and output are the same buffers, so the model is also tested working in place.
        float* at[] = {sound[0].data() + done, sound[1].data() + done};
        model.processBlock(at, at, 2, size);
    }
    return sound;
}

// Compares complex numbers, so a wrong delay fails even where the loudness is right: one sample at
// 0.43 turns the phase by 155 degrees. The small absolute part of the tolerance is for points
// where the response is nearly zero.
void expectResponse(const std::vector<float>& heard, const Network& network, double feedback,
                    double damp, double gain) {
    for (const double turns : {0.0, 0.0021, 0.0113, 0.05, 0.2, 0.43}) {
        const Complex expected = gain * responseAt(network, turns, feedback, damp);
        EXPECT_LT(std::abs(measuredAt(heard, turns) - expected), 0.002 * std::abs(expected) + 1e-5)
            << "at " << turns << " of the rate";
    }
}

TEST(Reverb, answersAsItsFormulaSays) {
    revmodel model;
    model.setRoomSize(0.4f);
    model.setDamp(0.3f);
    model.setWet(0.5f);
    model.setDry(1.0f);
    // A room size of 0.4 stands for a feedback of 0.812. In 200000 frames the longest comb, 1662,
    // goes round 120 times and falls to about 1e-11, so the next run on the same model is not
    // disturbed by this one.
    const double feedback = 0.7 + 0.28 * 0.4;
    model.setRate(44100);
    auto heard = clickThrough(model, 200000);
    // The wet level of 0.5 counts three times, hence 1.5. The formula has no term for the direct
    // click, so a click left in the output at frame 0 would fail here.
    expectResponse(heard[0], kLeft44, feedback, 0.3, 1.5);
    expectResponse(heard[1], kRight44, feedback, 0.3, 1.5);

    // After the swap, output 0 must answer with the right lengths, and a width of 0 halves the
    // gain from 1.5 to 0.75.
    model.setSwapStereo(true);
    model.setWidth(0.0f);
    expectResponse(clickThrough(model, 200000)[0], kRight44, feedback, 0.3, 0.75);
    model.setRate(48000);
    expectResponse(clickThrough(model, 200000)[0], kRight48, feedback, 0.3, 0.75);
}

TEST(Reverb, answersAsItsFormulaSaysAtAReducedRate) {
    RevmodelDnSample model;
    model.setRoomSize(0.4f);
    model.setWet(0.5f);
    model.setDamp(5000.0f);
    model.setRate(96000);  // too high: ignored
    // Here damp is given in Hz and becomes the pole of the low-pass: 5000 Hz at 22050 Hz gives
    // exp(-1.425) = 0.24. The rate stays 22050 because the call above has no effect.
    const double damp = std::exp(-2.0 * std::numbers::pi * 5000.0 / 22050.0);
    expectResponse(clickThrough(model, 100000)[1], kLeft22, 0.7 + 0.28 * 0.4, damp, 1.5);
}

/// The times of a reverb's first six reflections, in samples, from a click.
TEST(Reverb, hearsTheWallsWhereTheyAre) {
    g_sampleRate = 44100.0f;
    FxPlayer player("olvex.roomControl");
    player.settle();
    FxPlayer::Channels in(1, std::vector<float>(1000));
    in[0][0] = 1.0f;
    const auto out = player.play(in, 64);
    EXPECT_FLOAT_EQ(out[0][0], 1.0f);
    // The last sample before the first wall must still be silent, which pins the reflection to
    // sample 42 and not earlier.
    EXPECT_LT(std::abs(out[0][41]), 1e-6f);
    for (const int wall : {42, 103, 142, 149, 470, 516}) {
        EXPECT_GT(std::abs(out[0][wall]), 1.5f * std::abs(out[0][wall - 1])) << wall;
    }
}

TEST(Reverb, leavesTheDrySoundOnItsSide) {
    g_sampleRate = 44100.0f;
    for (const char* key : {"olvex.roomControlDesktop", "FreeVerb", "Ulvo2.DigitalReverb"}) {
        SCOPED_TRACE(key);
        FxPlayer player(key);
        player.settle();
        FxPlayer::Channels in(2, std::vector<float>(44100));
        in[1][0] = 1.0f;
        const auto out = player.play(in, 64);
        // Only the first frame is checked, and exactly: the click went into channel 1, so any dry
        // sound mixed across would show up in channel 0.
        EXPECT_EQ(out[0][0], 0.0f);
        EXPECT_FLOAT_EQ(out[1][0], 1.0f);
    }
}

/// How long a click rings until 60 dB are gone, from the fall between 5 and 25 dB.
double decaySeconds(const std::vector<float>& sound) {
    std::vector<double> left(sound.size());  // the energy still to come
    double sum = 0.0;
    // Summing from the end gives a curve that never rises, so the first value below a level is the
    // only crossing. Silence gives 0 seconds, as no energy is below zero.
    for (std::size_t i = sound.size(); i-- > 0;) left[i] = sum += double{sound[i]} * sound[i];
    const auto until = [&](double db) {
        const double level = left[0] * std::pow(10.0, -db / 10.0);
        return std::ranges::find_if(left, [=](double energy) { return energy < level; });
    };
    // The fall of 20 dB is taken three times: 44100 frames between the two crossings at 44100 Hz
    // make 3 s.
    return 3.0 * static_cast<double>(until(25.0) - until(5.0)) / g_sampleRate;
}

TEST(Reverb, diesAwayInTheTimeItIsTold) {
    const FlushDenormals flush;
    for (const float rate : {44100.0f, 32000.0f, 96000.0f}) {
        for (const float seconds : {0.8f, 3.0f}) {
            SCOPED_TRACE(testing::Message() << seconds << " s at " << rate << " Hz");
            g_sampleRate = rate;
            FDNReverb reverb;
            reverb.setParameter(FDNReverb::EarlyGain, 0.0f);
            reverb.setParameter(FDNReverb::LateGain, 1.0f);
            reverb.setParameter(FDNReverb::WetDelay, 0.1f);
            // Undoes a scale from 0.01 to 10 s, and the next line one from 0.01 to 6 s. With both
            // set to the same time, low and high tones die away together and one decay describes
            // the sound.
            reverb.setParameter(FDNReverb::LowDecay, (seconds - 0.01f) / 9.99f);
            reverb.setParameter(FDNReverb::HighDecay, (seconds - 0.01f) / 5.99f);
            reverb.setParameter(FDNReverb::Mix, 1.0f);
            std::vector<float> sound(static_cast<std::size_t>(2.0f * seconds * rate));
            sound[0] = 1.0f;
            float* at = sound.data();
            reverb.processBlock(&at, &at, static_cast<int32_t>(sound.size()));
            // The nearest of the late lines is heard 34.7 ms after the delay of 10 ms.
            const auto late = static_cast<std::size_t>((0.01 + 1531 / 44100.0) * rate);
            // The product may be cut to the sample before, so both neighbours are looked at. At
            // 44100 Hz the place is 441 + 1531 = 1972.
            EXPECT_GT(std::abs(sound[late]) + std::abs(sound[late - 1]), 0.05f);
            // The build-up is dropped before measuring. At 0.8 s, 1.5 s remain, far more than the
            // fall of 25 dB needs.
            sound.erase(sound.begin(), sound.begin() + static_cast<int>(0.1f * rate));
            EXPECT_NEAR(decaySeconds(sound) / seconds, 1.0, 0.08);
        }
    }
    g_sampleRate = 44100.0f;
}

TEST(Reverb, doesNotClickWhileItsDelayIsTurned) {
    g_sampleRate = 44100.0f;
    FxPlayer player("Ulvo2.ReverbProRack");
    player.fx().setParameter(14, 1.0f);  // nothing but the room
    player.settle();
    const FxPlayer::Channels tone{sineTone(110.0f, 0.5f, 44100.0f)};
    // The largest step from one sample to the next; a click would stand out from the steps of the
    // tone itself.
    const auto steepest = [&] {
        const auto out = player.play(tone, 64)[0];
        float most = 0.0f;
        for (std::size_t i = 1; i < out.size(); ++i) {
            most = std::max(most, std::abs(out[i] - out[i - 1]));
        }
        return most;
    };
    // Two rounds are thrown away so that `still` is measured with the room already filled.
    player.play(tone, 64);
    player.play(tone, 64);
    const float still = steepest();
    for (const float preDelay : {0.6f, 0.1f, 0.35f}) {
        // There is no settle() after this, so the change itself falls into the sound that is
        // measured.
        player.fx().setParameter(2, preDelay);
        EXPECT_LT(steepest(), 3.0f * still) << preDelay;
    }
}

TEST(Reverb, ringsAsLongAtAnyRate) {
    for (const float type : {0.2f, 0.3f, 0.8f}) {
        double usual = 0.0;
        for (const float rate : {44100.0f, 32000.0f, 48000.0f, 88200.0f}) {
            SCOPED_TRACE(testing::Message() << "type " << type << " at " << rate << " Hz");
            g_sampleRate = rate;
            FxPlayer player("olvex.reverb");
            player.fx().setParameter(6, type);
            player.settle();
            FxPlayer::Channels in(1, std::vector<float>(static_cast<std::size_t>(4.0f * rate)));
            in[0][0] = 1.0f;
            auto out = player.play(in, 61);
            // The dry click would hold much of the energy and make the measured fall too steep.
            out[0][0] = 0.0f;
            const double seconds = decaySeconds(out[0]);
            // The first rate, 44100, sets the time that the other rates are held to within 20
            // percent.
            if (usual == 0.0) usual = seconds;
            EXPECT_GT(seconds, 0.3);
            EXPECT_NEAR(seconds / usual, 1.0, 0.2);
        }
    }
    g_sampleRate = 44100.0f;
}

TEST(Reverb, hearsAGrainAfterTwoOfItsLengthsAndTwiceTheDelay) {
    for (const float delaySeconds : {0.0f, 0.05f, 9.0f}) {
        SCOPED_TRACE(delaySeconds);
        g_sampleRate = 44100.0f;
        AmbientDelay delay;
        delay.onSampleRateChanged();
        delay.setPitch(0.0f);
        delay.setGrainLength(0.1f);
        delay.setDelayTime(delaySeconds);
        delay.setDryGain(0.5f);
        delay.setWetGain(2.0f);
        std::vector<float> sound(6 * 44100);
        constexpr int kClick = 44100;
        sound[kClick] = 1.0f;
        delay.processBlock(sound);
        EXPECT_NEAR(sound[kClick], 0.5f, 0.01f);
        const auto loudest = std::max_element(sound.begin() + kClick + 1, sound.end());
        // Two grains of 0.1 s plus twice the delay: 0.05 s gives 0.3 s, or 13230 samples. For 9 s
        // the sum of 18.2 s is held at 3.91 s, which still fits into the 5 s after the click.
        const float late = std::min(0.2f + 2.0f * delaySeconds, 3.91f);  // within the line
        EXPECT_NEAR(static_cast<float>(loudest - sound.begin() - kClick), 44100.0f * late, 3.0f);
        EXPECT_GT(*loudest, 1.0f);
    }
}

TEST(Reverb, shimmersInOctaves) {
    g_sampleRate = 44100.0f;
    constexpr double kTone = 330.0;
    FxPlayer::Channels in(1, std::vector<float>(44100 * 3));
    for (int i = 0; i < 44100 * 2; ++i) {
        in[0][i] = static_cast<float>(0.2 * std::sin(2.0 * std::numbers::pi * kTone * i / 44100.0));
    }
    const auto tailAt = [&](float type, double hz) {
        FxPlayer player("Ulvo2.AmbientReverb");
        player.fx().setParameter(3, type);
        player.settle();
        const auto out = player.play(in, 64);
        // The last 0.7 s, from 0.3 s after the tone has stopped. They hold 231 whole periods of
        // 330 Hz, so the tone doesn't leak into its octaves. Half the number of samples, 15435,
        // turns the sum into an amplitude.
        return std::abs(measuredAt({out[0].end() - 30870, out[0].end()}, hz / 44100.0)) / 15435.0;
    };
    for (const double octave : {2.0, 4.0, 8.0}) {
        SCOPED_TRACE(octave);
        EXPECT_GT(tailAt(0.25f, octave * kTone), 3e-3);
        EXPECT_LT(tailAt(0.0f, octave * kTone), 1e-4);
    }
}

}  // namespace
