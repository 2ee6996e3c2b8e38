#pragma once

#include <optional>

#include "audio/AudioEngine.h"
#include "core/events/Observers.h"

/// Posted while the processor is too busy, 10 times a second: "count", from 4 on.
inline constexpr char kCpuOverload[] = "QK.CpuOverload";

/// Notices when the load stays high.
class CpuOverload {
public:
    /// How often in a row it was above 80 %, from the fourth time on.
    std::optional<int> count(float percent);

private:
    int m_count = 0;
};

/// Looks after the sound every tenth of a second, and reads what the top bar shows of it.
class PeriodicTick {
public:
    explicit PeriodicTick(AudioEngine& engine) : m_engine(engine) {}
    void updateCpuUsage();

    /// Of the output, 0 to 1.
    float meterPosition() const { return m_meterPosition; }
    /// Over the last second; 100 is one core.
    int cpuPercent() const { return m_cpuPercent; }
    /// The longest that a block of sound took to calculate within the last second.
    double longestRenderMs() const { return m_longestRenderMs; }

    Observers<> changed;

private:
    void updateFigures();

    AudioEngine& m_engine;
    CpuOverload m_overload;
    int m_ticks = 0;
    float m_sumOfPercent = 0.0f;
    float m_meterPosition = 0.0f;
    int m_cpuPercent = 0;
    double m_longestRenderMs = 0.0;
};
