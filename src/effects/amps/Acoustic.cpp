/*
 * Adds up three versions of each block, the sound through a body response and through two parallel
 * rows of filters, then applies the master level and three tone bands. run keeps a dry copy, which
 * add feeds to each row, because the convolution overwrites the block. The voicing control
 * exchanges the shapes of both rows at once.
 */
#include "effects/amps/Acoustic.h"

#include <algorithm>

#include "effects/amps/bodies.h"
#include "effects/circuit/Stage.h"

namespace {

/// The roomy body is stored faintly; without this, no knob brings the amp up to the others.
constexpr float kBodyMakeUp = 5.6f;

// clang-format off
enum Param { Master, Bass, Middle, Treble, Voicing };
// The order must be that of Param, by which apply tells the rows apart.
constexpr ParamRow kControls[] = {
    stage::dial("Master",    "Master", 0.7f).startingAt(0.82f),
    stage::centred("Bass",   "Bass",   0.6f),
    stage::centred("Middle", "Middle", 0.4f),
    stage::centred("Treble", "Treble", 0.6f),
    stage::toggle("Knob",    "Open",   1.0f),
};

using Shapes = FilterRow[5];
using namespace biquad;
// Index 0 goes to m_first and index 1 to m_second; the rows run side by side, not one after the
// other.
constexpr Shapes kClosed[] = {{
    {highPass,    0.0f,    90.7f, 1.18f},
    {peaking,   -10.0f,   495.0f, 1.52f},
    {peaking,   -4.92f,  1550.0f, 0.71f},
    {peaking,    15.0f,  6620.0f, 0.34f},
    {peaking,     6.0f,  6620.0f, 0.71f},
}, {
    {lowShelf,  -15.0f,   565.0f, 0.54f},
    {peaking,    10.0f,  1840.0f, 0.71f},
    {peaking,    7.62f,  1190.0f, 3.76f},
    {peaking,    12.3f,  1950.0f, 2.94f},
    {peaking,    11.1f,  3950.0f, 1.94f},
}};
constexpr Shapes kOpen[] = {{
    {peaking,     4.0f,    90.0f, 1.18f},
    {peaking,   -10.0f,   495.0f, 1.52f},
    {peaking,   -4.92f,  1550.0f, 0.71f},
    {highShelf,  12.0f,  2500.0f, 3.0f},
    {highShelf,  12.0f,  6020.0f, 2.0f},
}, {
    {lowShelf,   -3.0f,  1840.0f, 2.0f},
    {peaking,     2.0f,   230.0f, 2.25f},
    {peaking,    -2.5f,   630.0f, 2.0f},
    {peaking,    -4.0f,  1950.0f, 0.44f},
    {peaking,    11.0f,  3600.0f, 0.25f},
}};
// clang-format on

}  // namespace

ampAcoustic::ampAcoustic() : AmpFx(kControls) {
    m_master.setTaperType(3);
    m_dry.reserve(1024);
    m_filtered.reserve(1024);
    onSampleRateChanged();
    setDefaults();
}

void ampAcoustic::onSampleRateChanged() {
    m_body = Convolver(roomyBodyResponse());
    // Filters read the rate when they are designed, so they must be designed anew after a change.
    applyAll();
}

void ampAcoustic::apply(int param, float given) {
    const float value = std::clamp(given, 0.0f, 1.0f);
    // 0, 0.5 and 1 give -15, 0 and 15 dB; 0.6 gives 3 dB.
    const float db = 30.0f * value - 15.0f;
    switch (param) {
        case Master: return m_master.set(value);
        case Bass: return m_bass.designPeaking(db, 82.0f, 1.0f);
        case Middle: return m_middle.designPeaking(db, 700.0f, 1.0f);
        case Treble: return m_treble.designPeaking(db, 4500.0f, 1.0f);
        case Voicing: {
            // Exactly 0.5 already counts as open.
            const auto& voicing = value < 0.5f ? kClosed : kOpen;
            m_first.set(voicing[0]);
            m_second.set(voicing[1]);
        }
    }
}

void ampAcoustic::add(Row& row, std::span<float> block) noexcept {
    const float* filtered = m_filtered.resize(static_cast<int32_t>(block.size()));
    // Starts from the dry sound every time, so the second row doesn't hear the first.
    std::ranges::copy(m_dry.span(), m_filtered.buffer());
    row.process(m_filtered.span());
    for (float& sample : block) sample += *filtered++;
}

void ampAcoustic::run(std::span<float> block) noexcept {
    const auto frames = static_cast<int32_t>(block.size());
    float* sound = block.data();
    std::ranges::copy(block, m_dry.resize(frames));
    m_body.process(block);
    // 2.24 in all, on the body alone, since the rows are added after it.
    for (float& sample : block) sample *= 0.4f * kBodyMakeUp;
    add(m_first, block);
    add(m_second, block);
    m_master.process(sound, sound, frames);
    for (FiltBiquad* band : {&m_bass, &m_middle, &m_treble}) band->process(sound, sound, frames);
    for (float& sample : block) sample *= 1.2f;
}
