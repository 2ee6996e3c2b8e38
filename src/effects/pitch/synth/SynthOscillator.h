#pragma once

#include <array>
#include <random>
#include <span>

#include "dsp/envelopes/Glide.h"

/// One oscillator of the synth. Frequency, amplitude and duty glide.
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
    void setWaveType(int wave) noexcept { m_wave = isWave(wave) ? static_cast<Wave>(wave) : Sine; }
    /// From a standstill at 0 Hz it doesn't glide, nor to one.
    void setFrequency(float hz) noexcept;
    void setAmplitude(float gain) noexcept { m_amplitude.setTarget(gain); }
    void setDuty(float value) noexcept { m_duty.setTarget(dutyOf(value)); }
    float getDuty() const noexcept { return m_duty.target(); }
    /// The share of a period in which a triangle rises and a square is low.
    static float dutyOf(float value) noexcept { return 0.2f + 0.6f * value; }

    void process(std::span<float> out) noexcept;

private:
    /// One of the one-pole low-passes whose sum turns white noise pink.
    struct NoiseStage {
        float coefficient = 0.0f, gain = 0.0f, state = 0.0f;
    };

    static bool isWave(int number) noexcept { return number >= Sine && number <= RandomLevel; }
    template <class Shape>
    void fill(std::span<float> out, Shape shape) noexcept;
    /// From -1 to 1.
    float random() noexcept;
    float pinkNoise() noexcept;

    Wave m_wave = Sine;
    float m_rate = 44100.0f;
    double m_turns = 0.0;
    Glide m_hz, m_amplitude, m_duty;
    float m_held = 0.0f;  // the square on its way, or the random level
    std::array<NoiseStage, 10> m_stages;
    std::minstd_rand m_random;
};
