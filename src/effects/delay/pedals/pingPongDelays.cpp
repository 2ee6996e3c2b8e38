/*
 * Plays a delay with separate left and right times whose echoes cross sides, and lists it as an
 * effect under two identifiers. Parameter changes set the repeats, the mix or both delay times;
 * plan then moves the echo pair and the mix on, and play sends a copy of the input through the
 * pair and adds the result to the untouched input. A mono block has an empty right side, and both
 * echo sides are then folded into the left.
 */
#include "dsp/delay/DelayBPM.h"
#include "effects/delay/EchoTime.h"
#include "effects/delay/lines/EchoPair.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/rows.h"

namespace {

// The order is that of kRows, since these values serve as parameter indices.
enum Param { LeftTime, RightTime, Feedback, Mix, Sync };

constexpr ParamRow kRows[] = {
    knobRow("Left", 0.4f), knobRow("Right", 0.6f), knobRow("Feedback", 0.6f),
    knobRow("Mix", 0.6f),  kFreeOrSyncRow,
};

// Runs from 10 to 400 ms; the default Left of 0.4 gives 166 ms.
double freeSeconds(float knob) noexcept { return 0.39 * knob + 0.01; }

/// Two times, one for each side, and echoes that change sides with every repeat.
class FxPingPongDelay final : public SteppedFx {
public:
    FxPingPongDelay() : SteppedFx(kRows, 2) {
        onSampleRateChanged();
        setDefaults();
    }

    std::wstring getParameterText(int32_t index) override {
        return isTime(index) ? timeText(value(index)) : TableFx::getParameterText(index);
    }
    std::wstring getParameterText(int32_t index, float value) override {
        return isTime(index) ? timeText(value) : TableFx::getParameterText(index, value);
    }
    void onSampleRateChanged() override {
        m_echoes.resize(397341, 9.01f);
        // The targets are counted in samples, so a new rate means setting them again.
        applyAll();
    }
    void onTempoChanged() override {
        // The old echoes fade before the new times are set, so they aren't heard at the wrong
        // tempo.
        m_echoes.fadeOut();
        setTimes();
    }
    void reset() override {
        SteppedFx::reset();
        m_echoes.clear();
    }

private:
    static bool isTime(int32_t index) noexcept { return index == LeftTime || index == RightTime; }
    bool followsTempo() const noexcept { return value(Sync) < 0.5f; }
    std::wstring timeText(float knob) const {
        return followsTempo() ? m_bpm.getDivisionText(knob)
                              : wholeMsText(1000.0 * freeSeconds(knob));
    }
    // Both sides are read from the stored parameters, so a change of Sync or tempo can update them
    // without a knob value at hand.
    void setTimes() noexcept {
        for (const Param side : {LeftTime, RightTime}) {
            const float knob = value(side);
            const double seconds =
                followsTempo() ? m_bpm.getDelayTime(knob, getTempo()) : freeSeconds(knob);
            m_echoes.setTarget(side, seconds * g_sampleRate);
        }
    }
    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Feedback: return m_echoes.setRepeats(value);
            case Mix: return m_mix.set(value);
            // The switch can move both times far at once, so the pair is told to leap before it
            // gets its new targets.
            case Sync: m_echoes.leap(); return setTimes();
            default: return setTimes();
        }
    }

    void plan() noexcept override {
        m_echoes.plan();
        m_mix.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        const auto frames = static_cast<int>(left.size());
        EchoPair::Sides sound;
        std::ranges::copy(left, sound[0].begin());
        // A mono input feeds both sides, so both delay times are heard in mono too.
        std::ranges::copy(right.empty() ? left : right, sound[1].begin());
        m_echoes.process(sound, frames, at);
        for (int i = 0; i < frames; ++i) {
            // The mix is read for every frame at its place in the step, so it glides within the
            // block.
            const float mix = m_mix.at(at + i);
            if (right.empty()) {
                // Halving the sum keeps two equal echoes at the level of one: with a mix of 0.6,
                // two samples of 0.5 add 0.3.
                left[i] += 0.5f * mix * (sound[0][i] + sound[1][i]);
            } else {
                left[i] += mix * sound[0][i];
                right[i] += mix * sound[1][i];
            }
        }
    }

    EchoPair m_echoes{EchoPair::Crossed};
    DelayBPM m_bpm;
    Glide m_mix;
};

// clang-format off
constexpr EffectEntry
    kTwoWalls = {"Ulvo2.PingPongDelay", make<FxPingPongDelay>, Category::DLY, "Two Walls", "Delay, side to side", Figure::PingPong};

constexpr EffectEntry kEffects[] = {
    kTwoWalls, alsoAs("VANTLE.PingPongDelay", kTwoWalls),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> pingPongEffects() { return kEffects; }
