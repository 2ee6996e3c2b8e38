/*
 * Crossfades between the stages for on and for off, and clears a set of stages when its turn
 * starts.
 */
#include "effects/circuit/SwitchedStages.h"

#include <utility>

void SwitchedStages::run(CircuitSignal& signal) noexcept {
    const std::span<float> now = signal.now, block = signal.block;
    m_isOn.process(now, [&](bool isOn, Start& start, std::span<float> sound) noexcept {
        Stages& stages = stagesWhen(isOn);
        if (!std::exchange(start.isOver, true)) {
            for (CircuitStage* stage : stages) stage->clear();
        }
        signal.now = sound;
        // A block that starts at the same data as now has to follow it.
        signal.block = now.data() == block.data() ? sound : block;
        for (CircuitStage* stage : stages) stage->run(signal);
    });
    signal.now = now;
    signal.block = block;
}
