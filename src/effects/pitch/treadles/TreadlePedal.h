#pragma once

#include "effects/frame/SteppedFx.h"

/// What the two pitch pedals share: a treadle that sweeps between the two ends of an interval,
/// either alone ("Shifter") or beside the dry sound ("Harmony").
class TreadlePedal : public SteppedFx {
public:
    /// An entry of the interval knob, in semitones.
    struct Sweep {
        float heel, toe;
        const wchar_t* name;
    };
    /// Both pedals have their first two parameters here.
    enum { Interval, Level };
    static constexpr float kStops[] = {0.0f, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f, 0.9f};

    std::vector<float> panelStops(int32_t index) override;
    std::wstring panelText(int32_t index, float value) override;

    static std::wstring modeText(float value);

protected:
    struct Layout {
        int treadle, mode;  // parameters
        int deepestEntry;   // of the shifter: the stops beyond it repeat it
    };
    TreadlePedal(std::span<const ParamRow> rows, Layout layout)
        : SteppedFx(rows, 1), m_layout(layout) {}

    bool isHarmony() const noexcept { return value(m_layout.mode) >= 1.0f; }
    /// Of the current mode.
    std::span<const Sweep> sweeps() const noexcept;
    /// Null for a value beyond the stops.
    const Sweep* sweepAt(float value) const noexcept;
    /// Of the shifted voice, from 0.1 to 1.
    float level() const noexcept;

    /// Once a step: the position follows the foot.
    void followTreadle() noexcept;
    bool isAtHeel() const noexcept { return m_position == 0.0f; }
    float semitones(const Sweep& sweep) const noexcept;

private:
    Layout m_layout;
    float m_position = 0.0f;
};
