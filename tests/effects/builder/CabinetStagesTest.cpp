#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <sstream>

#include "dsp/cabinets.h"
#include "dsp/sampleRate.h"
#include "measure/FxPlayer.h"
#include "support/numpy.h"

namespace {

std::vector<float> noise(std::size_t count) {
    std::mt19937 random(3);
    std::vector<float> samples(count);
    for (float& sample : samples) sample = static_cast<float>(random()) / 2147483648.0f - 1.0f;
    return samples;
}

std::string list(std::span<const float> numbers) {
    std::ostringstream text;
    text << '[';
    for (const float number : numbers) text << number << ',';
    text << ']';
    return text.str();
}

/// What numpy makes of `sound` and a response, 14 dB quieter.
std::vector<double> convolved(std::span<const float> sound, std::span<const float> response) {
    return numpy("0.2 * np.convolve(" + list(sound) + "," + list(response) + ")");
}

void expectSameSound(const std::vector<float>& heard, const std::vector<double>& expected) {
    double apart = 0.0, whole = 0.0;
    for (std::size_t i = 0; i < heard.size(); ++i) {
        apart += std::pow(heard[i] - expected[i], 2);
        whole += std::pow(expected[i], 2);
    }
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
        float value;
        int bank, entry;
        float back;
    };
    for (const float rate : {44100.0f, 48000.0f}) {
        g_sampleRate = rate;
        for (const auto& [value, bank, entry, back] :
             {Case{0.0f, 0, 33, 0.0f},  // the first one
              Case{0.01f, 0, 9, 1.0f}, Case{0.037f, 4, 2, 1.0f}}) {
            SCOPED_TRACE(testing::Message() << value << " at " << rate);
            FxPlayer player("olvex.cab2");
            centre(player.fx());
            player.fx().setParameter(0, value);
            player.fx().setParameter(1, back);
            player.settle();
            const auto sound = noise(1500);
            const auto heard = player.play({sound}, 64)[0];
            expectSameSound(heard, convolved(sound, cabinetResponse(bank, entry)));
        }
    }
    g_sampleRate = 44100.0f;
}
