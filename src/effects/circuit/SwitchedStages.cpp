#include "effects/circuit/SwitchedStages.h"

#include <algorithm>
#include <cmath>

#include "dsp/math/smoothStep.h"
#include "dsp/sampleRate.h"

namespace {
constexpr float kFadeSeconds = 0.01f;  // half of it where the rate is doubled
}

void SwitchedStages::clear() noexcept {
    for (CircuitStage* stage : m_stages) stage->clear();
    m_wasHeard = false;
}

void SwitchedStages::runAll(CircuitSignal& signal) noexcept {
    for (CircuitStage* stage : m_stages) stage->run(signal);
}

void SwitchedStages::run(CircuitSignal& signal) noexcept {
    const float end = m_isOn ? 1.0f : 0.0f;
    if (!m_wasHeard) m_way = end;
    m_wasHeard = true;
    if (m_way == end) return m_isOn ? runAll(signal) : void();

    if (m_way == 0.0f) {
        for (CircuitStage* stage : m_stages) stage->clear();  // the old sound must not come back
    }
    const auto frames = static_cast<int32_t>(signal.now.size());
    std::ranges::copy(signal.now, m_without.resize(frames));
    runAll(signal);
    const float step = (m_isOn ? 1.0f : -1.0f) / (kFadeSeconds * g_sampleRate);
    const float* without = m_without.buffer();
    for (float& sample : signal.now) {
        m_way = std::clamp(m_way + step, 0.0f, 1.0f);
        sample = std::lerp(*without++, sample, smoothStep(m_way));
    }
}
