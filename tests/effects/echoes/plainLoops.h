#pragma once

#include <functional>
#include <random>

#include "dsp/filters/biquadDesign.h"
#include "playing.h"

// Building blocks for effects that are written once more as plain loops: sample by sample, in
// double precision, without ramps or vectors. They share only the filter designs with the real
// ones.
namespace plain {

/// Every parameter of an effect.
using Knobs = std::vector<double>;
/// Turns one frame into the effect's; one for a single channel leaves the right side alone.
using Loop = std::function<void(double& left, double& right)>;

inline double rate() { return g_sampleRate; }
inline double gain(double db) { return std::pow(10.0, db / 20.0); }
inline double taper(double x) {
    return x * (0.37623838 + x * (0.31467932 + x * (0.16335705 + x * 0.1445363)));
}
inline double earlyTaper(double x) {
    return x * (2.1152706095 + x * (-1.8343599286 + x * (0.9410628165 - x * 0.2210745103)));
}

struct Filter {
    Filter(const BiquadCoefficients& design = {}) : c(design) {}
    double operator()(double x) {
        const double y = c.b0 * x + s1;
        s1 = c.b1 * x - c.a1 * y + s2;
        s2 = c.b2 * x - c.a2 * y;
        return y;
    }
    BiquadCoefficients c;
    double s1 = 0.0, s2 = 0.0;
};
struct Filters {
    Filters(std::initializer_list<BiquadCoefficients> designs = {})
        : all(designs.begin(), designs.end()) {}
    double operator()(double x) {
        for (Filter& filter : all) x = filter(x);
        return x;
    }
    std::vector<Filter> all;
};
inline double pole(double hz) { return std::exp(-2.0 * M_PI * hz / rate()); }
inline BiquadCoefficients lowPass1(double hz) { return {1.0 - pole(hz), 0, 0, -pole(hz), 0}; }
inline BiquadCoefficients highPass1(double hz) { return {pole(hz), -pole(hz), 0, -pole(hz), 0}; }
inline BiquadCoefficients dcBlock(double pole) { return {1, -1, 0, -pole, 0}; }

/// All that was ever written.
struct Line {
    void write(double x) { samples.push_back(x); }
    /// `delay` samples before the newest.
    double read(double delay) const {
        const auto whole = static_cast<long>(delay);
        return std::lerp(at(whole), at(whole + 1), delay - static_cast<double>(whole));
    }
    double at(long delay) const {
        return delay < std::ssize(samples) ? samples.end()[-1 - delay] : 0.0;
    }
    std::vector<double> samples;
};

/// Compares an effect with its plain loop, at both rates of the sound.
struct Case {
    const char* key;
    Loop (*make)(const Knobs&);
    Values values;
};
inline void expectAlike(const Case& c, double seconds) {
    using namespace playing;
    for (const float rateHz : {44100.0f, 32000.0f}) {
        SCOPED_TRACE(testing::Message() << c.key << " at " << rateHz << " Hz with "
                                        << testing::PrintToString(c.values));
        g_sampleRate = rateHz;
        FxPlayer real = player(c.key, c.values);
        real.fx().reset();  // its jitter begins anew
        Knobs knobs;
        for (int i = 0; i < real.fx().getParameterCount(); ++i)
            knobs.push_back(real.fx().getParameter(i));
        Channels in = twoGuitars(seconds);
        in[0][0] = in[1][0] = 0.0f;  // as the switch of an effect fades its input in
        Channels expected = in;
        const Loop loop = c.make(knobs);
        for (std::size_t i = 0; i < in[0].size(); ++i) {
            double left = in[0][i], right = in[1][i];
            loop(left, right);
            expected[0][i] = static_cast<float>(left);
            expected[1][i] = static_cast<float>(right);
        }
        const Channels heard = real.play(in, 50);
        for (std::size_t side = 0; side < heard.size(); ++side) {
            const double dry = dot(expected[side], in[side]) / energy(in[side]);
            const double wet = energyApart(expected[side], in[side], dry);
            EXPECT_LT(powerDb(energyApart(expected[side], heard[side]) / wet), -60.0)
                << "side " << side;
        }
    }
}

}  // namespace plain
