/*
 * Runs a delay for one channel whose feedback can exceed 1, with a clipper that bounds what is
 * recorded. The input is filtered and goes through the echo line, where record() shapes the sound
 * on its way in with filters, a gate and the clipper. The echoes then get their tone, sway and
 * final filters outside the loop and are mixed with the dry sound. Times and gains are worked out
 * when a parameter changes, and plan() moves them on before each step.
 */
#include <cmath>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/math/gain.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/shareOfStep.h"
#include "dsp/math/sine.h"
#include "effects/delay/EchoTime.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/lines/Jitter.h"
#include "effects/delay/pedals/EchoSway.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/SteppedFx.h"

namespace {

enum Param { Level, Blend, Time, Subdivision, Repeats, Tone, Sync, Modulation, Speed };

struct Point {
    float knob, value;
};
/// Along straight lines between the points, which span the knob's way.
float through(std::span<const Point> points, float knob) noexcept {
    while (points.size() > 2 && knob > points[1].knob) points = points.subspan(1);
    // Needs at least two points with rising knobs, or it would divide by zero. On kFeedback a knob
    // of 0.44 lies halfway between 0.38 and 0.5 and gives 0.435.
    const float share = (knob - points[0].knob) / (points[1].knob - points[0].knob);
    return std::lerp(points[0].value, points[1].value, share);
}

struct Ratio {
    const wchar_t* text;
    double ofBeat;
};

// clang-format off
constexpr Point kWetDb[] = {{0, -120}, {0.05f, -38}, {0.07f, -28.5f}, {0.17f, -20}, {0.26f, -13},
                            {0.34f, -6}, {0.42f, -3}, {0.5f, 0}, {1, 9}};
// Passes 1 at a knob of about 0.73; from there on the echoes grow until the clipper holds them.
constexpr Point kFeedback[] = {{0, 0}, {0.13f, 0.075f}, {0.25f, 0.15f}, {0.38f, 0.27f}, {0.5f, 0.6f},
                               {0.57f, 0.78f}, {0.63f, 0.93f}, {0.7f, 0.95f}, {0.75f, 1.04f}, {1, 1.09f}};
constexpr Point kToneDb[] = {{0, 7.5f}, {0.25f, 5}, {0.75f, -5}, {1, -7.5f}};

constexpr FilterRow kInputFilter[] = {{biquad::lowPass, 1.0f, 3500.0f, 0.7f}};
constexpr FilterRow kLoopFilters[] = {
    {biquad::highShelf, -20.0f, 2000.0f, 3.5f},
    {biquad::highShelf, -25.0f, 6000.0f, 4.0f},
    {biquad::peaking,     1.0f,  380.0f, 0.3f},
    {biquad::lowShelf,   -2.0f,   70.0f, 4.0f},
};
constexpr FilterRow kWetFilters[] = {
    {biquad::highShelf,  15.0f, 2500.0f, 2.0f},
    {biquad::lowPass,     0.0f, 8000.0f, 0.7f},
    {biquad::highShelf, -10.0f, 1500.0f, 4.0f},
};

constexpr Ratio kRatios[] = {{L"Quarter", 1.0}, {L"Dotted 8th", 0.75}, {L"8th", 0.5}, {L"Triplet", 1.0 / 3.0}};
constexpr float kRatioStops[] = {0.0f, 0.375f, 0.625f, 1.0f};
// The stops 0, 0.375 and 0.625 pick the entries 0, 1 and 2. The last stop, 1, would pick 4 and is
// held at 3.
const Ratio& ratioAt(float knob) noexcept { return kRatios[std::min(3, static_cast<int>(4.0f * turned(knob)))]; }

constexpr ParamRow kRows[] = {
    knobRow("Level", 0.4f), knobRow("Blend", 0.4f), knobRow("Time", 0.6703f),
    {.label = "Ratio", .initial = 0.0f, .control = Control::List,
     .text = [](float knob) -> std::wstring { return ratioAt(knob).text; }, .stops = kRatioStops},
    knobRow("Repeats", 0.4f), centredRow("Tone"),
    {"Sync", 0.0f, Control::Switch, [](float value) -> std::wstring { return value >= 0.5f ? L"BPM ON" : L"BPM OFF"; }},
    {"Sway", 0.0f, Control::Switch, [](float value) -> std::wstring { return value >= 0.5f ? L"MOD ON" : L"MOD OFF"; }},
    ParamRow{"Speed", 0.0f, Control::Switch, [](float value) -> std::wstring { return value >= 0.5f ? L"Fast" : L"Slow"; }}.withNames(),
};
constexpr MeterRow kMeters[] = {{.label = "Beat", .dataId = 0, .empty = 0.0f, .full = 1.0f, .text = nullptr}};
// clang-format on

HOT_LOOP void aimGate(const float* sound, float* aim, int frames) noexcept {
    // The gate opens for a sample of at least -80 dB and otherwise aims at about -32 dB, not at
    // silence. This is only the aim; record() smooths it before use.
    for (int i = 0; i < frames; ++i) aim[i] = std::abs(sound[i]) >= 1e-4f ? 1.0f : 0.025f;
}

/// Straight from 0 to 0.4 and soft beyond: lopsided, like the transistor it stands for.
HOT_LOOP void gateAndClip(float* sound, const float* gate, int frames) noexcept {
    for (int i = 0; i < frames; ++i) {
        const float x = sound[i] * gate[i];
        // Only the part outside 0 to 0.4 is bent. An input of 1.4 gives 0.4 + 5.6234 / 10, about
        // 0.96, and one of -1 gives about -0.56. However loud the input, the result stays between
        // about -1.12 and 1.52.
        const float straight = x < 0.0f ? 0.0f : x < 0.4f ? x : 0.4f;
        const float over = x - straight;
        sound[i] = straight + over * 5.6234f / (5.0f + 5.0f * std::abs(over));
    }
}

/// An analog delay whose repeats may build up until a clipper holds them.
class FxJHSPantherCubV2 final : public MeteredFx<1, SteppedFx> {
public:
    FxJHSPantherCubV2() : MeteredFx(kRows, 1) {
        m_line.setGlide(0.00005);
        onSampleRateChanged();
        setDefaults();
    }

    std::span<const MeterRow> meterRows() const override { return kMeters; }
    std::wstring getParameterText(int32_t index) override {
        // Shows the time that is really played, with the tempo and the ratio taken into account,
        // and not the place of the knob.
        return index == Time ? wholeMsText(1000.0 * seconds()) : TableFx::getParameterText(index);
    }
    void onSampleRateChanged() override {
        // Slightly more than the longest beat that seconds() lets through.
        m_line.resizeToSeconds(9.01f);
        m_sway.onSampleRateChanged();
        m_inputFilter.set(kInputFilter);
        m_loopFilters.set(kLoopFilters);
        m_wetFilters.set(kWetFilters);
        m_loopDcBlock.setHighPassCutoff(20.0f);
        m_wetDcBlock.setHighPassCutoff(20.0f);
        // The gate opens and closes over about 15 ms, so single samples near zero don't chop the
        // sound.
        m_gate.setLowPassCoefficient(shareOfStep(0.015f * g_sampleRate));
        // Comes last, when the line has its new size, because the time is set in samples.
        applyAll();
    }
    void onTempoChanged() override {
        m_line.fadeOut();
        setTime();
    }
    void reset() override {
        SteppedFx::reset();
        m_line.clear();
        m_sway.clear();
        m_jitter.restart();
    }

private:
    float reading(int32_t) noexcept override { return 0.5f + 0.5f * sineOfTurns(m_beatTurns); }

    double seconds() {
        const double beat = value(Sync) >= 0.5f ? std::min(60.0 / getTempo(), 9.00099)
                                                : (1.0 - turned(value(Time))) * 0.91 + 0.09;
        // The lower limit is applied after the ratio, so a third of a short beat can't fall below
        // 90 ms.
        return std::max(0.09, beat * ratioAt(value(Subdivision)).ofBeat);
    }
    void setTime() { m_line.setTarget(seconds() * g_sampleRate); }
    void setGains() noexcept {
        constexpr float kWetGainDb = -1.0f;
        const float knob = turned(value(Level)), blend = turned(value(Blend));
        // Straight up to 1 at the middle, then in decibels up to +12 dB. Both parts give 1 at 0.5,
        // so the level doesn't jump there.
        const float level = knob < 0.001f ? 0.0f
                            : knob < 0.5f ? 2.0f * knob
                                          : dbToGain(24.0f * (knob - 0.5f));
        // The dry sound falls from +9 dB to 0 dB at the middle and then straight to silence. At a
        // blend of 0.4 it has +1.8 dB and the echoes -4.75 dB.
        const float dry = blend <= 0.5f ? dbToGain(9.0f - 18.0f * blend) : 2.0f - 2.0f * blend;
        m_mix.set(level * dry, level * dbToGain(through(kWetDb, blend) + kWetGainDb));
    }
    void apply(int param, float given) override {
        const float value = turned(given);
        switch (param) {
            case Level:
            case Blend: return setGains();
            case Time: return setTime();
            case Subdivision:
            // A new ratio or sync changes the time in one go, so leap() is called first; turning
            // the Time knob does without it.
            case Sync: m_line.leap(); return setTime();
            case Repeats: return m_feedback.set(through(kFeedback, value));
            // The knob tilts the lows: up to 7.5 dB more of them at 0, as much less at 1, and no
            // change in the middle.
            case Tone: return m_tone.designLowShelf(through(kToneDb, value), 500.0f, 2.3f);
            case Modulation: return m_sway.setOn(value >= 0.5f);
            case Speed: return m_sway.setFast(value >= 0.5f);
        }
    }

    void plan() noexcept override {
        m_line.plan(m_jitter.next());
        m_feedback.plan();
        m_sway.plan();
        m_mix.plan();
        // Read after the line's plan(), so that the meter follows the present delay and makes one
        // turn for each echo time. A step is far shorter than the shortest delay, so taking off 1
        // once is enough.
        m_beatTurns += static_cast<float>(kStepFrames / m_line.delay());
        if (m_beatTurns >= 1.0f) m_beatTurns -= 1.0f;
    }
    void record(std::span<float> sound) noexcept {
        m_loopFilters.process(sound);
        StepSound gate(sound.size());
        // The gate listens after the loop filters, so it judges the sound that would be recorded.
        aimGate(sound.data(), gate.data(), gate.frames());
        m_gate.process(gate.data(), gate.data(), gate.frames());
        gateAndClip(sound.data(), gate.data(), gate.frames());
        // The lopsided clipper shifts the mean of the sound, and without this filter the offset
        // would be fed back with every repeat.
        m_loopDcBlock.processHighPass(sound.data(), sound.data(), gate.frames());
    }
    void play(std::span<float> block, std::span<float>, int at) noexcept override {
        // The echoes are made in a copy, because the block has to stay dry until the mix.
        StepSound wet(block);
        m_inputFilter.process(wet);
        m_line.repeat(wet, m_feedback, at, EchoTape::kUntouched,
                      [this](std::span<float> sound, int) { record(sound); });
        // From here on nothing returns to the line, so tone, sway and filters act once on each
        // echo and don't add up.
        m_tone.process(wet.data(), wet.data(), wet.frames());
        m_wetDcBlock.processHighPass(wet.data(), wet.data(), wet.frames());
        m_sway.process(wet, at);
        m_wetFilters.process(wet);
        m_mix.add(block, wet.data(), at);
    }

    EchoLine m_line;
    Jitter m_jitter;
    EchoSway m_sway;
    FilterChain<1> m_inputFilter;
    FilterChain<4> m_loopFilters;
    FilterChain<3> m_wetFilters;
    FiltBiquad m_tone;
    FiltOnePole m_gate, m_loopDcBlock, m_wetDcBlock;
    Glide m_feedback;
    MixGlide m_mix;
    float m_beatTurns = 0.0f;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Ulvo2.PantherCubV2", make<FxJHSPantherCubV2>, Category::DLY, "Night Prowler", "Delay, analog, building up", Figure::Delay},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> clippingDelayEffects() { return kEffects; }
