#include "dsp/amp/Tonestack.h"

#include <algorithm>
#include <iterator>

namespace {

/// For knobs at 0, 1/4, 1/2, 3/4 and 1: bass, middle, treble. Made by tools/generate/tonestacks.py.
using ToneTable = BandPoint[5][5][5];
// clang-format off
constexpr ToneTable kTables[] = {
#include "dsp/amp/tonestackTables.inc"
};
// clang-format on

constexpr int kGlide = 256;  // frames: 6 ms, long enough not to click

}  // namespace

void Tonestack::setType(int type) noexcept {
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
    m_target = {};
    for (const int corner : {0, 1, 2, 3, 4, 5, 6, 7}) {
        const int db = corner >> 2;
        const int dm = corner >> 1 & 1;
        const int dt = corner & 1;
        m_target.add(kTables[m_type][b.point + db][m.point + dm][t.point + dt],
                     b.weight(db) * m.weight(dm) * t.weight(dt));
    }
    m_toGlide = m_wasHeard ? kGlide : 0;
    if (!m_wasHeard) m_now = m_target;
}

void Tonestack::process(const float* in, float* out, int frames) noexcept {
    m_wasHeard = true;
    if (m_toGlide > 0) {
        const int part = std::min(frames, m_toGlide);
        const BandMix before = m_now;
        m_now = part == m_toGlide
                    ? m_target
                    : between(m_now, m_target,
                              static_cast<float>(part) / static_cast<float>(m_toGlide));
        m_bands.process(in, out, part, before, m_now);
        m_toGlide -= part;
        in += part;
        out += part;
        frames -= part;
    }
    m_bands.process(in, out, frames, m_now);
}
