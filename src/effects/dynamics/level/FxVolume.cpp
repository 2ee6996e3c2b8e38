/*
 * Scales the sound by a gain that follows the pedal along a taper.
 */
#include "effects/dynamics/level/FxVolume.h"

#include <algorithm>

#include "dsp/envelopes/KnobTaper.h"

namespace {

constexpr ParamRow kControls[] = {ParamRow{"Volume", 1.0f}.movedBy(kVolumePedal)};

}  // namespace

FxVolume::FxVolume() : TableFx(kControls) {
    m_gain.setShare(0.001f);  // 23 ms: a foot makes no clicks
    // The glide starts from full gain, so a new pedal does not fade in from silence.
    m_gain.startFrom(1.0f);
    setDefaults();
}

void FxVolume::apply(int, float value) {
    m_gain.set(KnobTaper::gainAt(0, std::clamp(value, 0.0f, 1.0f)));
}

void FxVolume::run(std::span<float> block) noexcept {
    m_gain.scale(block.data(), block.data(), static_cast<int32_t>(block.size()));
}
