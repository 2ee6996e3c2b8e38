// The delays against plain loops of their formulas, at 120 BPM.

#include "dsp/amp/tubes.h"
#include "plainLoops.h"

namespace {

using namespace plain;
using namespace biquad;

/// A new number between two bounds every 128 frames.
struct Wobble {
    double least, most;
    std::minstd_rand random{1};
    int frames = 0;
    double now = 0.0;

    double operator()() {
        // The count is tested before it grows, so the first call already draws and the initial 0.0
        // is never returned. random() gives 1 to 2^31 - 2, which keeps the quotient between 0 and
        // 1.
        if (frames++ % 128 == 0)
            now = std::lerp(least, most, static_cast<double>(random()) / 0x1p31);
        return now;
    }
};

struct Head {
    double target, glide, feedback;
    Filters played = {};
    Line line = {};
    double delay = -1.0, last = 0.0;

    double operator()(double x, double wobble) { return writeAndRead(x + feedback * last, wobble); }
    double writeAndRead(double x, double wobble) {
        // A negative delay marks the first frame, which jumps straight to the target. Later frames
        // close the glide's share of the gap: with 0.001 and 1000 frames to go, the next step is
        // one frame.
        delay = delay < 0.0 ? target + wobble : delay + (target + wobble - delay) * glide;
        line.write(x);
        return last = played(line.read(delay - 1.0));
    }
};

struct Tube {
    int type;
    double in, out;
    Filter before = highPass1(20), after = dcBlock(pole(5));

    double operator()(double x) {
        const auto& [name, c, low, high] = kPreampTubes[type];
        // The clamp keeps t in the range the table gives for this type. The polynomial starts at
        // c[1], so a t of zero gives zero.
        const double t = std::clamp<double>(in * before(x), low, high);
        return after(out * t * (c[1] + t * (c[2] + t * (c[3] + t * c[4]))));
    }
};

// Plays the line backwards in stretches: the line moves on by one frame per call while age grows
// by two, so the read point steps one frame into the past. At the set distance it fades over to a
// fresh stretch.
struct Reverser {
    double distance, feedback;
    Filter tone = {};
    Line line = {};
    long age = 0, faded = -1;
    double last = 0.0;

    double operator()(double x) {
        const auto seam = static_cast<long>(0.003 * rate());
        line.write(x + feedback * last);
        if (faded < 0 && age >= static_cast<float>(distance)) faded = 0;
        double y = line.at(age);
        age += 2;
        if (faded >= 0) {
            // The two weights add up to (seam - 1) / seam throughout the fade. At 44100 Hz seam is
            // 132, so the sum is 0.992.
            y = (y * (seam - 1 - faded) + line.at(2 * faded) * faded) / seam;
            if (++faded == seam) {
                // The fresh stretch was last read at 2 * (seam - 1), so going on from 2 * seam
                // keeps its step of two without a jump.
                age = 2 * faded;
                faded = -1;
            }
        }
        return last = tone(y);
    }
};

Filters moduleShelves(double treble, double bass) {
    return {highShelf(24 * treble - 12, 2500, 2), lowShelf(24 * bass - 12, 200, 2)};
}
BiquadCoefficients moduleTone(double knob) { return lowPass1(13500 * taper(1 - knob) + 1500); }

void addPanned(double& left, double& right, double fromLeft, double fromRight, double pan) {
    // In the middle both factors are 1 and each channel keeps to its side. At 0.75, a is 0.5, so
    // half of the left sound moves over while the right stays where it is. The shares of a channel
    // add up to 1.
    const double a = pan >= 0.5 ? 2 - 2 * pan : 1, b = pan >= 0.5 ? 1 : 2 * pan;
    left += a * fromLeft + (1 - b) * fromRight;
    right += b * fromRight + (1 - a) * fromLeft;
}

Loop reverseDelay(const Knobs& k) {
    return [k, line = Reverser{(0.9 * k[3] + 0.1) * rate(), k[1]},
            tone = Filter(lowPass1(6000 * k[2] + 500))](double& x, double&) mutable {
        x += tone(x + k[0] * line(x));
    };
}

/// With its tube on, and the mix below 0.6.
Loop reverseModule(const Knobs& k) {
    const auto tube = [&](double level) { return Tube{0, gain(9 * k[5] + 9 * level - 6), 1}; };
    auto side = [k, dry = tube(k[9]), wet = tube(k[10]), shelves = moduleShelves(k[6], k[7]),
                 line = Reverser{(0.9 * k[0] + 0.1) * rate(), taper(k[2]), moduleTone(k[4])}](
                    double& x) mutable { x = dry(x) + shelves(k[3] / 0.6 * line(wet(x))); };
    return [a = side, b = side](double& left, double& right) mutable { a(left), b(right); };
}

Loop barPattern(const Knobs& k) {
    // Four beats at 120 BPM make a bar of 2 seconds. Both branches of the cutoff below give 1500
    // at u = 0.5, so it runs without a jump from 1400 Hz to 9900 Hz.
    const double u = 1 - k[39], bar = 2.0 * rate();
    const Filters band = {lowPass(0, (u >= 0.5 ? (u - 0.5) * 14000 + 1500 : 3000 * u) + 1400, 0.8f),
                          highPass1(130 * k[39] + 20)};
    struct Side {
        Filters in, out, shelves;
        Line taps = {}, loop = {};
        double last = 0.0;
    };
    const Side side{band, band, moduleShelves(k[37], k[38])};
    return [k, bar, s = std::array{side, side}](double& left, double& right) mutable {
        double* const x[] = {&left, &right};
        double sum[2];
        for (int c : {0, 1}) {
            // The feedback comes from the frame before, and the cap holds its gain to 0.977 at
            // most. Both channels are written before the taps are read, because a panned tap takes
            // sound from both.
            s[c].loop.write(std::min(0.977, taper(k[34])) * s[c].last);
            s[c].taps.write(s[c].in(*x[c]));
            sum[c] = s[c].loop.read(bar);
        }
        // Each tap owns four knobs in a row: its time as a share of the bar, its level, its pan
        // and a second factor on the level.
        for (int t = 0; t < 32; t += 4) {
            const double level = k[t + 3] * k[t + 1], delay = k[t] * bar;
            addPanned(sum[0], sum[1], level * s[0].taps.read(delay), level * s[1].taps.read(delay),
                      k[t + 2]);
        }
        // What is kept for the feedback is taken before the shelves and the level knob, so neither
        // builds up from repeat to repeat.
        for (int c : {0, 1}) *x[c] += taper(k[36]) * s[c].shelves(s[c].last = s[c].out(sum[c]));
    };
}

Loop customBeat(const Knobs& k) {
    const Head head{k[48] * rate() / 1000, 0.001, taper(k[51]), {moduleTone(k[53])}};
    const Filters shelves = moduleShelves(k[54], k[55]);
    return [k, h = std::array{head, head}, eq = std::array{shelves, shelves}](
               double& left, double& right) mutable {
        // The heads must run first, since they write this frame, with its feedback, into the lines
        // that the taps read below.
        double sum[] = {taper(k[52]) * h[0](left, 0), taper(k[52]) * h[1](right, 0)};
        for (int t = 0; t < 48; t += 3) {
            const double delay = std::max(0.0, k[t] * rate() / 1000 - 1);
            addPanned(sum[0], sum[1], k[t + 1] * h[0].line.read(delay),
                      k[t + 1] * h[1].line.read(delay), k[t + 2]);
        }
        left += eq[0](sum[0]);
        right += eq[1](sum[1]);
    };
}

/// The sway of the analog delay, in seconds, frame after frame.
std::function<double()> swayOf(bool fast) {
    if (fast)
        return [n = 0]() mutable {
            return 0.0025 * 0.35 * std::sin(2 * M_PI * 2.6526 * ++n / rate());
        };
    return [n = 0, smooth = 0.0]() mutable {
        // At 44100 Hz the period is cut to 26601 frames, while the wrap below tests the uncut
        // product and comes after 26602. The extra frame finds at back at 0.
        const int period = static_cast<int>(rate() / 1.6578), half = period / 2, at = n % period;
        const double w = at < half ? earlyTaper(1.0 * at / half)
                                   : taper(1 - 1.0 * (at - half) / (period - half));
        if (++n * 1.6578 >= rate()) n = 0;
        return 0.015 * 0.4 * (smooth += (2 * w - 1 - smooth) * 1e-4);
    };
}

/// With the level at 0.75, the blend at 0.34, dotted eighths, the repeats at 0.75 and the tone at
/// 0.25.
Loop analogDelay(const Knobs& k) {
    // The time goes from 750 ms with k[2] at 0 down to 0.75 * 0.09 = 67.5 ms at 1. The feedback is
    // above 1, but the clipper inside the loop bounds what is written.
    return
        [k, head = Head{0.75 * ((1 - k[2]) * 0.91 + 0.09) * rate(), 5e-5, 1.04},
         wobble = Wobble{8.82, 22.05}, input = Filter(lowPass(1, 3500, 0.7f)),
         loop = Filters{highShelf(-20, 2000, 3.5f), highShelf(-25, 6000, 4), peaking(1, 380, 0.3f),
                        lowShelf(-2, 70, 4)},
         dc = Filter(highPass1(20)), tone = Filters{lowShelf(5, 500, 2.3f), highPass1(20)},
         output = Filters{highShelf(15, 2500, 2), lowPass(0, 8000, 0.7f), highShelf(-10, 1500, 4)},
         gate = 0.025, swaying = Line(), sway = swayOf(k[8] > 0.5)](double& in, double&) mutable {
            const double x = loop(input(in) + head.feedback * head.last);
            gate +=
                ((std::abs(x) >= 1e-4 ? 1 : 0.025) - gate) * (1 - std::exp(-1 / (0.015 * rate())));
            // The offset of 0.2 bends the two halves differently: with the gate open, an x of 1
            // ends as 0.822 and -1 as -0.562 once 0.2 is added back. Silence returns to 0, and the
            // dc filter takes out the shift of the rest.
            const double g = x * gate - 0.2, over = std::abs(g) - 0.2;
            const double clipped =
                over > 0 ? std::copysign(0.2 + over * 5.6234 / (5 + 5 * over), g) : g;
            double wet = tone(head.writeAndRead(dc(clipped + 0.2), wobble()));
            swaying.write(wet);
            if (k[7] > 0.5) wet = 0.4 * wet + swaying.read((0.016 + sway()) * rate());
            in = gain(6) * (gain(9 - 18 * 0.34) * in + gain(-6 - 1) * output(wet));
        };
}

struct Deck {
    double input, output, balance, wow, bass, treble, feedback, level;
    std::array<double, 3> seconds, heard;
    BiquadCoefficients tone = {};
};
Loop threeHeads(const Deck& d) {
    std::vector<Head> heads;
    for (const double seconds : d.seconds)
        heads.push_back({seconds * rate(), 0.001, d.feedback, {d.tone}});
    return
        [d, heads, tube = Tube{2, 0.5, 2},
         wobble = Wobble{(2e-4 * d.wow + 1e-4) * 44100, (4e-4 * d.wow + 3e-4) * 44100},
         eq = Filters{lowShelf(24 * d.bass - 12, 125, 4), highShelf(24 * d.treble - 12, 3500, 4)}](
            double& left, double& right) mutable {
            // One wobble per frame serves the three heads, so they sway together. A call for each
            // head would use up the 128 frames three times as fast.
            const double x = tube(0.5 * (left + right) * gain(30 * d.input - 15)), now = wobble();
            double sum = 0.0;
            for (int h : {0, 1, 2}) sum += d.heard[h] * heads[h](x, now);
            const double echo = eq(d.level * sum), out = gain(30 * d.output - 15);
            // Balance only lowers one side of the echo: at 0.3 the right falls to 0.6, at 0.8 the
            // left to 0.4. The output gain covers the dry sound too.
            left = out * (left + (d.balance <= 0.5 ? 1 : 2 - 2 * d.balance) * echo);
            right = out * (right + (d.balance <= 0.5 ? 2 * d.balance : 1) * echo);
        };
}
/// Heads 1 and 3, at a free time.
Loop tapeEcho(const Knobs& k) {
    return threeHeads({k[0],
                       k[6],
                       k[1],
                       k[2],
                       k[4],
                       k[5],
                       k[11],
                       k[12],
                       {0.108 * k[13] + 0.069, 0.206 * k[13] + 0.131, 0.3 * k[13] + 0.189},
                       {1, 0, 1}});
}
/// Dotted, from a sixteenth on.
Loop multiHead(const Knobs& k) {
    // At 120 BPM a sixteenth lasts 0.125 s and a dotted one 0.1875 s; each further head doubles
    // that.
    return threeHeads({k[0],
                       k[16],
                       k[15],
                       k[14],
                       k[11],
                       k[12],
                       k[8],
                       k[9],
                       {0.1875, 0.375, 0.75},
                       {k[4], k[5], k[6]},
                       moduleTone(k[13])});
}

/// Not linked, with heads 1, 3 and 4, at 580 ms.
Loop drumEcho(const Knobs& k) {
    // knob points at the first of a channel's four knobs. It and k are read only while the loop is
    // built; the returned lambda keeps neither.
    const auto side = [&](const double* knob, unsigned seed) {
        std::vector<Head> heads;
        for (int h : {1, 3, 4}) {
            // Worked out from the left in doubles, so h / 4 isn't cut: the heads sit at 145, 435
            // and 580 ms.
            heads.push_back({0.58 * rate() * h / 4,
                             1e-5,
                             std::min(0.995, earlyTaper(knob[1])),
                             {lowPass1(1500), highPass1(100), peaking(1, 800, 0.7f)}});
        }
        return [heads, level = 0.4 * knob[3], tube = Tube{0, taper(knob[0]), 1},
                presence = Filter(peaking(6, 3400, 1)),
                tone = Filters{lowShelf(-12 * knob[2], 250, 4), highShelf(12 * knob[2], 250, 4)},
                wobble = Wobble{(0.002 * k[19] + 1e-4) * rate(), (0.004 * k[19] + 3e-4) * rate(),
                                std::minstd_rand(seed)}](double& in) mutable {
            const double x = presence(tube(in)), now = wobble();
            double sum = 0.0;
            for (Head& head : heads) sum += head(x, now);
            in += level * tone(sum);
        };
    };
    return [a = side(&k[0], 1), b = side(&k[4], 2)](double& left, double& right) mutable {
        a(left), b(right);
    };
}

using PlainDelays = playing::Test;

// clang-format off
TEST_F(PlainDelays, reverse) {
    expectAlike({"Ulvo2.ReverseDelay", reverseDelay, {}}, 1.5);
    expectAlike({"OlvexDelay.ReverseDelay", reverseModule,
                 {{0, 0.23f}, {2, 0.8f}, {4, 0.5f}, {5, 0.7f}, {6, 0.8f}, {7, 0.3f}, {8, 1}, {9, 0.2f}, {10, 0.9f}}}, 1.0);
}

TEST_F(PlainDelays, patterns) {
    expectAlike({"Ulvo2.TimeModeler", barPattern, {{34, 1}, {17, 0.8f}, {18, 1}, {19, 1}, {7, 0}, {37, 0.7f}}}, 3.0);
    expectAlike({"OlvexDelay.CustomBeat", customBeat,
                 {{0, 101}, {3, 333.3f}, {6, 700}, {45, 0}, {46, 0.4f}, {47, 0.7f}, {48, 450}, {53, 0.6f}, {55, 0.9f}}}, 1.3);
}

TEST_F(PlainDelays, analog) {
    for (const auto& [sways, fast] : {std::pair{0.0f, 0.0f}, {1.0f, 0.0f}, {1.0f, 1.0f}}) {
        // analogDelay reads only knobs 2, 7 and 8. It would not follow a new value for one of the
        // others unless its constants were changed as well.
        expectAlike({"Ulvo2.PantherCubV2", analogDelay,
                     {{0, 0.75f}, {1, 0.34f}, {3, 0.3f}, {4, 0.75f}, {5, 0.25f}, {7, sways}, {8, fast}}}, 1.5);
    }
}

TEST_F(PlainDelays, tapeAndDrum) {
    expectAlike({"VANTLE.DelayEchoTape", tapeEcho,
                 {{0, 0.9f}, {1, 0.3f}, {2, 0.2f}, {3, 0.003f}, {4, 0.7f}, {5, 0.2f}, {6, 0.4f}, {11, 0.7f}}}, 1.2);
    expectAlike({"OlvexDelay.MultiHeadDelay", multiHead,
                 {{0, 0.7f}, {4, 0}, {7, 0.5f}, {10, 0.002f}, {11, 0.3f}, {12, 0.8f}, {13, 0.7f}, {15, 0.8f}}}, 1.6);
    expectAlike({"Ulvo2.EchorecDelay", drumEcho,
                 {{0, 0.9f}, {1, 1}, {2, 0.2f}, {5, 0.3f}, {7, 0.8f}, {12, 1}, {18, 0.7f}, {20, 0.001f}, {21, 0.009f}}}, 1.3);
}
// clang-format on

}  // namespace
