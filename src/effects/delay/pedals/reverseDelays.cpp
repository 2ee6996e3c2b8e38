/*
 * Provides two reverse delays, one that plays chunks backwards and can follow the tempo, and one
 * with overlapping swells and free times. Both size their line when the sample rate changes, turn
 * knob values into glides or a target length in apply, and advance these in plan before play uses
 * them. In play the line turns a copy of the input into the reversed echoes, which leaves the
 * original block available for the output.
 */
#include "dsp/delay/DelayBPM.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/delay/EchoTime.h"
#include "effects/delay/lines/ReverseLine.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"

namespace {

constexpr ParamRow kChunkRows[] = {
    knobRow("Mix", 0.6f), knobRow("Feedback", 0.6f), knobRow("Tone", 0.5f), knobRow("Time", 0.6f),
    kFreeOrSyncRow,
};

/// The guitar backwards, chunk by chunk. The player's own sound comes out twice: as it is, and
/// with the echoes through the tone filter.
class FxReverseDelay final : public SteppedFx {
public:
    FxReverseDelay() : SteppedFx(kChunkRows, 1) {
        onSampleRateChanged();
        setDefaults();
    }

    std::wstring getParameterText(int32_t index) override {
        // The current value takes the same path as one that is only asked about, so both are
        // worded alike.
        return getParameterText(index, getParameter(index));
    }
    std::wstring getParameterText(int32_t index, float value) override {
        if (index != Time) return TableFx::getParameterText(index, value);
        return followsTempo() ? m_bpm.getDivisionText(value)
                              : wholeMsText(1000.0 * reverseSeconds(value));
    }
    void onSampleRateChanged() override {
        m_line.resizeToSeconds(9.01f);
        applyAll();
    }
    void onTempoChanged() override {
        m_line.fadeOut();
        setTime();
    }
    void reset() override {
        SteppedFx::reset();
        m_line.clear();
    }

private:
    // The order follows kChunkRows. The other class has an order of its own, with Time at 0
    // instead of 3.
    enum Param { Mix, Feedback, Tone, Time, Sync };

    bool followsTempo() const noexcept { return value(Sync) < 0.5f; }
    void setTime() noexcept {
        // Reads the stored knob, because this also runs after a change of Sync or tempo, when no
        // Time value is passed in.
        const float knob = turned(value(Time));
        const double seconds =
            followsTempo() ? m_bpm.getDelayTime(knob, getTempo()) : reverseSeconds(knob);
        m_line.setTarget(seconds * g_sampleRate);
    }
    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Mix: return m_mix.set(value);
            // The line is told the new feedback at once, while the gain itself glides there.
            case Feedback: m_line.expectFeedback(value); return m_feedback.set(value);
            case Tone:
                // The knob covers 500 to 6500 Hz, with 3500 Hz at the default. What glides is the
                // filter's coefficient, not the frequency.
                return m_cutoff.set(FiltOnePole::lowPassCoefficient(6000.0f * value + 500.0f));
            // Time and Sync both end here, since either one changes the length of a chunk.
            default: return setTime();
        }
    }

    void plan() noexcept override {
        m_line.plan();
        for (Glide* knob : {&m_mix, &m_feedback, &m_cutoff}) knob->plan();
        // The glide must be planned first; the filter then gets one coefficient for the whole
        // step.
        m_tone.setLowPassCoefficient(m_cutoff.value());
    }
    void play(std::span<float> block, std::span<float>, int at) noexcept override {
        StepSound wet(block);
        m_line.repeat(wet, m_feedback, at, EchoTape::kUntouched, EchoTape::kUntouched);
        StepSound toned(block);
        // This second copy holds the input plus the echoes and goes through the filter, while
        // block stays dry for the final sum. Even with Mix at 0, the filtered input is added to
        // the dry one, which roughly doubles the low notes.
        addScaled(toned, wet.data(), m_mix, at);
        m_tone.process(toned.data(), toned.data(), toned.frames());
        std::ranges::transform(block, toned, block.begin(), std::plus());
    }

    ReverseLine m_line;
    DelayBPM m_bpm;
    FiltOnePole m_tone;
    Glide m_mix, m_feedback, m_cutoff;
};

// Runs from 0.2 to 2 s; the default of 0.35 gives 0.83 s. The panel's text and the line's target
// share it, so they agree.
double swellSeconds(float knob) noexcept { return 0.2 + 1.8 * knob; }
constexpr ParamRow kSwellRows[] = {
    knobRow("Time", 0.35f, [](float knob) { return wholeMsText(1000.0 * swellSeconds(knob)); }),
    knobRow("Feedback", 0.3f),
    knobRow("Mix", 0.5f),
};

/// The guitar backwards in swells that run into each other.
class FxDelayReverse final : public SteppedFx {
public:
    FxDelayReverse() : SteppedFx(kSwellRows, 1) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        // The longest swell is 2 s, so the line has room for slightly more than two of them.
        m_line.resizeToSeconds(4.1f);
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        m_line.clear();
    }

private:
    enum Param { Time, Feedback, Mix };

    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Time: return m_line.setTarget(swellSeconds(value) * g_sampleRate);
            // Staying at or below 0.95 makes the repeats die away even with the knob fully up; the
            // default of 0.3 feeds back 0.285.
            case Feedback: return m_feedback.set(0.95f * value);
            case Mix: return m_mix.set(value);
        }
    }
    void plan() noexcept override {
        m_line.plan();
        m_feedback.plan();
        m_mix.plan();
    }
    void play(std::span<float> block, std::span<float>, int at) noexcept override {
        StepSound wet(block);
        // The line replaces the copied input in wet with the swells, which the mix then adds to
        // the block.
        m_line.repeat(wet, m_feedback, at, EchoTape::kUntouched, EchoTape::kUntouched);
        m_mix.add(block, wet.data(), at);
    }

    SwellLine m_line;
    Glide m_feedback;
    MixGlide m_mix;
};

// clang-format off
constexpr EffectEntry
    kRewind = startingSofter(5, {"Ulvo2.ReverseDelay", make<FxReverseDelay>, Category::DLY, "Rewind", "Delay, reverse", Figure::Delay});

// The first effect is entered under two identifiers, both of which make the same class.
constexpr EffectEntry kEffects[] = {
    kRewind, alsoAs("VANTLE.ReverseDelay", kRewind),
    {"DelayReverse", make<FxDelayReverse>, Category::DLY, "Ebb Tide", "Delay, reverse, swelling", Figure::Delay},
};
// clang-format on

}  // namespace

// The span points into a static table, so it stays valid after the call.
std::span<const EffectEntry> reverseDelayEffects() { return kEffects; }
