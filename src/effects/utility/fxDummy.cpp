#include "effects/utility/fxDummy.h"

#include <cmath>

void fxDummy::setParameter(int32_t index, float value) {
    if (has(index) && std::isfinite(value)) m_values[index] = value;
}

void fxDummy::process(const ProcessParam& param) {
    for (int32_t c = 0; c < param.iChannels; ++c) {
        if (param.ppInputs[c] == param.ppOutputs[c]) continue;
        std::copy_n(param.ppInputs[c], param.iFrames, param.ppOutputs[c]);
    }
}
