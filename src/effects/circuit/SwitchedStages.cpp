#include "effects/circuit/SwitchedStages.h"

#include <algorithm>
#include <cmath>

#include "dsp/math/smoothStep.h"
#include "dsp/sampleRate.h"

namespace {

constexpr float kFadeSeconds = 0.01f;  // half of it where the rate is doubled

void clearAll(std::span<CircuitStage* const> stages) noexcept {
    for (CircuitStage* stage : stages) stage->clear();
}
void runAll(std::span<CircuitStage* const> stages, CircuitSignal& signal) noexcept {
    for (CircuitStage* stage : stages) stage->run(signal);
}

}  // namespace

void SwitchedStages::clear() noexcept {
    for (const Stages* stages : {&m_on, &m_off}) clearAll(*stages);
    m_wasHeard = false;
}

void SwitchedStages::run(CircuitSignal& signal) noexcept {
    const float end = m_isOn ? 1.0f : 0.0f;
    if (!m_wasHeard) m_way = end;
    m_wasHeard = true;
    if (m_way == end) return runAll(stagesWhen(m_isOn), signal);

    if (m_way == 1.0f - end) clearAll(stagesWhen(m_isOn));  // the old sound must not come back
    const std::span<float> sound = signal.now, block = signal.block;
    std::ranges::copy(sound, m_other.resize(static_cast<int32_t>(sound.size())));
    runAll(m_on, signal);
    signal.now = m_other.span();
    if (sound.data() == block.data()) signal.block = signal.now;
    runAll(m_off, signal);
    signal.now = sound;
    signal.block = block;
    const float step = (m_isOn ? 1.0f : -1.0f) / (kFadeSeconds * g_sampleRate);
    const float* other = m_other.buffer();
    for (float& sample : sound) {
        m_way = std::clamp(m_way + step, 0.0f, 1.0f);
        sample = std::lerp(*other++, sample, smoothStep(m_way));
    }
}
