#include "effects/builder/cabinets/olvexAmp2CabSim.h"

#include <algorithm>
#include <vector>

#include "dsp/cabinets/cabinets.h"

namespace {

// What makes an open cabinet of a closed one, and the other way round.
constexpr FilterRow kClosed[] = {{biquad::peaking, 6.0f, 100.0f, 2.5f},
                                 {biquad::highShelf, -4.0f, 4000.0f, 4.0f}};
constexpr FilterRow kOpened[] = {{biquad::peaking, -6.0f, 100.0f, 2.5f},
                                 {biquad::highShelf, 1.0f, 4000.0f, 4.0f}};

}  // namespace

void olvexAmp2CabSim::prepare(const ListedCabinet& cabinet, std::size_t mostTaps) {
    const std::span<const float> whole = cabinetResponse(cabinet.bank, cabinet.entry);
    std::vector<float> taps;
    for (const float tap : whole.first(std::min(mostTaps, whole.size()))) {
        taps.push_back(0.2f * tap);  // the responses are 14 dB hot
    }
    m_response.prepare(taps);
}

void olvexAmp2CabSim::loadCabinet(const ListedCabinet& cabinet) noexcept {
    m_cabinet = &cabinet;
    m_response.apply();
    if (cabinet.bank == kFilterBank) m_filters.set(cabinet.entry);
    turnBack();
}

void olvexAmp2CabSim::setBackType(bool isClosed) noexcept {
    m_isClosed = isClosed;
    turnBack();
}

void olvexAmp2CabSim::turnBack() noexcept {
    const bool isClosed = m_isClosed.value_or(m_cabinet->closedBack);
    const std::span<const FilterRow> turned = isClosed ? kClosed : kOpened;
    m_back.choose(isClosed == m_cabinet->closedBack ? turned.first(0) : turned);
}

const wchar_t* olvexAmp2CabSim::getName() const noexcept {
    return m_cabinet->bank == kFilterBank ? FilterCabinet::nameOf(m_cabinet->entry) : L"noname";
}

void olvexAmp2CabSim::process(std::span<float> block) noexcept {
    m_response.process(block);
    // The filters stay until a response has taken over.
    if (m_cabinet->bank != kFilterBank && !m_response.isChanging()) m_filters.setNone();
    m_filters.process(block);
    m_back.process(block);
}
