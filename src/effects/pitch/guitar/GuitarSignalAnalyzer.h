#pragma once

#include "dsp/filters/FiltBiquad.h"
#include "dsp/fir/Convolver.h"
#include "effects/pitch/guitar/GuitarSpectrumAccumulator.h"

/// Watches the guitar while it is analysed. It finds plucks, where the envelope leaps and the
/// spectrum grows; says whether the level is right; and tells when the six strings of a position
/// have been played, or why they don't count. It works at an eighth of 44.1 kHz.
class GuitarSignalAnalyzer {
public:
    enum State { Idle, Started, Finishing, Done, Rejected };
    enum Reason { NoReason, Muted, Stopped };
    enum LevelClass { NoSignal, TooQuiet, Good, TooLoud };

    GuitarSignalAnalyzer() { reset(); }
    /// Main thread: adopts the current rate.
    void onSampleRateChanged();
    /// Keeps the level class and the mode.
    void reset() noexcept;
    /// In an input check plucks never complete a position.
    void setInputCheckMode(bool on) noexcept { m_checksInput = on; }

    /// At most 64 samples.
    void analyze(std::span<const float> sound) noexcept;

    State getState() const noexcept { return m_run.state; }
    int getOnsetCount() const noexcept { return m_run.onsets; }
    LevelClass getLevelClass() const noexcept { return m_level; }
    /// Of a rejection, once.
    Reason takeReason() noexcept;

private:
    static constexpr int kLookBack = 200;  // samples: 36 ms
    using Bins = std::array<float, 256>;

    /// All that a reset begins anew.
    struct Run {
        State state = Idle;
        Reason reason = NoReason;
        int onsets = 0;
        int framesSinceOnset = 10;
        int toFinish = 0;  // samples
        float envelope = 0.0f, fastEnvelope = 0.0f, peak = 0.0f, background = 0.01f;
        std::array<float, kLookBack> earlier;  // envelopes, a ring
        int at = 0;
        bool hasAttack = false;
        int belowBackground = 0;  // samples
        int sinceClassified = 0;
        Bins before = {};
    };

    void follow(float sample) noexcept;
    void dieAway(Reason reason) noexcept;
    void classify() noexcept;
    void lookForOnset(const Bins& magnitudes) noexcept;

    Convolver m_antiAlias;
    FiltBiquad m_highPass;
    LinearResampler m_resampler;
    HalfOverlapSpectra<256> m_spectra;
    Run m_run;
    LevelClass m_level = NoSignal;
    bool m_checksInput = false;
};
