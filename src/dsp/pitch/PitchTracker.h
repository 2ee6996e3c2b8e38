#pragma once

#include <array>
#include <cstdint>

#include "dsp/pitch/PeriodFinder.h"

/// The listening side of the pitch engine by itself: tells which note was struck last, in tune, and
/// makes no sound. It keeps a note while it fades or is bent slowly.
class PitchTracker {
public:
    /// Forgets the sound, but not the note.
    void reset() noexcept;
    /// From 0 to 1.
    void setSensitivity(float value) noexcept { m_threshold = (1.0f - value) * 3.0f + 0.5f; }

    void process(const float* in, int32_t frames) noexcept;
    /// 0 until the first note.
    float getTrackedFrequency() const noexcept { return m_trackedHz; }

private:
    static constexpr int32_t kHop = 128;
    static constexpr int kNone = -1;
    using Bins = std::array<float, PeriodFinder::kFrame / 2>;

    void hop() noexcept;
    /// The last note that three hops in a row agreed on.
    int trackPitch(const std::optional<PeriodFinder::Note>& heard) noexcept;

    PeriodFinder m_finder;
    std::array<float, kHop> m_waiting;
    int32_t m_waitingCount = 0;
    Bins m_before = {};
    float m_threshold = 2.0f;
    int m_candidate = kNone;
    int m_agreeing = 0;  // hops
    int m_stable = kNone;
    float m_trackedHz = 0.0f;
};
