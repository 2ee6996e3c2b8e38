#pragma once

#include <array>

#include "core/threads/LatestValue.h"
#include "practice/tuner/NoteTable.h"
#include "practice/tuner/PitchSpectrum.h"

/// What a tuner shows.
struct TunerReading {
    float hz = 0.0f;  // 0: nothing was heard yet
    float cents = 0.0f;
    int32_t note = 0;  // into kNoteNames
    int32_t octave = 1;
    bool isPitch = false;  // without one, the rest is that of the last note
};

/// Hears which note is played, 20 times a second.
class Tuner {
public:
    /// Before the first block. Not while one is processed.
    void SetSampleRate(float hz);

    // Main thread, at any time. What isn't possible is ignored.
    void SetReferenceFrequency(float a4Hz);
    void SetTemperament(int code);
    void SetTransposition(int semitones);  // -6 to 6
    void SetThresholds(const PitchSpectrum::Thresholds& all) { m_thresholds.set(all); }

    // Audio thread.
    /// True when there is a new reading.
    bool Process(std::span<const float> samples) noexcept;
    const TunerReading& reading() const noexcept { return m_reading; }
    /// The RMS of the samples that the last reading added.
    float level() const noexcept { return m_strength.level; }
    /// A new note began in them.
    bool wasStruck() const noexcept { return m_wasStruck; }
    /// As if nothing had been heard yet.
    void Forget() noexcept;

private:
    struct Strength {
        float level = 0.0f;
        float edge = 0.0f;  // of the highs, which a pick brings back

        bool isStruckAfter(const Strength& before) const noexcept {
            return level > 1.4f * before.level + 0.0005f || edge > 1.4f * before.edge + 0.00005f;
        }
    };
    static Strength strengthOf(std::span<const float> hop) noexcept;

    void analyse() noexcept;
    float choosePeak() const noexcept;
    float octaveBelow(float hz) const noexcept;
    float overHum(float hz) const noexcept;
    bool isSlip(float hz) noexcept;

    // The main thread's.
    float m_a4Hz = 440.0f;
    Temperament m_temperament = Temperament::Equal;
    int m_transposition = 0;
    void changeTable() { m_table.set(NoteTable(m_a4Hz, m_temperament, m_transposition)); }

    LatestValue<NoteTable> m_table;
    LatestValue<PitchSpectrum::Thresholds> m_thresholds;

    // The audio thread's.
    PitchSpectrum m_spectrum;
    AutoBuffer m_hop;
    int m_filled = 0;
    Strength m_strength;
    bool m_wasStruck = false;
    int m_heldFor = 0;  // readings of the same note
    int m_slips = 0;
    TunerReading m_reading;
};
