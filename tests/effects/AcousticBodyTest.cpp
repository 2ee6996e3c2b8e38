/*
 * Checks the acoustic body effects, from the impulse responses of their models to the way a body
 * is selected and heard. bodyResponse is measured directly, while the other tests go through
 * effects made by key, either bare or inside an FxPlayer. Body codes are small fractions, and in
 * AcousticImg they can arrive by an old parameter or the current one.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>

#include "dsp/response.h"
#include "dsp/sampleRate.h"
#include "effects/amps/bodies.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/HeapWatch.h"

TEST(AcousticBody, peaksWhereItsModelDoesAndRingsAsLoudly) {
    struct Print {
        BodySet set;
        int body;
        int peakAt;
        float peak;
        float energy;
    };
    // clang-format off
    constexpr Print kPrints[] = {
        {BodySet::Imager,    0, 15, -0.8786f, 20.54f}, {BodySet::Imager,    1, 14, -0.9463f, 13.76f},
        {BodySet::Imager,    2, 47,  0.9660f, 9.166f}, {BodySet::Imager,    3, 31,  0.9660f, 11.10f},
        {BodySet::Imager,    4, 15, -0.9659f, 5.920f}, {BodySet::Imager,    5, 76,  0.9661f, 11.11f},
        {BodySet::Simulator, 0,  4, -0.9431f, 5.505f}, {BodySet::Simulator, 1,  4, -0.9441f, 3.759f},
        {BodySet::Simulator, 2,  4, -0.9692f, 6.968f}, {BodySet::Simulator, 3,  5, -0.9447f, 14.90f},
        {BodySet::Simulator, 4, 15, -0.8786f, 20.53f}, {BodySet::Simulator, 5, 76,  0.9661f, 11.11f},
    };
    // clang-format on
    g_sampleRate = 44100.0f;
    for (const auto& [set, body, peakAt, peak, energy] : kPrints) {
        SCOPED_TRACE(testing::Message() << "set " << static_cast<int>(set) << ", body " << body);
        const std::vector<float> response = bodyResponse(set, body, 453);
        // The search goes by absolute value but returns the sample itself, so its sign is compared
        // with the table as well.
        const auto highest =
            std::ranges::max_element(response, {}, [](float sample) { return std::abs(sample); });
        EXPECT_EQ(highest - response.begin(), peakAt);
        EXPECT_NEAR(*highest, peak, 1e-4f);
        // The product of the response with itself is its energy, the sum of the squared samples.
        const float heard =
            std::inner_product(response.begin(), response.end(), response.begin(), 0.0f);
        // Energies run from 3.759 to 20.54, so the tolerance is a share of 0.3 % and not a fixed
        // amount.
        EXPECT_NEAR(heard / energy, 1.0f, 0.003f);
    }
}

TEST(AcousticBody, isChosenByCode) {
    const auto imager = createEffect("VANTLE.AcousticImgAura");
    EXPECT_EQ(imager->getParameterText(1), L"Bluegrass");
    for (const auto& [code, name] : {std::pair{0.0004f, L"Dreadnought"},
                                     {0.001f, L"Orchestra"},
                                     {0.004f, L"Piezo"},
                                     {0.0049f, L"Bluegrass"}}) {
        imager->setParameter(1, code);
        EXPECT_EQ(imager->getParameterText(1), name);
    }
    // The oldest imager passes the code on to where its body is now.
    const auto old = createEffect("AcousticImg");
    EXPECT_EQ(old->getParameter(1), 0.0f);
    EXPECT_EQ(old->getParameter(6), 1.0f);
    old->setParameter(1, 0.002f);
    EXPECT_EQ(old->getParameter(6), 0.002f);
    old->setParameter(6, 0.003f);
    // Applying the rate must keep the 0.003 set last, and not bring back the 0.002 that came
    // through parameter 1.
    old->applySampleRate();
    EXPECT_EQ(old->getParameter(6), 0.003f);
}

TEST(AcousticBody, jumboNeitherBoomsNorHissesOutOfAnElectricGuitar) {
    FxPlayer player("AcousticPro");
    player.fx().setParameter(5, 0.003f);
    player.settle();
    std::vector<float> impulse(4096);
    // The small impulse lowers each level by the same 40 dB, which cancels because only
    // differences between bands are checked.
    impulse[0] = 0.01f;
    const std::vector<float> response = player.play({impulse}, 64)[0];
    const auto levelDb = [&](double fromHz, double toHz) {
        constexpr int kTones = 40;
        double power = 0.0;
        for (int i = 0; i < kTones; ++i) {
            // The tones are spaced evenly by ratio, each in the middle of its step: from 80 to 120
            // Hz the first is 80 * 1.5^(0.5 / 40) = 80.4 Hz.
            const double hz = fromHz * std::pow(toHz / fromHz, (i + 0.5) / kTones);
            power += std::pow(gainAt(response, hz, 44100.0), 2.0);
        }
        return 10.0 * std::log10(power / kTones);
    };
    const double middle = levelDb(200.0, 1000.0);
    // The bass may stand 2 to 8 dB above the middle.
    EXPECT_NEAR(levelDb(80.0, 120.0) - middle, 5.0, 3.0);
    EXPECT_LT(levelDb(5000.0, 8000.0) - middle, 17.0);
}

TEST(AcousticBody, leavesTheSoundAloneWithoutBlend) {
    FxPlayer player("AcousticImg");
    player.fx().setParameter(0, 0.5f);  // 0 dB
    player.fx().setParameter(2, 0.0f);
    player.settle();
    std::vector<float> sound(512);
    for (std::size_t i = 0; i < sound.size(); ++i)
        sound[i] = std::sin(0.1f * static_cast<float>(i));
    // Exact equality leaves no room for a rounding error or a delay in the dry path.
    EXPECT_EQ(player.play({sound}, 64)[0], sound);
}

TEST(AcousticBody, isDesignedBeforeTheLockIsTaken) {
    const auto fx = createEffect("AcousticImg");
    for (const int parameter : {1, 6}) {  // the old place of the body, and the new
        const float body = 0.0005f * static_cast<float>(parameter + 1);
        // The same value has to be prepared first, so that setParameter finds the work done. The
        // watch starts after this call and therefore counts only what setParameter itself takes
        // from the heap.
        fx->prepareParameter(parameter, body);
        const HeapWatch heap;
        fx->setParameter(parameter, body);
        EXPECT_EQ(heap.uses(), 0) << parameter;
        EXPECT_EQ(fx->getParameter(6), body);
    }
}
