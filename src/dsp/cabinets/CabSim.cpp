/*
 * Cuts the chosen cabinet's impulse response to a number of taps and builds a new convolver from
 * it.
 */
#include "dsp/cabinets/CabSim.h"

#include <algorithm>
#include <vector>

#include "dsp/cabinets/cabinets.h"
#include "dsp/sampleRate.h"

int CabSim::usualLength(float rateHz) noexcept {
    // 48,000 Hz gives 512 taps; 22,050 Hz still gives 471.
    return static_cast<int>(471.0f * std::max(1.0f, rateHz / 44100.0f));
}

void CabSim::setCabinet(int index) {
    // Must be stored first: setLength looks the response up by it.
    m_index = index;
    setLength(usualLength(g_sampleRate));
}

void CabSim::setLength(int taps) {
    std::vector<float> response;
    if (m_index != 0) {
        const std::span<const float> whole = classicCabinetResponse(m_index);
        response.assign(whole.begin(), whole.begin() + std::min<std::size_t>(taps, whole.size()));
    }
    m_convolver = Convolver(response);
}
