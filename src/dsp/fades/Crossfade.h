#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <type_traits>
#include <variant>

#include "dsp/math/smoothStep.h"
#include "dsp/sampleRate.h"

/// A switch, a list or a curve that never clicks: for 10 ms the old choice and the new one both
/// play, and the sound fades from one to the other. What is chosen meanwhile waits for the end of
/// the fade. Each of the two has a `State` of its own, such as a filter; that of a new choice
/// starts afresh. Until it is first heard it is at its choice at once.
template <class Choice, class State = std::monostate>
class Crossfade {
public:
    static constexpr std::size_t kLongest = 512;  // frames in a fade: a block at the doubled rate

    /// The fade begins after `waitSeconds`, for what must follow another one.
    void choose(const Choice& choice, float waitSeconds = 0.0f) noexcept {
        m_wanted = choice;
        if (!m_wasHeard) m_live.choice = choice;
        if (m_toWait <= 0) m_toWait = static_cast<int>(waitSeconds * g_sampleRate);
    }
    /// Forgets the sound, and is at its choice at once.
    void clear() noexcept {
        m_live = {m_wanted, {}};
        m_left = 0.0f;
        m_toWait = 0;
        m_wasHeard = false;
    }

    /// `play(choice, state, sound)`, or `play(choice, sound)`, works on the sound in place.
    template <class Play>
    void process(std::span<float> sound, Play&& play) noexcept {
        m_wasHeard = true;
        while (!sound.empty()) {
            if (m_left == 0.0f && m_toWait <= 0 && !(m_wanted == m_live.choice)) start();
            const std::span<float> part = sound.first(std::min(sound.size(), longestPart()));
            m_left > 0.0f ? fade(part, play) : run(m_live, part, play);
            m_toWait -= std::min(m_toWait, static_cast<int>(part.size()));
            sound = sound.subspan(part.size());
        }
    }

private:
    static constexpr float kSeconds = 0.01f;

    struct Side {
        Choice choice{};
        [[no_unique_address]] State state{};
    };

    void start() noexcept {
        m_leaving = m_live;
        m_live = {m_wanted, {}};
        m_left = 1.0f;
    }
    std::size_t longestPart() const noexcept {
        if (m_left > 0.0f) return kLongest;
        return m_toWait > 0 ? static_cast<std::size_t>(m_toWait) : SIZE_MAX;
    }

    template <class Play>
    static void run(Side& side, std::span<float> sound, Play& play) noexcept {
        if constexpr (std::is_invocable_v<Play&, Choice&, std::span<float>>) {
            play(side.choice, sound);
        } else {
            play(side.choice, side.state, sound);
        }
    }
    template <class Play>
    void fade(std::span<float> sound, Play& play) noexcept {
        std::array<float, kLongest> before;
        std::ranges::copy(sound, before.begin());
        run(m_leaving, {before.data(), sound.size()}, play);
        run(m_live, sound, play);
        const float step = 1.0f / (kSeconds * g_sampleRate);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            m_left = std::max(m_left - step, 0.0f);
            sound[i] += (before[i] - sound[i]) * smoothStep(m_left);
        }
    }

    Choice m_wanted{};
    Side m_live;
    Side m_leaving;
    float m_left = 0.0f;  // of the fade, from 1 to 0
    int m_toWait = 0;     // frames before the next one
    bool m_wasHeard = false;
};
