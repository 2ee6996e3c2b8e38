/*
 * Adds reverb to a mix in short steps: plan moves the glides on and hands the model its size, and
 * play builds the wet sound beside the dry one and sums them. The pre-delayed sound feeds both the
 * model and the early reflections, each followed by its own shelf; their sum gets the wet level
 * and the two cuts. Knobs act through apply, which sets glides or designs filters, and whatever
 * depends on the chosen voice goes through setRoom. The peaks that play gathers are read and
 * emptied by the meters.
 */
#include <cmath>
#include <utility>

#include "dsp/delay/DelayLine.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/envelopes/PeakMeter.h"
#include "dsp/fades/StepSound.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"
#include "effects/reverb/rooms/EarlyReverb.h"

namespace {

// clang-format off
enum Param { PreDelay, Bright, Early, Size, Dry, Wet, WetOnly = 7, Type, LowCut, HighCut, DryMeter = 12, WetMeter };

// In the order of the names in typeText. Damping falls as Bright rises: in the first voice from
// 0.95 at 0 to 0.65 at 1.
constexpr ReverbVoice kVoices[] = {
    // room       damping       early reverb wet
    {0.3f, 0.7f,  0.95f, 0.65f, 1.0f, 0.7f, 0.5f, {-12.5f, 1500.0f, 2.0f}, {-6.0f, 4500.0f, 2.0f}},
    {0.6f, 0.85f, 0.95f, 0.6f,  1.0f, 0.7f, 0.6f, {-12.5f, 1424.0f, 1.0f}, {-4.0f, 4500.0f, 1.0f}},
    {0.8f, 0.96f, 0.95f, 0.5f,  1.0f, 0.7f, 0.7f, {-12.5f, 1424.0f, 2.0f}, {-1.5f, 6000.0f, 2.0f}},
};
std::wstring typeText(float code) {
    constexpr const wchar_t* kNames[] = {L"Room", L"Hall", L"Arena"};
    // A code outside the list shows the nearest name, while apply keeps the voice it had for such
    // a code.
    return kNames[std::clamp(codeIndex(code), 0, 2)];
}

constexpr ParamRow row(const char* label, float initial, ParamText text, const char* card) {
    return ParamRow{.label = label, .initial = initial, .text = text}.inCard(card);
}
// The value is itself a frequency, not a position from 0 to 1, so apply hands it to the filter
// without passing it through turned.
constexpr ParamRow cutRow(const char* label, float hz) {
    return knobRow(label, hz).logSpan(22.0f, 22000.0f).shownAs(text::plainHertz).inCard("Tone");
}
// Keeps a place in the numbering without showing a knob. Rows 6 and 11 have no name in Param, and
// rows 12 and 13 are the numbers of the two meters; removing one would shift the rows after it
// away from their Param values.
constexpr ParamRow hidden(float initial) { return knobRow("", initial).as(Control::Hidden); }

constexpr ParamRow kRows[] = {
    row("Pre-Delay", 0.0f, [](float knob) { return text::plainMilliseconds(100.0f * knob); }, "Space"),
    knobRow("Bright", 0.0f).inCard("Tone"),
    row("Early", 0.83f, text::decibels<-30, 6>, "Space"),
    knobRow("Size", 0.5f).inCard("Space"),
    row("Dry", 0.5f, text::percent, "Levels").startingAt(1.0f),
    row("Wet", 0.5f, text::percent, "Levels").startingAt(0.3f),
    hidden(0.0f),
    ParamRow{.label = "Wet Only", .initial = 0.0f, .control = Control::Switch, .stops = kUnitRange}
        .inCard("Levels"),
    ParamRow{.label = "Type", .initial = kCodes[2], .control = Control::List, .stops = std::span(kCodes).first<3>()}
        .shownAs(typeText).inCard("Space"),
    cutRow("Low Cut", 22.0f),
    cutRow("High Cut", 22000.0f),
    hidden(1.0f), hidden(0.0f), hidden(0.0f),
};
constexpr MeterRow kMeters[] = {{"Dry", DryMeter, -60.0f, 0.0f, "Levels"}, {"Wet", WetMeter, -60.0f, 0.0f, "Levels"}};
// clang-format on

/// A reverb for a whole mix: pre-delay, three kinds of room, resonant cuts, and a level and a meter
/// each for the dry and the wet sound.
class fxReverbMS final : public MeteredFx<WetMeter + 1, SteppedFx> {
public:
    fxReverbMS() : MeteredFx(kRows, 1) {
        m_reflections.setTaps(EarlyReflections::kUsual);
        m_model.setWet(1.0f);  // each type's own is faded behind the model
        onSampleRateChanged();
        setDefaults();
    }

    std::span<const MeterRow> meterRows() const override { return kMeters; }
    std::wstring getParameterText(int32_t index) override {
        return has(index) ? TableFx::getParameterText(index) : std::wstring();
    }
    void onSampleRateChanged() override {
        // The knob asks for 0.1 s at most. The remainder leaves space for the block, which is
        // written before the delayed sound is read.
        m_preLine.resize(0.11f, g_sampleRate);
        m_preDelay.arrive();
        m_model.setRate(static_cast<int32_t>(g_sampleRate));
        // The pre-delay is held in frames, so it must be worked out again for a new rate: 0.1 s is
        // 4410 frames at 44.1 kHz, but 4800 at 48 kHz.
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        m_preLine.clear();
        m_reflections.clear();
        m_model.clear();
    }
    int32_t realtimeDataSize(int32_t dataId) override {
        return dataId < DryMeter ? 0 : MeteredFx::realtimeDataSize(dataId);
    }

private:
    /// The peak since the last reading.
    float reading(int32_t dataId) noexcept override {
        // Taking the peak also sets it to 0, so a second reading straight after the first finds
        // nothing. A peak of 1 reads 0 dB and 0.5 about -6 dB; a peak of 0 gives minus infinity,
        // which lies below the -60 dB where the meter rows begin.
        return 20.0f * std::log10(std::exchange(dataId == DryMeter ? m_dryPeak : m_wetPeak, 0.0f));
    }
    // Reads the stored value, not the one given to apply, because setRoom needs both Size and
    // Bright whichever of them has moved.
    float knob(Param which) const noexcept { return turned(value(which)); }
    // Serves Type, Size and Bright alike, since each result depends on the voice. Size and tail
    // gain go through glides, while the damping and the shelves are set directly. With the last
    // voice and Size at 0.5, the room is halfway from 0.8 to 0.96, at 0.88.
    void setRoom() noexcept {
        const ReverbVoice& voice = *m_voice;
        m_size.set(std::lerp(voice.leastRoom, voice.mostRoom, knob(Size)));
        m_model.setDamp(std::lerp(voice.dampAt0, voice.dampAt1, knob(Bright)));
        // The model itself runs fully wet, so the voice's wet share is applied here, and to the
        // tail alone. The last voice gives 0.7 * 0.7 = 0.49.
        m_tail.set(voice.reverbGain * voice.wet);
        voice.early.design(m_earlyShelf);
        voice.reverb.design(m_tailShelf);
    }
    void apply(int param, float given) override {
        switch (param) {
            case Type:
                // A code without a voice leaves the current one in place; the room is then set
                // from it again.
                if (const int32_t type = codeIndex(given);
                    type >= 0 && type < std::ssize(kVoices)) {
                    m_voice = &kVoices[type];
                }
                return setRoom();
            case Bright:
            case Size: return setRoom();
            case PreDelay: return m_preDelay.set(0.1f * knob(PreDelay) * g_sampleRate);
            // From -30 dB at 0 to +6 dB at 1. The initial 0.83 gives -0.12 dB, close to unity.
            case Early: return m_early.set(dbToGain(36.0f * knob(Early) - 30.0f));
            case Dry: return m_dry.set(knob(Dry));
            case Wet: return m_wet.set(knob(Wet));
            // The switch becomes a gain of 1 or 0 that glides, so the dry sound fades instead of
            // breaking off with a click.
            case WetOnly: return m_dryIsHeard.set(given <= 0.5f);
            case LowCut: return m_lowCut.designHighPass(1.0f, given, 3.0f);
            case HighCut: return m_highCut.designLowPass(1.0f, given, 3.0f);
        }
    }

    void plan() noexcept override {
        for (Glide* glide :
             {&m_preDelay, &m_size, &m_early, &m_tail, &m_dry, &m_wet, &m_dryIsHeard})
            glide->plan();
        // The model takes one size for the whole step, not a ramp, so it is read after the glides
        // have been planned.
        m_model.setRoomSize(m_size.value());
    }
    void play(std::span<float> block, std::span<float>, int at) noexcept override {
        StepSound wet(block.size()), tail(block.size());
        const int frames = wet.frames();
        // Written before it is read, so that a pre-delay shorter than the block can reach sound of
        // this same step.
        m_preLine.write(block);
        const Ramp& delay = m_preDelay;
        // The whole block is already in the line, so its length is added to the delay: with a
        // delay of 0, reading starts at the block's first frame. The slope lets the delay glide
        // within the block.
        m_preLine.readAhead(double{delay.at(at)} + frames, delay.slope(), wet);
        // The tail must be made before the reflections, which replace the delayed sound in wet
        // with their own output.
        m_model.processChannel(0, wet.data(), tail.data(), frames);
        m_tailShelf.process(tail.data(), tail.data(), frames);
        m_reflections.process(wet, wet);
        m_earlyShelf.process(wet.data(), wet.data(), frames);
        scale(wet, m_early, at);
        // The tail joins after the Early gain, so Early moves the reflections alone, while Wet
        // below scales both.
        addScaled(wet, tail.data(), m_tail, at);
        scale(wet, m_wet, at);
        m_highCut.process(wet.data(), wet.data(), frames);
        m_lowCut.process(wet.data(), wet.data(), frames);

        scale(block, m_dry, at);
        // Measured after the Dry level but before the Wet Only fade, so the dry meter keeps moving
        // while the dry sound is not heard.
        m_dryPeak = std::max(m_dryPeak, peakOf(block));
        m_wetPeak = std::max(m_wetPeak, peakOf(wet));
        scale(block, m_dryIsHeard, at);
        std::ranges::transform(block, wet, block.begin(), std::plus());
    }

    // Never null: it starts on a voice and moves only to entries of kVoices, so setRoom can use it
    // before a type has been applied.
    const ReverbVoice* m_voice = &kVoices[2];
    DelayLine m_preLine;
    EarlyReflections m_reflections;
    revmodel m_model;
    FiltBiquad m_earlyShelf, m_tailShelf, m_highCut, m_lowCut;
    Glide m_preDelay{0.02f};  // frames
    Glide m_size, m_early, m_tail, m_dry, m_wet, m_dryIsHeard;
    float m_dryPeak = 0.0f, m_wetPeak = 0.0f;
};

constexpr EffectEntry kEffects[] = {
    {"mastering.Reverb", make<fxReverbMS>, Category::RVB, "Last Coat", "Reverb, for a whole mix",
     Figure::Hall},
};

}  // namespace

std::span<const EffectEntry> masteringReverbEffects() { return kEffects; }
