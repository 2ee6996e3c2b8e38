// The springs and the mastering reverb against plain loops of their formulas. The reverberators in
// them are the real ones, which have tests of their own.

#include <complex>

#include "dsp/math/peakOf.h"
#include "effects/MultiChannelFx.h"
#include "effects/reverb/springs/ReducedRate.h"
#include "effects/reverb/springs/springTables.h"
#include "effects/reverb/tanks/RevmodelDnSample.h"
#include "effects/reverb/tanks/revmodel.h"
#include "measure/tone.h"
#include "plainLoops.h"

namespace {

using namespace plain;
using namespace biquad;
using namespace playing;

struct Room {
    Room(double size, double damp, double wet, double width = 1.0) {
        model->setRate(static_cast<int32_t>(rate()));
        model->setRoomSize(size);
        model->setDamp(damp);
        model->setWet(wet);
        model->setWidth(width);
    }
    double operator()(float x, std::size_t side = 0) {
        model->processChannel(side, &x, &x, 1);
        return x;
    }
    // Copies of a Room share one model and so one tail. A loop that needs its own reverberation
    // has to construct its own Room.
    std::shared_ptr<revmodel> model = std::make_shared<revmodel>();
};

struct Walls {
    double feedback;
    std::array<long, 6> taps = {149, 517, 471, 142, 43, 104};
    Line line = {};

    double operator()(double x) {
        constexpr double kWeights[] = {0.490154, 0.48868, 0.47646, 0.463416, 0.439657, 0.424322};
        double sum = 0.0;
        // The taps are read before this frame goes in, so index taps - 1 lies taps frames back.
        // The weights add up to 2.783, so a feedback of 0.34 keeps the gain around the loop at
        // 0.946 at most; from about 0.36 on it could grow.
        for (std::size_t i = 0; i < taps.size(); ++i) sum += kWeights[i] * line.at(taps[i] - 1);
        line.write(x + feedback * sum);
        return sum;
    }
};

struct Dispersion {
    explicit Dispersion(std::span<const AllPassPoles> poles) {
        // The numerator is the denominator backwards, so a section passes all frequencies at full
        // level and only shifts their phase.
        for (const auto [a1, a2] : poles)
            sections.emplace_back().setCoefficients(a2, a1, 1, a1, a2);
    }
    double operator()(double x) {
        for (sprAllPass& section : sections) x = section.process(x);
        return x;
    }
    std::vector<sprAllPass> sections;
};

/// The second type.
Loop mastering(const Knobs& k) {
    return
        [k, late = Line(), walls = Walls{0.3},
         room = Room(0.6 + 0.25 * k[3], 0.95 - 0.35 * k[1], 0.6),
         early = Filter(highShelf(-12.5f, 1424, 1)), tail = Filter(highShelf(-4, 4500, 1)),
         cuts = Filters{lowPass(1, k[10], 3), highPass(1, k[9], 3)}](double& x, double&) mutable {
            late.write(x);
            // Walls and room both hear the sound late, by 37 ms with the knob at 0.37.
            const double in = late.read(0.1 * k[0] * rate());
            x = k[4] * x +
                cuts(k[5] * (gain(36 * k[2] - 30) * early(walls(in)) + 0.7 * tail(room(in))));
        };
}

Loop plainSpring(const Knobs& k) {
    const Filter pre = peaking(15, 3550, 0.19f), low = lowShelf(-6, 1100, 2);
    const Filters post = {highShelf(-20, 6000, 2), lowPass1(5500 * taper(k[2]) + 500)};
    return [k, pres = std::array{pre, pre}, lows = std::array{low, low},
            posts = std::array{post, post}, walls = Walls{0.34},
            room = Room(0.16 * k[0] + 0.8, 0.05, 0.999)](double& left, double& right) mutable {
        const double in[] = {0.17 * pres[0](left), 0.17 * pres[1](right)};
        // The echoes are fed with the mean of the channels and added alike to both, while the room
        // keeps a side for each. The inputs are taken above, before the loop below changes left
        // and right.
        const double echoes = walls(0.5 * (in[0] + in[1]));
        for (int c : {0, 1})
            (c ? right : left) += 0.5 * k[1] * posts[c](lows[c](room(in[c], c)) + echoes);
    };
}

/// The wet sound of the engine with these values, and the reverberator of this side.
auto engine(const Knobs& e, std::size_t side) {
    // A value of 0.5 gives 0 dB, and the ends 15 dB down or up. A shelf takes two neighbours, e[i]
    // and e[i + 1], as its levels.
    const auto level = [e](int i) { return gain(30 * e[i] - 15); };
    const auto shelf = [&](int i, double hz) {
        return firstOrderShelf(level(i), level(i + 1), hz);
    };
    return [e, side, spring = level(0), reverb = level(1), line = Line(), out = Line(),
            row = Dispersion(kLowDispersion),
            input = Filters{{0.03733818, 0.07467636, 0.03733818, -1.60109, 0.66837},
                            {0.9752682, -1.5889428, 0.9668988, -1.59053, 0.9441},
                            {0.9394374, -1.390719, 0.9331548, -1.39211, 0.87447},
                            {1.0247076, -1.2297024, 0.947607, -1.23094, 0.97427}},
            room = Room(e[16], e[17], 0.5, 0.808), tail = Filter(shelf(12, 5000 * e[14] + 3000)),
            output = Filters{shelf(6, 900 * e[8] + 100), shelf(9, 5000 * e[11] + 3000),
                             lowPass(0, 10000 * e[15] + 1000, 1)}](double x) mutable {
        // out is read before this frame is written to it, so index 127 lies 128 frames back. The
        // feedback factor goes from 0.6 to 0.95 as e[2] goes from 0 to 1.
        line.write(input(x) + row((0.35 * e[2] + 0.6) * out.at(127)));
        // The product is made as a float before it is cut to whole frames; a double could land on
        // the other side of a whole number and move the delay by a frame. An e[3] of 0.01 gives 50
        // and so index 49, and below 0.0002 the index would turn negative.
        out.write(line.at(static_cast<long>(5000.0f * static_cast<float>(e[3])) - 1));
        return e[5] * output(spring * out.at(0) + reverb * tail(room(x, side)));
    };
}

/// Two springs on the left, four on the right.
Loop dualSpring(const Knobs& k) {
    // The knobs of channel c start at 7 * c. The pointer and the braced values are needed only
    // while the lambda is built, as engine keeps a copy of what it is given.
    const auto side = [&](std::size_t c, double feedback, double damp) {
        const double* x = &k[7 * c];
        return [lowCut = Filter(highPass(0, 130 * x[2] + 20, 0.7f)),
                wet = engine({0.2 * x[0] + 0.2, 0.25 * x[0] + 0.5, feedback, 0.59 * x[4] + 0.01, 0,
                              0.411, 0.397, 0.5, 0.712, 0.5, 0.5, 0.438, 0.5, 0.603, 0.329, x[1],
                              0.4 * x[5] + 0.6, damp},
                             c)](double& in) mutable { in = lowCut(in + wet(in)); };
    };
    return [a = side(0, 0.151, 0.247), b = side(1, 0.8, 0.1)](double& left, double& right) mutable {
        a(left), b(right);
    };
}

Loop surfSpring(const Knobs& k) {
    return
        [wet = engine({0.2 * k[0] + 0.2, 0.25 * k[0] + 0.5, 0.436, 0.534, 0, taper(k[1]), 0, 0.5,
                       0.397, 0.5, 0.644, 0.479, 0.397, 0.6, 0.712, k[2], 0.2 * k[0] + 0.6, 0.151},
                      0)](double& left, double& right) mutable {
            const double both = wet(0.5 * (left + right));
            left += both;
            right += both;
        };
}

struct Tank {
    // Filled by position in fullTank and surfTank, so the order counts. The length is in frames at
    // 22050 Hz, which makes 1213 of them 55 ms.
    double length, feedback, dwell, dampHz, send, roomLowsDb, springLevel, roomLevel, lowsDb,
        highsDb, wet;
};
/// With the dry sound whole. The change of rate is the real one.
Loop tank(const Tank& t) {
    const auto reduced = std::make_shared<ReducedRate>();
    reduced->onSampleRateChanged();
    const auto room = std::make_shared<RevmodelDnSample>();
    room->setRoomSize(0.8 + 0.15 * t.dwell);
    room->setDamp(t.dampHz);
    room->setWet(0.75f);
    // The filters in the captures below are computed for the global rate, so it is lowered while
    // they are made and set back before returning. The change of rate is set up before this line
    // because it needs the host's rate.
    const float hostRate = g_sampleRate.exchange(22050.0f);
    auto model = [t, room, line = Line(), fir = Line(), row = Dispersion(kHighDispersion),
                  envelope = 0.0, input = Filters{lowShelf(-12, 2600, 4), highPass(0, 40, 0.7f)},
                  again = Filters{highPass1(200), peaking(-9, 3600, 1)},
                  body = Filters{lowShelf(-12, 1400, 4), peaking(-9, 4000, 3)},
                  low4 = Filter(lowPass1(4000)), low2 = Filter(lowPass1(2000)),
                  walls = Walls{0.3, {74, 258, 235, 71, 21, 52}},
                  early = Filter(highShelf(-6.2f, 1750, 2)),
                  tail = Filter(highShelf(-6.5f, 3000, 2)),
                  after = Filters{lowPass(0, 8000, 0.7f), highPass(0, 20, 0.7f), dcBlock(0.997),
                                  peaking(-9, 3200, 0.7f), peaking(t.roomLowsDb, 100, 1)},
                  eq = Filters{peaking(t.lowsDb, 120, 0.7f), peaking(t.highsDb, 2500, 0.6f)}](
                     double x) mutable {
        // The argument is worked out before the write, so index length - 1 lies length frames
        // back.
        line.write(input(x) + again(row(t.feedback * line.read(t.length - 1))));
        fir.write(line.at(0));
        double spring = 0.0;
        for (long i = 0; i < 64; ++i) spring += kTankBody[i] * fir.at(i);
        spring = body(spring);
        const double mid = low4(spring) - low2(spring);
        // This follows the peaks of mid: it falls with a time constant of 30 ms, then rises toward
        // anything louder with one of 5 ms.
        envelope *= std::exp(-1 / (22050 * 0.03));
        envelope += std::max(0.0, std::abs(mid) - envelope) * (1 - std::exp(-1 / (22050 * 0.005)));
        const double db = 20 * std::log10(std::max(envelope, 1e-5));
        // The middle branch is a soft knee that meets its neighbours in value and slope: at -52.5
        // dB it gives 35 * 35 / 70 = 17.5, just as db + 70 does. The floor of 1e-5 above keeps the
        // logarithm away from zero.
        const double cut = db <= -87.5 ? 0 : db < -52.5 ? std::pow(db + 87.5, 2) / 70 : db + 70;
        // Adding mid times the gain less 1 turns down only the band between the two low-passes. At
        // -30 dB the cut is 40, which leaves 0.035 of mid.
        spring += mid * (gain(-0.7297618 * cut) - 1);
        float sample = static_cast<float>(t.send * spring), *at = &sample;
        room->process(&at, &at, 1);
        return eq(t.springLevel * spring +
                  t.roomLevel *
                      after(0.699 * early(walls(t.send * spring)) + 0.999 * tail(sample)));
    };
    g_sampleRate = hostRate;
    return [t, reduced, model](double& x, double&) mutable {
        auto wet = static_cast<float>(0.5 * x);
        reduced->process({&wet, 1}, [&](std::span<float> sound) {
            // transform takes its function by value. Without the ref each call would run on a
            // fresh copy and lose what the lines, filters and envelope had gathered.
            std::ranges::transform(sound, sound.begin(), std::ref(model));
        });
        x += t.wet * wet;
    };
}
/// Two springs, at the first tension.
Loop fullTank(const Knobs& k) {
    return tank({1213, 0.38 * k[3] + 0.6, k[3], 8000 + 4000 * k[3], 0.75, 0, 4, 3, 12 * k[4] - 6,
                 12 * k[5] - 6, 2.825 * 2 * k[0]});
}
Loop surfTank(const Knobs& k) {
    // Knob 2 tilts the sound: the lows get 9 - 12 * k[2] dB and the highs the exact opposite. At
    // 0.2 that is 6.6 and -6.6, and at 0.75 both are flat.
    return tank({1235, 0.35 * k[0] + 0.6, k[0], 12000, 1, -6, 3.6 * k[0] + 3.4, 2.5,
                 (1 - 2 * k[2]) * 6 + 3, 12 * k[2] - 9, 4 * (0.63 * k[1] + 0.1)});
}

using Springs = playing::Test;

// clang-format off
TEST_F(Springs, soundAsTheirFormulas) {
    const Case cases[] = {
        {"mastering.Reverb", mastering, {{0, 0.37f}, {1, 0.6f}, {4, 0.8f}, {8, 0.001f}, {9, 150}, {10, 5000}}},
        {"SpringReverb", plainSpring, {{0, 0.9f}, {2, 0.3f}}},
        {"Ulvo2.DualSpring", dualSpring, {{0, 0.9f}, {2, 0.5f}, {3, 0}, {4, 0}, {8, 0.2f}, {10, 1}, {12, 0.3f}}},
        {"VANTLE.63Spring", surfSpring, {{0, 0.7f}}},
        {"Ulvo2.SpringReverbHD", fullTank, {{0, 0.4f}, {3, 0.8f}, {4, 0.9f}, {5, 0.2f}, {6, 0.1f}}},
        {"Ulvo2.63Spring", surfTank, {{0, 0.7f}, {2, 0.2f}}},
    };
    for (const Case& c : cases) expectAlike(c, 0.5);
}
// clang-format on

TEST_F(Springs, turnAClickIntoTheChirpOfTheirPoles) {
    for (const auto poles :
         {std::span<const AllPassPoles>(kLowDispersion), {kHighDispersion, 52}}) {
        AllPassRow row(poles);
        std::vector<float> chirp = click(0.5)[0];
        row.process(chirp);
        for (double w = 0.005; w < 3.0; w *= 1.2) {
            std::complex<double> heard, expected = 1.0;
            // Sums up the spectrum of the chirp at w, with the latency of the row taken out of its
            // phase. The product below is the response that the poles call for.
            for (int i = 0; i < std::ssize(chirp); ++i)
                heard += std::polar(1.0, -w * (i - row.latency())) * double{chirp[i]};
            const std::complex<double> z = std::polar(1.0, -w);
            for (const auto [a1, a2] : poles) {
                expected *=
                    (double{a2} + z * (double{a1} + z)) / (1.0 + z * (double{a1} + z * double{a2}));
            }
            EXPECT_LT(std::abs(heard - expected), 0.01) << w;  // 0.1 dB, and half a degree
        }
    }
}

TEST_F(Springs, keepTheirBandAtAnyRate) {
    for (const float rateHz : {32000.0f, 44100.0f, 48000.0f, 96000.0f}) {
        g_sampleRate = rateHz;
        // What the model hears of a sine; the resampler's straight lines take up to 3 dB of it.
        const auto heardDb = [&](float hz) {
            ReducedRate reduced;
            reduced.onSampleRateChanged();
            std::vector<float> sound = sineTone(hz, 0.2f, rateHz, 1.0f), heard;
            // An odd block length makes the blocks begin at different points of the rate change. A
            // last part shorter than 37 is left out.
            for (std::size_t at = 0; at + 37 <= sound.size(); at += 37) {
                reduced.process({&sound[at], 37}, [&](auto part) {
                    heard.insert(heard.end(), part.begin(), part.end());
                });
            }
            // The callback only listens, so the sound written back in place must still have the
            // level that went in.
            if (hz < 2000.0f) {
                EXPECT_NEAR(toneLevel(sound, hz, rateHz), 1.0f, 0.02f);
            }
            // A tone above 11025 Hz folds down at the lower rate, so 12000 Hz is looked for at
            // 10050. The level is an amplitude, hence the doubling.
            return 2.0 * powerDb(toneLevel(heard, std::min(hz, 22050.0f - hz), 22050.0));
        };
        SCOPED_TRACE(rateHz);
        EXPECT_NEAR(heardDb(1000.0f), 0.0, 0.1);
        EXPECT_GT(heardDb(10000.0f), -3.2);
        for (const float hz : {12000.0f, 13000.0f, 15000.0f}) EXPECT_LT(heardDb(hz), -55.0) << hz;
    }
}

TEST_F(Springs, areKickedOnlyByATurn) {
    DSPLib::MultiChannelFx fx("Ulvo2.SpringReverbHD");
    fx.setChannels(2);
    fx.setEnabled(true);
    // The input is silent, so any energy comes from a kick. The checks below build on each other:
    // the preset leaves knob 2 at 0.5, 0.55 stays in that step and 0.7 leaves it.
    const auto listen = [&](int blocks) {
        std::array<float, 64> silence = {}, left, right;
        float *in[] = {silence.data(), silence.data()}, *out[] = {left.data(), right.data()};
        double heard = 0.0;
        for (int i = 0; i < blocks; ++i) {
            fx.process({2, 64, in, out, nullptr});
            EXPECT_EQ(left, right);
            heard += energy(left);
        }
        return heard;
    };
    listen(100);
    for (int i = 0; i < fx.getParameterCount(); ++i) {  // a preset, while the blocks go on
        fx.setParameter(i, i == 2 ? 0.5f : fx.getParameter(i));
        listen(1);
    }
    EXPECT_EQ(listen(100), 0.0);
    fx.clear();
    fx.applySampleRate();
    EXPECT_EQ(listen(100), 0.0);
    fx.setParameter(2, 0.55f);  // the same step
    EXPECT_EQ(listen(100), 0.0);
    fx.setParameter(2, 0.7f);
    EXPECT_GT(listen(100), 0.1);
}

TEST_F(Springs, theHardestKickStaysBelowFullScale) {
    FxPlayer fx = player("Ulvo2.SpringReverbHD", {{0, 1}, {3, 1}, {4, 1}, {5, 1}});
    // The click played here has no height, so only the kicks sound. Each value differs from the
    // one before, and the same player goes on, so that tails can pile up.
    for (int kick = 1; kick <= 24; ++kick) {
        fx.fx().setParameter(2, static_cast<float>(kick % 6) / 6.0f);
        EXPECT_LT(peakOf(fx.play(click(0.5, 0.0f), 64)[0]), 1.0f) << kick;
    }
}

TEST_F(Springs, turnTheirTwinsWhileLinked) {
    // The order counts: once knob 6 links the channels, 7 must take over the 0.9 and 4 must follow
    // 11. After the link is off, turning 1 must leave 8 alone.
    FxPlayer dual =
        player("Ulvo2.DualSpring", {{0, 0.9f}, {6, 1.0f}, {11, 0.2f}, {6, 0.0f}, {1, 0.1f}});
    FxPlayer apart =
        player("Ulvo2.DualSpring", {{0, 0.9f}, {7, 0.9f}, {4, 0.2f}, {11, 0.2f}, {1, 0.1f}});
    // These are the left knobs 0 to 5, the link at 6 and the right knobs 7 to 12.
    for (int i = 0; i < 13; ++i)
        EXPECT_EQ(dual.fx().getParameter(i), apart.fx().getParameter(i)) << i;
    EXPECT_TRUE(dual.play(twoGuitars(0.2), 64) == apart.play(twoGuitars(0.2), 64));
}

}  // namespace
