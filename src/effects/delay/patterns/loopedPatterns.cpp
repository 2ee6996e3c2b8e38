// Patterns of taps on lines that hear themselves again after the pattern's length.

#include <cmath>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/math/sine.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/modules/moduleLaws.h"
#include "effects/delay/modules/moduleParts.h"
#include "effects/delay/patterns/TapPanner.h"
#include "effects/delay/patterns/tapRows.h"
#include "effects/families.h"
#include "effects/frame/SecondBranch.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/paramTexts.h"

namespace {

/// The two lines, their taps, and a low-pass on each repeat of the pattern.
class LoopedPattern : public SteppedFx {
public:
    // The spare hundredth of a second keeps the longest pattern within the lines. Derived
    // constructors call this themselves, because during the base's construction a virtual call
    // can't reach their apply().
    void onSampleRateChanged() final {
        for (EchoLine& line : m_lines) line.resizeToSeconds(m_longestSeconds + 0.01f);
        applyAll();
    }
    void reset() final {
        SteppedFx::reset();
        for (EchoLine& line : m_lines) line.clear();
    }

protected:
    using Sides = std::array<StepSound, 2>;

    LoopedPattern(std::span<const ParamRow> rows, float longestSeconds)
        : SteppedFx(rows, 2), m_longestSeconds(longestSeconds) {}

    void setTone(float highCutHz) noexcept {
        for (FiltOnePole& tone : m_tone) tone.setLowPassCutoff(highCutHz);
    }
    // A derived class with glides of its own has to call this from its override, or the lines,
    // taps and levels here would not move on. Both lines are equally long, so the first one serves
    // to limit the taps.
    void plan() noexcept override {
        for (EchoLine& line : m_lines) line.plan();
        m_taps.plan(m_lines[0].line());
        m_feedback.plan();
        m_loopLevel.plan();
    }
    /// With one channel the second sound is empty.
    Sides echoesOf(std::span<const float> left, std::span<const float> right, int at) noexcept {
        // These copies enter the lines as input and come back as the sound of the loop's head, to
        // which the taps are then added.
        Sides wet = {StepSound(left), StepSound(right)};
        for (std::size_t c = 0; c < 2; ++c) {
            // Works in place on the sound that the loop plays back, so each further repeat has
            // passed the low-pass once more. The other place for a treatment in repeat() stays
            // untouched.
            const auto darken = [&](std::span<float> played, int) {
                m_tone[c].process(played.data(), played.data(), static_cast<int>(played.size()));
            };
            m_lines[c].repeat(wet[c], m_feedback, at, darken, EchoTape::kUntouched);
            // Scaled before the taps are added, so the loop level leaves the taps alone.
            scale(wet[c], m_loopLevel, at);
        }
        // Comes after both lines have taken in this step, because the taps count back from the
        // newest frames and a panned tap reads both sides.
        m_taps.process(m_lines[0].line(), m_lines[1].line(), wet[0], wet[1], at);
        return wet;
    }

    std::array<EchoLine, 2> m_lines;
    TapPanner m_taps;
    Glide m_feedback;
    Glide m_loopLevel;  // of the head that is fed back

private:
    float m_longestSeconds;
    std::array<FiltOnePole, 2> m_tone;
};

namespace beat {

constexpr int kTaps = 16;
constexpr float kLongestMs = 6000.0f;
// Three parameters to a tap, and no switch: a level of 0 silences it. LengthMs therefore has the
// index 16 * 3 = 48.
enum TapParam { TapMs, TapLevel, TapPan, PerTap };
// clang-format off
enum Param { LengthMs = kTaps * PerTap, Mode, Unused, Feedback, LoopLevel, Tone, Treble, Bass, Separated, Count };
// clang-format on

constexpr ParamRow timeRow(const char* label, float ms) {
    return knobRow(label, ms).linearSpan(0.0f, kLongestMs).shownAs(text::plainMilliseconds);
}

constexpr std::array<ParamRow, Count> kRows = [] {
    // Three taps are given: one in the middle, one on the left and one on the right. The others
    // get the level 0 and stay silent until they are turned up.
    constexpr TapPanner::Tap kFirst[kTaps] = {{1000, 1, 0.5f}, {1500, 1, 0}, {1750, 1, 1}};
    std::array<ParamRow, Count> rows = {};
    auto next = rows.begin();
    for (std::size_t i = 0; i < kTaps; ++i) {
        const auto [ms, level, pan] = kFirst[i];
        const char* card = kTapCards[i];
        *next++ = timeRow(kTapTimes[i], static_cast<float>(ms)).inCard(card);
        *next++ = knobRow(kTapLevels[i], level).shownAs(text::percent).inCard(card);
        *next++ =
            knobRow(kTapPans[i], pan).as(Control::CentredKnob).shownAs(tapPanText).inCard(card);
    }
    *next++ = timeRow("Length", 3000.0f).inCard("Loop");
    *next++ = {"Mode", 0.0f, Control::Hidden, moduleModeText};  // no time depends on it
    *next++ = knobRow("", 0.5f).as(Control::Hidden);
    *next++ = knobRow("Feedback", 0.6f).startingAt(0.4f).inCard("Loop");
    *next++ = knobRow("Loop Level", 1.0f).startingAt(0.3f).inCard("Loop");
    *next++ = knobRow("Tone", 0.0f).inCard("Colour");
    *next++ = ParamRow{"Treble", 0.5f, Control::CentredKnob, moduleShelfText}.inCard("Colour");
    *next++ = ParamRow{"Bass", 0.5f, Control::CentredKnob, moduleShelfText}.inCard("Colour");
    *next++ = knobRow("Outputs", 0.0f).as(Control::Hidden);
    // It starts with three echoes that fade.
    rows[0 * PerTap + TapLevel].start = 0.5f;
    rows[1 * PerTap + TapLevel].start = 0.4f;
    rows[2 * PerTap + TapLevel].start = 0.3f;
    return rows;
}();

/// Sixteen taps, each with its time in milliseconds, its level and its side.
class fxOlvexDelayCustomBeat final : public LoopedPattern, public SecondBranch {
public:
    fxOlvexDelayCustomBeat() : LoopedPattern(kRows, 0.001f * kLongestMs) {
        for (EchoLine& line : m_lines) line.setGlide(0.001);
        // The lines are sized first, so that the defaults find lines that can hold their times.
        onSampleRateChanged();
        setDefaults();
    }
    void setHasSecondBranch(bool has) noexcept override { m_separated.setHasSecondBranch(has); }
    using SteppedFx::process;
    void process(const ProcessParam& param) override {
        // Has to come before the steps are processed, since play() asks areOn() in each of them.
        // The choice is made once for a block and holds to its end.
        m_separated.beginBlock(param.ppOutputs, value(Separated) > 0.5f);
        SteppedFx::process(param);
    }

private:
    static double samplesOf(float ms) noexcept { return 0.001 * ms * g_sampleRate; }
    // A time of 0 ms becomes -1 sample, which TapPanner holds at 0.
    void setTap(int tap) noexcept {
        const auto at = [&](TapParam which) { return value(tap * PerTap + which); };
        // Like the loop's head, a tap counts the sample being written.
        m_taps.setTap(tap, {samplesOf(at(TapMs)) - 1.0, turned(at(TapLevel)), turned(at(TapPan))});
    }
    void apply(int param, float given) override {
        // Parameter 4 belongs to tap 4 / 3 = 1, counted from 0. Tap times are in milliseconds and
        // not shares of the length, so a new length moves no tap.
        if (param < LengthMs) return setTap(param / PerTap);
        const float knob = turned(given);
        switch (param) {
            case LengthMs:
                // The length is already in milliseconds, so it is used as given and not passed
                // through turned() like the knobs below.
                for (EchoLine& line : m_lines) line.setTarget(samplesOf(given));
                return;
            case Feedback:
                // The lines are told the same tapered amount that the glide is heading for, so the
                // two calls must be changed together.
                for (EchoLine& line : m_lines) line.expectFeedback(tapered(knob));
                return m_feedback.set(tapered(knob));
            case LoopLevel: return m_loopLevel.set(tapered(knob));
            case Tone: return setTone(moduleToneHz(knob));
            case Treble:
            case Bass:
                for (ModuleShelves& shelves : m_shelves) shelves.design(value(Treble), value(Bass));
                return;
        }
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        // Keeps the dry sound in a buffer of its own, apart from the outputs that are written
        // below.
        const Sides dry = {StepSound(left), StepSound(right)};
        Sides wet = echoesOf(left, right, at);
        // With one channel the second sound has no frames, and its shelves are left alone.
        for (std::size_t c = 0; c < (right.empty() ? 1 : 2); ++c) {
            const std::span<float> out = c == 0 ? left : right;
            m_shelves[c].process(wet[c]);
            if (m_separated.areOn()) {
                m_separated.write(c, out, dry[c].data(), wet[c].data());
            } else {
                std::ranges::transform(dry[c], wet[c], out.begin(), std::plus());
            }
        }
    }

    std::array<ModuleShelves, 2> m_shelves;
    SeparatedOutputs m_separated;
};

}  // namespace beat

namespace cloud {

enum Param { Time, Taps, Shape, Spacing, Width, Feedback, Mix };

struct Envelope {
    const wchar_t* name;
    float (*levelAt)(float way);  // from the first tap, near 0, to the last, near 1
};
// The order is that of the codes of the Shape list, and the limit of 3 in envelopeOf() has to
// follow the number of entries.
constexpr Envelope kEnvelopes[] = {
    {L"Even", [](float) { return 1.0f; }},
    {L"Rising", [](float way) { return way; }},
    {L"Falling", [](float way) { return 1.0f - way; }},
    {L"Arched", [](float way) { return sineOfTurns(0.5f * way); }},
};
const Envelope& envelopeOf(float code) { return kEnvelopes[std::clamp(codeIndex(code), 0, 3)]; }
// Runs from 0.1 s to 4 s, which is the length the constructor asks for. The square gives short
// times more of the knob's way: the middle is 1.075 s.
double secondsAt(float knob) noexcept { return 0.1 + 3.9 * knob * knob; }
// From 2 to 32 taps, rounded to the nearest: 0.2 gives 2 + 6 = 8. The upper end is all that the
// array in layOut() can hold, and the lower one keeps its division by count - 1 from being one by
// zero.
int tapsAt(float knob) noexcept { return 2 + static_cast<int>(30.0f * turned(knob) + 0.5f); }

std::wstring spacingText(float knob) {
    // Rounded before the sign is looked at, so a knob just off the middle reads "Even" and not
    // "Grow 0".
    const float percent = std::round(200.0f * knob - 100.0f);
    if (percent == 0.0f) return L"Even";
    return formatWide(percent < 0.0f ? L"Shrink %1.0f" : L"Grow %1.0f", std::abs(percent));
}
// clang-format off
constexpr ParamRow kRows[] = {
    knobRow("Time", 0.5f, [](float knob) { return wholeMsText(1000.0 * secondsAt(knob)); }),
    knobRow("Taps", 0.2f, [](float knob) { return std::to_wstring(tapsAt(knob)); }),
    listRow("Shape", 2, [](float code) -> std::wstring { return envelopeOf(code).name; }, 4),
    knobRow("Spacing", 0.3f, spacingText).as(Control::CentredKnob),
    knobRow("Width", 0.7f, text::percent), knobRow("Feedback", 0.2f), knobRow("Mix", 0.35f),
};
// clang-format on

/// Up to 32 taps from a few knobs: from a bouncing ball to a swell.
class FxMegaTapDelay final : public LoopedPattern {
public:
    FxMegaTapDelay() : LoopedPattern(kRows, 4.0f) {
        onSampleRateChanged();
        setDefaults();
    }

private:
    /// Each gap is the one before it times a ratio, and the last tap ends the time. The taps change
    /// sides in turn, and together they have the power of one.
    void layOut() noexcept {
        const int count = tapsAt(value(Taps));
        const double length = secondsAt(turned(value(Time))) * g_sampleRate;
        // After count - 1 steps the last gap is 8 to the power of 2 * spacing - 1 times the first,
        // from an eighth to eight times, whatever the number of taps. Eight taps at a spacing of
        // 0.3 have a ratio of about 0.89, and the last gap is about 0.44 of the first.
        const double ratio = std::pow(8.0, (2.0 * turned(value(Spacing)) - 1.0) / (count - 1));
        const float side = 0.5f * turned(value(Width));
        std::array<TapPanner::Tap, TapPanner::kMostTaps> taps;
        double gap = 1.0, gaps = 0.0;
        float power = 0.0f;
        for (int i = 0; i < count; ++i, gap *= ratio) {
            // Measured at the middle of each tap's share, so it never reaches 0 or 1: eight taps
            // run from 0.0625 to 0.9375. No envelope gives silence there, and the power stays
            // above 0 for the division below.
            const float way = (static_cast<float>(i) + 0.5f) / static_cast<float>(count);
            const float level = envelopeOf(value(Shape)).levelAt(way);
            taps[i] = {gaps += gap, level, i % 2 == 0 ? 0.5f - side : 0.5f + side};
            // The side a tap leans to gets its own line whole and 2 * side of the other. For two
            // unrelated channels of equal power that adds up to 1 + 4 * side * side, or 1.49 at a
            // width of 0.7.
            power += level * level * (1.0f + 4.0f * side * side);
        }
        // Goes through all 32 places, so those beyond the count get the level 0 and old taps
        // vanish when there are fewer.
        for (std::size_t i = 0; i < taps.size(); ++i) {
            const auto [place, level, pan] = taps[i];
            // Dividing by the sum of the gaps puts the last tap at the full length. Whole samples
            // need no interpolation, which would dull the highs.
            m_taps.setTap(i, {std::round(length * place / gaps), level / std::sqrt(power), pan});
        }
        for (EchoLine& line : m_lines) {
            line.leap();
            line.setTarget(std::round(length));
        }
    }
    void apply(int param, float given) override {
        switch (param) {
            // No knob sets the tone here, so the fixed low-pass is set along with the feedback,
            // and again whenever applyAll() runs. The factor keeps the feedback at 0.95 or less.
            case Feedback: setTone(9000.0f); return m_feedback.set(0.95f * turned(given));
            case Mix: return m_mix.set(turned(given));
            // Every other knob changes the layout as a whole, since the places and the levels of
            // the taps depend on one another.
            default: return layOut();
        }
    }
    void plan() noexcept override {
        LoopedPattern::plan();
        m_mix.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        const Sides wet = echoesOf(left, right, at);
        // The dry sound is still untouched in the spans, for echoesOf() worked on copies.
        m_mix.add(left, wet[0].data(), at);
        m_mix.add(right, wet[1].data(), at);
    }

    MixGlide m_mix;
};

}  // namespace cloud

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"OlvexDelay.CustomBeat", make<beat::fxOlvexDelayCustomBeat>, Category::DLY, "Own Beat", "Delay, sixteen free taps", Figure::PingPong},
    {"Ulvo2.MegaTapDelay",    make<cloud::FxMegaTapDelay>,        Category::DLY, "Skipping Stone", "Delay, up to 32 taps",     Figure::PingPong},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> loopedPatternEffects() { return kEffects; }
