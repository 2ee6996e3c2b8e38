/*
 * Turns an amplifier's description into a row of stages and keeps it in step with the knobs and
 * the sample rate. The constructor flattens the chain, the cabinet and the gain into parts, and
 * looks up the controls they name once. A turned knob or a new rate brings fresh numbers to the
 * stages and then rebuilds the list of those switched on. run() just walks that list, so no switch
 * is tested per block.
 */
#include "effects/amps/ClassicAmp.h"

#include <algorithm>

#include "dsp/sampleRate.h"

namespace {

constexpr int32_t kUsualFrames = 1024;  // longer blocks allocate once

bool listens(const Stage& design, const std::array<int, 4>& controls, int param) noexcept {
    // A rule is handed all the values, so nothing tells which of them it reads: any turn counts.
    if (design.rule) return true;
    for (std::size_t i = 0; i < controls.size(); ++i) {
        if (controls[i] == param && !design.amounts[i].rests) return true;
    }
    return false;
}

}  // namespace

float Amount::at(float value, float rateHz) const noexcept {
    const float turned = std::clamp(value, 0.0f, 1.0f);
    switch (rule) {
        case Rule::Fixed: return low;
        case Rule::Range: return low + (high - low) * turned;
        // Tests the value as given, not the clamped one.
        case Rule::Pick: return test(value) ? high : low;
        case Rule::Map: return map(turned);
        case Rule::At32000: return rateHz == 32000.0f ? high : low;
        // low is the figure at 44100 Hz: 100 becomes 200 at 88200 Hz.
        case Rule::PerRate: return rateHz * low / 44100.0f;
    }
    return low;
}

ClassicAmp::ClassicAmp(const AmpDesign& design) : AmpFx(design.controls), m_design(design) {
    for (const Stage& stage : design.chain) add(stage);
    // A section lasts until the next one, so it has to end here: the cabinet and gain must not
    // hang on the chain's last section.
    m_section = {-1, {}};
    add(design.cabinet);
    add(design.gain);
    // Room for all parts, so that choosePath() never allocates.
    m_path.reserve(m_parts.size());
    m_signal.oversampled.reserve(2 * kUsualFrames);
    m_signal.dry.reserve(kUsualFrames);
    onSampleRateChanged();
    setDefaults();
}

void ClassicAmp::add(const Stage& stage) {
    for (std::size_t i = 0; i < stage.rowLength; ++i) add(stage.row[i]);
    if (stage.kind == Stage::Kind::Section) m_section = switchOf(stage.runs);
    std::unique_ptr<AmpStage> atWork = AmpStage::make(stage);
    if (!atWork) return;
    std::array<int, 4> controls;
    std::ranges::transform(stage.amounts, controls.begin(),
                           [this](const Amount& amount) { return m_design.find(amount.control); });
    m_parts.push_back({stage, controls, m_section, switchOf(stage.runs), std::move(atWork)});
}

ClassicAmp::Switch ClassicAmp::switchOf(const Condition& condition) const {
    return {m_design.find(condition.control), condition};
}

bool ClassicAmp::isOn(const Switch& one) const noexcept {
    return one.control < 0 || one.condition.test(value(one.control)) == one.condition.wanted;
}

bool ClassicAmp::numbersOf(const Part& part, StageNumbers& numbers) const noexcept {
    if (part.design.rule) return part.design.rule(values(), numbers);
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const int control = part.controls[i];
        numbers[i] = part.design.amounts[i].at(control < 0 ? 0.0f : value(control), g_sampleRate);
    }
    return true;
}

void ClassicAmp::onSampleRateChanged() {
    for (Part& part : m_parts) {
        StageNumbers numbers;
        // A rule that returns false leaves its stage as it was.
        if (!numbersOf(part, numbers)) continue;
        part.stage->prepare(numbers);
        part.stage->set(numbers);
    }
    choosePath();
}

void ClassicAmp::apply(int param, float) {
    for (Part& part : m_parts) {
        StageNumbers numbers;
        if (listens(part.design, part.controls, param) && numbersOf(part, numbers)) {
            // Stages off the path are set too, so they are up to date when switched back in.
            part.stage->set(numbers);
        }
    }
    choosePath();
}

void ClassicAmp::choosePath() noexcept {
    m_path.clear();
    for (const Part& part : m_parts) {
        if (isOn(part.section) && isOn(part.own)) m_path.push_back(part.stage.get());
    }
}

void ClassicAmp::run(std::span<float> block) noexcept {
    m_signal.now = m_signal.block = block;
    for (AmpStage* stage : m_path) stage->run(m_signal);
}
