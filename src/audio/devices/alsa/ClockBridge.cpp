/*
 * Carries sound from one card's clock to another's through a queue and a resampler of variable
 * rate. Each period, recorded frames go into the queue, follow compares its fill with a target and
 * adjusts the rate, and give draws one period out. Small errors are corrected by the rate, large
 * ones by startAnew with silence or dropped frames.
 */
#include "audio/devices/alsa/ClockBridge.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double kResamplerSeconds = 0.00045;  // of delay
// USB brings its frames once a millisecond, and not on time.
constexpr double kReserveSeconds = 0.003;
constexpr double kLoopHz = 0.05;
constexpr double kSmoothingHz = 0.5;
constexpr double kGreatestDrift = 0.005;
constexpr int32_t kRoomInPeriods = 16;

}  // namespace

bool ClockBridge::init(int32_t fromHz, int32_t toHz, int32_t frames) {
    m_frames = frames;
    m_ratio = static_cast<double>(toHz) / fromHz;
    m_reserve = kReserveSeconds * toHz;
    const double radiansPerHertz = 2.0 * std::numbers::pi * frames / toHz;
    m_bandwidth = kLoopHz * radiansPerHertz;
    m_smoothing = kSmoothingHz * radiansPerHertz;
    m_period.assign(2 * static_cast<std::size_t>(frames), 0.0f);
    m_recorded.init(static_cast<int32_t>(kRoomInPeriods * frames / m_ratio));
    const double halfLength = std::clamp(kResamplerSeconds * std::min(fromHz, toHz), 8.0, 96.0);
    return m_resampler.setup(m_ratio, 2, static_cast<unsigned>(halfLength)) == 0;
}

void ClockBridge::follow(int32_t late) noexcept {
    const double wanted = m_frames + late + m_reserve;
    const double excess = m_recorded.count() * m_ratio - wanted;
    // Counted in frames that come out. At 48 kHz the reserve is 144: with a period of 256 and late
    // at 0 the target is 400, and below 256 or above 544 the queue is filled up or cut.
    if (std::abs(excess) > m_reserve) return startAnew(static_cast<int32_t>(wanted / m_ratio));
    m_excess += m_smoothing * (excess - m_excess);
    const double step = m_bandwidth * m_excess / m_frames;
    m_drift = std::clamp(m_drift + m_bandwidth * step, -kGreatestDrift, kGreatestDrift);
    // Too much in the queue lowers the ratio, so that a period uses up more input. The drift keeps
    // the lasting part of the correction, and the term with sqrt2 damps the loop.
    m_resampler.set_rratio(1.0 - m_drift - std::numbers::sqrt2 * step);
}

/// At first, and after a card stood still: catching up by the resampler would bend the pitch.
void ClockBridge::startAnew(int32_t wanted) noexcept {
    const int32_t missing = std::min(wanted - m_recorded.count(), m_recorded.room());
    if (missing > 0) {
        std::fill_n(m_recorded.end(), 2 * missing, 0.0f);
        m_recorded.added(missing);
    } else {
        m_recorded.drop(-missing);
    }
    m_excess = 0.0;
}

const float* ClockBridge::give() noexcept {
    m_resampler.inp_count = static_cast<unsigned>(m_recorded.count());
    m_resampler.inp_data = m_recorded.front();
    m_resampler.out_count = static_cast<unsigned>(m_frames);
    m_resampler.out_data = m_period.data();
    m_resampler.process();
    // process leaves in inp_count what it didn't read, and in out_count what it couldn't fill.
    m_recorded.drop(m_recorded.count() - static_cast<int32_t>(m_resampler.inp_count));
    std::fill_n(m_resampler.out_data, 2 * m_resampler.out_count, 0.0f);
    return m_period.data();
}
