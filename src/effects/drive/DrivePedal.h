/*
 * Turns a CircuitDesign into a playable effect: TableFx holds the control values, and the Circuit
 * processes the sound.
 */
#pragma once

#include "dsp/TableFx.h"
#include "effects/circuit/Circuit.h"

/// A drive pedal, built from the description of its circuit.
class DrivePedal final : public TableFx {
public:
    explicit DrivePedal(const CircuitDesign& design) : TableFx(design.controls), m_circuit(design) {
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override { m_circuit.onSampleRateChanged(values()); }

private:
    // Passes all the values along, since one stage can depend on several controls.
    void apply(int param, float) override { m_circuit.turn(param, values()); }
    void run(std::span<float> block) noexcept override { m_circuit.run(block); }

    Circuit m_circuit;
};
