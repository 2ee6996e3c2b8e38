/*
 * Two spring reverbs share one path here. A block is cut into parts, a halved copy of each part
 * goes down to the reduced rate, through the SpringTank and back, and is then mixed with the
 * untouched sound. The two effects differ in how their `apply` turns knob values into tank
 * settings; the larger one also kicks the tank and meters its output. Both constructors pass on
 * the sample rate before they load the defaults, and the table at the end offers both to the
 * registry.
 */
#include <cmath>

#include "dsp/envelopes/MixGlide.h"
#include "dsp/envelopes/PeakMeter.h"
#include "dsp/math/inParts.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"
#include "effects/reverb/springs/SpringTank.h"

namespace {

/// A SpringTank at its own rate, mixed with the player's sound.
class TankReverb : public TableFx {
public:
    void onSampleRateChanged() override {
        m_rate.onSampleRateChanged();
        m_tank.onSampleRateChanged();
        // The knobs come last, so that their settings are worked out once the rate change is done.
        applyAll();
    }
    void reset() override {
        m_rate.clear();
        m_tank.clear();
    }

protected:
    TankReverb(std::span<const ParamRow> rows, const SpringTank::Build& build, float wetGain)
        : TableFx(rows), m_tank(build), m_wetGain(wetGain) {}
    /// Both sounds are whole in the middle.
    void setMix(float knob) noexcept { m_mix.set(dryAt(knob), m_wetGain * wetAt(knob)); }
    void run(std::span<float> block) noexcept override {
        // `play` keeps the wet sound in an array of fixed size on the stack, so no part may be
        // longer than that.
        inParts<ReducedRate::kMostFrames>(block, [this](std::span<float> part) { play(part); });
    }

    SpringTank m_tank;

private:
    void play(std::span<float> sound) noexcept {
        constexpr float kInputGain = 0.5f;
        std::array<float, ReducedRate::kMostFrames> wet;
        std::ranges::transform(sound, wet.begin(), [](float x) { return kInputGain * x; });
        m_rate.process({wet.data(), sound.size()},
                       [this](std::span<float> reduced) { m_tank.process(reduced); });
        // Scaled in place only now: the tank's input was copied from `sound` above and must not
        // depend on the dry level.
        m_mix.dry.scale(sound);
        m_mix.wet.addTo(sound, wet.data());
    }

    ReducedRate m_rate;
    float m_wetGain;
    MixGlide m_mix;
};

/// Tells a turn of one knob from the loading of a preset, which sets them all in one go: a turn
/// stands alone, with some sound played before and after it.
class LoneTurn {
public:
    // Drops a waiting turn and starts the count afresh, so another knob spoils a turn that came
    // shortly before it as well as one that comes shortly after.
    void noteOther() noexcept { *this = {}; }
    // Counts only after 512 frames without another knob, and while no earlier turn waits. The
    // count then starts again, to measure the quiet after the turn.
    void noteTurn() noexcept {
        if (m_frames < kAloneFrames || m_waits) return;
        m_waits = true;
        m_frames = 0;
    }
    /// With each block: whether a turn has now stood alone for long enough.
    bool isSure(std::size_t frames) noexcept {
        // Looks at the frames of earlier blocks, before this one is added. With blocks of 256, a
        // turn finds 0, then 256, then 512, and is sure at the start of the third block.
        const bool isDue = m_waits && m_frames >= kAloneFrames;
        m_waits &= !isDue;
        // Stops at the limit, which is all the tests need, and stays there, so that the next lone
        // turn can be noted at once.
        m_frames = std::min(kAloneFrames, m_frames + frames);
        return isDue;
    }

private:
    static constexpr std::size_t kAloneFrames = 512;
    std::size_t m_frames = 0;
    bool m_waits = false;
};

// Rounds to the nearest step, so a code such as 0.1f, which no float holds exactly, still gives 1
// of 10.
int32_t stepOf(float value, double steps) noexcept { return toInt(std::round(steps * value)); }
std::wstring mixText(float knob) {
    return formatWide(L"Dry %1.0f%%  Wet %1.0f%%", 100.0f - 100.0f * knob, 100.0f * knob);
}
float peakDb(float knob) noexcept { return 12.0f * knob - 6.0f; }
std::wstring peakText(float knob) { return formatWide(L"%1.1f dB", peakDb(knob)); }
std::wstring springsText(float value) {
    return stepOf(value, 10) == 0 ? L"1 Spring" : stepOf(value, 10) == 1 ? L"2 Springs" : L"Error";
}

constexpr float kSpringCodes[] = {0.0f, 0.1f};
// In the order of FxSpringReverbHD::Param, since `apply` takes the row's index for the parameter.
constexpr ParamRow kFullRows[] = {
    ParamRow{.label = "Mix", .initial = 0.5f, .text = mixText}
        .shownAs(text::percent)
        .startingAt(0.25f),
    knobRow("Tension", 0.4f),
    knobRow("Kick", 0.0f),
    knobRow("Dwell", 0.4f),
    {.label = "Low", .initial = 0.5f, .control = Control::CentredKnob, .text = peakText},
    {.label = "High", .initial = 0.5f, .control = Control::CentredKnob, .text = peakText},
    choiceRow("Springs", kSpringCodes[0], springsText, kSpringCodes),
};
constexpr MeterRow kMeters[] = {vuMeter("Output", 0)};

/// The tank with all its controls, and one that kicks it.
class FxSpringReverbHD final : public MeteredFx<1, TankReverb> {
public:
    FxSpringReverbHD() : MeteredFx(kFullRows, {.roomSend = 0.75f, .roomLowsDb = 0.0f}, 2.825f) {
        onSampleRateChanged();
        setDefaults();
    }
    std::span<const MeterRow> meterRows() const override { return kMeters; }
    std::wstring getParameterText(int32_t index) override {
        return has(index) ? TableFx::getParameterText(index) : L" ";
    }
    void reset() override {
        TankReverb::reset();
        // A kick from before the reset must not sound after it; 512 frames have to pass before a
        // turn counts again.
        m_kickTurn.noteOther();
    }

private:
    enum Param { Mix, Tension, Kick, Dwell, Low, High, Springs };

    float reading(int32_t) noexcept override { return onVuScale(m_meter.db()); }
    float knob(Param which) const noexcept { return turned(value(which)); }
    void apply(int param, float given) override {
        // Loading a preset sets other parameters next to Kick, and each of them calls off the
        // kick.
        if (param != Kick) m_kickTurn.noteOther();
        switch (param) {
            case Mix: return setMix(knob(Mix));
            case Tension: {
                // From 44 ms at full tension to 63 ms at none, in whole milliseconds. The length
                // has 22.05 samples for each, and the 50 rounds to the nearest: a knob at 0.4
                // gives 55 ms and 1213 samples.
                const int32_t ms = 44 + stepOf(1.0f - knob(Tension), 19);
                return m_tank.setLength(static_cast<float>((2205 * ms + 50) / 100));
            }
            case Kick:
                // The old step is swapped for the new one and compared with it, so small movements
                // within one of the six steps do nothing. The kick itself waits for `run`.
                if (std::exchange(m_kickStep, stepOf(given, 6)) != stepOf(given, 6))
                    m_kickTurn.noteTurn();
                return;
            case Dwell:
                m_tank.setRoom(knob(Dwell), 8000.0f + 4000.0f * knob(Dwell));
                // From 0.6 to 0.98: below 1 even at full dwell.
                return m_tank.setFeedback(0.38f * knob(Dwell) + 0.6f);
            case Low:
            // The tank takes both peaks in one call, so either knob sends the other's value along.
            case High: return m_tank.setEqualiser(peakDb(knob(Low)), peakDb(knob(High)));
            case Springs:
                if (stepOf(given, 10) == 0) m_tank.setLevels(6.0f, 2.0f);
                if (stepOf(given, 10) == 1) m_tank.setLevels(4.0f, 3.0f);
                return;
        }
    }
    void run(std::span<float> block) noexcept override {
        // Before the tank plays, so that the kick is heard in this very block. The meter comes
        // last and reads the finished mix.
        if (m_kickTurn.isSure(block.size())) m_tank.kick();
        TankReverb::run(block);
        m_meter.process(block);
    }

    int32_t m_kickStep = 0;
    LoneTurn m_kickTurn;
    PeakMeter m_meter{0.0f, 0.4f};  // as slow as a needle
};

constexpr ParamRow kPlainRows[] = {knobRow("Dwell", 0.5f), knobRow("Mix", 0.5f),
                                   knobRow("Tone", 0.5f)};

/// The tank behind the three knobs of an old outboard unit.
class Fx63SpringVantle2 final : public TankReverb {
public:
    Fx63SpringVantle2() : TankReverb(kPlainRows, {.roomSend = 1.0f, .roomLowsDb = -6.0f}, 2.0f) {
        // Fixed here, as none of the three knobs changes the length.
        m_tank.setLength(1235.0f);
        onSampleRateChanged();
        setDefaults();
    }

private:
    enum Param { Dwell, Mix, Tone };

    void apply(int param, float given) override {
        const float knob = turned(given);
        switch (param) {
            case Dwell:
                m_tank.setRoom(knob, 12000.0f);
                m_tank.setFeedback(0.35f * knob + 0.6f);
                return m_tank.setLevels(3.6f * knob + 3.4f, 2.5f);
            // Only the stretch from 0.1 to 0.73 of the mix is within the knob's reach.
            case Mix: return setMix(0.63f * knob + 0.1f);
            case Tone:
                // Lows fall from 9 dB to 3 dB at the middle and stay there, while highs climb all
                // the way from -9 dB to 3 dB. At 0.5 that is 3 dB and -3 dB.
                return m_tank.setEqualiser(std::max(3.0f, 9.0f - 12.0f * knob),
                                           12.0f * knob - 9.0f);
        }
    }
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Ulvo2.SpringReverbHD", make<FxSpringReverbHD>, Category::RVB, "Long Tank", "Reverb, spring, all controls", Figure::Spring},
    {"Ulvo2.63Spring", make<Fx63SpringVantle2>, Category::RVB, "Wet Surf", "Reverb, spring, dripping", Figure::Spring},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> tankReverbEffects() { return kEffects; }
