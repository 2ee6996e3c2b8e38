/*
 * Checks that the cabinet stages play exactly the response they are meant to, and that their
 * meters tell the true level. Noise goes through an FxPlayer, and numpy convolves the same noise
 * with the response as an independent reference; expectSameSound compares the two. The meters are
 * checked against the sound of the last play, so they have to be read before the next one.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <random>
#include <sstream>

#include "dsp/cabinets/cabinets.h"
#include "dsp/sampleRate.h"
#include "measure/FxPlayer.h"
#include "support/numpy.h"

namespace {

std::vector<float> noise(std::size_t count) {
    std::mt19937 random(3);
    std::vector<float> samples(count);
    // Maps the 32-bit numbers to -1 to 1. The seed is fixed, so each call begins with the same
    // samples.
    for (float& sample : samples) sample = static_cast<float>(random()) / 2147483648.0f - 1.0f;
    return samples;
}

std::string list(std::span<const float> numbers) {
    std::ostringstream text;
    // Python allows the comma after the last number. The stream writes six digits, an error of at
    // most 5e-6 or -106 dB, which stays below the limit of -90 dB.
    text << '[';
    for (const float number : numbers) text << number << ',';
    text << ']';
    return text.str();
}

/// What numpy makes of `sound` and a response, 14 dB quieter.
std::vector<double> convolved(std::span<const float> sound, std::span<const float> response) {
    return numpy("0.2 * np.convolve(" + list(sound) + "," + list(response) + ")");
}

// `expected` must be at least as long as `heard`. A full convolution is longer, and its tail
// beyond `heard` is left out.
void expectSameSound(const std::vector<float>& heard, const std::vector<double>& expected) {
    double apart = 0.0, whole = 0.0;
    for (std::size_t i = 0; i < heard.size(); ++i) {
        apart += std::pow(heard[i] - expected[i], 2);
        whole += std::pow(expected[i], 2);
    }
    // -90 dB means that the difference holds less than a billionth of the energy.
    EXPECT_LT(10.0 * std::log10(apart / whole), -90.0);
}

/// The microphone before the centre, where it adds nothing of its own.
void centre(IFxCommon& cabinet) {
    for (const auto& [param, value] : {std::pair{7, 0.5f}, {8, 0.5f}, {9, 0.3f}}) {
        cabinet.setParameter(param, value);
    }
}

}  // namespace

TEST(CabinetStages, playThroughTheResponseOfTheirCabinet) {
    struct Case {
        const char* key;
        std::vector<std::pair<int, float>> settings;
        // A function and not the response itself, so that it is fetched at the comparison, after
        // g_sampleRate has been set for the case.
        std::span<const float> (*response)();
    };
    for (const float rate : {44100.0f, 48000.0f}) {
        g_sampleRate = rate;
        for (const auto& [key, settings, response] : {
                 Case{"olvex.cab2", {{0, 0.0f}}, [] { return cabinetResponse(0, 33); }},
                 Case{"olvex.cab2", {{0, 0.01f}, {1, 1.0f}}, [] { return cabinetResponse(0, 9); }},
                 Case{"olvex.cab2", {{0, 0.037f}, {1, 1.0f}}, [] { return cabinetResponse(4, 2); }},
                 Case{"olvex.cab2celestion", {}, [] { return speakerResponse(10, false, 0); }},
                 Case{"olvex.cab2celestion",
                      {{0, 0.013f}, {1, 1.0f}, {4, 0.002f}},
                      [] { return speakerResponse(13, true, 1); }},
                 Case{"olvex.cab2celestion",
                      {{4, 0.003f}},
                      [] { return speakerResponse(10, false, 2); }},
             }) {
            SCOPED_TRACE(testing::Message() << key << " at " << rate);
            FxPlayer player(key);
            centre(player.fx());
            // Comes after centre(), so that a case could still move the microphone.
            for (const auto& [param, value] : settings) player.fx().setParameter(param, value);
            player.settle();
            const auto sound = noise(1500);
            expectSameSound(player.play({sound}, 64)[0], convolved(sound, response()));
        }
    }
    g_sampleRate = 44100.0f;
}

TEST(CabinetStages, showHowLoudEachMicrophoneIs) {
    FxPlayer player("olvex.cab2");
    player.fx().setParameter(10, 0.001f);  // a second one in the same place
    player.fx().setParameter(13, 0.2f);
    player.fx().setParameter(11, 0.5f);  // 15 dB below the first
    player.settle();
    const auto heard = player.play({noise(88200)}, 64)[0];
    const auto meter = [&](int id) {
        float db = 0.0f;
        EXPECT_TRUE(player.fx().getRealtimeData(id, &db, sizeof db));
        return db;
    };
    // The detector always falls, and louder samples pull it up: in Gaussian noise it settles at
    // 0.436 of the RMS value.
    const double power =
        std::inner_product(heard.end() - 44100, heard.end(), heard.end() - 44100, 0.0);
    EXPECT_NEAR(meter(2), 20.0 * std::log10(0.436 * std::sqrt(power / 44100)), 0.5);
    EXPECT_NEAR(meter(1) - meter(0), -15.0f, 0.1f);
    // Both microphones hear the same sound in the same place, so amplitudes add and not energies:
    // 1 + 0.178 is 1.42 dB above the first alone.
    EXPECT_NEAR(meter(2) - meter(0), 20.0 * std::log10(1.0 + std::pow(10.0, -15.0 / 20.0)), 0.1);
    player.fx().setParameter(10, 0.0f);
    player.play({noise(8820)}, 64);
    // Exactly the floor of the meter, not merely a low level.
    EXPECT_EQ(meter(1), -60.0f) << "out of use";
    char more[8];
    // The size must be that of one float: eight bytes are refused for a meter that exists, and
    // four bytes for number 3, which doesn't.
    EXPECT_FALSE(player.fx().getRealtimeData(0, more, sizeof more));
    EXPECT_FALSE(player.fx().getRealtimeData(3, more, 4));
}
