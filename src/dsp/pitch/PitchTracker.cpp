/*
 * Cuts the input into hops of 128 samples, whatever the block size, and searches each full hop for
 * a period. The result is first settled to a note over several hops. That note reaches the
 * reported frequency only on a loud, clear hop whose spectrum has just grown, so a slow bend
 * settles anew without being reported.
 */
#include "dsp/pitch/PitchTracker.h"

#include <algorithm>

#include "dsp/pitch/notes.h"
#include "dsp/pitch/spectralFlux.h"

void PitchTracker::reset() noexcept {
    m_finder.clear();
    m_waitingCount = m_agreeing = 0;
    m_before = {};
}

void PitchTracker::process(const float* in, int32_t frames) noexcept {
    for (int32_t done = 0, size; done < frames; done += size) {
        size = std::min(kHop - m_waitingCount, frames - done);
        std::copy_n(in + done, size, m_waiting.begin() + m_waitingCount);
        m_waitingCount = (m_waitingCount + size) % kHop;
        if (m_waitingCount == 0) hop();
    }
}

void PitchTracker::hop() noexcept {
    constexpr float kLeastFlux = 8.0f, kLeastClarity = 0.7f;
    constexpr int kLowBins = 256;
    Bins magnitudes;
    m_finder.hear(m_waiting);
    const auto heard = m_finder.find(magnitudes);
    const int note = trackPitch(heard);
    const bool isLoud = std::any_of(magnitudes.begin(), magnitudes.begin() + kLowBins,
                                    [&](float magnitude) { return magnitude > m_threshold; });
    const bool isClear = heard && heard->clarity > kLeastClarity;
    if (note != kNone && isLoud && isClear && spectralFlux(magnitudes, m_before) > kLeastFlux) {
        m_trackedHz = notes::frequencyOf(note);
    }
    // Only after the flux, which compares with the hop before.
    m_before = magnitudes;
}

int PitchTracker::trackPitch(const std::optional<PeriodFinder::Note>& heard) noexcept {
    constexpr int kHopsToAgree = 3;
    int candidate = m_stable;
    if (heard) {
        const int nearest = notes::nearestTo(heard->hz);
        // nearestTo clamps to the range of notes, so a pitch well outside fails here: 50 Hz lies
        // at -3.65, its nearest is 0, and the settled note stays the candidate.
        if (std::abs(notes::positionOf(heard->hz) - static_cast<float>(nearest)) <= 0.5f) {
            candidate = nearest;
        }
    }
    m_agreeing = candidate == m_candidate ? std::min(m_agreeing + 1, kHopsToAgree) : 1;
    m_candidate = candidate;
    if (m_agreeing == kHopsToAgree) m_stable = candidate;
    return m_stable;
}
