#pragma once

#include "core/text/formatWide.h"
#include "effects/frame/TableFx.h"

/// Amplifiers answer with the names of their parameters, where other effects count them.
class AmpFx : public TableFx {
public:
    std::wstring getParameterName(int32_t index) final {
        return fromUtf8(has(index) ? parameterRows()[index].name : "Knob");
    }

protected:
    using TableFx::TableFx;
};
