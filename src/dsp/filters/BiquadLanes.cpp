/*
 * Filters blocks with precomputed sums in place of the sample-by-sample recursion. set works out,
 * in double precision, how inputs and the ringing reach the next eight outputs and the ringing
 * after them. process applies these sums to whole groups of eight, then finishes the rest one
 * sample at a time with the single-sample form. Both forms carry the same two ringing values, so a
 * block may end anywhere.
 */
#include "dsp/filters/BiquadLanes.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

/// A sequence that goes on as the filter does without input.
struct Sequence {
    // Ten values are enough: the furthest use is the step from value 8 to value 9.
    Sequence(const BiquadCoefficients& c, double first, double second) noexcept {
        values[0] = first;
        values[1] = second;
        for (int i = 2; i < 10; ++i) values[i] = -c.a1 * values[i - 1] - c.a2 * values[i - 2];
    }
    float at(int i) const noexcept { return static_cast<float>(values[i]); }
    /// From one value to the next; small, and exact all the same.
    float stepAt(int i) const noexcept { return static_cast<float>(values[i + 1] - values[i]); }
    double values[10];
};

/// Eight lanes of the sum of a and eight of the sum of b.
LANES_INLINE void sumBoth(const Lanes& a, const Lanes& b, Lanes& sumOfA, Lanes& sumOfB) noexcept {
    // Folds the halves together until one sum is left: 1 to 8 become 6, 8, 10, 12, then 16, 20,
    // then 36. The lower four lanes do this for a, the upper four for b.
    Lanes both = __builtin_shuffle(a, b, LaneOrder{0, 1, 2, 3, 8, 9, 10, 11}) +
                 __builtin_shuffle(a, b, LaneOrder{4, 5, 6, 7, 12, 13, 14, 15});
    both += __builtin_shuffle(both, LaneOrder{2, 3, 0, 1, 6, 7, 4, 5});
    both += __builtin_shuffle(both, LaneOrder{1, 0, 3, 2, 5, 4, 7, 6});
    sumOfA = __builtin_shuffle(both, LaneOrder{0, 0, 0, 0, 0, 0, 0, 0});
    sumOfB = __builtin_shuffle(both, LaneOrder{4, 4, 4, 4, 4, 4, 4, 4});
}

HOT_LOOP int32_t runGroups(const BiquadLanes::Group& group, const float* in, float* out,
                           int32_t frames, BiquadLanes::Ringing& ringing) noexcept {
    Lanes heard[kLanes], toNext, toStep, nextHeard, stepHeard;
    for (int j = 0; j < kLanes; ++j) loadLanes(group.heard[j], heard[j]);
    loadLanes(group.toNext, toNext);
    loadLanes(group.toStep, toStep);
    loadLanes(group.nextHeard, nextHeard);
    loadLanes(group.stepHeard, stepHeard);
    Lanes next = Lanes{} + ringing.next;
    Lanes step = Lanes{} + ringing.step;
    int32_t i = 0;
    for (; i + kLanes <= frames; i += kLanes) {
        const float* const x = in + i;
        const Lanes fresh =
            ((x[0] * heard[0] + x[1] * heard[1]) + (x[2] * heard[2] + x[3] * heard[3])) +
            ((x[4] * heard[4] + x[5] * heard[5]) + (x[6] * heard[6] + x[7] * heard[7]));
        Lanes all, freshNext, freshStep;
        loadLanes(x, all);
        // All that is needed from the input is read before the store below, which may overwrite it
        // when both buffers are the same.
        sumBoth(all * toNext, all * toStep, freshNext, freshStep);

        storeLanes((fresh + next) + (nextHeard * next + stepHeard * step), out + i);
        // Kept aside because the new step still needs the old next.
        const Lanes later =
            (freshNext + next) + (group.nextToNext * next + group.stepToNext * step);
        step = freshStep + (group.nextToStep * next + group.stepToStep * step);
        next = later;
    }
    ringing = {next[0], step[0]};
    return i;
}

}  // namespace

void BiquadLanes::set(const BiquadCoefficients& c) noexcept {
    // The second value of the impulse response; the first is b0.
    const double first = c.b1 - c.a1 * c.b0;
    m_isFlat = c.b0 == 1.0 && c.b1 == c.a1 && c.b2 == c.a2;
    const Sequence impulse(c, first, c.b2 - c.a1 * first - c.a2 * c.b0);  // from the second on
    // Any ringing is next times this sequence plus step times the one below, since they begin 1, 1
    // and 0, 1.
    const Sequence next(c, 1.0, 1.0);
    const Sequence step(c, 0.0, 1.0);
    for (int j = 0; j < kLanes; ++j) {
        for (int i = 0; i < kLanes; ++i) {
            // Input j can't reach outputs before it, hence the zeros. Output j gets b0, and output
            // j + 1 gets the second value of the impulse response.
            m_group.heard[j][i] = i < j    ? 0.0f
                                  : i == j ? static_cast<float>(c.b0)
                                           : impulse.at(i - j - 1);
        }
        m_group.toNext[j] = impulse.at(kLanes - 1 - j);
        m_group.toStep[j] = impulse.stepAt(kLanes - 1 - j);
        // Without the 1, because runGroups adds next whole. What remains is small for a low filter
        // and keeps its digits in single precision.
        m_group.nextHeard[j] = static_cast<float>(next.values[j] - 1.0);
        m_group.stepHeard[j] = step.at(j);
    }
    m_group.nextToNext = static_cast<float>(next.values[kLanes] - 1.0);
    m_group.stepToNext = step.at(kLanes);
    m_group.nextToStep = next.stepAt(kLanes);
    m_group.stepToStep = step.stepAt(kLanes);
    m_single = {static_cast<float>(c.b0), impulse.at(0), impulse.stepAt(0), next.stepAt(1),
                step.stepAt(1)};
}

void BiquadLanes::process(const float* in, float* out, int32_t frames,
                          Ringing& ringing) const noexcept {
    // A flat filter that still rings from an earlier design has to go on until both values are
    // exactly 0.
    if (m_isFlat && ringing.next == 0.0f && ringing.step == 0.0f) {
        if (in != out) std::copy_n(in, frames, out);
        return;
    }
    // Of 20 frames, 16 go through the groups and 4 through the loop below.
    int32_t i = frames < kLanes ? 0 : runGroups(m_group, in, out, frames, ringing);
    for (; i < frames; ++i) {
        const float x = in[i];
        // A copy, so that both updates see the ringing from before this sample.
        const auto [next, step] = ringing;
        out[i] = m_single.heard * x + next;
        ringing.next = next + (step + m_single.toNext * x);
        ringing.step =
            m_single.toStep * x + (m_single.nextToStep * next + m_single.stepToStep * step);
    }
}
