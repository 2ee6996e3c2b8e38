/*
 * Runs a chain of second-order all-passes, eight to a vector. The constructor deals the sections
 * out over four or seven groups, and process picks the loop built for that number. State is loaded
 * into local vectors for a block and stored again by its end, so consecutive blocks join without a
 * seam.
 */
#include "effects/reverb/springs/AllPassRow.h"

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

using Poles = AllPassRow::Poles;
using State = AllPassRow::State;

// Up to 32 sections fit into four groups of eight lanes, which spares shorter rows the work of all
// seven groups.
constexpr int kFewGroups = 4, kManyGroups = AllPassRow::kMostGroups;

/// y = a2 (x - y2) + a1 (x1 - y1) + x2, where a section's inputs are the outputs of the one before.
template <int Groups>
LANES_INLINE void run(const Poles& poles, State& state, int last, std::span<float> sound) noexcept {
    Lanes a1[Groups], a2[Groups], y1[Groups], y2[Groups], y3[Groups], x1, x2;
    for (int g = 0; g < Groups; ++g) {
        loadLanes(poles.a1[g].data(), a1[g]);
        loadLanes(poles.a2[g].data(), a2[g]);
        loadLanes(state.y1[g].data(), y1[g]);
        loadLanes(state.y2[g].data(), y2[g]);
        loadLanes(state.y3[g].data(), y3[g]);
    }
    loadLanes(state.x1.data(), x1);
    loadLanes(state.x2.data(), x2);
    for (float& sample : sound) {
        // The first group is fed by the last, one lane further on: index 8 puts the new sample
        // into lane 0, and the old lanes 0 to 6 move up by one. With four groups, section 3 in
        // lane 0 of the last group thus feeds section 4 in lane 1 of the first.
        const Lanes x =
            __builtin_shuffle(y1[Groups - 1], Lanes{} + sample, LaneOrder{8, 0, 1, 2, 3, 4, 5, 6});
        Lanes y[Groups];
        y[0] = a2[0] * (x - y2[0]) + (a1[0] * (x1 - y1[0]) + x2);
        for (int g = 1; g < Groups; ++g) {
            // The earlier inputs of a group are the earlier outputs of the group before, hence the
            // third output kept in y3. All groups must be computed before the shift below, or a
            // group would see its neighbour's new output.
            y[g] = a2[g] * (y1[g - 1] - y2[g]) + (a1[g] * (y2[g - 1] - y1[g]) + y3[g - 1]);
        }
        x2 = x1;
        x1 = x;
        for (int g = 0; g < Groups; ++g) {
            y3[g] = y2[g];
            y2[g] = y1[g];
            y1[g] = y[g];
            storeLanes(y[g], state.y1[g].data());
        }
        // The last section's place is known only at run time, so y1 is stored for every sample and
        // read back here. With last 20 and four groups, it is group 0, lane 5.
        sample = state.y1[last % Groups][last / Groups];
    }
    for (int g = 0; g < Groups; ++g) {
        storeLanes(y2[g], state.y2[g].data());
        storeLanes(y3[g], state.y3[g].data());
    }
    storeLanes(x1, state.x1.data());
    storeLanes(x2, state.x2.data());
}

HOT_LOOP void runFew(const Poles& poles, State& state, int last, std::span<float> sound) noexcept {
    run<kFewGroups>(poles, state, last, sound);
}

HOT_LOOP void runMany(const Poles& poles, State& state, int last, std::span<float> sound) noexcept {
    run<kManyGroups>(poles, state, last, sound);
}

}  // namespace

// Needs at least one section and at most 56, since a further one would fall into lane 8, outside
// its array. m_last must stay declared before m_groups, which is computed from it.
AllPassRow::AllPassRow(std::span<const AllPassPoles> sections) noexcept
    : m_last(static_cast<int>(sections.size()) - 1),
      m_groups(m_last < kFewGroups * kLanes ? kFewGroups : kManyGroups) {
    for (int k = 0; k <= m_last; ++k) {
        // Lanes without a section keep coefficients of 0 and merely delay. They lie behind the
        // last section, so they never reach the output.
        m_poles.a1[k % m_groups][k / m_groups] = sections[k].a1;
        m_poles.a2[k % m_groups][k / m_groups] = sections[k].a2;
    }
}

void AllPassRow::process(std::span<float> sound) noexcept {
    (m_groups == kFewGroups ? runFew : runMany)(m_poles, m_state, m_last, sound);
}
