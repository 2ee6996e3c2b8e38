/*
 * Connects a table of controls to one Circuit, which does all the work on the sound. Changes of
 * rate and turned controls reach it together with the values of all controls.
 */
#pragma once

#include "effects/circuit/Circuit.h"
#include "effects/frame/TableFx.h"

/// An effect that is nothing but a circuit: most pedals, and equalisers.
class CircuitFx : public TableFx {
public:
    explicit CircuitFx(const CircuitDesign& design)
        : TableFx(design.controls), m_design(design), m_circuit(design) {
        // Stages are prepared for the rate before the defaults are set.
        onSampleRateChanged();
        setDefaults();
    }
    const CircuitDesign& design() const noexcept { return m_design; }
    void onSampleRateChanged() override { m_circuit.onSampleRateChanged(values()); }
    void reset() override { m_circuit.clear(); }

protected:
    void apply(int param, float) override { m_circuit.turn(param, values()); }
    Circuit& circuit() noexcept { return m_circuit; }

private:
    void run(std::span<float> block) noexcept final { m_circuit.run(block); }

    // Only a reference, so the design must outlive the effect.
    const CircuitDesign& m_design;
    Circuit m_circuit;
};
