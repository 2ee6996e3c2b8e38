/*
 * Turns the description of a circuit into running stages and drives them. The constructor walks
 * the design once: m_parts then owns the stages along with the control indices behind their
 * numbers, m_path points to what runs, in order, and m_switches groups what depends on a control.
 * onSampleRateChanged() has to come before the first run(), since only it calls prepare(). A
 * turned control sends new numbers to the stages that listen, then asks the switches again.
 */
#include "effects/circuit/Circuit.h"

#include <algorithm>

#include "dsp/math/gain.h"
#include "dsp/sampleRate.h"
#include "effects/circuit/Paths.h"
#include "effects/circuit/SwitchedStages.h"

namespace {

// A rule is handed all values, so a stage with one counts as listening to every control.
bool listens(const Stage& design, const std::array<int, 4>& controls, int control) noexcept {
    return design.rule || std::ranges::find(controls, control) != controls.end();
}

// False can only come from a rule. The callers then leave the stage with the numbers it had.
bool numbersOf(const Stage& design, const std::array<int, 4>& controls,
               std::span<const float> values, StageNumbers& numbers) noexcept {
    if (design.rule) return design.rule(values, numbers);
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        // A negative index means that the design has no such control; the amount is then worked
        // out from 0.
        const float value = controls[i] < 0 ? 0.0f : values[controls[i]];
        numbers[i] = design.amounts[i].at(value, g_sampleRate);
    }
    return true;
}

std::array<int, 4> controlsOf(const Stage& stage, const CircuitDesign& design) {
    std::array<int, 4> controls;
    std::ranges::transform(stage.amounts, controls.begin(),
                           [&design](const Amount& amount) { return design.find(amount.control); });
    return controls;
}

}  // namespace

// Range runs from low to high: 100 to 500 at 0.25 gives 200. Pick and Stored use the value as it
// came, not held to 0..1. PerRate gives low itself at 44100 Hz and twice that at 88200 Hz.
float Amount::at(float value, float rateHz) const noexcept {
    const float turned = std::clamp(value, 0.0f, 1.0f);
    switch (rule) {
        case Rule::Fixed: return low;
        case Rule::Range: return low + (high - low) * turned;
        case Rule::Pick: return test(value) ? high : low;
        case Rule::Map: return map(turned);
        case Rule::At32000: return rateHz == 32000.0f ? high : low;
        case Rule::PerRate: return rateHz * low / 44100.0f;
        case Rule::Stored: return std::clamp(value, low, high);
    }
    return low;
}

Circuit::Circuit(const CircuitDesign& design, std::initializer_list<Stage> after)
    : m_design(design) {
    for (const Stage& stage : design.chain) add(stage);
    // Ends a section that the design left open, so the stages in `after` don't hang on its switch.
    beginSection(stage::always());
    for (const Stage& stage : after) add(stage);
    // Comes last because it gathers pointers into m_parts, which would dangle if the vector grew.
    averageCurves();
}

// Defined here because the header only declares SwitchedStages, and unique_ptr needs the whole
// type to delete one.
Circuit::~Circuit() = default;

void Circuit::add(const Stage& stage, Path* within) {
    if (stage.kind == Stage::Kind::Section) return beginSection(stage);
    if (stage.kind == Stage::Kind::Paths) return addPaths(stage, within);
    // The stages in a row go in ahead of the stage that holds them.
    for (std::size_t i = 0; i < stage.rowLength; ++i) add(stage.row[i], within);
    // Lasts from here to the next Down, so the stages between are made for the higher rate.
    if (stage.kind == Stage::Kind::Up) m_oversampling = kOversampling;
    if (stage.kind == Stage::Kind::Down) m_oversampling = 1.0f;
    if (auto atWork = CircuitStage::make(stage, m_oversampling)) {
        keep(stage, std::move(atWork), within);
    }
}

void Circuit::addPaths(const Stage& stage, Path* within) {
    auto paths = std::make_unique<Paths>();
    for (const Stage& each : std::span(stage.row, stage.rowLength)) {
        auto path = std::make_unique<Path>();
        for (std::size_t i = 0; i < each.rowLength; ++i) add(each.row[i], path.get());
        paths->add(*path);
        // Moving the pointer leaves the Path itself in place, so the reference given to Paths
        // stays good. The path's part comes after those of its inner stages, which averageCurves()
        // relies on.
        m_parts.push_back({each, controlsOf(each, m_design), std::move(path)});
    }
    keep(stage, std::move(paths), within);
}

void Circuit::keep(const Stage& stage, std::unique_ptr<CircuitStage> atWork, Path* within) {
    // Within a path the stage's own condition isn't looked at; only append() does that.
    within ? within->add(*atWork) : append(*atWork, stage.runs);
    m_parts.push_back({stage, controlsOf(stage, m_design), std::move(atWork)});
}

/// Neighbours with the same condition, or with its opposite, are switched as one.
void Circuit::append(CircuitStage& stage, const Condition& condition) {
    const auto put = [this](CircuitStage& next) {
        m_section ? m_section->add(next, m_isSectionWanted) : m_path.push_back(&next);
    };
    const int control = m_design.find(condition.control);
    if (control < 0) {
        // An unconditional stage ends the group. Otherwise a later stage with the old condition
        // would join it and run too early.
        m_latest = nullptr;
        return put(stage);
    }
    // With A wanted, B unwanted under the same test, then C without a condition and D wanted, A
    // and B share one switch, C stands alone and D opens a second switch.
    if (!m_latest || !m_latest->follows(control, condition.test)) {
        m_latest = m_switches.emplace_back(new SwitchedStages(control, condition.test)).get();
        put(*m_latest);
    }
    m_latest->add(stage, condition.wanted);
}

/// An amplifier without that control always runs the section.
void Circuit::beginSection(const Stage& section) {
    m_section = m_latest = nullptr;
    const auto [label, test, isWanted] = section.runs;
    const int control = m_design.find(label);
    if (control < 0) return;
    m_section = m_switches.emplace_back(new SwitchedStages(control, test)).get();
    m_path.push_back(m_section);
    m_isSectionWanted = !isWanted;
    // Goes on the opposite side of the switch, to run in place of the section while that is off: 0
    // dB becomes a factor of 1. The flag must be turned back afterwards, for the section's own
    // stages.
    add(stage::gain(dbToGain(section.amounts[0].low)));
    m_isSectionWanted = isWanted;
}

/// A plain curve answers high notes with tones that nobody played, so between two anti-alias
/// filters curves give their mean between two samples. Not so in parallel paths, where they aren't
/// equally many, and around a rectifier, whose overtones would lose too much.
void Circuit::averageCurves() {
    Part* filter = nullptr;  // the first of two
    std::vector<Part*> curves;
    for (Part& part : m_parts) {
        const Stage::Kind kind = part.design.kind;
        if (kind == Stage::Kind::AntiAlias) {
            if (filter) averageBetween(*filter, curves, part);
            filter = filter ? nullptr : &part;
            curves.clear();
        } else if (kind == Stage::Kind::Down || kind == Stage::Kind::Path ||
                   kind == Stage::Kind::Rectifier) {
            // The next anti-alias filter now counts as a first one and empties the list, so the
            // curves gathered so far, such as those inside a path, stay plain.
            filter = nullptr;
        } else if (dynamic_cast<CurveStage*>(part.stage.get())) {
            curves.push_back(&part);
        }
    }
}

/// Such a mean is late by half a sample and a little dull. Each of the two filters makes up for
/// one: the first for the first curve, the second for the last, or for those that take turns there.
void Circuit::averageBetween(Part& first, std::span<Part* const> curves, Part& second) {
    const auto controlOf = [this](const Part* part) {
        return m_design.find(part->design.runs.control);
    };
    const auto average = [](Part* curve) { static_cast<CurveStage&>(*curve->stage).average(); };
    const bool keepsDry = !curves.empty() && curves[0]->design.kind == Stage::Kind::KeepDry;
    // Holds for no curve at all (0 against false) and for KeepDry alone (1 against true).
    if (curves.size() == keepsDry) return;
    if (keepsDry) average(curves[0]);  // it must be as late
    curves = curves.subspan(keepsDry);
    average(curves.front());
    // Takes effect at the next onSampleRateChanged(), which passes it to AntiAlias::prepare().
    first.design.amounts[0] = 1.0f;
    if (curves.size() == 1) return;
    const int control = controlOf(curves.back());
    for (Part* curve : curves.subspan(1)) {
        // Without the test for 0 or more, all curves without a control would match each other at
        // -1. Of three such curves only the first and last are averaged; if the last two share a
        // control, all three are.
        const bool takesTurns = control >= 0 && controlOf(curve) == control;
        if (curve == curves.back() || takesTurns) average(curve);
    }
    second.design.amounts[0] = 0.66f;  // harmonics that the curve has just made lose less than this
}

void Circuit::onSampleRateChanged(std::span<const float> values) {
    for (Part& part : m_parts) {
        StageNumbers numbers;
        if (!numbersOf(part.design, part.controls, values, numbers)) continue;
        part.stage->prepare(numbers);
        part.stage->set(numbers);
    }
    turnSwitches(values);
}

// Stages that are switched off get their numbers too, so they are up to date when a switch brings
// them in.
void Circuit::turn(int control, std::span<const float> values) noexcept {
    for (Part& part : m_parts) {
        StageNumbers numbers;
        if (listens(part.design, part.controls, control) &&
            numbersOf(part.design, part.controls, values, numbers)) {
            part.stage->set(numbers);
        }
    }
    turnSwitches(values);
}

void Circuit::turnSwitches(std::span<const float> values) noexcept {
    for (const auto& each : m_switches) each->turn(values);
}

void Circuit::clear() noexcept {
    for (const Part& part : m_parts) part.stage->clear();
    for (const auto& each : m_switches) each->clear();
}

void Circuit::run(std::span<float> block) noexcept {
    // Up points `now` at the oversampled buffer and Down points it back, so the result reaches the
    // caller's block only if each Up has its Down.
    m_signal.now = m_signal.block = block;
    for (CircuitStage* stage : m_path) stage->run(m_signal);
}
