#pragma once

#include "dsp/delay/DelayBPM.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/FilterChain.h"
#include "effects/delay/EchoTime.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/lines/Jitter.h"
#include "effects/delay/lines/TapeWarble.h"
#include "effects/delay/lines/saturation.h"
#include "effects/frame/OnePerRow.h"
#include "effects/frame/SteppedFx.h"

enum class EchoKnob : uint8_t {
    Time,
    Sync,
    Level,
    Input,      // into the line, 15 dB up or down
    Repeats,    // the feedback
    Tone,       // less and less of the first filter's gain
    Rate,       // of the sway
    Depth,      // of the sway
    Character,  // colour and wobble
    Frequency,  // these four are the unit's to interpret: see LoopKnobs
    Resonance,
    Drive,
    Age,
};

/// What the sound of a unit's loop may depend on. The knobs run from 0 to 1.
struct LoopKnobs {
    float seconds = 0.0f;
    float frequency = 0.0f, resonance = 0.0f, drive = 0.0f, age = 0.0f;
};

/// What happens to the sound each time it is recorded, and how unevenly the tape runs.
struct LoopVoice {
    std::array<FilterRow, 3> filters;  // up to the first without a design
    float ceiling = 0.0f;              // of a SoftClipper before them; 0: there is none
    float bias = 0.0f;
    float wowMs = 0.0f, flutterMs = 0.0f;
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
    LoopVoice (*loop)(const LoopKnobs&) = nullptr;
    bool fadesTime = false;  // a new time fades in, and doesn't bend the pitch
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
    void setLoop() noexcept;
    double sway() noexcept;
    void record(std::span<float> sound, const StepSound& echoes, int at) noexcept;
    void colour(StepSound& echoes, int at) noexcept;

    const EchoUnit& m_unit;
    EchoLine m_line{EchoTape::kEndlessBlockHz};
    DelayBPM m_bpm;
    float m_time = 0.0f;
    float m_sync = 1.0f;  // a unit without the switch keeps its own time

    Glide m_level, m_input, m_repeats, m_coloured;
    FiltOnePole m_loopHighCut;
    FilterChain<4> m_colour;

    LoopKnobs m_loopKnobs;
    LoopVoice m_voice = {};
    FilterChain<3> m_loopFilters;
    SoftClipper m_clipper;
    TapeWarble m_warble;

    Jitter m_wobble;
    float m_rateHz = 0.0f;
    Glide m_depth{0.045f};  // samples
    float m_turns = 0.0f;
};
