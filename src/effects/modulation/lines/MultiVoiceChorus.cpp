#include "effects/modulation/lines/MultiVoiceChorus.h"

#include <cmath>
#include <numbers>

#include "dsp/math/sine.h"

namespace {

constexpr float kLongestSeconds = 0.06f;
constexpr float kShortest = 3.0f;  // samples
constexpr float kKnobShare = 0.2f;
constexpr float kDelayShare = 0.02f;  // some 40 ms: a turned delay bends the pitch, as tape does
constexpr float kButterworth = 0.7071f;

}  // namespace

MultiVoiceChorus::MultiVoiceChorus(const ChorusUnit& unit) : UnitFx(unit) {
    onSampleRateChanged();
    setDefaults();
    m_middle = m_sound.delayMs;
}

void MultiVoiceChorus::onSampleRateChanged() {
    const auto samples = static_cast<int>(kLongestSeconds * g_sampleRate);
    for (Side& side : m_sides) side.line.resize(samples);
    designFilters();
    reset();
}

void MultiVoiceChorus::reset() {
    UnitFx::reset();
    for (Ramp& delay : m_delays) delay.restart();
    for (Side& side : m_sides) {
        side.line.clear();
        side.lowCut.clear();
        side.highCut.clearHistory();
    }
}

void MultiVoiceChorus::apply(int param, float value) {
    UnitFx::apply(param, value);
    designFilters();
}

void MultiVoiceChorus::designFilters() noexcept {
    for (Side& side : m_sides) {
        side.lowCut.setHighPassCutoff(m_sound.lowCutHz);
        side.highCut.designLowPass(0.0f, m_sound.highCutHz, kButterworth);
    }
}

void MultiVoiceChorus::plan() noexcept {
    const ChorusSound& sound = m_sound.usesPreset > 0.5f ? *m_sound.preset : m_sound;
    const bool vibrato = sound.vibrato > 0.5f;
    advancePhase(vibrato ? sound.vibratoHz : &sound == &m_sound ? lfoHz() : sound.rateHz);
    m_middle += kDelayShare * (sound.delayMs - m_middle);
    m_depth += kKnobShare * ((vibrato ? sound.vibratoMs : sound.depthMs) - m_depth);
    m_octaves += kKnobShare * (sound.octaves - m_octaves);
    aimVoices(WaveTable::of(static_cast<Lfo::Waveform>(sound.shape)));

    const float quarter = 0.25f * (vibrato ? 1.0f : sound.mix);
    m_dry.follow(sound.level * cosineOfTurns(quarter));
    // Feedback makes the wet sound louder; this keeps its power.
    const float calm = std::sqrt(1.0f - sound.feedback * sound.feedback);
    m_wet.follow(sound.level * calm * sineOfTurns(quarter));
    m_feedback.follow(sound.feedback);
}

void MultiVoiceChorus::aimVoices(const WaveTable& wave) noexcept {
    const float perMs = 0.001f * g_sampleRate;
    // The low-pass delays the wet sound too.
    const float inFilter =
        1000.0f / (2.0f * std::numbers::pi_v<float> * kButterworth * m_sound.highCutHz);
    const auto longest = static_cast<float>(m_sides[0].line.length() - 4);
    float shortest = longest;
    for (std::size_t i = 0; i < m_sound.voices.size(); ++i) {
        const ChorusVoice& voice = m_sound.voices[i];
        const float lfo = wave.at(turns() + voice.turns);
        const float ms = m_middle * voice.stretch * std::exp2(m_octaves * lfo) + m_depth * lfo;
        m_delays[i].reach(std::clamp((ms - inFilter) * perMs, kShortest, longest));
        shortest = std::min({shortest, m_delays[i].at(0), m_delays[i].end()});
    }
    m_ahead = std::max(1, static_cast<int>(shortest) - 1);
}

void MultiVoiceChorus::play(std::span<float> left, std::span<float> right, int at) noexcept {
    while (!left.empty()) {
        const std::size_t frames = std::min<std::size_t>(m_ahead, left.size());
        playSide(m_sides[0], left.first(frames), &ChorusVoice::left, at);
        left = left.subspan(frames);
        if (!right.empty()) {
            playSide(m_sides[1], right.first(frames), &ChorusVoice::right, at);
            right = right.subspan(frames);
        }
        at += static_cast<int>(frames);
    }
}

void MultiVoiceChorus::playSide(Side& side, std::span<float> block, float ChorusVoice::*gain,
                                int at) noexcept {
    const auto frames = static_cast<int>(block.size());
    Step wet{}, fresh;
    for (std::size_t i = 0; i < m_sound.voices.size(); ++i) {
        const float loud = m_sound.voices[i].*gain;
        if (loud == 0.0f) continue;
        side.line.addTo({wet.data(), block.size()}, m_delays[i].at(at), m_delays[i].slope(), loud);
    }
    side.highCut.process(wet.data(), wet.data(), frames);

    const float* in = block.data();
    if (m_sound.lowCutHz > 0.0f) {
        side.lowCut.processHighPass(in, fresh.data(), frames);
        in = fresh.data();
    }
    for (int i = 0; i < frames; ++i) fresh[i] = in[i] + m_feedback.at(at + i) * wet[i];
    side.line.write({fresh.data(), block.size()});
    for (int i = 0; i < frames; ++i) {
        block[i] = m_dry.at(at + i) * block[i] + m_wet.at(at + i) * wet[i];
    }
}
