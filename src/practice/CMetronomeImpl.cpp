#include "practice/CMetronomeImpl.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "dsp/math/gain.h"

namespace {

constexpr float kSlowest = 40.0f;
constexpr float kFastest = 400.0f;
constexpr float kFadeFrames = 256.0f;  // of a click that is cut off
constexpr double kRounding = 1e-6;     // of beats and frames

}  // namespace

void CMetronomeImpl::getTempoRange(float* minimum, float* maximum) {
    *minimum = kSlowest;
    *maximum = kFastest;
}

void CMetronomeImpl::setTempo(float bpm) {
    if (!std::isfinite(bpm) || bpm == m_tempo) return;
    m_tempo = std::clamp(bpm, kSlowest, kFastest);
    notify(&IMetronomeObserver::metronomeSettingsChanged);
}

void CMetronomeImpl::setBeatsPerMeasure(int beats) {
    beats = std::max(1, beats);
    if (m_beatsPerMeasure.exchange(beats) == beats) return;
    notify(&IMetronomeObserver::metronomeSettingsChanged);
}

void CMetronomeImpl::setSoundPreset(int preset) {
    const int last = static_cast<int>(soundPresets.size()) - 1;
    preset = std::clamp(preset, 0, last);
    if (m_soundPreset.exchange(preset) == preset) return;
    notify(&IMetronomeObserver::metronomeSettingsChanged);
}

int CMetronomeImpl::getBeatSampleFactor() {
    return static_cast<int>(m_tempo / 60.0f * static_cast<float>(m_rateHz));
}

float CMetronomeImpl::getBeatPosition() {
    const float wanted = m_wantedPosition;
    return std::isnan(wanted) ? m_position.load() : wanted;
}

void CMetronomeImpl::setBeatPosition(float beats) {
    if (beats >= 0.0f) m_wantedPosition = std::fmod(beats, static_cast<float>(m_beatsPerMeasure));
}

float CMetronomeImpl::getVolumeDB() { return m_gain < 0.00001f ? -1000.0f : gainToDb(m_gain); }

void CMetronomeImpl::setVolumeDB(float db) { m_gain = dbToGain(db); }

void CMetronomeImpl::lockWithText(const std::wstring& text) {
    m_lockText = text;
    m_locked = true;
}

void CMetronomeImpl::Activate() {
    AudioProcessor::Activate();
    notify(&IMetronomeObserver::metronomeActiveChanged);
}

void CMetronomeImpl::Deactivate() {
    AudioProcessor::Deactivate();
    m_clicksLeft = kEndless;
    notify(&IMetronomeObserver::metronomeActiveChanged);
}

void CMetronomeImpl::tellBeats() {
    const uint32_t started = m_beatsStarted;
    if (std::exchange(m_beatsTold, started) == started) return;
    notify(&IMetronomeObserver::metronomeBeatChanged);
}

/// The sound may be running unless the rate is a new one.
void CMetronomeImpl::SetFormat(const SystemParam& newFormat, uint32_t) {
    if (newFormat.sampleRate == m_rateHz) return;
    m_rateHz = newFormat.sampleRate;
    m_playingBuffer = nullptr;
    for (CBeatSoundPreset& preset : soundPresets) preset.setSampleRate(m_rateHz);
}

int CMetronomeImpl::Process(const ProcessBuffers& buffers) noexcept {
    const bool isOn = active && m_rateHz != 0;
    if (!isOn && !m_playingBuffer) return 0;
    buffers.outputs[0].resize(buffers.frames());
    std::span<float> rest = buffers.outputs[0].span();
    std::ranges::fill(rest, 0.0f);
    if (!isOn) {
        m_isCut = true;
        return playClick(rest);
    }

    follow();
    bool isHeard = false;
    while (true) {
        const auto untilBeat = static_cast<std::size_t>(m_framesToBeat + kRounding);
        const std::size_t count = std::min(untilBeat, rest.size());
        isHeard |= playClick(rest.first(count));
        m_framesToBeat -= static_cast<double>(count);
        rest = rest.subspan(count);
        if (rest.empty()) break;
        startBeat();
    }
    const double position = m_nextBeat - m_framesToBeat / m_framesPerBeat;
    m_position = static_cast<float>(std::fmod(position, m_beatsPerMeasure));
    return isHeard;
}

/// Takes up what the main thread has changed.
void CMetronomeImpl::follow() noexcept {
    const double framesPerBeat = 60.0 * m_rateHz / m_tempo;
    if (framesPerBeat != m_framesPerBeat) {
        if (m_framesPerBeat > 0.0) m_framesToBeat *= framesPerBeat / m_framesPerBeat;
        m_framesPerBeat = framesPerBeat;
    }
    const float wanted = m_wantedPosition.exchange(kNowhere);
    if (std::isnan(wanted)) return;
    m_nextBeat = static_cast<int>(std::ceil(wanted - kRounding));
    m_framesToBeat = std::max(0.0, (m_nextBeat - wanted) * framesPerBeat);
}

void CMetronomeImpl::startBeat() noexcept {
    const int beats = m_beatsPerMeasure;
    if (m_nextBeat >= beats) m_nextBeat = 0;
    const bool isLast = m_nextBeat == beats - 1;
    const auto sound = m_nextBeat == 0 ? CBeatSoundPreset::Accent
                       : isLast        ? CBeatSoundPreset::LastBeat
                                       : CBeatSoundPreset::Beat;
    ++m_nextBeat;
    m_framesToBeat += m_framesPerBeat;
    int left = m_clicksLeft;
    if (left == 0) return;
    if (left != kEndless) m_clicksLeft.compare_exchange_strong(left, left - 1);
    m_playingBuffer = soundPresets[static_cast<std::size_t>(m_soundPreset)].getSoundBuffer(sound);
    m_played = 0;
    m_isCut = false;
    m_fade = 1.0f;
    ++m_beatsStarted;
}

/// False when there is nothing to play.
bool CMetronomeImpl::playClick(std::span<float> out) noexcept {
    if (!m_playingBuffer || out.empty()) return false;
    const auto click = m_playingBuffer->span().subspan(m_played);
    const std::size_t count = std::min(click.size(), out.size());
    const float gain = m_gain;
    std::transform(click.begin(), click.begin() + static_cast<std::ptrdiff_t>(count), out.begin(),
                   [=](float sample) { return gain * sample; });
    for (float& sample : out.first(m_isCut ? count : 0)) {
        m_fade = std::max(0.0f, m_fade - 1.0f / kFadeFrames);
        sample *= m_fade;
    }
    m_played += count;
    if (count == click.size() || m_fade == 0.0f) m_playingBuffer = nullptr;
    return true;
}
