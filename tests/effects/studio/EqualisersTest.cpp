/*
 * Compares equalisers with reference responses computed from biquads. A click is played through an
 * effect, and the gain of the answer at single frequencies is held against a formula from
 * kEqualisers that reads the same knob values. The FIR equaliser is compared in the time domain
 * instead, with the impulse response of the matching filter shifted by the delay of a band. Other
 * tests cover neutral bands, linked channels and changes during play. Some tests write
 * g_sampleRate, and the order of those writes, of building the player and of applying the new rate
 * is part of what they test.
 */
#include "studio.h"

using namespace studio;
using namespace cookbook;

namespace {

using Equalisers = studio::Test;
using Knobs = std::vector<float>;
using Gain = std::complex<double>;

// The gains stay complex, so levels in dB and phases both add up along the chain.
Gain inSeries(std::initializer_list<Biquad> filters, double hz) {
    Gain gain = 1.0;
    for (const Biquad& filter : filters) gain *= filter.at(hz);
    return gain;
}
// Maps a knob from 0 to 1 onto -most to +most dB: with 15, 0.5 gives 0 and 0.75 gives 7.5.
double db(double knob, double most) { return 2.0 * most * knob - most; }

// Reads eight knobs from v on, so the caller picks the channel by the start address, &v[0] or
// &v[9].
Gain program(const float* v, double hz, bool isSecond) {
    // List knobs hold their index in thousandths: 0.002 becomes entry 2, 60 Hz in the low list.
    // Rounding absorbs the inexact float. The index is not checked, so a code has to lie within
    // its list.
    const auto entry = [](std::initializer_list<double> list, float code) {
        return list.begin()[std::lround(1000.0 * code)];
    };
    const double low = entry({20, 30, 60, 90, 120}, v[1]), slope = isSecond ? 0.25 : 0.175;
    const double high = 1000 * entry({1, 1.5, 2, 3, 4, 5, 8, 10, 12, 14, 16}, v[5]);
    // Boost and cut are separate shelves at one frequency and do not cancel: with both knobs at 1
    // they leave 16 - 20 = -4 dB far below it. In the second variant v[3] also scales the bell,
    // from half its gain at 0 to all of it at 1.
    return inSeries({lowShelf(16 * v[0], low, slope), lowShelf(-20 * v[2], low, 0.175),
                     isSecond ? bell(20 * v[4] * (0.5 * v[3] + 0.5), high, 0.3 + 0.7 * v[3])
                              : bell(20 * v[4], high, 0.7 + 1.3 * v[3]),
                     highShelf(-21 * v[6], 1000 * entry({4, 8, 12, 16, 20}, v[7]), slope)},
                    hz);
}

Gain threeBells(const Knobs& v, double hz) {
    Gain gain = v[0] > 0.5 ? highPass(80, 1).at(hz) : 1.0;
    for (int band = 0; band < 3; ++band) {
        const double g = v[1 + 3 * band], q = v[2 + 3 * band], f = v[3 + 3 * band];
        // The frequency knob has two straight pieces that meet at 0.5. Band 0 goes from 20 over
        // 100 to 300 Hz, band 1 covers ten times that, and band 2 goes from 2 over 10 to 20 kHz.
        const double lower = (160 * f + 20) * std::pow(10, band);
        const double upper = band == 2 ? 20000 * f : (400 * f - 100) * std::pow(10, band);
        // The Q knob also scales the gain, with the least in the middle. A cut gets a share of 1,
        // 0.667 and 1 at Q knobs 0, 0.5 and 1. A boost gets 1, 0.71 and 1.33 in band 0, so at most
        // 12 * 1.333 = 16 dB, and 0.83, 0.58 and 1.17 in the others.
        const double share = g <= 0.5    ? (q <= 0.5 ? 1 - 0.666 * q : 0.666 * q + 0.334)
                             : band == 0 ? (q <= 0.5 ? 1 - 0.583 * q : 1.25 * q + 0.083)
                                         : (q <= 0.5 ? 0.833 - 0.5 * q : 1.167 * q);
        gain *= bell(share * db(g, 12), f <= 0.5 ? lower : upper,
                     band == 2 ? 0.4 * q + 0.5 : 0.8 * q + 0.6)
                    .at(hz);
    }
    return gain;
}

struct Equaliser {
    const char* key;
    // A plain function pointer, so the lambdas in the table cannot capture and take their knobs
    // from v alone.
    Gain (*response)(const Knobs& v, double hz);
    int channel = 0;
};

// clang-format off
const Equaliser kEqualisers[] = {
    {"NoiseFilter",       [](const Knobs& v, double hz) { return onePole(5000 - 4300 * v[0]).at(hz); }},
    {"Ulvo2.NoiseFilter", [](const Knobs& v, double hz) { return onePole(5000 - 3500 * v[0]).at(hz); }},
    {"VANTLE.ManleyEQ",   [](const Knobs& v, double hz) { return program(&v[0], hz, false); }},
    {"Ulvo2.ManleyEQ",    [](const Knobs& v, double hz) { return program(&v[0], hz, true); }},
    {"Ulvo2.ManleyEQ",    [](const Knobs& v, double hz) { return program(&v[9], hz, true); }, 1},
    {"Ulvo2.EQ3B", threeBells},
    {"GraphicalEQ7", [](const Knobs& v, double hz) {
        // Differences of the low passes split the sound into four bands. With equal band gains the
        // terms cancel to that gain, so knobs 0 to 3 at 0.5 leave just g(4).
        const Gain l1 = onePole(400).at(hz), l2 = onePole(1000).at(hz), l3 = onePole(2500).at(hz);
        const auto g = [&](int i) { return gainOf(db(v[i], 15)); };
        return g(4) * (g(0) * l1 + g(1) * (l2 - l1) + g(2) * (l3 - l2) + g(3) * (1.0 - l3));
    }},
    {"AttackEQ", [](const Knobs& v, double hz) {
        // The three branches are added as complex gains, so their phases matter; the cube stands
        // for one filter run three times in series. The direct branch is 0 at x = 0 and 1.5 *
        // 0.974 = 1.46 at x = 1.
        const double x = v[2], direct = x * (0.104723672 + x * (0.015714188 + x * (-0.250596549 + x * 1.104456885)));
        return 1.5 * direct + 6.0 * v[0] * std::pow(lowPass(150, 0.7).at(hz), 3) +
               6.0 * v[1] * std::pow(highPass(3500, 0.7).at(hz), 3);
    }},
    {"PreEQ", [](const Knobs& v, double hz) {
        return inSeries({lowShelf(db(v[0], 15), 100), bell(db(v[1], 15), 500 + 7500 * v[2], 1), highShelf(db(v[3], 15), 4000)}, hz);
    }},
    {"Ulvo2.EQ6", [](const Knobs& v, double hz) {
        Gain gain = gainOf(db(v[6], 15));
        // The centres double from band to band: 100 << i runs from 100 to 3200 Hz.
        for (int i = 0; i < 6; ++i) gain *= bell(db(v[i], 15), 100 << i, 0.7).at(hz);
        return gain;
    }},
    {"Ulvo2.BassEQ", [](const Knobs& v, double hz) {
        return inSeries({lowShelf(db(v[0], 15), 50), bell(db(v[1], 15), 120, 0.7), bell(db(v[2], 15), 400, 0.7),
                         bell(db(v[3], 15), 500, 0.7), bell(db(v[4], 15), 800, 0.7), bell(db(v[5], 15), 4500, 0.7),
                         highShelf(db(v[6], 15), 10000)}, hz);
    }},
    {"Ulvo2.AcousticEQ", [](const Knobs& v, double hz) {
        return gainOf(db(v[6], 18)) * inSeries({lowShelf(db(v[0], 12), 90), bell(db(v[1], 12), 100 + 400 * v[2], 0.7),
                                                bell(db(v[3], 12), 500 + 2300 * v[4], 0.7), highShelf(db(v[5], 12), 3000)}, hz);
    }},
    {"PQ4Brannt", [](const Knobs& v, double hz) {
        return gainOf(db(v[6], 18)) * inSeries({lowShelf(db(v[0], 18), 135), bell(db(v[1], 18), 100 + 1500 * v[2], 0.7),
                                                bell(db(v[3], 18), 500 + 7500 * v[4], 0.7), highShelf(db(v[5], 18), 6500)}, hz);
    }},
    {"HPFPRObass", [](const Knobs& v, double hz) { return 2 * taper(v[1]) * highPass(35 + 165 * v[0], 0.7).at(hz); }},
};
// clang-format on

Sound click(std::size_t length) {
    Sound sound(length);
    sound[0] = 1.0f;
    return sound;
}

/// The impulse response of the filter, 127 samples late.
Sound delayed(const Biquad& filter) {
    Sound response(2048);
    std::array<double, 2> state{};
    // The filter gets a 1 at n = 127 and 0 afterwards; the samples before that keep the 0 they
    // were created with.
    for (std::size_t n = 127; n < response.size(); ++n) {
        response[n] = static_cast<float>(filter.step(n == 127, state));
    }
    return response;
}

Values firBand(int band, float type, float hz, float db, float q) {
    const int at = 5 * band;
    return {{at, 1.0f}, {at + 1, type}, {at + 2, hz}, {at + 3, db}, {at + 4, q}};
}

}  // namespace

TEST_F(Equalisers, followTheCookbookAtRandomKnobsAndAfterAChangeOfRate) {
    std::minstd_rand random(3);
    for (const auto& [key, response, channel] : kEqualisers) {
        for (const float rate : {32000.0f, 44100.0f, 48000.0f, 96000.0f}) {
            // The player is built at a rate that is not tested below, so an effect that keeps
            // coefficients from its construction fails.
            g_sampleRate = 22050.0f;
            FxPlayer player(key);
            Knobs knobs;
            for (const ParamRow& row : player.fx().parameterRows()) {
                knobs.push_back(row.rangeType ? row.range[random() % row.range.size()]
                                              : std::uniform_real_distribution(0.0f, 1.0f)(random));
                // A link would make one channel overwrite the knobs of the other, while the
                // formulas read separate knobs for each.
                if (std::string_view(row.label) == "Link") knobs.back() = 0.0f;
                player.fx().setParameter(static_cast<int>(knobs.size()) - 1, knobs.back());
            }
            player.fx().setSampleRate(rate);
            player.fx().applySampleRate();
            player.settle();
            const Sound answer = player.play({click(frames(0.4))}, 64)[channel];
            // Gives 14 frequencies up to about 13511 Hz, all below 16000 Hz, half of the lowest
            // rate.
            for (double hz = 30.0; hz < 15000.0; hz *= 1.6) {
                EXPECT_NEAR(decibels(gainAt(answer, hz, rate)),
                            decibels(std::abs(response(knobs, hz))), 0.15)
                    << key << " at " << hz << " Hz of " << rate;
            }
        }
    }
}

TEST_F(Equalisers, bandsThatAreLeftAloneAddUpToTheInput) {
    const std::pair<const char*, Values> cases[] = {
        {"GraphicalEQ7", {}},
        {"mastering.linearPhaseEQ", {}},
        {"Ulvo2.ThreeBandComp", {{1, 0}, {7, 0}, {13, 0}, {4, 0.5f}, {10, 0.5f}, {16, 0.5f}}},
        {"mastering.multiComp", {}},
        {"mastering.multiComp", {{5, 120}, {14, 1000}, {23, 5000}}},
    };
    for (const auto& [key, values] : cases) {
        FxPlayer player = playerOf(key, values);
        EXPECT_LT(differenceDb(noise(0.2f), play(player, noise(0.2f))), -120.0) << key;
    }
}

TEST_F(Equalisers, linkedChannelsFollowEachOther) {
    FxPlayer player = playerOf("Ulvo2.ManleyEQ", {{0, 0.9f}, {14, 0.003f}});
    IFxCommon& fx = player.fx();
    // The link is still off here, so the 0.9 of parameter 0 must not have reached its partner.
    EXPECT_EQ(fx.getParameter(9), 0.5f);
    fx.setParameter(8, 1.0f);
    // Partners lie 9 apart, so this writes parameter 4 from the second channel, and the next line
    // writes parameter 10 from the first: the link has to work both ways.
    fx.setParameter(13, 0.2f);
    fx.setParameter(1, 0.002f);
    EXPECT_EQ(fx.getParameter(4), 0.2f);
    EXPECT_EQ(fx.getParameter(9), 0.9f);
    for (int i = 0; i < 8; ++i) EXPECT_EQ(fx.getParameter(i), fx.getParameter(9 + i)) << i;
    player.settle();
    const auto out = player.play({noise(0.1f)}, 64);
    EXPECT_EQ(out[0], out[1]);
}

TEST_F(Equalisers, aFirBandAnswersLikeItsFilter) {
    for (const float rate : {44100.0f, 32000.0f}) {
        g_sampleRate = rate;
        // The reference filters are made while g_sampleRate holds the rate under test. It moves to
        // 48000 only for building the player, which then has to adapt its taps.
        const Biquad types[] = {bell(6, 300, 2), shelfOfQ(1, 6, 300, 2), shelfOfQ(-1, 6, 300, 2),
                                lowPass(300, 2), highPass(300, 2)};
        for (int type = 0; type < 5; ++type) {
            g_sampleRate = 48000.0f;
            // Type n is tried in band n with the code n / 1000, so the loop covers five bands as
            // well as five types.
            FxPlayer player =
                playerOf("mastering.linearPhaseEQ", firBand(type, 0.001 * type, 300, 6, 2));
            player.fx().setSampleRate(rate);
            player.fx().applySampleRate();
            player.fx().setParameter(5 * type + 1, 0.0005f);  // no type: the response stays
            EXPECT_LT(differenceDb(delayed(types[type]), play(player, click(2048))), -80.0) << type;
        }
    }
    g_sampleRate = 44100.0f;
    FxPlayer bass = playerOf("mastering.linearPhaseEQ", firBand(0, 0, 100, 15, 0.707f));
    EXPECT_NEAR(decibels(gainAt(play(bass, click(4096)), 100, 44100)), 15, 0.5);
}

TEST_F(Equalisers, eachFirBandAddsItsDelay) {
    FxPlayer player = playerOf("mastering.linearPhaseEQ");
    for (int band = 0; band < 8; ++band) {
        player.fx().setParameter(5 * band, 1.0f);
        player.settle();
        const Sound answer = play(player, click(2048));
        // Earlier bands stay on, so the click has passed band + 1 of them: it arrives at sample
        // 127 after the first and at 1016 after the eighth.
        EXPECT_NEAR(answer[127 * (band + 1)], 1.0f, 0.001f) << band;
    }
}

TEST_F(Equalisers, newTapsGlideInWithoutAGap) {
    Values allOn;
    for (int band = 0; band < 8; ++band) allOn.emplace_back(5 * band, 1.0f);
    FxPlayer turned = playerOf("mastering.linearPhaseEQ", allOn);
    FxPlayer left = playerOf("mastering.linearPhaseEQ", allOn);
    for (int turn = 0; turn < 5; ++turn) {
        const Sound in = noise(0.02f, turn + 1), expected = play(left, in);
        const Sound heard = play(turned, in);
        // Eight bands delay by 1016 samples, more than one piece of 882 at 44100 Hz, so the first
        // two pieces contain the silent start and are not compared.
        if (turn > 1) {
            EXPECT_LT(differenceDb(expected, heard), -80.0) << turn;
        }
        turned.fx().setParameter(3, 12.0f);  // replaced before it is heard
        turned.fx().setParameter(3, 0.0f);
    }
}
