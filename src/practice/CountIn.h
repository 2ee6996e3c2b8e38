#pragma once

#include <utility>

#include "practice/CMetronomeImpl.h"

/// The clicks before a recording. A metronome that was off gives exactly four, however late the
/// main thread ends the count-in. Main thread.
class CountIn {
public:
    static constexpr int kBeats = 4;

    explicit CountIn(CMetronomeImpl& metronome) : m_metronome(metronome) {}

    /// The recording begins at this position in the measure.
    void begin(double beat = 0.0) {
        // So many beats earlier, and whole measures later, which changes nothing.
        beat += kBeats * (m_metronome.getBeatsPerMeasure() - 1);
        m_metronome.setBeatPosition(static_cast<float>(beat));
        if (m_metronome.isActive()) return;
        m_hasSwitchedOn = true;
        m_metronome.fallSilentAfter(kBeats);
        m_metronome.activate();
    }
    /// Switches the metronome off, if begin() has switched it on.
    void end() {
        if (std::exchange(m_hasSwitchedOn, false)) m_metronome.deactivate();
    }

private:
    CMetronomeImpl& m_metronome;
    bool m_hasSwitchedOn = false;
};
