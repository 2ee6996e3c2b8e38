#pragma once

#include <span>

#include "dsp/math/gain.h"
#include "dsp/sampleRate.h"

/// The highest level of every 50 ms, for the eye.
class PeakMeter {
public:
    void process(std::span<const float> sound) noexcept {
        for (const float sample : sound) {
            if (static_cast<float>(m_frames) >= 0.05f * g_sampleRate) {
                m_db = gainToDb(m_peak);
                m_peak = 0.0f;
                m_frames = 0;
                continue;
            }
            m_peak = std::max(m_peak, std::abs(sample));
            ++m_frames;
        }
    }
    float db() const noexcept { return m_db; }

private:
    int32_t m_frames = 0;
    float m_peak = 0.0f;
    float m_db = 0.0f;
};
