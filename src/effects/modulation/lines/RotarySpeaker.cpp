/*
 * Splits the mono sum into treble and bass, gives each a rotor with its own speed, and lets two
 * ears hear both. plan() moves the rotors on and aims each ear's delay, level and treble by the
 * angle, so that pitch and loudness swing with it. play() reads the lines for both ears and then
 * writes the new bands, so no delay may be shorter than a step.
 */
#include "effects/modulation/lines/RotarySpeaker.h"

#include <cmath>

#include "dsp/math/sine.h"

namespace {
constexpr float kNearestMs = 1.7f;
constexpr float kDullHz = 2500.0f;
constexpr float kMicrophone = 1.4f;  // as loud as the dry sound
}  // namespace

RotarySpeaker::RotarySpeaker(const RotaryUnit& unit) : UnitFx(unit) {
    m_rotors[0].build = {1.0f, 0.4f, 0.45f, 0.35f, 0.4f};
    m_rotors[1].build = {0.85f, 1.6f, 0.25f, 0.6f, 1.0f};
    for (Rotor& rotor : m_rotors) {
        // Done once, with the closeness that the unit brings along. A closeness of 2 squares the
        // shades, 0.5 to 0.25, and makes the reach 1.41 times as long; 1 changes nothing.
        Build& build = rotor.build;
        build.reachMs *= std::sqrt(m_sound.closeness);
        build.shade = std::pow(build.shade, m_sound.closeness);
        build.shadeTreble = std::pow(build.shadeTreble, m_sound.closeness);
    }
    // Comes after the builds, since reset() takes the rotors' speeds from them.
    onSampleRateChanged();
    setDefaults();
}

void RotarySpeaker::onSampleRateChanged() {
    // With this Q the two bands add up to all of the sound, once one of them is turned over.
    m_rotors[0].band.designHighPass(0.0f, m_sound.crossoverHz, 0.5f);
    m_rotors[1].band.designLowPass(0.0f, m_sound.crossoverHz, 0.5f);
    for (Rotor& rotor : m_rotors) {
        rotor.line.resize(static_cast<int>(0.01f * g_sampleRate) + 2 * kStepFrames);
    }
    for (auto& side : m_ears) {
        for (Ear& ear : side) ear.dull.setLowPassCutoff(kDullHz);
    }
    reset();
}

void RotarySpeaker::reset() {
    UnitFx::reset();
    for (Rotor& rotor : m_rotors) {
        rotor.band.clear();
        rotor.line.clear();
        rotor.phase.clear();
        // Starts at the wanted speed, so that only a later change is heard as a glide.
        rotor.hz = rotor.build.pace * (m_sound.fast > 0.5f ? m_sound.fastHz : m_sound.slowHz);
    }
    for (auto& side : m_ears) {
        for (Ear& ear : side) {
            ear.delay.restart();
            ear.dull.clear();
        }
    }
}

void RotarySpeaker::apply(int param, float value) {
    UnitFx::apply(param, value);
    // The minus turns the treble over, which lets the two bands add up.
    m_horn.set(-m_sound.hornLevel);
    m_drum.set(m_sound.drumLevel);
    m_mix.set(cosineOfTurns(0.25f * m_sound.mix), sineOfTurns(0.25f * m_sound.mix));
}

void RotarySpeaker::plan() noexcept {
    const float seconds = kStepFrames / g_sampleRate;
    const float wantedHz = m_sound.fast > 0.5f ? m_sound.fastHz : m_sound.slowHz;
    for (Rotor& rotor : m_rotors) {
        // Closes the same share of the gap in each step: if the share is 0.1, a rotor at 1 Hz that
        // wants 7 goes to 1.6. More build.seconds make it slower.
        rotor.hz += (rotor.build.pace * wantedHz - rotor.hz) * seconds / rotor.build.seconds;
        rotor.phase.advance(rotor.hz, seconds);
    }
    m_horn.plan();
    m_drum.plan();
    const double horn = m_rotors[0].phase.turns();
    // The drum turns against the horn; taking the phase from 1 keeps the result above 0.
    const double drum = 1.0 - m_rotors[1].phase.turns();
    for (std::size_t side = 0; side < m_ears.size(); ++side) {
        const double place = side == 0 ? 0.0 : m_sound.apart;
        aim(m_ears[side][0], m_rotors[0], horn + place, m_horn.value());
        aim(m_ears[side][1], m_rotors[1], drum + place, m_drum.value());
    }
    m_mix.plan();
}

/// `turns` is how far the rotor has turned away from the microphone.
void RotarySpeaker::aim(Ear& ear, const Rotor& rotor, double turns, float level) noexcept {
    const Build& build = rotor.build;
    // 0 at the microphone, 0.5 after a quarter of a turn and 1 after half a turn.
    const float away = 0.5f - 0.5f * cosineOfTurns(static_cast<float>(turns));
    const float ms = kNearestMs + 2.0f * build.reachMs * away;
    ear.delay.reach(std::max(kStepFrames + 3.0f, 0.001f * ms * g_sampleRate));
    ear.level.reach(kMicrophone * level * std::lerp(1.0f, build.shade, away));
    ear.treble.reach(std::lerp(1.0f, build.shadeTreble, away));
}

void RotarySpeaker::play(std::span<float> left, std::span<float> right, int at) noexcept {
    Step mono, wet;
    for (std::size_t i = 0; i < left.size(); ++i) {
        // Taken before the loop below mixes into left and right.
        mono[i] = right.empty() ? left[i] : 0.5f * (left[i] + right[i]);
    }
    for (std::size_t side = 0; side < m_ears.size(); ++side) {
        const std::span<float> block = side == 0 ? left : right;
        if (block.empty()) continue;
        wet.fill(0.0f);
        for (std::size_t i = 0; i < m_rotors.size(); ++i) {
            listen(m_ears[side][i], m_rotors[i], std::span(wet).first(block.size()), at);
        }
        m_mix.add(block, wet.data(), at);
    }
    // Written once, after both ears have read, as they share the rotors' lines.
    for (Rotor& rotor : m_rotors) {
        Step band;
        rotor.band.process(mono.data(), band.data(), static_cast<int>(left.size()));
        rotor.line.write(std::span(band).first(left.size()));
    }
}

void RotarySpeaker::listen(Ear& ear, const Rotor& rotor, std::span<float> out, int at) noexcept {
    Step heard{}, dull;
    rotor.line.addTo(std::span(heard).first(out.size()), ear.delay.at(at), ear.delay.slope(), 1.0f);
    ear.dull.process(heard.data(), dull.data(), static_cast<int>(out.size()));
    for (std::size_t i = 0; i < out.size(); ++i) {
        const int frame = at + static_cast<int>(i);
        // With a treble of 1 the two parts add up to heard; with 0 only the dull part is left.
        out[i] += ear.level.at(frame) * (dull[i] + ear.treble.at(frame) * (heard[i] - dull[i]));
    }
}
