#pragma once

#include "dsp/envelopes/EnvelopeFollower.h"
#include "effects/modulation/UnitFx.h"
#include "effects/modulation/lines/SlidingLine.h"

struct SwellSound {
    float threshold = 0.01f;
    float attackSeconds = 0.3f;
};
using SwellUnit = Unit<SwellSound>;

/// Lets every new note fade in, as the little finger on the guitar's volume knob does: the pick
/// isn't heard.
class AutoSwell final : public UnitFx<SwellSound> {
public:
    explicit AutoSwell(const SwellUnit& unit);
    void reset() override;
    void onSampleRateChanged() override;

private:
    void plan() noexcept override;
    void play(std::span<float> block, std::span<float> right, int at) noexcept override;

    SlidingLine m_line;         // the sound comes a little late, so that the volume is down in time
    EnvelopeFollower m_now;     // the string
    EnvelopeFollower m_before;  // the same a little late: a new pick stands out from it
    bool m_picked = false;
    bool m_sounds = false;
    float m_way = 0.0f;  // of the fade, from 0 to 1
    Ramp m_gain;
};
