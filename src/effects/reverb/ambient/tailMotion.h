#pragma once

#include <array>
#include <span>

#include "dsp/delay/DelayLine.h"
#include "dsp/envelopes/Ramp.h"
#include "dsp/sampleRate.h"

// What keeps the tail of a reverb moving, a step of kStepFrames at a time.

/// The sound's own echo two milliseconds later, swaying.
class Sway {
public:
    void resize() { m_line.resize(0.01f, g_sampleRate); }
    void clear() noexcept { m_line.clear(); }
    void process(std::span<float> sound, const Ramp& delay, int at) noexcept {
        std::array<float, kStepFrames> echo;
        const std::span late{echo.data(), sound.size()};
        m_line.readAhead(delay.at(at - 1), delay.slope(), late);
        m_line.write(sound);
        for (std::size_t i = 0; i < sound.size(); ++i) sound[i] = 0.5f * (sound[i] + echo[i]);
    }

private:
    DelayLine m_line;
};

/// Three all-passes in a row, which hear themselves again.
class Phaser {
public:
    void clear() noexcept { *this = {}; }
    void process(std::span<float> sound, const Ramp& coefficient, int at) noexcept {
        for (float& sample : sound) {
            const float a = coefficient.at(at++);
            float x = sample + kAgain * m_last;
            for (Stage& stage : m_stages) {
                const float y = a * (x - stage.y) + stage.x;
                stage = {x, y};
                x = y;
            }
            sample = m_last = x;
        }
    }

private:
    static constexpr float kAgain = 0.6f;
    struct Stage {
        float x = 0.0f, y = 0.0f;
    };
    std::array<Stage, 3> m_stages;
    float m_last = 0.0f;
};
