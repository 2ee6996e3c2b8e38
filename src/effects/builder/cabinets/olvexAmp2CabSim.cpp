#include "effects/builder/cabinets/olvexAmp2CabSim.h"

#include <algorithm>
#include <vector>

#include "dsp/cabinets/cabinets.h"

void olvexAmp2CabSim::prepare(const ListedCabinet& cabinet, std::size_t mostTaps) {
    const std::span<const float> whole = cabinetResponse(cabinet.bank, cabinet.entry);
    std::vector<float> taps;
    for (const float tap : whole.first(std::min(mostTaps, whole.size()))) {
        taps.push_back(0.2f * tap);  // the responses are 14 dB hot
    }
    m_response.prepare(taps);
}

void olvexAmp2CabSim::apply(const ListedCabinet& cabinet) noexcept {
    m_cabinet = &cabinet;
    m_response.apply();
    if (cabinet.bank == kFilterBank) m_filters.set(cabinet.entry);
}

void olvexAmp2CabSim::process(std::span<float> block) noexcept {
    m_response.process(block);
    // The filters stay until a response has taken over.
    if (m_cabinet->bank != kFilterBank && !m_response.isChanging()) m_filters.setNone();
    m_filters.process(block);
}
