/*
 * Cuts the incoming samples into hops and turns each full hop into a reading of the note that
 * sounds. Process fills m_hop; analyse measures its strength, moves the spectrum on and passes the
 * peak that won the vote through the checks for a lower octave, hum and slips before the note
 * table names it. A hop that begins a new note restarts the spectrum and leaves the last reading
 * as it is. SetSampleRate has to come first, as it gives m_hop its size: with no room there, the
 * loop in Process would never end.
 */
#include "practice/tuner/Tuner.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace {

constexpr float kLowestHz = 20.0f;
constexpr float kHighestHz = 1800.0f;

float semitones(float fromHz, float toHz) { return 12.0f * std::log2(toHz / fromHz); }

bool isNear(float hz, float otherHz) { return std::abs(semitones(hz, otherHz)) < 0.25f; }

/// A harmonic of 50 or 60 Hz, which the mains keep to within 0.4 %.
bool isOfMains(float hz) {
    // The distance to the nearest multiple: 100.3 Hz is 0.3 from 100 and may be 0.4 off, so it
    // counts; 110 Hz is 10 away from both 100 and 120.
    return std::abs(std::remainder(hz, 50.0f)) < 0.004f * hz ||
           std::abs(std::remainder(hz, 60.0f)) < 0.004f * hz;
}

/// From C, 0 to 11.
std::size_t pitchClass(float hz) {
    // A4 is note 57, nine above a C. 82.4 Hz lies 29 semitones below it: note 28, class 4, an E.
    const int note = static_cast<int>(std::lround(semitones(440.0f, hz))) + 57;
    // % keeps the sign, so a note below 0 needs the second step: -1 becomes 11.
    return static_cast<std::size_t>((note % 12 + 12) % 12);
}

float rms(float sumOfSquares, std::size_t count) {
    return std::sqrt(sumOfSquares / static_cast<float>(count));
}

}  // namespace

Tuner::Strength Tuner::strengthOf(std::span<const float> hop) noexcept {
    const auto square = [](float x) { return x * x; };
    const float level = std::transform_reduce(hop.begin(), hop.end(), 0.0f, std::plus(), square);
    // Differences between neighbours grow with the frequency, so this sum weighs the highs. The
    // hop must not be empty.
    const float edge =
        std::transform_reduce(hop.begin() + 1, hop.end(), hop.begin(), 0.0f, std::plus(),
                              [&](float a, float b) { return square(a - b); });
    return {rms(level, hop.size()), rms(edge, hop.size())};
}

void Tuner::SetSampleRate(float hz) {
    m_spectrum.setup(hz);
    m_hop.resize(m_spectrum.hop());
    m_filled = 0;
}

void Tuner::SetReferenceFrequency(float a4Hz) {
    m_a4Hz = a4Hz;
    changeTable();
}

void Tuner::SetTemperament(int code) {
    if (code < 0 || code > static_cast<int>(Temperament::Just)) return;
    m_temperament = static_cast<Temperament>(code);
    changeTable();
}

void Tuner::SetTransposition(int semitones) {
    if (semitones < -6 || semitones > 6) return;
    m_transposition = semitones;
    changeTable();
}

bool Tuner::Process(std::span<const float> samples) noexcept {
    bool isNew = false;
    while (!samples.empty()) {
        const std::span<float> room = m_hop.span().subspan(static_cast<std::size_t>(m_filled));
        const std::size_t count = std::min(samples.size(), room.size());
        std::ranges::copy(samples.first(count), room.begin());
        samples = samples.subspan(count);
        m_filled += static_cast<int>(count);
        if (m_filled < m_hop.size) continue;
        m_filled = 0;
        analyse();
        isNew = true;
    }
    return isNew;
}

void Tuner::Forget() noexcept {
    m_spectrum.forget();
    m_filled = m_heldFor = m_slips = 0;
    // Compared with zeros, the next hop counts as struck once its RMS exceeds 0.0005.
    m_strength = {};
    m_reading = {};
}

void Tuner::analyse() noexcept {
    m_spectrum.thresholds = m_thresholds.get();
    const Strength before = std::exchange(m_strength, strengthOf(m_hop.span()));
    m_wasStruck = m_strength.isStruckAfter(before);
    if (m_wasStruck) {
        m_spectrum.forget();
        m_spectrum.analyse(m_hop.span());  // the next frame compares its phases with these
        m_heldFor = 0;
        return;
    }
    m_spectrum.analyse(m_hop.span());
    // choosePeak reads the first peak unasked, hence the test for none; 0 Hz then fails the range
    // below.
    const float hz =
        m_spectrum.peaks().empty() ? 0.0f : m_spectrum.refine(overHum(octaveBelow(choosePeak())));
    // Set before isSlip is asked: a slip keeps the old note on show, and still as a pitch.
    m_reading.isPitch = hz >= kLowestHz && hz <= kHighestHz;
    if (!m_reading.isPitch) {
        m_heldFor = 0;
    } else if (m_strength.level > before.level + 0.0005f || !isSlip(hz)) {
        // A level that rose by more than 0.0005 gets here without asking isSlip, whose counts then
        // stand still.
        const NoteTable::Reading note = m_table.get().noteAt(hz);
        m_reading = {hz, note.cents, note.name, note.octave, true};
    }
}

/// Each peak votes for its note, and so do its harmonics.
float Tuner::choosePeak() const noexcept {
    const auto peaks = m_spectrum.peaks();
    if (peaks.size() < 3) return peaks[0].hz;
    std::array<float, 12> votes{};
    for (std::size_t i = 0; i < peaks.size(); ++i) {
        float& vote = votes[pitchClass(peaks[i].hz)];
        vote += peaks[i].magnitude;
        for (const SpectralPeak& above : peaks.subspan(i + 1)) {
            // The multiple nearest to the higher peak. Of 110, 220 and 331 Hz, the last is close
            // to 3 * 110 and so votes for A, though it also votes for its own class, E.
            const float harmonic = std::round(above.hz / peaks[i].hz) * peaks[i].hz;
            if (isNear(harmonic, above.hz)) vote += above.magnitude;
        }
    }
    const auto winner = static_cast<std::size_t>(std::ranges::max_element(votes) - votes.begin());
    // Peaks run from low to high, so this finds the lowest of the winning class.
    const auto chosen = std::ranges::find(
        peaks, winner, [](const SpectralPeak& peak) { return pitchClass(peak.hz); });
    return chosen == peaks.end() || chosen->hz > 340.0f ? peaks[0].hz : chosen->hz;
}

/// Pickups near the bridge hear little of a fundamental. Its third harmonic gives it away.
float Tuner::octaveBelow(float hz) const noexcept {
    // 1.5 times this is three times the octave below: with 164.8 Hz chosen, a peak at 247.2 Hz
    // hints at 82.4 Hz.
    const bool hasThird = std::ranges::any_of(
        m_spectrum.peaks(), [=](const SpectralPeak& peak) { return isNear(1.5f * hz, peak.hz); });
    if (!hasThird) return hz;
    const SpectralPeak below = m_spectrum.peakNear(0.5f * hz);
    const bool isHeard =
        below.magnitude > 0.01f * m_spectrum.loudest() && isNear(0.5f * hz, below.hz);
    return isHeard ? below.hz : hz;
}

/// The note that still rings, if the hum around it is louder by now.
float Tuner::overHum(float hz) const noexcept {
    if (m_heldFor <= 3 || !isOfMains(hz)) return hz;
    const auto peaks = m_spectrum.peaks();
    // Returns the peak as it is now, not the stored frequency, so that a string being tuned is
    // still followed.
    const auto held = std::ranges::find_if(
        peaks, [this](const SpectralPeak& peak) { return isNear(peak.hz, m_reading.hz); });
    return held == peaks.end() ? hz : held->hz;
}

/// While a note rings, a reading or two far away from it mean nothing.
bool Tuner::isSlip(float hz) noexcept {
    const bool isSame = m_heldFor > 0 && std::abs(semitones(m_reading.hz, hz)) < 1.5f;
    // After more than three readings of one note, two strays are dropped; the third in a row is
    // taken as a new note.
    if (!isSame && m_heldFor > 3 && ++m_slips <= 2) return true;
    m_heldFor = isSame ? m_heldFor + 1 : 1;
    m_slips = 0;
    return false;
}
