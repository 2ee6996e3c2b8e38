#pragma once

#include "effects/builder/BuilderFx.h"
#include "effects/frame/DecoratorFx.h"

/// Bass, middle and treble of an amplifier, or up to four bands: all controls that any type has.
extern const BuilderDesign olvexTonestack;

/// Shows only the controls that the chosen type has, numbered in a row.
class olvexTonestackReorderParameter final : public DSPLib::DecoratorFx {
public:
    olvexTonestackReorderParameter();

    void prepareParameter(int32_t, float) override {}  // nothing takes long
    void setParameter(int32_t index, float value) override;
    float getParameter(int32_t index) override;
    std::wstring getParameterText(int32_t index) override;
    std::wstring getParameterText(int32_t index, float value) override;
    int32_t getParameterCount() override;
    std::span<const ParamRow> parameterRows() const override;

private:
    /// -1: the type has no such control.
    int32_t inner(int32_t index) const noexcept;

    int m_layout = 0;
};
