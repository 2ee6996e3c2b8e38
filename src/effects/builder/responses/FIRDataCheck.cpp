/*
 * Takes exactly 2048 floats, reshapes them while they wait and then swaps them in. setBinaryData
 * prepares the data itself if nothing is waiting; its false can mean refused or taken over
 * unchanged.
 */
#include "effects/builder/responses/FIRDataCheck.h"

#include "dsp/fir/firDesign.h"
#include "effects/builder/rows.h"

namespace {

constexpr ParamRow kRows[] = {spareRow(0.0f)};
constexpr int32_t kBytes = 2048 * sizeof(float);

}  // namespace

FIRDataCheck::FIRDataCheck() : TableFx(kRows) {}

void FIRDataCheck::prepareBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (dataId != 0 || size != kBytes || !m_taps.prepare(data, size)) return;
    // Reshapes the waiting taps, so those in use stay as they are.
    m_wasLate = lateEnergyToMinimumPhase(m_taps.next());
}

bool FIRDataCheck::setBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (dataId != 0 || size != kBytes) return false;
    if (!m_taps.isReady()) prepareBinaryData(dataId, data, size);
    if (!m_taps.isReady()) return false;
    m_taps.apply();
    return m_wasLate;
}
