/*
 * Leads through an analysis position by position, with the analyzer judging the plucks while the
 * accumulator gathers the spectrum of the same sound. A completed position is stored and marked in
 * m_played, and a rejected one is listened to again from its first pluck. Once no position is
 * missing, the merger takes over and record spends its next calls on that work alone.
 */
#include "effects/pitch/guitar/GuidedAnalysis.h"

#include <bit>

GuidedAnalysis::GuidedAnalysis(const AnalysisPlan& plan)
    : m_plan(plan), m_spectra(static_cast<std::size_t>(plan.positions)) {}

void GuidedAnalysis::onSampleRateChanged() {
    m_analyzer.onSampleRateChanged();
    m_analyzer.reset();
    m_accumulator.setSampleRate(g_sampleRate);
    m_accumulator.reset();
}

void GuidedAnalysis::listenAnew(bool checksInput) noexcept {
    m_analyzer.reset();
    m_analyzer.setInputCheckMode(checksInput);
    m_accumulator.reset();
    m_waitedSeconds = 0.0;
}

void GuidedAnalysis::beginCheck() noexcept {
    beginAt(0);
    // Comes after beginAt, which switches the analyzer's check mode off.
    listenAnew(true);
    m_check = {};
    m_level = {};
}

void GuidedAnalysis::checkInput(std::span<const float> sound) noexcept {
    if (!m_plan.checksInput) return;
    m_analyzer.analyze(sound);
    m_level = m_analyzer.getLevelClass();
    // A rejected analyzer ignores all further sound, so without this the level would stand still
    // for the rest of the check.
    if (m_analyzer.getState() == GuitarSignalAnalyzer::Rejected) m_analyzer.reset();
    m_check.add(m_level, static_cast<float>(sound.size()) / g_sampleRate);
}

void GuidedAnalysis::beginAt(int position) noexcept {
    if (position < 0 || position >= m_plan.positions) return;
    m_position = position;
    // Keeps the positions before this one: for position 2 the mask is binary 11.
    m_played &= (1u << position) - 1;
    m_merger.cancel();
    m_warning = {};
    m_waitedTooLong = false;
    listenAnew(false);
}

bool GuidedAnalysis::record(std::span<const float> sound, GuitarSpectrum& result) noexcept {
    constexpr double kLongWaitSeconds = 30.0;
    if (m_merger.isAtWork()) {
        if (!m_merger.advance(m_spectra, result)) return false;
        m_position = 1;  // what clients read after the end
        return true;
    }
    m_accumulator.addSamples(sound);
    m_analyzer.analyze(sound);
    const double seconds = static_cast<double>(sound.size()) / g_sampleRate;
    // Only the wait for a position's first pluck counts; from that pluck on the time stays at 0.
    m_waitedSeconds = plucks() == 0 ? m_waitedSeconds + seconds : 0.0;
    if (m_waitedSeconds > kLongWaitSeconds) m_waitedTooLong = true;

    // Completing resets the analyzer, so that the test for a rejection below then finds it idle.
    if (m_analyzer.getState() == GuitarSignalAnalyzer::Done) completePosition();
    if (m_analyzer.getState() == GuitarSignalAnalyzer::Rejected) {
        m_warning = m_analyzer.takeReason();
        listenAnew(false);
    }
    return false;
}

void GuidedAnalysis::completePosition() noexcept {
    // Must be copied before listenAnew, which empties the accumulator.
    m_spectra[static_cast<std::size_t>(m_position)] = m_accumulator.peakSpectrum();
    m_played |= 1u << m_position;
    listenAnew(false);
    // After the last position come those that were skipped.
    const int missing = std::countr_one(m_played);
    if (missing == m_plan.positions) return m_merger.begin();
    // With four positions and a start at 2, positions 2 and 3 give binary 1100. The highest is
    // then taken, so the lowest gap, 0, comes next, and after it 1.
    const auto last = static_cast<int>(std::bit_width(m_played));
    m_position = last < m_plan.positions ? m_position + 1 : missing;
}
