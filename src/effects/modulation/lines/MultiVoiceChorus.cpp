/*
 * Reads a delay line with several voices, whose delays an LFO moves, and mixes them with the dry
 * sound. apply() turns the knobs into targets, plan() moves the LFO on and aims the voices'
 * delays, and play() works through the step in pieces. Each piece reads the line before it writes
 * to it, so it may not be longer than the shortest delay allows.
 */
#include "effects/modulation/lines/MultiVoiceChorus.h"

#include <cmath>
#include <numbers>

#include "dsp/math/sine.h"

namespace {

constexpr float kLongestSeconds = 0.06f;
constexpr float kShortest = 3.0f;  // samples
constexpr float kButterworth = 0.7071f;

}  // namespace

MultiVoiceChorus::MultiVoiceChorus(const ChorusUnit& unit) : UnitFx(unit) {
    onSampleRateChanged();
    setDefaults();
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
        side.highCut.clear();
    }
}

void MultiVoiceChorus::apply(int param, float value) {
    UnitFx::apply(param, value);
    designFilters();
    const ChorusSound& sound = heard();
    const bool vibrato = isVibrato();
    m_middle.set(sound.delayMs);
    m_depth.set(vibrato ? sound.vibratoMs : sound.depthMs);
    m_octaves.set(sound.octaves);
    m_feedback.set(sound.feedback);
    // A vibrato has no dry sound: a quarter of a turn has a cosine of 0 and a sine of 1.
    const float quarter = 0.25f * (vibrato ? 1.0f : sound.mix);
    // Feedback makes the wet sound louder; this keeps its power.
    const float calm = std::sqrt(1.0f - sound.feedback * sound.feedback);
    // With a mix of 0.5, a level of 1 and a feedback of 0.6, calm is 0.8, the dry gain 0.71 and
    // the wet one 0.57.
    m_mix.set(sound.level * cosineOfTurns(quarter), sound.level * calm * sineOfTurns(quarter));
}

void MultiVoiceChorus::designFilters() noexcept {
    for (Side& side : m_sides) {
        side.lowCut.setHighPassCutoff(m_sound.lowCutHz);
        side.highCut.designLowPass(0.0f, m_sound.highCutHz, kButterworth);
    }
}

void MultiVoiceChorus::plan() noexcept {
    const ChorusSound& sound = heard();
    // Only the unit's own chorus can follow the tempo; a vibrato or a preset keeps the rate it is
    // given.
    advancePhase(isVibrato() ? sound.vibratoHz : &sound == &m_sound ? lfoHz() : sound.rateHz);
    for (Glide* glide : {&m_middle, &m_depth, &m_octaves, &m_feedback}) glide->plan();
    m_mix.plan();
    aimVoices(WaveTable::of(static_cast<Lfo::Waveform>(sound.shape)));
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
        // One octave on a middle of 4 ms sweeps from 2 to 8 ms, whereas the depth below adds as
        // many ms as it takes away.
        const float swept = m_middle.value() * std::exp2(m_octaves.value() * lfo);
        const float ms = swept * voice.stretch + m_depth.value() * lfo;
        m_delays[i].reach(std::clamp((ms - inFilter) * perMs, kShortest, longest));
        // A ramp is shortest at one of its ends, so both count.
        shortest = std::min({shortest, m_delays[i].at(0), m_delays[i].end()});
    }
    // A shortest delay of 3 samples gives pieces of 2 frames. It must not be 0, or the loop in
    // play() would not end.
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
    // Zeroed because addTo() adds one voice to the other; fresh is filled before it is read.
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
    // The feedback is taken after the high cut, so each round loses more treble. The low cut
    // touches only the new input.
    for (int i = 0; i < frames; ++i) fresh[i] = in[i] + m_feedback.at(at + i) * wet[i];
    side.line.write({fresh.data(), block.size()});
    // The block still holds the dry input here, as the sound for the line went into fresh.
    m_mix.add(block, wet.data(), at);
}
