/*
 * Runs a second-order filter eight samples at a time, with results that match the sample-by-sample
 * recursion up to rounding. set() works out in double how the filter answers an impulse, a held
 * value and a step, and stores these answers as floats. As the filter is linear, run() can add up
 * scaled answers: first what the new inputs cause by themselves, then what the earlier state adds.
 * The state in Past carries over between blocks and between the two loops.
 */
#include "dsp/BiquadLanes.h"

#include "dsp/hotLoop.h"
#include "dsp/lanes.h"

namespace {

using Past = BiquadLanes::Past;
using Response = BiquadLanes::Response;

/// Without input the filter goes on from its last two outputs.
struct Ringing {
    const BiquadCoefficients& c;
    double last;
    double beforeLast;
    double next() noexcept {
        const double y = -c.a1 * last - c.a2 * beforeLast;
        beforeLast = last;
        return last = y;
    }
};

/// One sample; the same arithmetic as for eight.
LANES_INLINE float runOne(const Response& r, float x, Past& past) noexcept {
    const float step = x - past.in.value;
    const float fed = r.b0 * x + r.b1 * step + r.b2 * past.in.step;
    past.in = {x, step};
    past.out.step = (fed - r.pull * past.out.value) + r.keep * past.out.step;
    return past.out.value += past.out.step;
}

HOT_LOOP void run(const Response& r, const float* in, float* out, int32_t frames,
                  Past& past) noexcept {
    int32_t i = 0;
    // Blocks of 20 frames take two rounds of eight here and leave four to the loop at the end;
    // shorter ones than eight skip the set-up.
    if (frames >= kLanes) {
        Lanes after1, after2, after3, value4, step4, value8, step8;
        loadLanes(r.after1, after1);
        loadLanes(r.after2, after2);
        loadLanes(r.after3, after3);
        loadLanes(r.value4, value4);
        loadLanes(r.step4, step4);
        loadLanes(r.value8, value8);
        loadLanes(r.step8, step8);
        Lanes lastX = Lanes{} + past.in.value;
        Lanes lastXStep = Lanes{} + past.in.step;
        Lanes value = Lanes{} + past.out.value;
        Lanes step = Lanes{} + past.out.step;
        // Indices from 8 on pick from the second operand: the last lane of the previous group,
        // then the first seven of this one.
        constexpr LaneOrder oneBack = {7, 8, 9, 10, 11, 12, 13, 14};
        for (; i + kLanes <= frames; i += kLanes) {
            Lanes x;
            loadLanes(in + i, x);
            const Lanes xStep = x - __builtin_shuffle(lastX, x, oneBack);
            const Lanes fed =
                r.b0 * x + r.b1 * xStep + r.b2 * __builtin_shuffle(lastXStep, xStep, oneBack);
            lastX = x;
            lastXStep = xStep;

            // What these eight inputs make of silence.
            Lanes y = fed + after1 * __builtin_shuffle(fed, LaneOrder{0, 0, 1, 2, 4, 4, 5, 6}) +
                      after2 * __builtin_shuffle(fed, LaneOrder{0, 0, 0, 1, 4, 4, 4, 5}) +
                      after3 * __builtin_shuffle(fed, LaneOrder{0, 0, 0, 0, 4, 4, 4, 4});
            const Lanes third = __builtin_shuffle(y, LaneOrder{2, 2, 2, 2, 2, 2, 2, 2});
            const Lanes fourth = __builtin_shuffle(y, LaneOrder{3, 3, 3, 3, 3, 3, 3, 3});
            // So far the two groups of four know nothing of each other. The third and fourth
            // outputs are the state from which the second group goes on; value4 and step4 are 0 in
            // the first.
            y += value4 * fourth + step4 * (fourth - third);
            const Lanes seventh = __builtin_shuffle(y, LaneOrder{6, 6, 6, 6, 6, 6, 6, 6});
            const Lanes eighth = __builtin_shuffle(y, LaneOrder{7, 7, 7, 7, 7, 7, 7, 7});

            // And what was there before.
            y = (value + y) + (value8 * value + step8 * step);
            storeLanes(y, out + i);
            // Both lines need the old value and step, so value is replaced last. The new step is
            // built from step answers rather than from two finished outputs, whose difference
            // would lose precision.
            const Lanes next = (value + eighth) + (r.value8[7] * value + r.step8[7] * step);
            step = (eighth - seventh) + (r.valueStep * value + r.stepStep * step);
            value = next;
        }
        past = {{lastX[7], lastXStep[7]}, {value[0], step[0]}};
    }
    for (; i < frames; ++i) out[i] = runOne(r, in[i], past);
}

}  // namespace

void BiquadLanes::set(const BiquadCoefficients& c) noexcept {
    Response& r = m_response;
    // The input terms rewritten for a value and its steps: x1 = x - step and x2 = x - step - the
    // step before, put into b0 * x + b1 * x1 + b2 * x2.
    r.b0 = static_cast<float>(c.b0 + c.b1 + c.b2);
    r.b1 = static_cast<float>(-c.b1 - c.b2);
    r.b2 = static_cast<float>(-c.b2);
    r.pull = static_cast<float>(1.0 + c.a1 + c.a2);
    r.keep = static_cast<float>(c.a2);

    // An output of 1 after 0 rings on as -a1, then a1 * a1 - a2, and so on.
    Ringing impulse{c, 1.0, 0.0};
    const float after[] = {static_cast<float>(impulse.next()), static_cast<float>(impulse.next()),
                           static_cast<float>(impulse.next())};
    // The two basic states: a value of 1 that stood still, and a value of 0 reached by a step of
    // 1. Any other state is a weighted sum of them.
    Ringing value{c, 1.0, 1.0};
    Ringing step{c, 0.0, -1.0};
    for (int i = 0; i < kLanes; ++i) {
        r.value8[i] = static_cast<float>(value.next() - 1.0);  // the value itself is added whole
        r.step8[i] = static_cast<float>(step.next());
        const int place = i % 4;
        const bool second = i >= 4;
        r.after1[i] = place >= 1 ? after[0] : 0.0f;
        r.after2[i] = place >= 2 ? after[1] : 0.0f;
        r.after3[i] = place >= 3 ? after[2] : 0.0f;
        // Reads value8 at 0 to 3, filled in earlier rounds, so the loop must run upwards. The 1
        // that value8 leaves out is put back.
        r.value4[i] = second ? 1.0f + r.value8[place] : 0.0f;
        r.step4[i] = second ? r.step8[place] : 0.0f;
    }
    // Subtracted in double, before rounding to float could swallow a small difference.
    r.valueStep = static_cast<float>(value.last - value.beforeLast);
    r.stepStep = static_cast<float>(step.last - step.beforeLast);
}

void BiquadLanes::process(const float* in, float* out, int32_t frames) noexcept {
    run(m_response, in, out, frames, m_past);
}
