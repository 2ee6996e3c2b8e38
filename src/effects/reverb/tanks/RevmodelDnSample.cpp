/*
 * Mixes two channels to their middle, plays it through a single network with the left side's
 * delays and copies the result to both outputs.
 */
#include "effects/reverb/tanks/RevmodelDnSample.h"

#include <cmath>
#include <numbers>

RevmodelDnSample::RevmodelDnSample() {
    setRate(m_rateHz);
    setRoomSize(0.5f);
    m_network.setDamp(0.5f);
}

void RevmodelDnSample::setRate(int32_t rateHz) {
    if (rateHz < kLowestRate || rateHz > kHighestRate) return;
    m_rateHz = rateHz;
    m_network.tune(ReverbNetwork::Left, rateHz);
}

void RevmodelDnSample::setDamp(float hz) noexcept {
    const float turns = hz / static_cast<float>(m_rateHz);
    // A higher frequency damps less: at 22050 Hz, 3000 Hz gives about 0.43.
    m_network.setDamp(std::exp(-2.0f * std::numbers::pi_v<float> * turns));
}

void RevmodelDnSample::processBlock(const float* const* in, float* const* out, int32_t,
                                    int32_t frames) noexcept {
    // The first output doubles as the work buffer.
    for (int32_t i = 0; i < frames; ++i) out[0][i] = 0.5f * (in[0][i] + in[1][i]);
    m_network.process(out[0], out[0], frames, m_wet);
    if (out[1] != out[0]) std::copy_n(out[0], frames, out[1]);
}
