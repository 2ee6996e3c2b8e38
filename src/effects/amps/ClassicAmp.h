/*
 * Joins an amplifier's controls to the Circuit that makes its sound: turned knobs, rate changes
 * and blocks are all passed on, with the current values where the circuit needs them.
 */
#pragma once

#include "effects/amps/AmpDesign.h"
#include "effects/amps/AmpFx.h"
#include "effects/circuit/Circuit.h"

/// An amplifier, built from its description.
class ClassicAmp : public AmpFx {
public:
    explicit ClassicAmp(const AmpDesign& design)
        : AmpFx(design.controls),
          m_design(design),
          m_circuit(design, {design.cabinet, design.makeUp(), design.gain}) {
        onSampleRateChanged();
        setDefaults();
    }
    const AmpDesign& design() const noexcept { return m_design; }
    void onSampleRateChanged() override { m_circuit.onSampleRateChanged(values()); }

private:
    void apply(int param, float) override { m_circuit.turn(param, values()); }
    void run(std::span<float> block) noexcept override { m_circuit.run(block); }

    // Held by reference, so the design has to outlive the amplifier.
    const AmpDesign& m_design;
    Circuit m_circuit;
};
