#pragma once

#include <array>
#include <memory>

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/delay/lines/EchoTape.h"

/// Two lines that repeat side by side, or cross over: then each hears the echoes of the other.
class EchoPair {
public:
    using Sides = std::array<std::array<float, kStepFrames>, 2>;
    enum Kind : uint8_t { Straight, Crossed, Reversed };

    explicit EchoPair(Kind kind);

    /// Main thread; see EchoTape.
    void resize(float leastSamples, float seconds);
    void clear() noexcept;
    void fadeOut() noexcept;
    void leap() noexcept;
    void setTarget(std::size_t side, double samples) noexcept { m_lines[side]->setTarget(samples); }
    void setRepeats(float gain) noexcept;
    /// What each repeat loses. Never called: nothing.
    void setTone(float highCutHz) noexcept;

    /// Before each step of kStepFrames; the wobble is in samples.
    void plan(double leftWobble = 0.0, double rightWobble = 0.0) noexcept;
    /// Turns the first `frames` of a sound, which lie at `at` in the step, into their echoes.
    void process(Sides& sound, int frames, int at) noexcept;

private:
    void hear(std::size_t side, std::span<float> echoes, int at) noexcept;

    Kind m_kind;
    bool m_dark = false;
    std::array<std::unique_ptr<EchoTape>, 2> m_lines;
    std::array<FiltOnePole, 2> m_tone;
    Glide m_repeats;
};
