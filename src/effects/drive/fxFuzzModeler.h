#pragma once

#include "effects/circuit/CircuitFx.h"

/// Five fuzz circuits to choose from, an octave before or behind them, and an equaliser.
class fxFuzzModeler final : public CircuitFx {
public:
    fxFuzzModeler();

    using CircuitFx::getParameterText;
    std::wstring getParameterText(int32_t index) override;
};
