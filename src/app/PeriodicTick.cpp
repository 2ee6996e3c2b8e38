#include "app/PeriodicTick.h"

#include <cmath>

#include "app/desktop/processCpuUsagePercent.h"
#include "app/meter.h"

namespace {
constexpr int kTicksPerSecond = 10;
}

std::optional<int> CpuOverload::count(float percent) {
    m_count = percent > 80.0f ? m_count + 1 : 0;
    if (m_count < 4) return {};
    return m_count;
}

void PeriodicTick::updateCpuUsage() {
    m_engine.poll();
    m_meterPosition = dbToMeterPosition(m_engine.mainModel().renderBlock.outputMaxVolumeInDB());
    const float percent = processCpuUsagePercent();
    m_sumOfPercent += std::max(percent, 0.0f);
    if (const auto count = m_overload.count(percent)) {
        Json::Value info;
        info["count"] = *count;
        postNotification({kCpuOverload, "", info});
    }
    if (++m_ticks % kTicksPerSecond == 0) updateFigures();
    changed.call();
}

/// Once a second: figures that change faster can't be read. One that trembles by 1 % stays, so that
/// a still window isn't drawn again.
void PeriodicTick::updateFigures() {
    const auto percent = static_cast<int>(std::lround(m_sumOfPercent / kTicksPerSecond));
    if (std::abs(percent - m_cpuPercent) > 1) m_cpuPercent = percent;
    m_sumOfPercent = 0.0f;
    m_longestRenderMs = 1000.0 * m_engine.mainModel().renderBlock.takeLongestRenderSeconds();
}
