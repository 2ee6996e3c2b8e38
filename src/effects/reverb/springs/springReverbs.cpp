/*
 * Puts two sets of knobs in front of springrevb. The first effect gives each channel a spring, a
 * low cut and a meter of its own, and can link the two sides; the second runs both channels
 * through a single spring. Each starts from a whole voice, and its knobs then steer some of the
 * parameters while the others keep what the voice gave them. The sound passes through in place,
 * with the dry part still in it.
 */
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/envelopes/PeakMeter.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/reverb/springs/springVoices.h"

namespace {

// springrevb reads both as 30 * value - 15 dB, so the knob takes the spring from -9 to -3 dB and
// the reverberator from 0 to 7.5 dB. At 0.5 they stand at -6 and 3.75 dB.
void setLevels(springrevb& spring, float knob) {
    spring.setParameter(springrevb::SpringLevel, 0.2f * knob + 0.2f);
    spring.setParameter(springrevb::ReverbLevel, 0.25f * knob + 0.5f);
}

// The stops 0, 0.5 and 1 give 0, 1 and 2, which index kSprings; springsText() adds 2 to show 2, 3
// or 4 springs.
std::size_t positionOf(float value) noexcept { return value < 0.3 ? 0 : value < 0.7 ? 1 : 2; }
std::wstring springsText(float value) { return std::to_wstring(positionOf(value) + 2); }
std::wstring linkText(float value) { return value >= 0.5f ? L"ON" : L"OFF"; }
constexpr ParamRow springsRow(const char* label) {
    return choiceRow(label, 0.5f, springsText, kThreeStops).as(Control::SteppedKnob);
}

// clang-format off
constexpr ParamRow kDualRows[] = {
    knobRow("Left Level", 0.5f).inCard("Left"),      knobRow("Left Tone", 0.6f).inCard("Left"),
    knobRow("Left Low Cut", 0.0f).inCard("Left"),    springsRow("Left Springs").inCard("Left"),
    knobRow("Left Length", 0.534f).inCard("Left"),   knobRow("Left Decay", 0.8f).inCard("Left"),
    switchRow("Link", 0.0f, linkText),
    knobRow("Right Level", 0.5f).inCard("Right"),    knobRow("Right Tone", 0.6f).inCard("Right"),
    knobRow("Right Low Cut", 0.0f).inCard("Right"),  springsRow("Right Springs").inCard("Right"),
    knobRow("Right Length", 0.534f).inCard("Right"), knobRow("Right Decay", 0.8f).inCard("Right"),
};
constexpr MeterRow kDualMeters[] = {vuMeter("Output", 0, "Left"), vuMeter("Output", 1, "Right")};

// Both are parameter values of springrevb, not gains: a feedback of 0.6 becomes 0.35 * 0.6 + 0.6 =
// 0.81 in the line, while the damping goes to the reverberator as it is.
struct Springs {
    float feedback, damping;
};
/// By side, for two, three and four springs.
constexpr Springs kSprings[2][3] = {
    {{0.151f, 0.247f}, {0.3f, 0.2f},  {0.5f, 0.16f}},
    {{0.436f, 0.151f}, {0.6f, 0.13f}, {0.8f, 0.1f}},
};
// clang-format on

/// A tank for each channel. While they are linked, each knob turns its twin too.
class fxRCM2RDualSpring final : public MeteredFx<2, SteppedFx> {
public:
    fxRCM2RDualSpring() : MeteredFx(kDualRows, 2) {
        m_sides[1].spring.swapReverbChannels();
        // The voice goes in before the defaults, so that the knobs have the last word on the
        // parameters they share.
        for (Side& side : m_sides) side.spring.setAll(kTwinSpring);
        onSampleRateChanged();
        setDefaults();
    }
    std::span<const MeterRow> meterRows() const override { return kDualMeters; }
    void onSampleRateChanged() override {
        for (Side& side : m_sides) side.spring.onSampleRateChanged();
        // The springs look after their own parameters, but the low cuts belong to this class and
        // must be designed again for the new rate.
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        for (Side& side : m_sides) side.spring.clear();
    }

private:
    // Follows kDualRows, with Count standing for the number of springs. The right side repeats the
    // left one FirstRight places on, so 9 is the right LowCut: 9 / 7 is side 1, and 9 % 7 is 2.
    enum Param { Level, Tone, LowCut, Count, Length, Decay, Link, FirstRight };
    struct Side {
        springrevb spring;
        FiltBiquad lowCut;
        PeakMeter meter{0.0f, 0.4f};  // as slow as a needle
    };

    float reading(int32_t side) noexcept override { return onVuScale(m_sides[side].meter.db()); }
    void turn(int param) {
        const int side = param / FirstRight;
        const float knob = turned(value(param));
        springrevb& spring = m_sides[side].spring;
        switch (param % FirstRight) {
            case Level: return setLevels(spring, knob);
            case Tone: return spring.setParameter(springrevb::Tone, knob);
            case LowCut:
                return m_sides[side].lowCut.designHighPass(0.0f, 130.0f * knob + 20.0f, 0.7f);
            case Count: {
                const auto [feedback, damping] = kSprings[side][positionOf(knob)];
                spring.setParameter(springrevb::Feedback, feedback);
                return spring.setParameter(springrevb::Damping, damping);
            }
            case Length:
                // Spans 0.01 to 0.6 of SpringLine::kLongest, about 50 to 3000 samples. A turned
                // knob of 0.534 gives 0.325, or 1625 samples.
                return spring.setParameter(springrevb::Delay,
                                           static_cast<float>(0.59 * knob + 0.01));
            case Decay: return spring.setParameter(springrevb::RoomSize, 0.4f * knob + 0.6f);
        }
    }
    void mirror(int param) {
        // Left Length, 4, pairs with 11 and the other way round. Link has no twin and must not
        // come here.
        const int twin = param < Link ? param + FirstRight : param - FirstRight;
        store(twin, value(param));
        // Not apply(), which would mirror the twin back again without end while the link is on.
        turn(twin);
    }
    void apply(int param, float) override {
        if (param != Link) turn(param);
        if (value(Link) <= 0.5f) return;
        if (param != Link) return mirror(param);
        // Switching the link on copies the left side over the right one. Switching it off leaves
        // both as they are.
        for (int left = 0; left < Link; ++left) mirror(left);
    }

    void plan() noexcept override {
        for (Side& side : m_sides) side.spring.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        playSide(m_sides[0], left, at);
        if (!right.empty()) playSide(m_sides[1], right, at);
    }
    static void playSide(Side& side, std::span<float> sound, int at) noexcept {
        // With no right channel given, the spring works on this one alone. It adds its wet sound
        // to the dry, so the low cut and the meter after it act on both.
        side.spring.play(sound, {}, at);
        side.lowCut.process(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
        side.meter.process(sound);
    }

    std::array<Side, 2> m_sides;
};

constexpr ParamRow kSurfRows[] = {knobRow("Dwell", 0.288f), knobRow("Mix", 0.712f),
                                  knobRow("Tone", 0.602f)};

/// One tank for both channels, with the three knobs of an old outboard unit.
class Fx63Spring final : public SteppedFx {
public:
    Fx63Spring() : SteppedFx(kSurfRows, 2) {
        m_spring.setAll(kSurfSpring);
        onSampleRateChanged();
        setDefaults();
    }
    // No applyAll() is needed: the knobs only set parameters of the spring, which applies them
    // again itself.
    void onSampleRateChanged() override { m_spring.onSampleRateChanged(); }
    void reset() override {
        SteppedFx::reset();
        m_spring.clear();
    }

private:
    enum Param { Dwell, Mix, Tone };

    void apply(int param, float given) override {
        const float knob = turned(given);
        switch (param) {
            case Dwell:
                // Dwell drives three parameters at once: both levels, and a room size from 0.6 to
                // 0.8.
                setLevels(m_spring, knob);
                return m_spring.setParameter(springrevb::RoomSize, 0.2f * knob + 0.6f);
            // This scales only the wet sound; the dry stays at full level at any setting.
            case Mix: return m_spring.setParameter(springrevb::WetMix, KnobTaper::gainAt(0, knob));
            case Tone: return m_spring.setParameter(springrevb::Tone, knob);
        }
    }
    void plan() noexcept override { m_spring.plan(); }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        m_spring.play(left, right, at);
    }

    springrevb m_spring;
};

// clang-format off
constexpr EffectEntry
    kTwinCoils = {"Ulvo2.DualSpring", make<fxRCM2RDualSpring>, Category::RVB, "Twin Coils", "Reverb, two springs", Figure::Spring};

constexpr EffectEntry kEffects[] = {
    kTwinCoils, alsoAs("VANTLE.DualSpring", kTwinCoils),
    {"VANTLE.63Spring", make<Fx63Spring>, Category::RVB, "Old Surf", "Reverb, spring, airy", Figure::Spring},
};
// clang-format on

}  // namespace

// The table lives as long as the program, so the span may be kept.
std::span<const EffectEntry> springReverbEffects() { return kEffects; }
