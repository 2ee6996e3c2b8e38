#include "dsp/pitch/PitchEngine.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/sine.h"
#include "dsp/pitch/notes.h"

namespace {

constexpr float kRadians = 2.0f * std::numbers::pi_v<float>;
constexpr float kTurns = 1.0f / kRadians;

/// To between minus a half and a half turn.
inline float wrapped(float turns) noexcept {
    constexpr float toInteger = 12582912.0f;  // 1.5 * 2^23: its sum has no room for a fraction
    return turns - ((turns + toInteger) - toInteger);
}

/// How far each frequency turned between two frames `hop` apart tells where within its bin it is.
/// In the stretched sound these frames lie `stride` apart, and it has to turn by that much more:
/// `rotations` grow. `pace` is the frequency in bins, phases are in radians, rotations in turns,
/// and `frame` is a power of two.
HOT_LOOP void propagate(const float* now, float* before, const float* rotations, float* further,
                        float* pace, int bins, int frame, int hop, int stride) noexcept {
    const float perFrame = 1.0f / static_cast<float>(frame);
    const float perHop = 1.0f / static_cast<float>(hop);
    const int longer = stride - hop;
    const float stretch = static_cast<float>(longer) * perHop;
    const float binsPerTurn = static_cast<float>(frame) * perHop;
    for (int i = 0; i < bins; ++i) {
        const float expected = perFrame * static_cast<float>((i * hop) & (frame - 1));
        const float more = wrapped((now[i] - before[i]) * kTurns - expected);
        pace[i] = static_cast<float>(i) + more * binsPerTurn;
        const float centre = perFrame * static_cast<float>((i * longer) & (frame - 1));
        further[i] = wrapped(rotations[i] + centre + stretch * more);
        before[i] = now[i];
    }
}

/// Phase locking, after Laroche and Dolson: neighbouring bins that turn equally fast hear the same
/// partial, and rotate with its loudest bin, so that they keep their phases towards it. Left to
/// themselves they would cancel each other or add up, as chance has it. A partial is as wide as the
/// main lobe of a Hann window: two bins either way. All but `locked` have as many before and after.
HOT_LOOP void lockPartials(const float* magnitudes, const float* pace, const float* rotations,
                           float* __restrict locked, int bins) noexcept {
    constexpr float kSame = 0.3f;
    for (int i = 0; i < bins; ++i) {
        float loudest = magnitudes[i], rotation = rotations[i];
        for (const int k : {i - 1, i + 1, i - 2, i + 2}) {
            const bool leads = (magnitudes[k] > loudest) & (std::abs(pace[k] - pace[i]) < kSame);
            loudest = leads ? magnitudes[k] : loudest;
            rotation = leads ? rotations[k] : rotation;
        }
        locked[i] = rotation;
    }
}

HOT_LOOP void follow(const float* now, float* smoothed, int bins, float attack,
                     float release) noexcept {
    constexpr float kSilence = 1e-6f;
    for (int i = 0; i < bins; ++i) {
        const float was = smoothed[i];
        smoothed[i] = was + (now[i] > was ? (now[i] - was) * attack : (kSilence - was) * release);
    }
}

/// The rising half of a Hann window, lowered so that it leaves 0 at `from`.
HOT_LOOP void fillRise(float* rise, int from, int length) noexcept {
    const float step = 1.0f / static_cast<float>(2 * length - 1);
    const float first = cosineOfTurns(step * static_cast<float>(from));
    const float scale = 1.0f / (first + 1.0f);
    for (int i = from; i < length; ++i) {
        rise[i] = scale * (first - cosineOfTurns(step * static_cast<float>(i)));
    }
}

HOT_LOOP void blend(const float* before, const float* rise, float* now, int frames) noexcept {
    for (int i = 0; i < frames; ++i) now[i] = before[i] + rise[i] * (now[i] - before[i]);
}

/// Linear interpolation at `start`, `start + step` and so on.
HOT_LOOP void readAlong(const float* __restrict sound, float start, float step,
                        float* __restrict out, int frames) noexcept {
    for (int i = 0; i < frames; ++i) {
        const float position = start + step * static_cast<float>(i);
        const int whole = static_cast<int>(position);
        const float share = position - static_cast<float>(whole);
        out[i] = sound[whole] + share * (sound[whole + 1] - sound[whole]);
    }
}

}  // namespace

// clang-format off
const PitchEngine::Traits PitchEngine::kTraits[] = {
    // first  hop  bins       lowest  highest  reserve  skipped  gain
    {  true,   64,  kBins,       0.0f,  24.0f,  256,       0,     0.3f},  // Upward
    {  true,  128,  kBins,       0.0f,  12.0f,  256,       0,     0.3f},  // OctaveUp
    { false,   64,  kBins,       0.0f,   0.0f,  256,       0,     1.0f},  // Spectral: its phases are as heard
    { false,  256,  kBins,     -24.0f,   0.0f,  255,     192,     0.3f},  // Downward
    { false,   64,  kBins / 4, -24.0f,  24.0f,   63,     128,     0.3f},  // Harmonic
};
// clang-format on

PitchEngine::PitchEngine(Form form, Phases phases)
    : m_form(form), m_traits(kTraits[form]), m_isLocked(phases == Locked && form != Spectral) {
    m_fft.setup(kFrame, FftHelper::Hann);
    if (form == Harmonic) m_finder = std::make_unique<PeriodFinder>();
    reset();
}

void PitchEngine::reset() noexcept {
    m_shift = m_target;
    m_ratio = std::exp2(m_shift / 12.0);
    m_remainder = 0.0;
    m_stride = static_cast<int32_t>(reach());
    m_riseLength = m_waitingCount = 0;
    m_hops = 0;
    m_waiting = {};
    m_heard = m_made = {};
    m_smoothed = m_before = {};
    m_magnitudes = m_pace = m_free = m_rotations = {};
    m_ready = {};
    m_read = 0;
    m_written = static_cast<std::size_t>(m_traits.reserve);
    if (m_finder) m_finder->clear();
}

void PitchEngine::setPitchShift(float semitones) noexcept {
    m_harmony.reset();
    m_target = std::clamp(semitones, m_traits.lowest, m_traits.highest);
}

void PitchEngine::setHarmony(const Harmony& harmony, float sensitivity) noexcept {
    m_threshold = sensitivity * 60.0f + 0.5f;
    if (m_form != Harmonic || m_harmony == harmony) return;
    m_harmony = harmony;
    m_target = static_cast<float>(harmony.initialShift());
    updateHarmonyShift();
}

void PitchEngine::glide() noexcept {
    constexpr float kNear = 0.001f;
    if (m_shift == m_target) return;
    m_shift += 0.1f * (m_target - m_shift);
    if (std::abs(m_target - m_shift) < kNear) m_shift = m_target;
    m_ratio = std::exp2(m_shift / 12.0);
}

int32_t PitchEngine::samplesNeeded() const noexcept {
    return m_traits.isFastFirst ? static_cast<int32_t>(std::ceil(reach())) : m_traits.hop;
}

void PitchEngine::process(const float* in, float* out, int32_t frames) noexcept {
    for (int32_t done = 0, size; done < frames; done += size) {
        size = std::min(kPart, frames - done);
        std::copy_n(in + done, size, m_waiting.begin() + m_waitingCount);
        m_waitingCount += size;
        while (m_waitingCount >= samplesNeeded()) hop();
        for (int32_t i = 0; i < size; ++i) out[done + i] = m_ready[m_read++ % kReady];
    }
}

void PitchEngine::hop() noexcept {
    const double end = reach();
    const auto stride = static_cast<int32_t>(end);
    listen(stride);
    resynthesise();
    fadeOver();
    emit(stride);
    m_stride = stride;
    m_remainder = end - stride;
    if (m_harmony) {
        detectNote();
        glide();  // twice as fast from note to note
    }
    glide();
}

void PitchEngine::listen(int32_t stride) noexcept {
    const int32_t hop = m_traits.hop;
    float* const newest = std::copy(m_heard.begin() + hop, m_heard.end(), m_heard.begin());
    if (m_traits.isFastFirst) {
        // Played faster: the pitch is up, and the time too short for now.
        readAlong(m_waiting.data(), static_cast<float>(m_remainder + m_ratio - 1.0),
                  static_cast<float>(m_ratio), newest, hop);
    } else {
        std::copy_n(m_waiting.begin(), hop, newest);
    }
    const int32_t taken = m_traits.isFastFirst ? stride : hop;
    std::copy(m_waiting.begin() + taken, m_waiting.begin() + m_waitingCount, m_waiting.begin());
    m_waitingCount -= taken;
}

void PitchEngine::resynthesise() noexcept {
    const int32_t bins = m_traits.bins;
    float* const magnitudes = &m_magnitudes[kEdge];
    float* const rotations = &m_rotations[kEdge];
    m_fft.forward(m_heard.data());
    m_fft.getMagnitudes(magnitudes, bins);
    if (m_form == Spectral) {
        follow(magnitudes, m_smoothed.data(), bins, m_attack, m_release);
        return m_fft.setMagnitudes(m_smoothed.data(), bins);
    }
    Bins phases;
    m_fft.getPhases(phases.data(), bins);
    float* const free = m_isLocked ? &m_free[kEdge] : rotations;
    propagate(phases.data(), m_before.data(), rotations, free, &m_pace[kEdge], bins, kFrame,
              m_traits.hop, m_stride);
    if (m_isLocked) lockPartials(magnitudes, &m_pace[kEdge], free, rotations, bins);
    rotations[0] = 0.0f;  // it holds two real values, which can't be turned
    m_fft.rotate(rotations, bins);
}

void PitchEngine::fadeOver() noexcept {
    const int32_t from = m_traits.skipped;
    const int32_t overlap = kFrame - m_stride;
    // At a steady shift the stride wavers by a sample. The shorter crossfade serves both.
    if (overlap < m_riseLength || overlap > m_riseLength + 1) {
        m_riseLength = overlap;
        fillRise(m_rise.data(), from, overlap);
    }
    Frame fresh;
    m_fft.inverse(fresh.data());
    blend(&m_made[from + m_stride], &m_rise[from], &fresh[from], m_riseLength - from);
    m_made = fresh;
}

void PitchEngine::emit(int32_t stride) noexcept {
    const float* sound = &m_made[m_traits.skipped];
    int32_t frames = stride;
    std::array<float, kLongestHop> played;
    if (!m_traits.isFastFirst) {
        frames = m_traits.hop;
        readAlong(sound, static_cast<float>(m_remainder), static_cast<float>(m_ratio),
                  played.data(), frames);
        sound = played.data();
    }
    const float gain = m_isLocked ? m_traits.gain : 1.0f;
    for (int32_t i = 0; i < frames; ++i) m_ready[m_written++ % kReady] = gain * sound[i];
}

void PitchEngine::detectNote() noexcept {
    constexpr uint32_t kHopsPerSearch = 4;
    constexpr float kLeastClarity = 0.8f;
    if (m_detection == ExternalFrequency) {
        if (m_externalHz == m_detectedHz) return;
        m_detectedHz = m_externalHz;
        return updateHarmonyShift();
    }
    m_finder->hear(std::span(m_heard).last(static_cast<std::size_t>(m_traits.hop)));
    if (++m_hops % kHopsPerSearch != 0) return;
    const auto isLoud = [&](float magnitude) { return magnitude > m_threshold; };
    if (std::none_of(m_magnitudes.begin(), m_magnitudes.end(), isLoud)) return;
    if (const auto note = m_finder->find(); note && note->clarity > kLeastClarity) {
        m_detectedHz = note->hz;
        updateHarmonyShift();
    }
}

void PitchEngine::updateHarmonyShift() noexcept {
    if (!(m_detectedHz > 0.0f)) return;
    const int pitchClass = notes::pitchClassOf(notes::nearestTo(m_detectedHz));
    if (const auto shift = m_harmony->shiftFor(pitchClass)) m_target = static_cast<float>(*shift);
}
