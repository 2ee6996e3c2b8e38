/*
 * Plays eight taps whose times are shares of a bar, and repeats the whole pattern a bar later.
 * Each side has one line for the filtered input, which the taps read, and one for the bar, which
 * feeds the tapped sum back. Tempo, mode and steps settle the length of the bar, and a change of
 * any of them sets the bar's head and all the taps anew. In each step plan() moves the glides and
 * fades on before play() uses them.
 */
#include <cmath>

#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/modules/moduleLaws.h"
#include "effects/delay/modules/moduleParts.h"
#include "effects/delay/patterns/TapPanner.h"
#include "effects/delay/patterns/tapRows.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/paramTexts.h"

namespace {

constexpr int kTaps = 8;
enum TapParam { TapTime, TapLevel, TapPan, TapSwitch, PerTap };
enum Param { Mode = kTaps * PerTap, Steps, Feedback, Unused, Mix, Treble, Bass, Tone, Count };
enum BarMode { Quarters, Triplets, Fixed };

constexpr float kGrids[] = {0.0f, 1.0f, 2.0f}, kLengthsMs[] = {2000.0f, 4000.0f}, kNone[] = {-1.0f};
// Even at that peak a repeat stays below its source: 0.977 * 1.023 is about 0.9995.
constexpr float kMostFeedback = 0.977f;  // the low-pass in the loop gains 2.3 % at its peak

std::wstring modeText(float value) {
    return value < 0.0005f   ? L"Quarter Note"
           : value < 0.0015f ? L"Triple Note"
           : value < 0.0025f ? L"Time Length"
                             : text::tenths(value);
}
std::wstring mixText(float value) { return formatWide(L"%1.0f", 100.0f * value); }
std::wstring switchText(float value) { return value < 0.5f ? L"OFF" : L"ON"; }

// The rows have to stand in the order of TapParam and Param, because a row's place is the index
// that apply() and value() work with. The first four taps are given here; the other four get a
// level of 0 and so start switched off.
constexpr std::array<ParamRow, Count> kRows = [] {
    constexpr TapPanner::Tap kFirst[kTaps] = {
        {0.25, 0.6f, 0.33f}, {0.5, 0.5f, 0.66f}, {0.75, 0.4f, 0.167f}, {1.0, 0.3f, 0.833f}};
    std::array<ParamRow, Count> rows = {};
    auto next = rows.begin();
    for (std::size_t i = 0; i < kTaps; ++i) {
        const auto [time, level, pan] = kFirst[i];
        const char* card = kTapCards[i];
        *next++ = knobRow(kTapTimes[i], static_cast<float>(time)).inCard(card);
        *next++ = knobRow(kTapLevels[i], level, text::percent).inCard(card);
        *next++ = knobRow(kTapPans[i], pan, tapPanText).as(Control::CentredKnob).inCard(card);
        *next++ = switchRow(card, level > 0.0f ? 1.0f : 0.0f, switchText).headOfCard(card);
    }
    *next++ = listRow("Bar", Quarters, modeText, 3).inCard("Bar");
    *next++ = choiceRow("Steps", 4000.0f, text::tenths, kGrids).inCard("Bar");
    *next++ = knobRow("Feedback", 0.4f).inCard("Echo");
    *next++ = {
        .label = "", .initial = 0.0f, .control = Control::Hidden, .rangeType = 2, .range = kNone};
    *next++ = knobRow("Mix", 0.8f, mixText).inCard("Echo");
    *next++ = knobRow("Treble", 0.4f, moduleShelfText).as(Control::CentredKnob).inCard("Colour");
    *next++ = knobRow("Bass", 0.4f, moduleShelfText).as(Control::CentredKnob).inCard("Colour");
    *next++ = knobRow("Tone", 0.6f).inCard("Colour");
    return rows;
}();

/// A low-pass and a high-pass that close in on the middle as the tone is turned.
class Band {
public:
    void design(float knob) noexcept {
        // Falls from 9900 Hz to 1400 Hz, quickly at first. Both lines give 2900 Hz at 0.5, so the
        // cutoff doesn't jump where they meet.
        const float hz = knob <= 0.5f ? 9900.0f - 14000.0f * knob : 4400.0f - 3000.0f * knob;
        m_lowPass.designLowPass(0.0f, hz, 0.8f);
        m_highPass.setHighPassCutoff(130.0f * knob + 20.0f);
    }
    void process(StepSound& sound) noexcept {
        m_lowPass.process(sound.data(), sound.data(), sound.frames());
        m_highPass.processHighPass(sound.data(), sound.data(), sound.frames());
    }

private:
    FiltBiquad m_lowPass;
    FiltOnePole m_highPass;
};

/// Eight taps within a bar; a second line, one bar long, repeats the whole pattern.
class fxTimeModeler final : public SteppedFx {
public:
    fxTimeModeler() : SteppedFx(kRows, 2) {
        // The lines need their length before the defaults are applied, because barSamples() limits
        // the bar by it.
        onSampleRateChanged();
        setDefaults();
    }

    std::wstring getParameterText(int32_t index) override {
        return getParameterText(index, getParameter(index));
    }
    std::wstring getParameterText(int32_t index, float value) override {
        if (index == Steps) return stepsText(value);
        // The text of a time depends on the mode and the steps as well as on its own value, so the
        // table's text can't serve for it.
        const bool isTime = has(index) && index < Mode && index % PerTap == TapTime;
        return isTime ? timeText(value) : TableFx::getParameterText(index, value);
    }
    ParameterRange getParameterRange(int32_t index) override {
        if (index != Steps) return TableFx::getParameterRange(index);
        // The same parameter holds milliseconds in the fixed mode and the number of a grid in the
        // others, so its stops change with the mode.
        const auto stops = m_mode == Fixed ? std::span<const float>(kLengthsMs) : kGrids;
        return {1, {stops.begin(), stops.end()}};
    }
    /// What is stored for the steps may be a length that was left over from the other mode. The
    /// taps then count in whole beats, and the list says so until a grid is chosen.
    std::vector<float> panelStops(int32_t index) override {
        if (index != Steps) return {};
        std::vector<float> stops = getParameterRange(Steps).values;
        if (countsBeats(value(Steps))) stops.push_back(value(Steps));
        return stops;
    }
    std::wstring panelText(int32_t index, float value) override {
        if (index != Steps) return {};
        return countsBeats(value) ? L"Beats" : stepsText(value);
    }
    void onSampleRateChanged() override {
        // Four beats at 21 BPM last 240000 / 21 ms, about 11.43 s, which leaves a little room.
        constexpr float kLongestBarSeconds = 11.8f;  // at 21 BPM
        for (Side& side : m_sides) {
            side.bar.resizeToSeconds(kLongestBarSeconds);
            // The taps reach as far back as the bar does, so this line takes its length from the
            // bar's, which must be resized first.
            side.played.resize(side.bar.line().length());
        }
        // Targets and tap delays are kept in samples, so they are worked out again for the new
        // rate.
        applyAll();
    }
    void onTempoChanged() override { setBar(); }
    void reset() override {
        SteppedFx::reset();
        for (Side& side : m_sides) {
            side.played.clear();
            side.bar.clear();
        }
    }

private:
    struct Side {
        DelayLine played;
        EchoLine bar;
        Band input, output;
        ModuleShelves shelves;
    };

    // Grids 0, 1 and 2 give 4, 8 and 16 steps to a beat, or 3, 6 and 12 in triplets. A larger
    // value, such as a leftover 4000, gives 1.
    int stepsPerBeat(float steps) const noexcept {
        const int coarsest = m_mode == Triplets ? 3 : 4;
        return steps < 0.5f   ? coarsest
               : steps < 1.5f ? 2 * coarsest
               : steps < 2.5f ? 4 * coarsest
                              : 1;
    }
    bool countsBeats(float steps) const noexcept {
        return m_mode != Fixed && stepsPerBeat(steps) == 1;
    }
    std::wstring stepsText(float steps) const {
        if (m_mode == Fixed) {
            // A grid number left over from another mode reads as 2000ms here, which agrees with
            // the lower limit in barMs().
            return steps < 2000.5f ? L"2000ms" : steps < 4000.5f ? L"4000ms" : text::tenths(steps);
        }
        const int perBeat = stepsPerBeat(steps);
        return perBeat > 1 ? formatWide(L"1/%d", perBeat) : text::tenths(steps);
    }
    std::wstring timeText(float share) {
        if (m_mode == Fixed) return formatWide(L"%1.0f ms", share * barMs());
        // Beats are counted from 1 and the steps within them from 0. With four steps to a beat, a
        // share of 0.375 is 1.5 beats and reads "2 2.0/4".
        const double beats = 4.0 * share, beat = std::floor(beats);
        const int perBeat = stepsPerBeat(value(Steps));
        return formatWide(L"%1.0f %1.1f/%d", beat + 1.0, (beats - beat) * perBeat, perBeat);
    }

    double barMs() {
        // Outside the fixed mode a bar is four beats of 60000 / tempo ms, which makes 2000 ms at
        // 120 BPM.
        return m_mode == Fixed ? std::max(kLengthsMs[0], value(Steps)) : 240000.0 / getTempo();
    }
    double barSamples() {
        const double longest = m_sides[0].played.length() - 2.0 * kStepFrames;
        // The bar stays at least two steps long and ends two steps before the line does, however
        // slow the tempo is.
        return std::clamp(0.001 * barMs() * g_sampleRate, 2.0 * kStepFrames, longest);
    }
    void setTap(int tap) {
        const auto knob = [&](TapParam which) { return turned(value(tap * PerTap + which)); };
        // A tap that is switched off gets the level 0, and TapPanner then leaves it out of the
        // pattern. Its level knob keeps its setting.
        const float level = knob(TapSwitch) >= 0.5f ? knob(TapLevel) : 0.0f;
        m_taps.setTap(tap, {knob(TapTime) * barSamples(), level, knob(TapPan)});
    }
    void setBar() {
        for (Side& side : m_sides) {
            side.bar.leap();
            side.bar.setTarget(barSamples() + 1.0);  // a head counts the sample being written
        }
        // Tap times are stored as shares of the bar, so each delay in samples is out of date once
        // the bar changes.
        for (int tap = 0; tap < kTaps; ++tap) setTap(tap);
    }
    void apply(int param, float given) override {
        const float knob = turned(given);
        switch (param) {
            case Mode:
                // The mode is read from the given value itself, with limits halfway between codes
                // a thousandth apart. A value of 0.0025 or more keeps the present mode. The mode
                // must be set before setBar(), which measures the bar by it.
                if (given < 0.0025f)
                    m_mode = given < 0.0005f ? Quarters : given < 0.0015f ? Triplets : Fixed;
                return setBar();
            case Steps: return setBar();
            case Feedback: return m_feedback.set(std::min(kMostFeedback, tapered(knob)));
            case Unused: return;
            case Mix: return m_mix.set(tapered(knob));
            case Treble:
            case Bass:
                // Both shelves are designed together from the stored values, so the new setting
                // must be stored before apply() is called.
                for (Side& side : m_sides) side.shelves.design(value(Treble), value(Bass));
                return;
            case Tone:
                for (Side& side : m_sides) {
                    // The input band filters a sound once, while the output band lies in the loop
                    // and filters it again on each pass.
                    for (Band* band : {&side.input, &side.output}) band->design(knob);
                }
                return;
            // Parameter 13 belongs to tap 13 / 4 = 3, counted from 0. The whole tap is set again,
            // since its switch and level act together.
            default: return setTap(param / PerTap);
        }
    }

    void plan() noexcept override {
        for (Side& side : m_sides) side.bar.plan();
        // Both sides' lines have the same length, so the left one can speak for both.
        m_taps.plan(m_sides[0].played);
        m_feedback.plan();
        m_mix.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        const std::span<float> sounds[] = {left, right};
        const std::size_t channels = right.empty() ? 1 : 2;
        StepSound wet[] = {StepSound(left), StepSound(right)};
        for (std::size_t c = 0; c < channels; ++c) {
            m_sides[c].input.process(wet[c]);
            // The input has to be in the line before the taps read it, for they count back from
            // the newest frames.
            m_sides[c].played.write(wet[c]);
            m_sides[c].bar.read(wet[c], at);
        }
        // The taps need the lines of both sides, which is why the channels are finished in a
        // second loop.
        m_taps.process(m_sides[0].played, m_sides[1].played, wet[0], wet[1], at);
        for (std::size_t c = 0; c < channels; ++c) {
            Side& side = m_sides[c];
            side.output.process(wet[c]);
            StepSound again = StepSound::silence(left.size());
            // The feedback is taken after the output band but before the shelves, so treble and
            // bass colour what is heard without piling up from repeat to repeat.
            side.bar.addFeedback(again, wet[c].data(), m_feedback, at);
            side.bar.write(again, at);
            side.shelves.process(wet[c]);
            // The dry sound stays in place at its full level; the mix only sets how much is added
            // to it.
            addScaled(sounds[c], wet[c].data(), m_mix, at);
        }
    }

    BarMode m_mode = Quarters;
    std::array<Side, 2> m_sides;
    TapPanner m_taps;
    Glide m_feedback, m_mix;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Ulvo2.TimeModeler", make<fxTimeModeler>, Category::DLY, "Bar Weaver", "Delay, eight taps in a bar", Figure::PingPong},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> barPatternEffects() { return kEffects; }
