#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <variant>

#include "dsp/math/smoothStep.h"
#include "dsp/sampleRate.h"

/// A switch or a list that never clicks: for 10 ms the old choice and the new one both play, and
/// the sound fades from one to the other. What is chosen meanwhile waits for the end of the fade.
/// Each of the two has a `State` of its own, such as a filter; that of a new choice starts afresh.
template <class Choice, class State = std::monostate>
class Crossfade {
public:
    static constexpr std::size_t kLongest = 256;  // frames at a time

    void choose(Choice choice) noexcept {
        m_wanted = choice;
        if (!m_wasHeard) m_live.choice = choice;
    }
    /// Forgets the sound, and is at the wanted choice at once.
    void clear() noexcept {
        m_live = {m_wanted, {}};
        m_left = 0.0f;
        m_wasHeard = false;
    }

    /// `play(choice, state, sound)` works on the sound in place.
    template <class Play>
    void process(std::span<float> sound, Play&& play) noexcept {
        m_wasHeard = true;
        if (m_left == 0.0f && m_wanted != m_live.choice) start();
        if (m_left == 0.0f) return play(m_live.choice, m_live.state, sound);

        std::array<float, kLongest> before;
        std::ranges::copy(sound, before.begin());
        play(m_leaving.choice, m_leaving.state, std::span(before.data(), sound.size()));
        play(m_live.choice, m_live.state, sound);
        const float step = 1.0f / (kSeconds * g_sampleRate);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            m_left = std::max(m_left - step, 0.0f);
            sound[i] += (before[i] - sound[i]) * smoothStep(m_left);
        }
    }

private:
    static constexpr float kSeconds = 0.01f;

    struct Side {
        Choice choice{};
        State state{};
    };

    void start() noexcept {
        m_leaving = m_live;
        m_live = {m_wanted, {}};
        m_left = 1.0f;
    }

    Choice m_wanted{};
    Side m_live;
    Side m_leaving;
    float m_left = 0.0f;  // of the fade, from 1 to 0
    bool m_wasHeard = false;
};
