// Delays whose heads all play the same tape.

#include <bit>

#include "dsp/delay/DelayBPM.h"
#include "dsp/filters/FilterChain.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/lines/TapeWarble.h"
#include "effects/delay/modules/moduleLaws.h"
#include "effects/delay/modules/moduleParts.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/reverb/springs/springVoices.h"

namespace {

constexpr std::size_t kHeads = 3;
/// The first head is the lowest bit.
constexpr unsigned kHeadChoices[] = {0b001, 0b010, 0b100, 0b011, 0b110, 0b101, 0b111};
constexpr auto kHeadCodes = makeCodes<std::size(kHeadChoices)>();

unsigned headsOf(float code) noexcept { return kHeadChoices[std::clamp(codeIndex(code), 0, 6)]; }
std::wstring headsText(float code) {
    std::wstring text;
    for (std::size_t i = 0; i < kHeads; ++i) {
        if (headsOf(code) >> i & 1) text += (text.empty() ? L"" : L" + ") + std::to_wstring(i + 1);
    }
    return text;
}

/// Of the first head.
double spaceSeconds(float knob) noexcept { return 0.05 + 0.2 * knob; }
// clang-format off
constexpr ParamRow kSpaceRows[] = {
    choiceRow("Heads", kHeadCodes[4], headsText, kHeadCodes),
    knobRow("Time", 0.45f, [](float knob) { return wholeMsText(1000.0 * spaceSeconds(knob)); }),
    knobRow("Repeats", 0.45f), knobRow("Echo", 0.5f),
    knobRow("Bass", 0.5f, moduleShelfText).as(Control::CentredKnob),
    knobRow("Treble", 0.5f, moduleShelfText).as(Control::CentredKnob),
    knobRow("Spring", 0.3f),
};
constexpr FilterRow kTapeLoss[] = {
    {biquad::highPass, 0.0f,  110.0f, 0.6f},
    {biquad::peaking,  1.5f, 1100.0f, 0.7f},
    {biquad::lowPass,  0.0f, 3600.0f, 0.6f},
};
// clang-format on

/// Three heads at one, two and three times the time. What they play together is recorded again, so
/// that the echoes grow denser. A spring rings beside the tape.
class FxDelayRE201 final : public SteppedFx {
public:
    FxDelayRE201() : SteppedFx(kSpaceRows, 1) {
        m_tape.setGlide(0.0001);
        m_warble.set(0.3f, 0.012f);
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        m_tape.resizeToSeconds(0.76f);
        m_loss.set(kTapeLoss);
        m_clipper.set(0.6f);
        m_spring.onSampleRateChanged();
        m_spring.setAll(kShortSpring);
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        m_tape.clear();
        m_spring.clear();
    }

private:
    enum Param { Heads, Time, Repeats, Echo, Bass, Treble, Spring };

    /// However many heads play, the repeats take off at the same place of the knob.
    void setGains() noexcept {
        const unsigned heads = headsOf(value(Heads));
        const auto count = static_cast<float>(std::popcount(heads));
        for (std::size_t i = 0; i < kHeads; ++i) m_heard[i].set(heads >> i & 1);
        m_feedback.set(1.05f * turned(value(Repeats)) / count);
        m_level.set(turned(value(Echo)) / std::sqrt(count));
    }
    void apply(int param, float given) override {
        switch (param) {
            case Time: return m_tape.setTarget(3.0 * spaceSeconds(turned(given)) * g_sampleRate);
            case Bass:
            case Treble: return m_shelves.design(value(Treble), value(Bass));
            case Spring: return m_spring.setParameter(springrevb::WetMix, turned(given));
            default: return setGains();
        }
    }

    void plan() noexcept override {
        m_tape.plan(0.0, m_warble.next());
        for (Glide& heard : m_heard) heard.plan();
        m_feedback.plan();
        m_level.plan();
        m_clipper.plan();
        m_spring.plan();
    }
    void play(std::span<float> block, std::span<float>, int at) noexcept override {
        StepSound sum = StepSound::silence(block.size());
        for (std::size_t i = 0; i < kHeads; ++i) {
            if (m_heard[i].isSilent()) continue;
            StepSound echoes(block.size());
            m_tape.readAt(static_cast<double>(i + 1) / kHeads, echoes, at);
            addScaled(sum, echoes.data(), m_heard[i], at);
        }
        StepSound recorded(block);
        m_tape.addFeedback(recorded, sum.data(), m_feedback, at);
        m_clipper.process(recorded, at);
        m_loss.process(recorded);
        m_tape.write(recorded, at);

        m_spring.play(block, {}, at);
        m_shelves.process(sum);
        addScaled(block, sum.data(), m_level, at);
    }

    EchoLine m_tape;
    TapeWarble m_warble;
    SoftClipper m_clipper;
    FilterChain<3> m_loss;
    ModuleShelves m_shelves;
    std::array<Glide, kHeads> m_heard;
    Glide m_feedback, m_level;
    springrevb m_spring;
};

constexpr ParamRow kCleanRows[] = {
    knobRow("Time", 0.45f), knobRow("Feedback", 0.4f),
    knobRow("Level", 0.5f), choiceRow("Heads", kHeadCodes[6], headsText, kHeadCodes),
    kFreeOrSyncRow,
};

/// Clean heads at a half, three quarters and all of the time: left, right and in the middle. Only
/// the last is fed back, so that the figure stays as it is.
class FxDelayMultiHead final : public SteppedFx {
public:
    FxDelayMultiHead() : SteppedFx(kCleanRows, 2) {
        m_tape.setGlide(0.00005);
        onSampleRateChanged();
        setDefaults();
    }

    std::wstring getParameterText(int32_t index) override {
        return getParameterText(index, getParameter(index));
    }
    std::wstring getParameterText(int32_t index, float value) override {
        if (index != Time) return TableFx::getParameterText(index, value);
        return followsTempo() ? m_bpm.getDivisionText(value)
                              : wholeMsText(1000.0 * freeSeconds(value));
    }
    void onSampleRateChanged() override {
        m_tape.resizeToSeconds(11.8f);
        applyAll();
    }
    void onTempoChanged() override { leapToTime(); }
    void reset() override {
        SteppedFx::reset();
        m_tape.clear();
    }

private:
    enum Param { Time, Feedback, Level, Heads, Sync };

    static double freeSeconds(float knob) noexcept { return 0.08 + 1.12 * knob; }
    bool followsTempo() const noexcept { return value(Sync) < 0.5f; }
    void setTime() {
        const float knob = turned(value(Time));
        const double seconds =
            followsTempo() ? m_bpm.getDelayTime(knob, getTempo()) : freeSeconds(knob);
        m_tape.setTarget(std::max(4.0 * kStepFrames, seconds * g_sampleRate));
    }
    void leapToTime() {
        m_tape.leap();
        setTime();
    }
    void apply(int param, float given) override {
        switch (param) {
            case Time: return setTime();
            case Sync: return leapToTime();
            case Feedback:
                m_feedback.set(0.99f * turned(given));
                return m_tape.expectFeedback(m_feedback.target());
        }
        for (std::size_t i = 0; i < kHeads; ++i) {
            m_levels[i].set(headsOf(value(Heads)) >> i & 1 ? turned(value(Level)) : 0.0f);
        }
    }

    void plan() noexcept override {
        m_tape.plan();
        m_feedback.plan();
        for (Glide& level : m_levels) level.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        StepSound first(left.size()), second(left.size());
        m_tape.readAt(0.5, first, at);
        m_tape.readAt(0.75, second, at);
        StepSound last = StepSound::middleOf(left, right);
        m_tape.repeat(last, m_feedback, at, EchoTape::kUntouched, EchoTape::kUntouched);
        addScaled(left, first.data(), m_levels[0], at);
        addScaled(right.empty() ? left : right, second.data(), m_levels[1], at);
        for (const auto side : {left, right}) addScaled(side, last.data(), m_levels[2], at);
    }

    EchoLine m_tape{EchoTape::kEndlessBlockHz};
    DelayBPM m_bpm;
    Glide m_feedback;
    std::array<Glide, kHeads> m_levels;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"DelayRe201",     make<FxDelayRE201>,     Category::DLY, "Far Orbit", "Delay, tape, with a spring", Figure::Echo},
    {"DelayMultiHead", make<FxDelayMultiHead>, Category::DLY, "Gallop",    "Delay, three clean heads",   Figure::PingPong},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> oneTapeEffects() { return kEffects; }
