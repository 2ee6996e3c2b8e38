#pragma once

#include <algorithm>
#include <array>
#include <span>

/// A waveshaper whose coefficients may change while it plays: the sound crossfades from the old
/// curve to the new one. What comes in the meantime waits for its turn.
template <class Curve>
class CurveGlide {
public:
    void set(const Curve& curve) noexcept {
        m_next = curve;
        m_isNew = true;
    }
    void jumpTo(const Curve& curve) noexcept {
        m_now = curve;
        m_toGlide = 0;
        m_isNew = false;
    }
    /// `bend` runs a curve over a block, in place.
    template <class Bend>
    void run(std::span<float> sound, Bend&& bend) noexcept {
        while (!sound.empty() && (m_isNew || m_toGlide > 0)) {
            if (m_toGlide == 0) takeOver();
            const auto part = sound.first(std::min<std::size_t>(sound.size(), m_toGlide));
            glide(part, bend);
            sound = sound.subspan(part.size());
        }
        if (!sound.empty()) bend(m_now, sound);
        m_wasHeard = true;
    }

private:
    static constexpr int kGlide = 256;  // samples: 6 ms, or 3 where the rate is doubled

    void takeOver() noexcept {
        m_before = m_now;
        m_now = m_next;
        m_isNew = false;
        m_toGlide = m_wasHeard ? kGlide : 0;
    }
    template <class Bend>
    void glide(std::span<float> sound, Bend&& bend) noexcept {
        if (sound.empty()) return;
        std::array<float, kGlide> memory;
        const std::span<float> before = std::span(memory).first(sound.size());
        std::ranges::copy(sound, before.begin());
        bend(m_before, before);
        bend(m_now, sound);
        for (std::size_t i = 0; i < sound.size(); ++i) {
            sound[i] += (before[i] - sound[i]) * static_cast<float>(--m_toGlide) / kGlide;
        }
    }

    Curve m_now{};
    Curve m_next{};
    Curve m_before{};
    int m_toGlide = 0;
    bool m_isNew = false;
    bool m_wasHeard = false;
};
