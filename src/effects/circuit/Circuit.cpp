#include "effects/circuit/Circuit.h"

#include <algorithm>

#include "dsp/sampleRate.h"
#include "effects/circuit/Paths.h"

namespace {

bool listens(const Stage& design, const std::array<int, 4>& controls, int control) noexcept {
    if (design.rule) return true;
    for (std::size_t i = 0; i < controls.size(); ++i) {
        if (controls[i] == control && !design.amounts[i].rests) return true;
    }
    return false;
}

bool isOn(int control, const Condition& condition, std::span<const float> values) noexcept {
    return control < 0 || condition.test(values[control]) == condition.wanted;
}

bool numbersOf(const Stage& design, const std::array<int, 4>& controls,
               std::span<const float> values, StageNumbers& numbers) noexcept {
    if (design.rule) return design.rule(values, numbers);
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const float value = controls[i] < 0 ? 0.0f : values[controls[i]];
        numbers[i] = design.amounts[i].at(value, g_sampleRate);
    }
    return true;
}

}  // namespace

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
    m_section = {-1, {}};
    for (const Stage& stage : after) add(stage);
    m_path.reserve(m_parts.size());
}

void Circuit::add(const Stage& stage, Path* within) {
    if (stage.kind == Stage::Kind::Paths) return addPaths(stage, within);
    for (std::size_t i = 0; i < stage.rowLength; ++i) add(stage.row[i], within);
    if (stage.kind == Stage::Kind::Section) {
        m_section = {m_design.find(stage.runs.control), stage.runs};
    }
    std::unique_ptr<CircuitStage> atWork = CircuitStage::make(stage);
    if (!atWork) return;
    if (within) within->add(*atWork);
    keep(stage, std::move(atWork), within);
}

void Circuit::addPaths(const Stage& stage, Path* within) {
    auto paths = std::make_unique<Paths>();
    for (const Stage& each : std::span(stage.row, stage.rowLength)) {
        auto path = std::make_unique<Path>();
        for (std::size_t i = 0; i < each.rowLength; ++i) add(each.row[i], path.get());
        paths->add(*path);
        keep(each, std::move(path), true);
    }
    if (within) within->add(*paths);
    keep(stage, std::move(paths), within);
}

void Circuit::keep(const Stage& stage, std::unique_ptr<CircuitStage> atWork, bool isNested) {
    std::array<int, 4> controls;
    std::ranges::transform(stage.amounts, controls.begin(),
                           [this](const Amount& amount) { return m_design.find(amount.control); });
    const Switch own = {m_design.find(stage.runs.control), stage.runs};
    m_parts.push_back({stage, controls, m_section, own, std::move(atWork), isNested});
}

void Circuit::onSampleRateChanged(std::span<const float> values) {
    for (Part& part : m_parts) {
        StageNumbers numbers;
        if (!numbersOf(part.design, part.controls, values, numbers)) continue;
        part.stage->prepare(numbers);
        part.stage->set(numbers);
    }
    choosePath(values);
}

void Circuit::turn(int control, std::span<const float> values) noexcept {
    for (Part& part : m_parts) {
        StageNumbers numbers;
        if (listens(part.design, part.controls, control) &&
            numbersOf(part.design, part.controls, values, numbers)) {
            part.stage->set(numbers);
        }
    }
    choosePath(values);
}

void Circuit::choosePath(std::span<const float> values) noexcept {
    m_path.clear();
    for (const Part& part : m_parts) {
        if (!part.isNested && isOn(part.section.control, part.section.condition, values) &&
            isOn(part.own.control, part.own.condition, values)) {
            m_path.push_back(part.stage.get());
        }
    }
}

void Circuit::reset() noexcept {
    for (const Part& part : m_parts) part.stage->reset();
}

void Circuit::run(std::span<float> block) noexcept {
    m_signal.now = m_signal.block = block;
    for (CircuitStage* stage : m_path) stage->run(m_signal);
}
