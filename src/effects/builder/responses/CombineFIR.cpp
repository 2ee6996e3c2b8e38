/*
 * Stores two impulse responses and a cabinet choice, and works out a third response from them on
 * demand. process only raises a flag; the next read calculates once and keeps the result until
 * process runs again. New parameters or data alone therefore don't change what is read.
 */
#include "effects/builder/responses/CombineFIR.h"

#include <cstring>
#include <utility>

#include "dsp/cabinets/cabinets.h"
#include "dsp/fir/Convolver.h"
#include "dsp/fir/firDesign.h"
#include "dsp/math/allFinite.h"

namespace {

constexpr std::size_t kCabinetTaps = 471;

/// As long as `sound`, which stays as it is without taps.
std::vector<float> convolved(std::vector<float> sound, std::span<const float> taps) {
    Convolver(taps).process(sound);
    return sound;
}

}  // namespace

void CombineFIR::setParameter(int32_t index, float value) {
    if (index == 0) {
        // A code for which the lookup gives null keeps the earlier cabinet, as behindCabinet reads
        // through this pointer.
        if (const ListedCabinet* const chosen = classicCabinet(value)) m_cabinet = chosen;
    } else if (index == 1) {
        m_combinesTwo = value > 0.5f;
    }
}

bool CombineFIR::setBinaryData(int32_t dataId, const void* data, int32_t count) {
    constexpr int32_t kMost = 1 << 20;
    if (count < 0 || count > kMost || (!data && count > 0)) return false;
    Response taps(static_cast<std::size_t>(count));
    if (count > 0) std::memcpy(taps.data(), data, taps.size() * sizeof(float));
    // Checked before either swap, so refused data leaves the stored responses as they were.
    if (!allFinite(taps)) return false;
    if (dataId == 0) m_first.swap(taps);
    if (dataId == 1) m_second.swap(taps);
    return true;
}

CombineFIR::Response CombineFIR::behindCabinet() const {
    Response taps = m_first;
    // An entry of the filter bank, or no cabinet, skips the convolution but not the phase step
    // below.
    if (m_cabinet->bank != kFilterBank && !isNoCabinet(*m_cabinet)) {
        const auto whole = cabinetResponse(m_cabinet->bank, m_cabinet->entry);
        taps = convolved(std::move(taps), whole.first(std::min(kCabinetTaps, whole.size())));
    }
    lateEnergyToMinimumPhase(taps);
    return taps;
}

const CombineFIR::Response& CombineFIR::result() {
    if (!std::exchange(m_isAsked, false)) return m_result;
    if (!m_combinesTwo) {
        m_result = behindCabinet();
    } else {
        // convolved keeps the length of its first argument, so the longer response goes there: 512
        // and 2048 taps give 2048.
        const bool firstIsShorter = m_first.size() < m_second.size();
        m_result = firstIsShorter ? convolved(m_second, m_first) : convolved(m_first, m_second);
    }
    return m_result;
}

int32_t CombineFIR::getBinaryDataSize(int32_t) { return static_cast<int32_t>(result().size()); }

bool CombineFIR::getBinaryData(int32_t, void* buffer, int32_t count) {
    // Calling result here also brings m_result up to date for the copy. Asking for fewer taps than
    // there are gives the first ones.
    if (!buffer || count < 0 || std::cmp_less(result().size(), count)) return false;
    std::memcpy(buffer, m_result.data(), static_cast<std::size_t>(count) * sizeof(float));
    return true;
}

void CombineFIR::process(const ProcessParam& param) {
    m_isAsked = true;
    processWithBypass(param, [&] {
        for (int32_t c = 0; c < param.iChannels; ++c) {
            if (param.ppInputs[c] == param.ppOutputs[c]) continue;
            std::copy_n(param.ppInputs[c], param.iFrames, param.ppOutputs[c]);
        }
    });
}
