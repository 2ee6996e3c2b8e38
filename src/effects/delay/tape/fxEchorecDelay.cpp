#include "dsp/delay/DelayBPM.h"
#include "dsp/envelopes/PeakMeter.h"
#include "effects/delay/tape/EchoDrum.h"
#include "effects/delay/tape/drumPanel.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/SteppedFx.h"

namespace {

using namespace drum;

/// A drum for each channel, with knobs of its own or with knobs for both.
class fxEchorecDelay final : public MeteredFx<1, SteppedFx> {
public:
    fxEchorecDelay() : MeteredFx(kRows, 2) {
        for (EchoDrum& drum : m_drums) drum.onSampleRateChanged();
        setDefaults();
    }

    std::span<const MeterRow> meterRows() const override { return kMeters; }
    std::wstring getParameterText(int32_t index) override {
        if (!has(index) || (index == Heads && !isHeadChoice(value(Heads)))) return L"empty";
        if (index < FirstLinked) {
            const int left = index % KnobCount;
            return L"L " + knobText(left) + L" R " + knobText(left + KnobCount);
        }
        if (index < SelectLeft) return knobText(index) + L" (LINK)";
        if (index <= Link) return kLinkTexts[m_selected - SelectLeft];
        if (index == NoteType) return noteTypeText(kCodes[noteType()]);
        if (index != Time) return TableFx::getParameterText(index);
        return followsTempo() ? m_bpm.getDivisionText(division())
                              : formatWide(L"%1.0f ms", 1000.0 * seconds());
    }
    void onSampleRateChanged() override {
        for (EchoDrum& drum : m_drums) drum.onSampleRateChanged();
        applyAgain({Time, Wow});
        turnSelected();
    }
    void onTempoChanged() override {
        for (EchoDrum& drum : m_drums) drum.fadeOut();
        setTime();
    }
    void reset() override {
        SteppedFx::reset();
        for (EchoDrum& drum : m_drums) drum.clear();
        m_meter = {};
    }

private:
    float reading(int32_t) noexcept override { return std::clamp(m_meter.peak(), 1e-5f, 1.0f); }

    /// A single echo has no repeats, wherever their knobs stand.
    float knobValue(int param) const noexcept {
        const bool isMuted = param % KnobCount == Repeat && entryOf(value(Mode)) == Once;
        return isMuted ? 0.0f : value(param);
    }
    std::wstring knobText(int param) const {
        return (param % KnobCount == Tone ? toneText : text::tenths)(knobValue(param));
    }
    void turn(int param) noexcept {
        constexpr void (EchoDrum::*kSetters[])(float) noexcept = {
            &EchoDrum::setDrive, &EchoDrum::setRepeat, &EchoDrum::setTone, &EchoDrum::setLevel};
        for (int side = 0; side < 2; ++side) {
            if (param < FirstLinked && param / KnobCount != side) continue;
            (m_drums[side].*kSetters[param % KnobCount])(turned(knobValue(param)));
        }
    }
    void turnSelected() noexcept {
        const bool linked = m_selected == Link;
        const int end = linked ? static_cast<int>(SelectLeft) : FirstLinked;
        for (int param = linked ? FirstLinked : 0; param < end; ++param) turn(param);
    }
    void select(int param) noexcept {
        m_selected = param;
        for (const int other : {SelectLeft, SelectRight, Link}) {
            store(other, other == param ? 1.0f : 0.0f);
        }
        turnSelected();
    }

    /// A knob of a side that isn't selected selects it first: a preset brings back the selected
    /// knobs only, so no others may be heard.
    void turnHeard(int param) noexcept {
        if ((param >= FirstLinked) == (m_selected == Link)) return turn(param);
        select(param >= FirstLinked ? Link : param >= KnobCount ? SelectRight : SelectLeft);
    }

    bool followsTempo() const noexcept { return value(TempoMode) > 0.5f; }
    int32_t noteType() const noexcept { return std::clamp(entryOf(value(NoteType)), 0, 2); }
    float division() const noexcept {
        constexpr float kOffsets[] = {0.0f, 2.0f, 1.0f};  // straight, dotted, triplet
        const float entry = 3.0f * std::round(5.0f * turned(value(Time))) + kOffsets[noteType()];
        return std::min(1.0f, entry / 15.0f);
    }
    double seconds() {
        if (followsTempo()) return m_bpm.getDelayTime(division(), getTempo());
        const double knob = turned(value(Time));
        return knob <= 0.5 ? 0.01 + 0.58 * knob : 0.3 + 1.4 * (knob - 0.5);
    }
    void setTime() {
        for (EchoDrum& drum : m_drums) drum.setTurn(seconds());
    }
    void leapToTime() {
        for (EchoDrum& drum : m_drums) drum.leap();
        setTime();
    }
    void setHeads() noexcept {
        const bool all = entryOf(value(Mode)) == Swell || !isHeadChoice(value(Heads));
        const unsigned heard = all ? 0b1111 : kHeadChoices[entryOf(value(Heads))];
        for (EchoDrum& drum : m_drums) drum.setHeads(heard);
    }

    void apply(int param, float given) override {
        switch (param) {
            case SelectLeft:
            case SelectRight:
            case Link:
                if (given > 0.5f) return select(param);
                // One of the three is always on, or the panel would say "unlinked" of linked drums.
                if (param == m_selected) select(param == Link ? SelectLeft : Link);
                return;
            case NoteType: return leapToTime();
            case TempoMode:
            case TimeMode:  // each is the inverse of the other
                store(param == TempoMode ? TimeMode : TempoMode, given > 0.5f ? 0.0f : 1.0f);
                return leapToTime();
            case Time: return followsTempo() ? leapToTime() : setTime();
            case Wow:
                for (EchoDrum& drum : m_drums) drum.setWow(turned(given));
                return;
            case Mode: turnSelected(); return setHeads();
            case Heads: return setHeads();
            default: return turnHeard(param);
        }
    }

    void plan() noexcept override {
        for (EchoDrum& drum : m_drums) drum.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        m_drums[0].process(left, at);
        if (!right.empty()) m_drums[1].process(right, at);
        m_meter.process(left);
    }

    std::array<EchoDrum, 2> m_drums{EchoDrum(1), EchoDrum(2)};
    int m_selected = Link;
    OlvexDelayDelayBPM m_bpm;
    PeakMeter m_meter;
};

constexpr EffectEntry kEffects[] = {
    {"Ulvo2.EchorecDelay", make<fxEchorecDelay>, Category::DLY, "Steel Drum",
     "Delay, drum, four heads", Figure::Echo},
};

}  // namespace

std::span<const EffectEntry> drumEchoEffects() { return kEffects; }
