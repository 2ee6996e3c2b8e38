/*
 * Feeds bent sines of known spectrum to loudestFalseTone and expects the loudest partial that
 * folded back from above half the rate. Its level is relative to the fundamental. An unbent sine
 * at the same pitch must then show next to nothing, which tells the measurement's own floor.
 */
#include "measure/falseTones.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <vector>

TEST(FalseTones, areFoundWhereFourierPutsThem) {
    struct Case {
        const char* name;
        double noteHz, rateHz;
        double (*curve)(double);
        double db, hz;
    };
    const auto cube = [](double x) { return x * x * x; };                // 3/4 sin x - 1/4 sin 3x
    const auto square = [](double x) { return std::copysign(1.0, x); };  // harmonic m is 1/m loud
    // A partial above half the rate comes back at the rate minus its frequency: 19 * 1234.5 =
    // 23455.5 Hz is heard at 44100 - 23455.5 = 20644.5 Hz. The 17th, at 20986.5 Hz, still fits, so
    // the 19th is the loudest that folds.
    const Case kCases[] = {
        {"third harmonic", 10000, 44100, cube, 20 * std::log10(1.0 / 3.0), 14100},
        {"19th harmonic", 1234.5, 44100, square, 20 * std::log10(1.0 / 19.0), 20644.5},
        {"13th harmonic", 1234.5, 32000, square, 20 * std::log10(1.0 / 13.0), 15951.5},
    };
    for (const Case& c : kCases) {
        std::vector<float> sound(40000);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            const double phase =
                2.0 * std::numbers::pi * c.noteHz * static_cast<double>(i) / c.rateHz;
            sound[i] = static_cast<float>(c.curve(std::sin(phase + 0.1)));
        }
        const FalseTone found = loudestFalseTone(sound, c.noteHz, c.rateHz);
        EXPECT_NEAR(found.db, c.db, 0.9) << c.name;  // between two bins a tone is up to 0.8 dB low
        EXPECT_NEAR(found.hz, c.hz, 1.0) << c.name;
        for (std::size_t i = 0; i < sound.size(); ++i) {
            sound[i] = static_cast<float>(
                std::sin(2.0 * std::numbers::pi * c.noteHz * static_cast<double>(i) / c.rateHz));
        }
        EXPECT_LT(loudestFalseTone(sound, c.noteHz, c.rateHz).db, -90.0) << c.name;
    }
}
