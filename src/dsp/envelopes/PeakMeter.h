#pragma once

#include <span>

#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "dsp/sampleRate.h"

/// A peak meter for a panel: it holds the highest level of every 50 ms. Silence reads -100 dB.
class PeakMeter {
public:
    /// Reads `startDb` at first; after each window it goes `share` of the way to the new level.
    explicit PeakMeter(float startDb, float share = 1.0f) noexcept
        : m_db(startDb), m_share(share) {}
    PeakMeter() = default;

    /// The sample that closes a window isn't measured.
    static std::size_t windowFrames() noexcept {
        return static_cast<std::size_t>(std::ceil(0.05f * g_sampleRate));
    }

    void process(std::span<const float> sound) noexcept {
        const std::size_t window = windowFrames();
        while (!sound.empty()) {
            const bool closes = m_frames >= window;
            const auto part = sound.first(closes ? 1 : std::min(window - m_frames, sound.size()));
            closes ? closeWindow() : measure(part);
            sound = sound.subspan(part.size());
        }
    }
    float db() const noexcept { return m_db; }
    /// The linear peak of the last whole window.
    float peak() const noexcept { return m_lastPeak; }

private:
    void measure(std::span<const float> part) noexcept {
        m_peak = std::max(m_peak, peakOf(part));
        m_frames += part.size();
    }
    void closeWindow() noexcept {
        m_db = std::lerp(m_db, std::clamp(gainToDb(m_peak), -100.0f, 200.0f), m_share);
        m_lastPeak = m_peak;
        m_peak = 0.0f;
        m_frames = 0;
    }

    std::size_t m_frames = 0;
    float m_peak = 0.0f;
    float m_lastPeak = 0.0f;
    float m_db = 0.0f;
    float m_share = 1.0f;
};
