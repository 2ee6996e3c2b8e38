/*
 * Finds the partials of a sound, with frequencies finer than the bins of its transform. setup()
 * fixes the reduced sample rate and the sizes and has to come before analyse(). Each analyse()
 * appends a hop to the history, transforms the whole history and collects the peaks, whose
 * frequencies come from how far the phases have turned since the previous hop. peakNear() and
 * refine() then answer from the state that the last analyse() left.
 */
#include "practice/tuner/PitchSpectrum.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float kAnalysisHz = 11512.0f;  // about; a whole part of the sample rate
constexpr int kLargestHop = 2048;

constexpr float kTurn = 2.0f * std::numbers::pi_v<float>;

void clear(AutoBuffer& buffer, int size) {
    buffer.release();
    buffer.resize(size);
}

}  // namespace

void PitchSpectrum::setup(float sampleRate) {
    // 48000 Hz gives 4, hence 12000 Hz for the analysis.
    m_decimation = std::max(1, static_cast<int>(std::lround(sampleRate / kAnalysisHz)));
    // Rounded down to a multiple of the decimation: with 3 it is 2046, so each hop adds a whole
    // number of samples.
    m_hop = kLargestHop / m_decimation * m_decimation;  // or the phase would turn too far
    m_binHz = sampleRate / static_cast<float>(m_decimation * kFrame);
    m_fft.setup(kFrame, FftHelper::Hann);
    clear(m_history, kFrame);
    m_window.resize(kFrame);
    for (int i = 0; float& value : m_window.span()) {
        value = 0.5f - 0.5f * std::cos(kTurn * static_cast<float>(i++) / kFrame);
    }
    for (AutoBuffer* buffer : {&m_magnitudes, &m_phases, &m_phasesBefore}) clear(*buffer, kBins);
}

void PitchSpectrum::analyse(std::span<const float> hop) noexcept {
    append(hop);
    transform();
    findPeaks();
}

void PitchSpectrum::append(std::span<const float> hop) noexcept {
    const std::span<float> history = m_history.span();
    const int count = m_hop / m_decimation;
    std::shift_left(history.begin(), history.end(), count);
    // The hop has to be m_hop samples long. A longer one would be written past the end of the
    // history.
    float* to = &history[static_cast<std::size_t>(kFrame - count)];
    for (std::size_t i = 0; i < hop.size(); i += static_cast<std::size_t>(m_decimation)) {
        *to++ = hop[i];
    }
    // How much of the history is real sound so far; refine() leaves out the rest.
    m_heard = std::min(kFrame, m_heard + count);
}

void PitchSpectrum::transform() noexcept {
    // The lower limit keeps near silence from being scaled up to look like a note, when the
    // magnitudes are divided by the peak.
    float peak = thresholds.quietest;
    for (const float sample : m_history.span()) peak = std::max(peak, std::abs(sample));
    // Must precede getPhases(), which overwrites m_phases: frequency() needs the phases of both
    // hops.
    std::swap(m_phases, m_phasesBefore);
    m_fft.forward(m_history.buffer());
    m_fft.getMagnitudes(m_magnitudes.buffer(), kBins);
    m_fft.getPhases(m_phases.buffer(), kBins);
    for (float& magnitude : m_magnitudes.span()) magnitude /= 512.0f * peak;
    // A constant offset in the input must not count as the loudest partial.
    m_magnitudes.buffer()[0] = 0.0f;
    m_loudest = std::ranges::max(m_magnitudes.span());
}

float PitchSpectrum::frequency(int bin) const noexcept {
    const double turnsPerBin = m_hop / m_decimation / static_cast<double>(kFrame);
    const double turned = (m_phases.buffer()[bin] - m_phasesBefore.buffer()[bin]) / kTurn;
    // Phases tell turns only up to whole ones, so the turn expected of the bin's centre is taken
    // off and the rest brought to within half a turn. If a hop were an eighth of the frame, bin 10
    // would turn 1.25 times; a measured 0.3 leaves 0.05, which is 0.4 bins, so the partial lies at
    // 10.4.
    const double beyond = std::remainder(turned - bin * turnsPerBin, 1.0);
    return m_binHz * static_cast<float>(bin + beyond / turnsPerBin);
}

void PitchSpectrum::findPeaks() noexcept {
    constexpr float kLowestHz = 20.0f;
    constexpr float kFundamentalHz = 340.0f;
    const float* const magnitude = m_magnitudes.buffer();
    const float faintest = std::max(thresholds.faintest, 0.125f * m_loudest);
    m_peakCount = 0;
    for (int bin = 1, end = kBins - 1; bin < end && m_peakCount < m_peaks.size(); ++bin) {
        const bool isPeak = magnitude[bin] > faintest && magnitude[bin] > magnitude[bin - 1] &&
                            magnitude[bin] > magnitude[bin + 1];
        if (!isPeak) continue;
        const float hz = frequency(bin);
        // Written as a negation so that a value that isn't a number is refused too.
        if (!(hz > kLowestHz)) continue;
        m_peaks[m_peakCount++] = {hz, magnitude[bin]};
        // A high note needs no help from its harmonics.
        if (hz > kFundamentalHz) end = std::min(end, 2 * bin - 1);
    }
    dropHum();
}

/// Faint peaks below the loudest one that don't have it as a harmonic. In a twelve-string's octave
/// pair, the lower string isn't as faint.
void PitchSpectrum::dropHum() noexcept {
    const std::span all = std::span(m_peaks).first(m_peakCount);
    const auto loudest = std::ranges::max_element(all, {}, &SpectralPeak::magnitude);
    if (loudest == all.end()) return;
    // The loudest peak is held by value, since remove_if() moves the elements about while this
    // runs.
    const auto isHum = [this, of = *loudest](const SpectralPeak& peak) {
        return peak.hz < of.hz && peak.magnitude < 0.25f * of.magnitude &&
               std::abs(std::remainder(of.hz, peak.hz)) > m_binHz;
    };
    m_peakCount -= std::ranges::remove_if(all, isHum).size();
}

SpectralPeak PitchSpectrum::peakNear(float hz) const noexcept {
    // The limits keep the five bins searched inside the spectrum and off bin 0, which transform()
    // has cleared.
    const int centre = std::clamp(static_cast<int>(std::lround(hz / m_binHz)), 3, kBins - 3);
    const float* const loudest =
        std::max_element(&m_magnitudes.buffer()[centre - 2], &m_magnitudes.buffer()[centre + 3]);
    return {frequency(static_cast<int>(loudest - m_magnitudes.buffer())), *loudest};
}

/// Turns the partial to 0 Hz; how fast it still turns is the rest of its frequency. Two overlapping
/// windows tell.
float PitchSpectrum::refine(float hz) const noexcept {
    // The windows are three quarters of the sound long and start a quarter apart. At least 4
    // samples must have been heard, or the shift would be 0.
    const int shift = m_heard / 4;
    const int length = m_heard - shift;
    const float rateHz = m_binHz * kFrame;
    const float* const sound = m_history.buffer() + kFrame - m_heard;
    // Stretches or squeezes the stored window to the length in use, which is shorter than a frame.
    const auto window = [&](int i) { return m_window.buffer()[i * (kFrame - 1) / length]; };
    const double stepRe = std::cos(2.0 * std::numbers::pi * hz / rateHz);
    const double stepIm = -std::sin(2.0 * std::numbers::pi * hz / rateHz);
    double re = 1.0, im = 0.0;
    std::complex<double> early, late;
    for (int i = 0; i < m_heard; ++i) {
        const std::complex<double> still(sound[i] * re, sound[i] * im);
        if (i < length) early += still * double(window(i));
        if (i >= shift) late += still * double(window(i - shift));
        // Turns the phasor one step on by a complex multiplication, which spares a sine and a
        // cosine per sample.
        const double next = re * stepRe - im * stepIm;
        im = re * stepIm + im * stepRe;
        re = next;
    }
    // The angle is known within half a turn either way, so `hz` must already be close: at 12000 Hz
    // and a shift of 1024 samples, within about 5.9 Hz.
    const double turned = std::arg(late * std::conj(early)) / (2 * std::numbers::pi);
    return hz + static_cast<float>(turned * rateHz / shift);
}
