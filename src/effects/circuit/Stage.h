#pragma once

#include <array>
#include <span>
#include <string_view>

#include "dsp/amp/GainKnob.h"
#include "dsp/amp/Tonestack.h"
#include "effects/frame/ParamRow.h"

// How the circuit of an amplifier or a pedal is described: its controls, and its stages in the
// order in which the sound meets them. Stages name the controls that move them by their labels.

using SwitchTest = bool (*)(float value);
constexpr bool aboveHalf(float value) { return value > 0.5f; }
constexpr bool fromHalf(float value) { return value >= 0.5f; }
constexpr bool exactlyHalf(float value) { return value == 0.5f; }
constexpr bool exactlyOne(float value) { return value == 1.0f; }
constexpr bool wholeOne(float value) { return value >= 1.0f && value < 2.0f; }
constexpr bool wholeZero(float value) { return value > -1.0f && value < 1.0f; }

/// An argument of a stage: fixed, or where a control stands.
struct Amount {
    enum class Rule { Fixed, Range, Pick, Map, At32000, PerRate, Stored };

    constexpr Amount(float fixed = 0.0f) : low(fixed) {}
    template <std::size_t N>
    constexpr Amount(const char (&label)[N]) : rule(Rule::Range), control(label), high(1.0f) {}

    float at(float value, float rate) const noexcept;

    Rule rule = Rule::Fixed;
    const char* control = nullptr;
    float low = 0.0f;
    float high = 0.0f;
    SwitchTest test = nullptr;
    float (*map)(float value) = nullptr;
};

/// A stage runs while its control passes the test.
struct Condition {
    const char* control = nullptr;  // none: always
    SwitchTest test = aboveHalf;
    bool wanted = true;
};

/// What a volume control does at each of its points, and where another rate has a voice of its own.
struct KnobTables {
    constexpr KnobTables(const GainKnobTable* table = nullptr,
                         const GainKnobTable* table32000 = nullptr,
                         const GainKnobTable* table22050 = nullptr)
        : usual(table), at32000(table32000), at22050(table22050) {}

    const GainKnobTable* usual;
    const GainKnobTable* at32000;
    const GainKnobTable* at22050;
    bool slides = false;  // the crossovers are right at 44,100 Hz and move with the rate
};

/// The transfer curve of a tube: c0 + c1 x + c2 x^2 + c3 x^3 + c4 x^4 between the clips.
struct TubeShape {
    float clipLow, clipHigh;
    float c0, c1, c2, c3, c4;
};

/// A diode pair: (n0 + n1 a + n2 a^2) / (d0 + d1 a + d2 a^2) for both halves of the wave.
struct DiodeShape {
    float n0, n1, n2;
    float d0, d1, d2;
};

/// The time constants of an envelope follower.
struct EnvelopeTimes {
    float attackSeconds = 0.001f;
    float releaseSeconds = 0.001f;
};

/// The numbers of a stage, in the order in which it is described.
using StageNumbers = std::array<float, 4>;
/// Finds them from the values of all controls, where a stage needs more than one control a number.
/// False: the stage stays as it was.
using StageRule = bool (*)(std::span<const float> values, StageNumbers& numbers);

/// The description of one stage of a circuit: a filter, a gain, a clipper, or a group of stages.
struct Stage {
    // clang-format off
    enum class Kind {
        None, Section, Row,
        OnePoleHighPass, OnePoleLowPass, DcBlock, DcPole,
        Peak, LowPass, HighPass, LowShelf, HighShelf,
        Knob, Taper, Tone, Sag, Cabinet, Gain,
        Up, Down, AntiAlias, Triode, PushPull, PowerTube,
        KeepDry, Blend,
        BandPass, Diodes, SteepClipper, Limit, ShiftedClipper, Mix, Gate,
        KnobBeside, Tube, PowerTubes, PedalClipper,
        SoftKnee, RoundClipper, BiasShift, Offset, Rectifier, Squarer, OctaveUp, Paths, Path,
    };
    // clang-format on

    constexpr Stage when(const char* control, SwitchTest test = aboveHalf) const {
        Stage same = *this;
        same.runs = {control, test, true};
        return same;
    }
    constexpr Stage by(StageRule ownRule) const {
        Stage same = *this;
        same.rule = ownRule;
        return same;
    }
    constexpr Stage unless(const char* control, SwitchTest test = aboveHalf) const {
        Stage same = *this;
        same.runs = {control, test, false};
        return same;
    }

    Kind kind = Kind::None;
    std::array<Amount, 4> amounts = {};
    KnobTables tables = {};
    const TubeShape* tube = nullptr;
    const DiodeShape* diodes = nullptr;
    EnvelopeTimes envelope = {};
    StageRule rule = nullptr;
    const Stage* row = nullptr;
    std::size_t rowLength = 0;
    Condition runs = {};
};

// The vocabulary of circuit descriptions: a function for each kind of argument and stage.
namespace stage {

/// From `low` to `high` as the control turns.
constexpr Amount range(const char* control, float low, float high) {
    Amount amount;
    amount.rule = Amount::Rule::Range;
    amount.control = control;
    amount.low = low;
    amount.high = high;
    return amount;
}
constexpr Amount pick(const char* control, SwitchTest test, float yes, float no) {
    Amount amount = range(control, no, yes);
    amount.rule = Amount::Rule::Pick;
    amount.test = test;
    return amount;
}
constexpr Amount map(const char* control, float (*curve)(float)) {
    Amount amount = range(control, 0, 1);
    amount.rule = Amount::Rule::Map;
    amount.map = curve;
    return amount;
}
/// The control holds the number itself, in Hz or dB.
constexpr Amount stored(const char* control, float lowest, float highest) {
    Amount amount = range(control, lowest, highest);
    amount.rule = Amount::Rule::Stored;
    return amount;
}
constexpr Amount at32000(float there, float elsewhere) {
    Amount amount(elsewhere);
    amount.rule = Amount::Rule::At32000;
    amount.high = there;
    return amount;
}
/// As many samples as take the same time at 44,100 Hz.
constexpr Amount perRate(float samples) {
    Amount amount(samples);
    amount.rule = Amount::Rule::PerRate;
    return amount;
}

constexpr Stage make(Stage::Kind kind, Amount a = {}, Amount b = {}, Amount c = {}, Amount d = {}) {
    return {kind, {a, b, c, d}};
}

/// What follows runs while the control is above the middle, in amplifiers that have this control.
/// Else a gain stands in for it, so that the amplifier stays about as loud.
constexpr Stage section(const char* control, float dbWhenOff = 0) {
    return make(Stage::Kind::Section, dbWhenOff).when(control);
}
constexpr Stage always() { return make(Stage::Kind::Section); }

constexpr Stage onePoleHighPass(Amount hz) { return make(Stage::Kind::OnePoleHighPass, hz); }
constexpr Stage onePoleLowPass(Amount hz) { return make(Stage::Kind::OnePoleLowPass, hz); }
constexpr Stage dcBlock(Amount hz) { return make(Stage::Kind::DcBlock, hz); }
constexpr Stage dcPole(Amount pole) { return make(Stage::Kind::DcPole, pole); }

constexpr Stage peak(Amount db, Amount hz, Amount q) { return make(Stage::Kind::Peak, db, hz, q); }
constexpr Stage lowPass(Amount hz, Amount q) { return make(Stage::Kind::LowPass, 0, hz, q); }
/// The gain counts half, as in biquad::highPass.
constexpr Stage highPass(Amount hz, Amount q, Amount db = 0) {
    return make(Stage::Kind::HighPass, db, hz, q);
}
constexpr Stage bandPass(Amount hz, Amount q) { return make(Stage::Kind::BandPass, 0, hz, q); }
constexpr Stage lowShelf(Amount db, Amount hz, Amount slope) {
    return make(Stage::Kind::LowShelf, db, hz, slope);
}
constexpr Stage highShelf(Amount db, Amount hz, Amount slope) {
    return make(Stage::Kind::HighShelf, db, hz, slope);
}

constexpr Stage knob(Amount position, KnobTables tables, Amount which = {}) {
    Stage stage = make(Stage::Kind::Knob, position, which);
    stage.tables = tables;
    return stage;
}
/// A second volume control, which hears the sound kept by keepDry; both add up.
constexpr Stage knobBeside(Amount position, KnobTables tables) {
    Stage stage = make(Stage::Kind::KnobBeside, position);
    stage.tables = tables;
    return stage;
}
constexpr Stage taper(Amount type, Amount position) {
    return make(Stage::Kind::Taper, type, position);
}
/// A tone stack: type, bass, middle, treble.
constexpr Stage tone(Amount type, Amount bass, Amount middle, Amount treble) {
    return make(Stage::Kind::Tone, type, bass, middle, treble);
}
/// How a power supply gives way under loud notes.
struct SagShape {
    float attackSeconds, releaseSeconds;
    float threshold;  // a linear level
    float ratio;
};
constexpr Stage sag(const SagShape& supply) {
    return make(Stage::Kind::Sag, supply.attackSeconds, supply.releaseSeconds, supply.threshold,
                supply.ratio);
}
constexpr Stage cabinet(int index, Amount samples) {
    return make(Stage::Kind::Cabinet, static_cast<float>(index), samples);
}
constexpr Stage noCabinet() { return {}; }
/// Several stages as one, for what amplifiers share.
template <std::size_t N>
constexpr Stage row(const Stage (&stages)[N]) {
    Stage stage = make(Stage::Kind::Row);
    stage.row = stages;
    stage.rowLength = N;
    return stage;
}
/// It crossfades to a new setting.
constexpr Stage gain(Amount factor) { return make(Stage::Kind::Gain, factor); }

/// What follows runs at twice the rate, up to down(). Filters and waveshapers there say what is
/// heard, as everywhere; volume controls, tone stacks, sag and gates belong outside.
constexpr Stage up() { return make(Stage::Kind::Up); }
constexpr Stage down() { return make(Stage::Kind::Down); }
/// One behind up() and one in front of down(). Of the curves between them, the first and the last
/// give their mean between two samples, and the filters make up for its delay.
constexpr Stage antiAlias() { return make(Stage::Kind::AntiAlias); }

/// A "12AX7" unless a shape is given.
constexpr Stage triode(Amount drive, Amount bias, const TubeShape* shape = nullptr,
                       Amount level = 1) {
    Stage stage = make(Stage::Kind::Triode, drive, bias, level);
    stage.tube = shape;
    return stage;
}
/// "6G6GB" tubes: one alone, or two of which one sees the signal upside down, so that only odd
/// harmonics remain.
constexpr Stage powerTube(Amount drive, Amount bias) {
    return make(Stage::Kind::PowerTube, drive, bias, 1);
}
/// One transistor has the same curve.
constexpr Stage transistor(Amount drive, Amount bias) { return powerTube(drive, bias); }
constexpr Stage pushPull(float drive, float bias, float level = 1) {
    return make(Stage::Kind::PushPull, drive, bias, level, drive);
}
/// The two tubes don't match: even harmonics come back.
constexpr Stage unevenPushPull(float drive, float otherDrive, float bias) {
    return make(Stage::Kind::PushPull, drive, bias, 1, otherDrive);
}

/// A triode to choose. Its rule gives drive, bias, level and the row of kPreampTubes.
constexpr Stage tube(StageRule rule) { return make(Stage::Kind::Tube).by(rule); }
/// Power tubes to choose. Their rule gives drive, bias, the row of kPowerTubes, and 1 for two
/// against each other or 0 for one alone. The bias glides slowly.
constexpr Stage powerTubes(StageRule rule) { return make(Stage::Kind::PowerTubes).by(rule); }

/// Keeps the dry signal as it is here, for the blend further down.
constexpr Stage keepDry() { return make(Stage::Kind::KeepDry); }
/// Blends dry and driven signal. The tube has inverted its own, which counts as minus here.
constexpr Stage blend(Amount share, float dryGain, float drivenGain) {
    return make(Stage::Kind::Blend, share, dryGain, drivenGain);
}

/// The clipper of most overdrives unless a shape is given.
constexpr Stage diodes(Amount drive, Amount level = 1, const DiodeShape* shape = nullptr) {
    Stage stage = make(Stage::Kind::Diodes, drive, level);
    stage.diodes = shape;
    return stage;
}
/// One of five clippers that pedals can be built with. Its rule gives drive, bias, level and which:
/// 0 a triode, 1 and 3 diodes, 2 germanium, 4 one that chokes when it is played hard.
constexpr Stage pedalClipper(StageRule rule) { return make(Stage::Kind::PedalClipper).by(rule); }
/// An inverting hard clipper that bends the sound within a few thousandths of full scale.
constexpr Stage steepClipper(float gain = 1) { return make(Stage::Kind::SteepClipper, gain); }
/// A fuzz of two transistors: the louder it is played, the further the wave moves off centre.
constexpr Stage shiftedClipper(Amount drive, float weight = 1.6352f, Amount offset = 0) {
    return make(Stage::Kind::ShiftedClipper, drive, weight, offset);
}
/// That shift without the clipper: w e / (w e + 1) for the envelope e, and the offset.
constexpr Stage biasShift(Amount drive, float weight, Amount offset = 0) {
    return make(Stage::Kind::BiasShift, drive, weight, offset);
}
/// Straight up to 0.9, then a short knee towards 1.04. Before that the wave is moved off centre by
/// the offset and by `feedback` times its envelope. All four glide.
constexpr Stage softKnee(Amount drive, Amount feedback = 0, Amount offset = 0, Amount level = 1,
                         EnvelopeTimes envelope = {}) {
    Stage stage = make(Stage::Kind::SoftKnee, drive, feedback, offset, level);
    stage.envelope = envelope;
    return stage;
}
/// Leaves a soft sound as it is, and bends each half of a loud one towards a ceiling of its own.
constexpr Stage roundClipper(float top, float bottom) {
    return make(Stage::Kind::RoundClipper, top, bottom);
}
/// Adds a constant.
constexpr Stage offset(float amount) { return make(Stage::Kind::Offset, amount); }
/// A full-wave rectifier, |x|: a tone comes out an octave higher, on top of an offset.
constexpr Stage rectifier() { return make(Stage::Kind::Rectifier); }
/// A rectifier with the law gain * x^2, which makes of a sine nothing but its octave and an offset.
constexpr Stage squarer(float gain) { return make(Stage::Kind::Squarer, gain); }
/// The pitch engine: the sound an octave higher, chords too, and late.
constexpr Stage octaveUp() { return make(Stage::Kind::OctaveUp); }
/// A hard limit that clips what is louder.
constexpr Stage limit(float peak) { return make(Stage::Kind::Limit, peak); }
/// Adds the sound kept by keepDry. Both gains glide.
constexpr Stage mix(Amount drivenGain, Amount dryGain) {
    return make(Stage::Kind::Mix, drivenGain, dryGain);
}
/// A noise gate that closes softly while the sound stays below the threshold.
constexpr Stage gate(Amount threshold) { return make(Stage::Kind::Gate, threshold); }

/// One of several paths: the sound as it comes, times a gain.
constexpr Stage path(Amount gain) { return make(Stage::Kind::Path, gain); }
/// The same through stages, none of which has a condition. They rest while the gain is 0.
template <std::size_t N>
constexpr Stage path(Amount gain, const Stage (&stages)[N]) {
    for (const Stage& each : stages) {
        if (each.runs.control) throw "a stage within a path has a condition";
    }
    Stage stage = row(stages);
    stage.kind = Stage::Kind::Path;
    stage.amounts[0] = gain;
    return stage;
}
/// The sum of parallel paths, whose gains fade to a new setting: a blend, or a switch that
/// crossfades.
template <std::size_t N>
constexpr Stage paths(const Stage (&each)[N]) {
    Stage stage = row(each);
    stage.kind = Stage::Kind::Paths;
    return stage;
}

/// `name` is what the effect answers, `label` what stands on the panel.
constexpr ParamRow dial(const char* name, const char* label, float initial) {
    return {.label = label, .initial = initial, .name = name};
}
/// A dial whose middle changes nothing.
constexpr ParamRow centred(const char* name, const char* label, float initial) {
    return {.label = label, .initial = initial, .control = Control::CentredKnob, .name = name};
}
constexpr ParamRow toggle(const char* name, const char* label, float initial) {
    return {.label = label, .initial = initial, .control = Control::Switch, .name = name};
}
constexpr ParamRow threeWay(const char* name, const char* label, float initial) {
    return {.label = label,
            .initial = initial,
            .control = Control::SteppedKnob,
            .stops = kThreeStops,
            .name = name};
}
/// Stored and read back, drives nothing.
constexpr ParamRow spare() {
    return {.label = "Spare", .initial = 1.0f, .control = Control::Hidden, .name = "Knob"};
}

}  // namespace stage

/// A whole circuit. A label that no control has doesn't compile.
struct CircuitDesign {
    constexpr CircuitDesign(std::span<const ParamRow> params, std::span<const Stage> stages)
        : controls(params), chain(stages) {
        for (const Stage& each : chain) check(each);
    }

    constexpr int find(const char* label) const {
        for (std::size_t i = 0; label && i < controls.size(); ++i) {
            if (std::string_view(controls[i].label) == label) return static_cast<int>(i);
        }
        return -1;
    }

    std::span<const ParamRow> controls;
    std::span<const Stage> chain;

protected:
    constexpr void check(const Stage& each) const {
        if (each.kind != Stage::Kind::Section) check(each.runs.control);
        for (const Amount& amount : each.amounts) check(amount.control);
        for (std::size_t i = 0; i < each.rowLength; ++i) check(each.row[i]);
    }

private:
    constexpr void check(const char* label) const {
        if (label && find(label) < 0) throw "a circuit lacks a control that a stage names";
    }
};
