#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "dsp/math/smoothStep.h"

/// A waveshaper, or a gain before or behind one, whose settings may change while it plays: the
/// sound crossfades from the old curve to the new one. What comes in the meantime waits for its
/// turn.
template <class Curve>
class CurveGlide {
public:
    static constexpr std::size_t kChunk = 256;  // the most samples that `bend` gets at a time

    /// `isLate`: when stages in front have changed over, and what that did to their DC has gone.
    void set(const Curve& curve, bool isLate = false) noexcept {
        if (isLate && m_wasHeard && m_toWait == 0) m_toWait = kWait;
        m_next = curve;
        m_isNew = true;
    }
    /// `bend` runs a curve over a block, in place.
    template <class Bend>
    void run(std::span<float> sound, Bend&& bend) noexcept {
        while (!sound.empty() && (m_isNew || m_toGlide > 0)) {
            const bool isWaiting = m_toGlide == 0 && m_toWait > 0;
            if (m_toGlide == 0 && !isWaiting) takeOver();
            const std::size_t most = isWaiting ? std::min<std::size_t>(kChunk, m_toWait) : kChunk;
            const auto part = sound.first(std::min(sound.size(), most));
            m_toGlide > 0 ? glide(part, bend) : bend(m_now, part);
            if (isWaiting) m_toWait -= static_cast<int>(part.size());
            sound = sound.subspan(part.size());
        }
        if (!sound.empty()) bend(m_now, sound);
        m_wasHeard = true;
    }

private:
    static constexpr int kGlide = 512;   // samples: 12 ms, or 6 where the rate is doubled
    static constexpr int kWait = 5'300;  // samples: 60 ms where the rate is doubled

    void takeOver() noexcept {
        m_before = m_now;
        m_now = m_next;
        m_isNew = false;
        m_toGlide = m_wasHeard ? kGlide : 0;
    }
    template <class Bend>
    void glide(std::span<float> sound, Bend&& bend) noexcept {
        std::array<float, kChunk> memory;
        const std::span<float> before = std::span(memory).first(sound.size());
        std::ranges::copy(sound, before.begin());
        bend(m_before, before);
        bend(m_now, sound);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            m_toGlide = std::max(m_toGlide - 1, 0);
            const float left = smoothStep(static_cast<float>(m_toGlide) / kGlide);
            sound[i] += (before[i] - sound[i]) * left;
        }
    }

    Curve m_now{};
    Curve m_next{};
    Curve m_before{};
    int m_toGlide = 0;
    int m_toWait = 0;  // before the next one takes over
    bool m_isNew = false;
    bool m_wasHeard = false;
};
