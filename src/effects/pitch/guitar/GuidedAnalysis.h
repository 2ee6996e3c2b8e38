#pragma once

#include <utility>
#include <vector>

#include "effects/pitch/guitar/InputCheck.h"
#include "effects/pitch/guitar/SpectrumMerger.h"

/// How much the player is asked to do.
struct AnalysisPlan {
    int positions;  // every second fret, from the open strings on
    bool checksInput;
};
inline constexpr AnalysisPlan kThoroughAnalysis{7, true};
inline constexpr AnalysisPlan kQuickAnalysis{4, false};

/// Learns the spectrum of the player's guitar: first the level is checked, then the six strings are
/// plucked at one position after the other.
class GuidedAnalysis {
public:
    /// The most frames that checkInput and record take.
    static constexpr std::size_t kMostFrames = 64;

    explicit GuidedAnalysis(const AnalysisPlan& plan);
    /// Main thread.
    void onSampleRateChanged();

    void beginCheck() noexcept;
    void checkInput(std::span<const float> sound) noexcept;
    bool isCheckPassed() const noexcept { return !m_plan.checksInput || m_check.isPassed(); }
    GuitarSignalAnalyzer::LevelClass level() const noexcept { return m_level; }

    /// This position and all after it are to be played again. One that there isn't is ignored.
    void beginAt(int position) noexcept;
    /// True once all positions have been played, and `result` has been written.
    bool record(std::span<const float> sound, GuitarSpectrum& result) noexcept;
    int position() const noexcept { return m_position; }
    int plucks() const noexcept { return m_analyzer.getOnsetCount(); }
    // News, each told once.
    GuitarSignalAnalyzer::Reason takeWarning() noexcept { return std::exchange(m_warning, {}); }
    bool takeLongWait() noexcept { return std::exchange(m_waitedTooLong, false); }

private:
    void listenAnew(bool checksInput) noexcept;
    void completePosition() noexcept;

    AnalysisPlan m_plan;
    GuitarSignalAnalyzer m_analyzer;
    GuitarSpectrumAccumulator m_accumulator;
    InputCheck m_check;
    GuitarSignalAnalyzer::LevelClass m_level = {};

    std::vector<GuitarSpectrum> m_spectra;
    unsigned m_played = 0;  // a bit for each position
    int m_position = 0;
    SpectrumMerger m_merger;
    GuitarSignalAnalyzer::Reason m_warning = {};
    double m_waitedSeconds = 0.0;
    bool m_waitedTooLong = false;
};
