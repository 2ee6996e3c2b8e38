#include "app/PeriodicTick.h"

#include <cmath>

#include "app/meter.h"

void PeriodicTick::updateCpuUsage() {
    m_engine.Poll();
    m_meterPosition = dbToMeterPosition(m_engine.mainModel().renderBlock.outputMaxVolumeInDB());
    if (const auto count = m_overload.count(m_load.percent())) {
        Json::Value info;
        info["count"] = *count;
        postNotification({kCpuOverload, "", info});
    }
    if (m_ticks++ % 10 == 0) updateFigures();
    changed.call();
}

/// Once a second: figures that change faster can't be read.
void PeriodicTick::updateFigures() {
    m_cpuPercent = static_cast<int>(std::lround(m_meanLoad.percent()));
    m_longestRenderMs = 1000.0 * m_engine.mainModel().renderBlock.takeLongestRenderSeconds();
}
