/*
 * Finds the table cell around the three knob positions and blends its eight corners into one
 * BandMix, so that the sound moves smoothly between the tabulated settings.
 */
#include "dsp/amp/Tonestack.h"

#include <iterator>

namespace {

/// For knobs at 0, 1/4, 1/2, 3/4 and 1: bass, middle, treble. Made by tools/generate/tonestacks.py.
using ToneTable = BandPoint[5][5][5];
// clang-format off
constexpr ToneTable kTables[] = {
#include "dsp/amp/tonestackTables.inc"
};
// clang-format on

}  // namespace

void Tonestack::setType(int type) noexcept {
    // An unknown type leaves the current one in place, which keeps the table index valid.
    if (type >= 0 && type < static_cast<int>(std::size(kTables))) m_type = type;
}

void Tonestack::setControls(float bass, float middle, float treble) noexcept {
    m_bass = bass;
    m_middle = middle;
    m_treble = treble;
    updateParameters();
}

void Tonestack::updateParameters() noexcept {
    const KnobPlace b(m_bass);
    const KnobPlace m(m_middle);
    const KnobPlace t(m_treble);
    BandMix mix;
    for (const int corner : {0, 1, 2, 3, 4, 5, 6, 7}) {
        // The bits of corner pick the lower or upper neighbour of each knob: 5 is binary 101, so
        // bass and treble take the upper one, middle the lower.
        const int db = corner >> 2;
        const int dm = corner >> 1 & 1;
        const int dt = corner & 1;
        mix.add(kTables[m_type][b.point + db][m.point + dm][t.point + dt],
                b.weight(db) * m.weight(dm) * t.weight(dt));
    }
    m_bands.set(mix);
}
