#pragma once

#include <random>

#include "dsp/delay/DelayBPM.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/FilterChain.h"
#include "effects/delay/EchoTime.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/frame/OnePerRow.h"
#include "effects/frame/SteppedFx.h"

enum class EchoKnob : uint8_t {
    Time,
    Sync,
    Level,
    Input,      // into the line, 15 dB up or down
    Repeats,    // what the line hears of itself
    Tone,       // less and less of the first filter's gain
    Rate,       // of the sway
    Depth,      // of the sway
    Character,  // colour and wobble
};

/// One modelled unit: its panel, what each knob turns, and the rest of its sound.
struct EchoUnit {
    std::span<const ParamRow> rows;
    std::span<const EchoKnob> knobs;
    double (*seconds)(float time);  // while the unit doesn't follow the tempo
    std::wstring (*timeText)(double ms) = wholeMsText;
    bool tellsTimes = true;   // of a value that is only asked about, too
    bool syncsBelow = true;   // the switch follows the tempo below 0.5, else above
    bool tempoClears = true;  // the echoes of the old tempo go
    float lineSeconds = 9.01f;
    int32_t leastLine = 397341;  // samples
    double glide = 0.00005;      // see EchoLine
    float leastWobble = 0.0f;    // samples, at any rate
    float mostWobble = 0.0f;
    float mostRepeats = 1.0f;
    bool tapersLevel = false;
    float loopHighCutHz = 0.0f;  // each repeat is darker than the one before; 0: it isn't
    std::span<const FilterRow> colour = {};
    OnePerRow checked{rows.size(), knobs.size()};
};

/// A delay for one channel: a line, its repeats, and the unit's colour on the echoes. The player's
/// own sound passes as it is.
class MonoEcho final : public SteppedFx {
public:
    explicit MonoEcho(const EchoUnit& unit);

    std::wstring getParameterText(int32_t index) override;
    std::wstring getParameterText(int32_t index, float value) override;
    void onSampleRateChanged() override;
    void onTempoChanged() override;
    void reset() override;

private:
    void apply(int param, float value) override;
    void plan() noexcept override;
    void play(std::span<float> block, std::span<float>, int at) noexcept override;

    bool isTime(int32_t index) const noexcept {
        return has(index) && m_unit.knobs[index] == EchoKnob::Time;
    }
    bool followsTempo() const noexcept { return (m_sync < 0.5f) == m_unit.syncsBelow; }
    std::wstring timeText(float value) const;
    void setTime() noexcept;
    double wobble() noexcept;
    double sway() noexcept;

    const EchoUnit& m_unit;
    EchoLine m_line;
    DelayBPM m_bpm;
    float m_time = 0.0f;
    float m_sync = 0.0f;
    bool m_coloured = true;

    float m_levelTarget = 0.0f, m_inputTarget = 1.0f, m_repeatsTarget = 0.0f;
    Ramp m_level, m_input, m_repeats;
    FiltOnePole m_loopHighCut;
    FilterChain<4> m_colour;

    std::minstd_rand m_random;  // the same for the instances of all channels
    int m_steps = 0;
    double m_wobble = 0.0;
    float m_rateTarget = 0.0f, m_depthTarget = 0.0f;  // Hz, samples
    float m_rateHz = 0.0f, m_depth = 0.0f;
    float m_turns = 0.0f;
};
