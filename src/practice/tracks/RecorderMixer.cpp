#include "practice/tracks/RecorderMixer.h"

#include "dsp/math/gain.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/peakOf.h"

namespace {

constexpr float kSilentGain = 0.00001f;
constexpr float kSilentDb = -1000.0f;
constexpr float kArrivedDb = 0.001f;

/// Where a switch's ramp from 0 to 1, or back, stands after a slice.
float ramped(float gate, bool isOpen, const StereoSlice& slice) noexcept {
    const float way = static_cast<float>(slice[0].size()) / RecorderMixer::kRampFrames;
    return std::clamp(isOpen ? gate + way : gate - way, 0.0f, 1.0f);
}

HOT_LOOP void addRamped(const float* sound, float from, float to, float* sum, int frames) noexcept {
    const float slope = (to - from) / static_cast<float>(frames);
    for (int i = 0; i < frames; ++i) sum[i] += (from + slope * float(i + 1)) * sound[i];
}

HOT_LOOP void scaleRamped(float* sound, float from, float to, int frames) noexcept {
    const float slope = (to - from) / static_cast<float>(frames);
    for (int i = 0; i < frames; ++i) sound[i] *= from + slope * float(i + 1);
}

}  // namespace

void RecorderMixer::Level::meter(std::span<const float> sound) noexcept {
    const float now = gain * peakOf(sound);
    if (now > peak.load(std::memory_order_relaxed)) peak.store(now, std::memory_order_relaxed);
}

void RecorderMixer::setChannels(const RecorderChannels& channels) noexcept {
    m_channels = channels;
    for (int track = 0; track < kTracks; ++track) {
        m_strips[track].isAudible = isAudible(channels, track);
        for (int c = 0; Level & level : m_strips[track].levels) {
            const float gain = channels[track].gain(c++);
            if (gain < kSilentGain && level.targetGain > 0.0f) {
                level.fade = level.gain;
                level.fadePerFrame = level.gain / kRampFrames;
            }
            level.targetGain = gain < kSilentGain ? 0.0f : gain;
            level.targetDb = gain < kSilentGain ? kSilentDb : gainToDb(gain);
        }
    }
}

void RecorderMixer::advance(int frames) noexcept {
    for (int track = 0; Strip & strip : m_strips) {
        // What isn't heard needs no smoothing, and so begins at its level.
        const bool isHeard = (track++ == m_guitarTrack && m_onStrip > 0.0f) || strip.gate > 0.0f;
        for (Level& level : strip.levels) {
            if (!isHeard || std::abs(level.targetDb - level.db) < kArrivedDb) {
                level.db = level.targetDb;
                level.gain = level.targetGain;
                level.fade = 0.0f;
                continue;
            }
            const float kept = std::pow(0.9f, static_cast<float>(frames) / kRampFrames);
            level.db = level.targetDb + kept * (level.db - level.targetDb);
            level.fade = std::max(0.0f, level.fade - level.fadePerFrame * float(frames));
            level.gain = std::max(dbToGain(level.db), level.fade);
        }
    }
}

void RecorderMixer::passGuitar(const StereoSlice& guitar, int recordingTrack) noexcept {
    m_recordingTrack = recordingTrack;
    const bool records = recordingTrack >= 0;
    if (!records && isGuitarUntouched()) return;
    if (records) m_guitarTrack = recordingTrack;
    const bool isOpen = !m_channels[m_guitarTrack].Mdown;
    m_guitarGate = isGuitarUntouched() ? float(isOpen) : ramped(m_guitarGate, isOpen, guitar);
    m_onStrip = ramped(m_onStrip, records, guitar);
    for (int c = 0; c < kTrackChannels; ++c) {
        Level& level = m_strips[m_guitarTrack].levels[c];
        if (records) level.meter(guitar[c]);
        const float gain = std::lerp(1.0f, level.gain * m_guitarGate, m_onStrip);
        scaleRamped(guitar[c].data(), m_guitarGains[c], gain, int(guitar[c].size()));
        m_guitarGains[c] = gain;
    }
}

bool RecorderMixer::maySound(int track, int recordingTrack) const noexcept {
    if (track == recordingTrack || (recordingTrack >= 0 && m_channels[track].Idown)) return false;
    return m_strips[track].isAudible;
}

void RecorderMixer::skipRamp(int track) noexcept {
    m_strips[track].gate = 1.0f;
    for (Level& level : m_strips[track].levels) level.applied = level.gain;
}

void RecorderMixer::addTrack(int track, const StereoSlice& sound, bool sounds,
                             const StereoSlice& sum) noexcept {
    Strip& strip = m_strips[track];
    strip.gate = ramped(strip.gate, sounds, sound);
    for (int c = 0; c < kTrackChannels; ++c) {
        Level& level = strip.levels[c];
        if (track != m_recordingTrack) level.meter(sound[c]);
        const float gain = level.gain * strip.gate;
        addRamped(sound[c].data(), level.applied, gain, sum[c].data(), int(sum[c].size()));
        level.applied = gain;
    }
}

void RecorderMixer::dropTrack(int track) noexcept {
    m_strips[track].gate = 0.0f;
    for (Level& level : m_strips[track].levels) level.applied = 0.0f;
}
