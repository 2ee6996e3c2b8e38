#pragma once

#include <array>

#include "effects/frame/FxCommon.h"

/// Stands in for stages that no longer exist: the sound passes, and their values are kept, so that
/// a model or preset that names them loses nothing when it is saved again.
class fxDummy final : public FxCommon {
public:
    void setParameter(int32_t index, float value) override;
    float getParameter(int32_t index) override { return has(index) ? m_values[index] : 0.0f; }
    int32_t getParameterCount() override { return static_cast<int32_t>(m_values.size()); }
    using FxCommon::process;
    void process(const ProcessParam& param) override;

private:
    bool has(int32_t index) const noexcept { return index >= 0 && index < 64; }

    std::array<float, 64> m_values = {};
};
