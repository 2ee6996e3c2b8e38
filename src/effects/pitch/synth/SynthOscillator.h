#pragma once

#include <array>
#include <random>
#include <span>

#include "dsp/envelopes/OnePoleGlide.h"
#include "dsp/fades/Crossfade.h"

/// One oscillator of the synth. Frequency, amplitude and duty glide, and a new wave fades in.
class SynthOscillator {
public:
    // clang-format off
    enum Wave : int {
        Sine, Cosine, Triangle, Square, RoundedSquare, SawUp, SawDown,
        WhiteNoise, PinkNoise, RandomLevel,
    };
    // clang-format on
    static const wchar_t* getWaveName(int wave) noexcept;

    /// Oscillators with different seeds make different noise.
    explicit SynthOscillator(unsigned seed);
    void setSampleRate(float rate) noexcept;

    /// A number that names no wave chooses the sine.
    void setWaveType(int wave) noexcept {
        m_wave.choose(isWave(wave) ? static_cast<Wave>(wave) : Sine);
    }
    /// From a standstill at 0 Hz it doesn't glide, nor to one.
    void setFrequency(float hz) noexcept;
    void setAmplitude(float gain) noexcept { m_now.amplitude.set(gain); }
    void setDuty(float value) noexcept { m_now.duty.set(dutyOf(value)); }
    float getDuty() const noexcept { return m_now.duty.target(); }
    /// The share of a period in which a triangle rises and a square is low.
    static float dutyOf(float value) noexcept { return 0.2f + 0.6f * value; }

    /// At most 512 frames at a time while a new wave fades in.
    void process(std::span<float> out) noexcept;

private:
    /// One of the one-pole low-passes whose sum turns white noise pink.
    struct NoiseStage {
        float coefficient = 0.0f, gain = 0.0f, state = 0.0f;
    };

    /// Where it is in its period, and what glides.
    struct Motion {
        double turns = 0.0;
        OnePoleGlide hz, amplitude, duty;
    };

    static bool isWave(int number) noexcept { return number >= Sine && number <= RandomLevel; }
    /// `held` is a square on its way, or the random level.
    void play(Wave wave, float& held, std::span<float> out) noexcept;
    template <class Shape>
    void fill(std::span<float> out, Shape shape) noexcept;
    /// From -1 to 1.
    float random() noexcept;
    float pinkNoise() noexcept;

    Crossfade<Wave, float> m_wave;
    float m_rate = 44100.0f;
    Motion m_now;
    std::array<NoiseStage, 10> m_stages;
    std::minstd_rand m_random;
};
