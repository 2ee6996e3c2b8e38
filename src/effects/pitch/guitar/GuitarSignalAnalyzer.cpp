/*
 * Brings the sound down to a low rate and follows it there in two ways: sample by sample through
 * envelopes, and frame by frame through spectra. A pluck needs both, an attack flagged by follow
 * and enough spectral flux in lookForOnset. The state moves from Idle through Started and
 * Finishing to Done, or to Rejected when the sound dies away or the next pluck comes too late.
 * From Finishing on nothing more is detected, and the owner has to call reset to begin again.
 */
#include "effects/pitch/guitar/GuitarSignalAnalyzer.h"

#include <cmath>
#include <numbers>
#include <numeric>
#include <utility>

#include "dsp/fir/firDesign.h"
#include "dsp/pitch/spectralFlux.h"

namespace {

constexpr float kAnalysisRate = 5512.5f;
constexpr int kHalfSecond = 2756;  // samples

/// A minimum-phase low-pass of 512 taps: at 44.1 kHz flat up to 2.6 kHz and 60 dB down at 3 kHz.
/// It is a sinc under a Kaiser window.
std::vector<float> antiAliasTaps() {
    constexpr double kCutoff = 2748.0 / 44100.0, kBeta = 5.3;
    std::vector<double> taps(512);
    // The middle is 255.5, between two taps, so t is never 0 and the division below is defined.
    const double middle = 0.5 * static_cast<double>(taps.size() - 1);
    for (std::size_t i = 0; i < taps.size(); ++i) {
        const double t = static_cast<double>(i) - middle;
        const double window =
            std::cyl_bessel_i(0.0, kBeta * std::sqrt(1.0 - t * t / (middle * middle)));
        taps[i] = window * std::sin(2.0 * std::numbers::pi * kCutoff * t) / t;
    }
    MinimumPhase(taps, 32);
    // Taps that add up to 1 pass the lowest frequencies at unchanged level.
    const double sum = std::accumulate(taps.begin(), taps.end(), 0.0);
    for (double& tap : taps) tap /= sum;
    return {taps.begin(), taps.end()};
}

}  // namespace

void GuitarSignalAnalyzer::onSampleRateChanged() {
    // Designed once and shared by all analyzers. The taps are the same at every rate, so the
    // cutoff moves in proportion to it.
    static const std::vector<float> taps = antiAliasTaps();
    m_antiAlias = Convolver(taps);
    m_highPass.designHighPass(0.0f, 100.0f, 0.7f);
    m_resampler.setParameter(LinearResampler::Ratio, kAnalysisRate / g_sampleRate);
}

void GuitarSignalAnalyzer::reset() noexcept {
    m_run = {};
    // With ones in the ring an attack needs an envelope above 4.04 for the first 200 samples.
    // Zeros would let 0.04 pass, and a string still ringing would count as a leap.
    m_run.earlier.fill(1.0f);
    m_spectra.reset();
    m_highPass.clear();
}

GuitarSignalAnalyzer::Reason GuitarSignalAnalyzer::takeReason() noexcept {
    const Reason reason = std::exchange(m_run.reason, NoReason);
    // From the fourth pluck on, a muted string is reported as Stopped too.
    return reason != NoReason && m_run.onsets >= 4 ? Stopped : reason;
}

void GuitarSignalAnalyzer::analyze(std::span<const float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    std::array<float, 64> filtered, slow;
    m_antiAlias.process(sound.data(), filtered.data(), frames);
    m_highPass.process(filtered.data(), filtered.data(), frames);
    const int count = m_resampler.process({filtered.data(), sound.size()}, slow);
    // Counts samples of the low rate: at 44.1 kHz a block of 64 takes off 8. Done is reached here
    // alone, so never in an input check.
    if (m_run.state == Finishing && !m_checksInput && (m_run.toFinish -= count) <= 0) {
        m_run.state = Done;
    }
    // Relies on the order of State: Finishing, Done and Rejected all end the listening.
    if (m_run.state >= Finishing) return;

    const std::span heard(slow.data(), static_cast<std::size_t>(count));
    // Goes before the spectra, because lookForOnset reads the attack that follow finds.
    for (const float sample : heard) follow(sample);
    m_run.sinceClassified += count;
    if (m_run.sinceClassified > (m_checksInput ? 2 : 1) * kHalfSecond) {
        m_run.sinceClassified = 0;
        classify();
        // Without an attack the next class starts from a new peak; with one, the peak is kept for
        // the pluck.
        if (!m_run.hasAttack) m_run.peak = 0.0f;
    }
    m_spectra.add(heard, [this](const Bins& magnitudes) { lookForOnset(magnitudes); });
}

void GuitarSignalAnalyzer::follow(float sample) noexcept {
    // The envelope rises within 50 ms and falls within 100 ms; the fast one in a tenth of that.
    constexpr float kAttack = 0.0036215186f, kRelease = 0.0018123984f, kGain = 11.507728f;
    const float x = std::abs(sample * kGain);
    const auto step = [x](float& envelope, float speed) {
        if (x > envelope) envelope += (x - envelope) * kAttack * speed;
        envelope -= envelope * kRelease * speed;
    };
    Run& r = m_run;
    step(r.envelope, 1.0f);
    r.peak = std::max(r.peak, r.envelope);
    // The ring hands back the envelope of 200 samples ago. The 0.01 keeps faint noise from
    // counting: out of silence the envelope must exceed 0.04.
    const float earlier = std::exchange(r.earlier[r.at], r.envelope);
    r.at = (r.at + 1) % kLookBack;
    if (r.envelope > 4.0f * (earlier + 0.01f)) r.hasAttack = true;

    // Sinks towards a quieter signal and otherwise drifts back to 0.01, so it stays between 0 and
    // 0.01.
    r.background += r.background > x ? (x - r.background) * kAttack * 0.1f
                                     : (0.01f - r.background) * kRelease * 0.5f;
    r.belowBackground = r.envelope < r.background ? r.belowBackground + 1 : 0;
    if (r.belowBackground > kHalfSecond) {
        // Held at the limit, so each further sample below the background reports again until the
        // envelope rises above it.
        r.belowBackground = kHalfSecond;
        dieAway(Stopped);
    }
    step(r.fastEnvelope, 10.0f);
    if (r.fastEnvelope < r.background) dieAway(Muted);
}

void GuitarSignalAnalyzer::dieAway(Reason reason) noexcept {
    m_run.hasAttack = false;
    // The first reason stands, since the samples left in the block may call this again. Before any
    // pluck there is nothing to reject, and the state goes back to Idle.
    if (m_run.onsets > 0 && m_run.state != Rejected && !m_checksInput) m_run.reason = reason;
    m_run.state = m_run.onsets > 0 ? Rejected : Idle;
}

void GuitarSignalAnalyzer::classify() noexcept {
    m_level = m_run.peak <= 1.5f * m_run.background ? NoSignal
              : m_run.peak < 0.14f                  ? TooQuiet
              : m_run.peak < 1.4f                   ? Good
                                                    : TooLoud;
}

void GuitarSignalAnalyzer::lookForOnset(const Bins& magnitudes) noexcept {
    constexpr float kLeastFlux = 8.0f;
    constexpr int kTooLate = 51;  // frames: 2.37 s
    constexpr int kStrings = 6;
    Run& r = m_run;
    const float flux = spectralFlux(magnitudes, r.before);
    r.before = magnitudes;
    const int gap = r.framesSinceOnset;
    r.framesSinceOnset = std::min(gap + 1, kTooLate);
    // A frame comes every 256 samples, or 46 ms, so plucks closer than three frames, about 139 ms,
    // count as one. The run starts with a gap of 10, which lets the first pluck through at once.
    if (!r.hasAttack || !(flux > kLeastFlux) || gap < (m_checksInput ? 2 : 3)) return;

    ++r.onsets;
    r.framesSinceOnset = 1;
    // Judges the peak gathered up to this pluck, and so has to come before the peak is cleared.
    classify();
    r.peak = 0.0f;
    r.state = Started;
    if (m_checksInput) return;
    // This pluck is already counted, so the first of a position may come as late as it likes.
    if (gap >= kTooLate && r.onsets > 1) {
        r.state = Rejected;
        r.reason = Stopped;
    } else if (r.onsets >= kStrings) {
        r.state = Finishing;
        r.toFinish = 11025;  // the strings ring for two more seconds
    }
}
