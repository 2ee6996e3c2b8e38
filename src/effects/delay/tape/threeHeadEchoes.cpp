/*
 * Builds three tape echoes on ThreeHeadEcho, two of them through TapeDeck, and lists them for the
 * registry. A changed control arrives in apply, which passes it to a setter of the base class or
 * asks for new head times; seconds() then supplies the time of each head, either free in
 * milliseconds or as a note at the current tempo. The read-outs of the heads are worked out from
 * Time, with the same division as the delay itself when it runs in notes. The Param numbers of a
 * class are positions in its table of rows, so the two have to change together.
 */
#include "dsp/delay/DelayBPM.h"
#include "effects/delay/modules/moduleLaws.h"
#include "effects/delay/tape/ThreeHeadEcho.h"
#include "effects/families.h"
#include "effects/frame/paramTexts.h"

namespace {

constexpr ParamRow readOut(const char* label) {
    return knobRow(label, 0.5f).as(Control::ReadOut).inCard("Heads");
}
// Shows whole milliseconds, since the format has no decimals: 187.6 reads 188.
std::wstring headText(std::size_t head, float knob) {
    return formatWide(L"%1.0f", ThreeHeadEcho::freeMs(head, knob));
}

/// Which heads each mode plays, the first in the lowest bit.
constexpr unsigned kModes[] = {0b001, 0b010, 0b100, 0b101, 0b011, 0b110, 0b111};
// Has one code for each entry of kModes, so a mode added there gains a stop as well. The Mode row
// starts at code 6, the seventh entry, 0b111, which plays all three heads.
constexpr auto kModeCodes = makeCodes<std::size(kModes)>();
// Counts from 1 where kModes counts from 0, so code 6 reads "Mode: 7". Adding 1.0 rather than 1
// makes the sum a double, which the %f conversion expects.
std::wstring modeText(float value) { return formatWide(L"Mode: %1.0f", codeIndex(value) + 1.0); }

// clang-format off
constexpr ParamRow kDeckRows[] = {
    centredRow("Input", text::signedDecibels<15>).inCard("Levels"),
    centredRow("Pan", ThreeHeadEcho::balanceText).inCard("Levels"),
    knobRow("Wow", 0.5f).inCard("Tape"),
    choiceRow("Mode", kModeCodes[6], modeText, kModeCodes).inCard("Heads"),
    centredRow("Bass", text::signedDecibels<12>).inCard("Tape"),
    centredRow("Treble", text::signedDecibels<12>).inCard("Tape"),
    centredRow("Output", text::signedDecibels<15>).inCard("Levels"),
    kFreeOrSyncRow.inCard("Echo"),
    readOut("Head 1"), readOut("Head 2"), readOut("Head 3"),
    knobRow("Feedback", 0.5f).inCard("Echo"),
    knobRow("Level", 0.5f).inCard("Echo"),
    knobRow("Time", 0.75f).inCard("Echo"),
};
constexpr auto kCleanDeckRows = startingAt(kDeckRows, "Level", 0.4f);
// clang-format on

/// The tape echo with a switch for seven choices of heads.
class TapeDeck : public ThreeHeadEcho {
public:
    std::wstring getParameterText(int32_t index) override {
        if (!isReadOut(index)) return TableFx::getParameterText(index);
        const auto head = static_cast<std::size_t>(index - FirstReadOut);
        return followsTempo() ? m_bpm.getDivisionText(divisionOf(head))
                              : headText(head, value(Time));
    }
    // For a read-out, the given value is taken as a division when the echo follows the tempo and
    // as a position of Time when it runs free. The head is the distance from FirstReadOut, so
    // index 9 is head 1, the second one.
    std::wstring getParameterText(int32_t index, float value) override {
        if (!isReadOut(index)) return TableFx::getParameterText(index, value);
        return followsTempo() ? m_bpm.getDivisionText(value)
                              : headText(static_cast<std::size_t>(index - FirstReadOut), value);
    }

protected:
    using ThreeHeadEcho::ThreeHeadEcho;

private:
    // clang-format off
    enum Param { Input, Pan, Wow, Mode, Bass, Treble, Output, Sync, FirstReadOut, Feedback = 11, Level, Time };
    // clang-format on

    static bool isReadOut(int32_t index) { return index >= FirstReadOut && index < Feedback; }
    // Exactly 0.5 still counts as following the tempo.
    bool followsTempo() const noexcept { return value(Sync) <= 0.5f; }
    /// Each head plays twice the note of the one before, three entries further on; only the first
    /// entry has its double next to it.
    float divisionOf(std::size_t head) const noexcept {
        // The cast cuts off the fraction, so a position of 0.75 gives 5.4 and thus entry 5, with
        // the other heads on 8 and 11. The factor is 7.2 rather than 7 so that entry 7 covers a
        // stretch at the top, from about 0.973, and not just the very end.
        const auto first = static_cast<std::size_t>(7.2 * turned(value(Time)));
        // When the first head is on entry 0, the others take 1 and 4 instead of 3 and 6. The test
        // for head > 0 also keeps the unsigned 3 * head - 2 from wrapping round to a huge number.
        const std::size_t entry = first == 0 && head > 0 ? 3 * head - 2 : first + 3 * head;
        // The highest entry is 7 + 3 * 2 = 13, so dividing by 13 keeps the result between 0 and 1.
        return static_cast<float>(entry) / 13.0f;
    }
    double seconds(std::size_t head) override {
        return followsTempo() ? m_bpm.getDelayTime(divisionOf(head), getTempo())
                              : 0.001 * freeMs(head, turned(value(Time)));
    }
    void setMode(int32_t mode) noexcept {
        const bool isKnown = mode >= 0 && mode < std::ssize(kModes);
        // Bit i of the mode switches head i: mode 3 is 0b101, so heads 0 and 2 play and head 1 is
        // silent. isKnown has to come first, because it keeps a mode outside the table from being
        // used as an index. For such a mode no head plays, and m_undelayed is set instead.
        for (std::size_t i = 0; i < kHeads; ++i) m_heard[i].set(isKnown && kModes[mode] >> i & 1);
        m_undelayed.set(!isKnown);
    }
    // Pan and Level end in one call that needs both, so it reads them from the stored values
    // instead of using the given one. Mode takes the given value as it is, because it is a code
    // and not a knob position. A switch of Sync leaps to the new times, while a turn of Time
    // glides there. The read-outs have no case, so setting one changes nothing here.
    void apply(int param, float given) override {
        const float knob = turned(given);
        switch (param) {
            case Input: return setInput(knob);
            case Pan:
            case Level: return setEchoLevel(turned(value(Level)), turned(value(Pan)));
            case Wow: return setFlutter(knob);
            case Mode: return setMode(codeIndex(given));
            case Bass: return setBass(knob);
            case Treble: return setTreble(knob);
            case Output: return setOutput(knob);
            case Sync: return leapToTimes();
            case Feedback: return setFeedback(knob);
            case Time: return glideToTimes();
        }
    }

    // Supplies both the text and the length of a division, so the read-out of a head names the
    // note that is played.
    DelayBPM m_bpm;
};

/// Its repeats are as clean as the first echo.
class FxDelayEchoTape final : public TapeDeck {
public:
    // These calls belong in the constructor of the final class: during a base constructor, virtual
    // calls would not yet reach the overrides of the classes below it.
    FxDelayEchoTape() : TapeDeck(kCleanDeckRows, false) {
        onSampleRateChanged();
        setDefaults();
    }
};

/// In stereo, on a worn tape: each repeat is more saturated and duller.
class FxDelayEchoTapeVantle2 final : public TapeDeck {
public:
    FxDelayEchoTapeVantle2() : TapeDeck(kDeckRows, true) {
        onSampleRateChanged();
        setDefaults();
    }
    // Hands the loss filter and the saturation to each head again whenever the sample rate
    // changes, then lets the base class do its own part. The constructor calls it too, so the
    // heads are set up before the defaults are applied.
    void onSampleRateChanged() override {
        constexpr FilterRow kLoss[] = {{biquad::lowPass, 0.0f, 4200.0f, 0.55f}};
        for (TapeHead& head : m_heads) {
            head.setFilters(kLoss);
            head.setSaturation(0.55f);
        }
        TapeDeck::onSampleRateChanged();
    }
};

constexpr ParamRow shelfOrLevel(const char* label, ParamText text, const char* card) {
    return ParamRow{label, 0.5f, Control::CentredKnob, text}.inCard(card);
}
constexpr ParamRow headSwitch(const char* label) {
    // Without the stated return type, the lambda would return a pointer to wide characters and not
    // a string.
    const ParamText text = [](float value) -> std::wstring {
        return value < 0.5f ? L"OFF" : L"ON";
    };
    return ParamRow{label, 1.0f, Control::Switch, text}.inCard("Heads");
}

// clang-format off
constexpr ParamRow kModuleRows[] = {
    shelfOrLevel("Input", text::signedDecibels<15>, "Levels"),
    readOut("Time 1"), readOut("Time 2"), readOut("Time 3"),
    headSwitch("Head 1"), headSwitch("Head 2"), headSwitch("Head 3"),
    knobRow("Time", 0.75f).inCard("Echo"),
    knobRow("Feedback", 0.5f).inCard("Echo"),
    knobRow("Level", 0.5f).startingAt(0.4f).inCard("Echo"),
    ParamRow{.label = "Mode", .initial = 0.0f, .control = Control::List, .text = text::offOn, .stops = std::span(kCodes).first<4>()}.shownAs(moduleModeText).inCard("Echo"),
    shelfOrLevel("Bass", text::signedDecibels<12>, "Tape"),
    shelfOrLevel("Treble", text::signedDecibels<12>, "Tape"),
    knobRow("Tone", 0.0f).inCard("Tape"),
    knobRow("Flutter", 0.5f).inCard("Tape"),
    shelfOrLevel("Balance", ThreeHeadEcho::balanceText, "Levels"),
    shelfOrLevel("Output", text::signedDecibels<15>, "Levels"),
};
// clang-format on

/// The tape echo of the delay builder: a switch for each head, and repeats that grow darker.
class fxOlvexDelayMultiHead final : public ThreeHeadEcho {
public:
    fxOlvexDelayMultiHead() : ThreeHeadEcho(kModuleRows, false) {
        onSampleRateChanged();
        setDefaults();
    }

    // Indices 1 to 3 are the read-outs, whose text comes from Time and Mode and not from their own
    // values; the rest go to the table.
    std::wstring getParameterText(int32_t index) override {
        if (index < FirstReadOut || index >= FirstHead) return TableFx::getParameterText(index);
        const auto head = static_cast<std::size_t>(index - FirstReadOut);
        return mode() == Free ? headText(head, value(Time))
                              : m_bpm.getDivisionText(divisionOf(head));
    }

private:
    // clang-format off
    enum Param { Input, FirstReadOut, FirstHead = 4, Time = 7, Feedback, Level, Mode, Bass, Treble, Tone,
                 // The jumps in the numbering leave 1 to 3 for the read-outs and 4 to 6 for the
                 // head switches, as the rows of kModuleRows do.
                 Flutter, Balance, Output };
    // clang-format on

    TimeMode mode() const noexcept { return moduleModeOf(value(Mode)); }
    /// Each head plays twice the note of the one before, three entries further on.
    float divisionOf(std::size_t head) const noexcept {
        const float knob = value(Time);
        // Each comparison adds 1, so Time selects one of four bands in Note mode and one of three
        // otherwise. At 0.75 that is band 3 or band 2, and each further head adds 1 to the index
        // given to moduleDivision. Both callers deal with Free before they come here.
        const int band = mode() == Note ? (knob >= 0.25f) + (knob >= 0.5f) + (knob >= 0.75f)
                                        : (knob >= 0.33f) + (knob >= 0.66f);
        return static_cast<float>(moduleDivision(mode(), band + static_cast<int>(head)));
    }
    double seconds(std::size_t head) override {
        return mode() == Free ? 0.001 * freeMs(head, turned(value(Time)))
                              : m_bpm.getDelayTime(divisionOf(head), getTempo());
    }
    void setTone(float knob) noexcept {
        const FilterRow tone[] = {{onePoleLowPass, 0.0f, moduleToneHz(knob), 0.0f}};
        // Each head gets the same single filter, which Tone sets anew at every turn.
        for (TapeHead& head : m_heads) head.setFilters(tone);
    }
    void apply(int param, float given) override {
        const float knob = turned(given);
        switch (param) {
            case Input: return setInput(knob);
            case FirstHead:
            case FirstHead + 1:
            // Parameters 4 to 6 become heads 0 to 2.
            case FirstHead + 2: return m_heard[param - FirstHead].set(knob > 0.5f);
            case Time: return glideToTimes();
            case Feedback: return setFeedback(knob);
            case Level:
            case Balance: return setEchoLevel(turned(value(Level)), turned(value(Balance)));
            case Mode: return leapToTimes();
            case Bass: return setBass(knob);
            case Treble: return setTreble(knob);
            case Tone: return setTone(knob);
            case Flutter: return setFlutter(knob);
            case Output: return setOutput(knob);
        }
    }

    OlvexDelayDelayBPM m_bpm;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"VANTLE.DelayEchoTape", make<FxDelayEchoTape>, Category::DLY, "Three Heads", "Delay, tape, three heads", Figure::Echo},
    {"Ulvo2.DelayEchoTape", make<FxDelayEchoTapeVantle2>, Category::DLY, "Worn Heads", "Delay, worn tape, stereo", Figure::Echo},
    {"OlvexDelay.MultiHeadDelay", make<fxOlvexDelayMultiHead>, Category::DLY, "Triple Ribbon", "Delay, tape, in notes", Figure::Echo},
};
// clang-format on

}  // namespace

// The span refers to a constant array with static storage, so it stays valid after the return.
std::span<const EffectEntry> threeHeadEffects() { return kEffects; }
