/*
 * Generates one wave at a time from a phase counted in turns. The setters only move targets; fill
 * steps the glides once a frame and hands phase and duty to a small function for each wave. During
 * a crossfade process plays more than one wave, each from the same saved motion. The sample rate
 * must be set before playing, since it fixes the frequency glide, the limit on the frequency and
 * the stages of the pink noise.
 */
#include "effects/pitch/synth/SynthOscillator.h"

#include <algorithm>
#include <numbers>

#include "dsp/math/gain.h"
#include "dsp/math/sine.h"

namespace {

/// Rises for `duty` of a turn, and falls for the rest.
float triangle(float turns, float duty) noexcept {
    // The duty must lie between 0 and 1, both excluded, or one slope divides by zero. With a duty
    // of 0.25 the wave is at 0 after 0.125 turns and peaks at 1 after 0.25.
    return 2.0f * (turns < duty ? turns / duty : (1.0f - turns) / (1.0f - duty)) - 1.0f;
}

}  // namespace

const wchar_t* SynthOscillator::getWaveName(int wave) noexcept {
    constexpr const wchar_t* kNames[] = {
        L"Sine",   L"Cosine",   L"Triangle",    L"Square",     L"Rounded Square",
        L"Saw Up", L"Saw Down", L"White Noise", L"Pink Noise", L"Random Level"};
    return isWave(wave) ? kNames[wave] : L"??";
}

SynthOscillator::SynthOscillator(unsigned seed) : m_random(seed) {
    m_now.amplitude.setShare(0.01f);
    m_now.duty.setShare(0.001f);
    m_now.duty.set(0.5f);
    m_now.duty.arrive();
}

void SynthOscillator::setSampleRate(float rate) noexcept {
    constexpr float kTwoPi = 2.0f * std::numbers::pi_v<float>;
    constexpr float kGlideSeconds = 2000.0f / 44100.0f;
    m_rate = rate;
    m_now.hz.setTime(kGlideSeconds, rate);

    // Each stage lies two octaves below the one before, and is 6 dB louder.
    m_stages = {};
    // The first corner is chosen so that its coefficient stays just below 1. At 48000 Hz it is
    // about 7638 Hz, and dividing by 4 gives seven stages down to about 1.9 Hz; the other three
    // keep zeros and add nothing.
    float cornerHz = rate / kTwoPi - 1.0f, gain = 1.0f, sum = 0.0f;
    for (NoiseStage& stage : m_stages) {
        if (cornerHz <= 1.0f) break;
        stage = {.coefficient = cornerHz * kTwoPi / rate, .gain = gain};
        sum += gain;
        cornerHz /= 4.0f;
        gain *= dbToGain(6.0f);
    }
    // Scales the gains so that they sum to 18.197, however many stages the rate allows.
    for (NoiseStage& stage : m_stages) stage.gain *= 18.197f / sum;
}

void SynthOscillator::setFrequency(float hz) noexcept {
    hz = std::min(hz, 0.49f * m_rate);
    // The synth sets the frequency at each plan, so a repeated target leaves a glide under way as
    // it is.
    if (hz == m_now.hz.target()) return;
    const bool glides = hz != 0.0f && m_now.hz.target() != 0.0f;
    m_now.hz.set(hz);
    if (!glides) m_now.hz.arrive();
}

float SynthOscillator::random() noexcept {
    return static_cast<float>(m_random()) * (2.0f / static_cast<float>(m_random.max())) - 1.0f;
}

float SynthOscillator::pinkNoise() noexcept {
    const float white = random();
    float sum = 0.0f;
    for (NoiseStage& stage : m_stages) {
        stage.state += stage.coefficient * (white - stage.state);
        sum += stage.gain * stage.state;
    }
    return sum;
}

/// `shape` is told the phase in turns, the duty, and whether a period has just begun.
template <class Shape>
void SynthOscillator::fill(std::span<float> out, Shape shape) noexcept {
    // Phase is summed in double, as float errors would build up over a long note. One subtraction
    // is enough to wrap it, because setFrequency keeps a step below half a turn.
    const double secondsPerFrame = 1.0 / m_rate;
    auto [turns, hz, amplitude, duty] = m_now;  // in registers
    for (float& sample : out) {
        const double advance = hz.step() * secondsPerFrame;
        // Right after a wrap the phase is smaller than one step. At 480 Hz and a rate of 48000 the
        // step is 0.01: 0.995 wraps to 0.005 and begins a period, while the next, 0.015, doesn't.
        sample = amplitude.step() * shape(static_cast<float>(turns), duty.step(), turns < advance);
        turns += advance;
        if (turns >= 1.0) turns -= 1.0;
    }
    m_now = {turns, hz, amplitude, duty};
}

void SynthOscillator::process(std::span<float> out) noexcept {
    const Motion start = m_now;
    m_wave.process(out, [&](Wave wave, float& held, std::span<float> sound) {
        m_now = start;  // while one wave fades into another, they play in step
        play(wave, held, sound);
    });
}

void SynthOscillator::play(Wave wave, float& held, std::span<float> out) noexcept {
    constexpr float kNoiseGain = 0.7586f;
    // At 48000 Hz this is about 0.417 a frame, so the way from -1 to 1 takes 4.8 frames.
    const float slew = 2.0f / (m_rate * 0.0001f);  // a square's edge takes 0.1 ms
    const auto square = [&](float slewInCorners) {
        fill(out, [&](float turns, float duty, bool) {
            // Beyond 0.8 on either side the rounded square moves at a fiftieth of the speed, which
            // bends its corners; the plain square passes the same slew for both.
            const float step = std::abs(held) > 0.8f ? slewInCorners : slew;
            return held = std::clamp(held + (turns < duty ? -step : step), -1.0f, 1.0f);
        });
    };
    switch (wave) {
        case Sine: return fill(out, [](float turns, float, bool) { return sineOfTurns(turns); });
        case Cosine:
            return fill(out, [](float turns, float, bool) { return cosineOfTurns(turns); });
        case Triangle:
            return fill(out, [](float turns, float duty, bool) { return triangle(turns, duty); });
        case SawUp:
            return fill(out, [](float turns, float, bool) { return triangle(turns, 0.9f); });
        case SawDown:
            return fill(out, [](float turns, float, bool) { return triangle(turns, 0.1f); });
        case Square: return square(slew);
        case RoundedSquare: return square(0.02f * slew);
        case WhiteNoise: return fill(out, [&](auto...) { return kNoiseGain * random(); });
        case PinkNoise: return fill(out, [&](auto...) { return pinkNoise(); });
        case RandomLevel:
            return fill(out, [&](float, float, bool begins) {
                // Draws one level a period and keeps it in `held`, which carries it on from one
                // call to the next.
                if (begins) held = random();
                return kNoiseGain * held;
            });
    }
}
