#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <thread>

/// Silences what goes over some wires while they are changed, and nothing else. It then rises for a
/// second, as after every start: by the end it is known whether a microphone hears the speaker.
class WireFade {
public:
    /// Any thread but the audio thread. Returns in silence, or when no sound is called for.
    void begin() {
        using namespace std::chrono_literals;
        m_isOpen = false;
        const auto end = std::chrono::steady_clock::now() + 200ms;  // the longest period
        while (m_gain > 0.0f && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(1ms);
    }
    void end() { m_isOpen = true; }

    // Audio thread.
    bool isOver() const noexcept { return m_isOpen && m_gain == 1.0f; }
    /// Left and right, in place.
    void process(const std::array<float*, 2>& sound, int32_t frames, int32_t rateHz) noexcept {
        const float step = (m_isOpen ? 1.0f : -100.0f) / static_cast<float>(rateHz);
        float gain = m_gain;
        for (int32_t i = 0; i < frames; ++i) {
            gain = std::clamp(gain + step, 0.0f, 1.0f);
            for (float* side : sound) side[i] *= gain;
        }
        m_gain = gain;
    }

private:
    std::atomic<bool> m_isOpen = true;
    std::atomic<float> m_gain = 1.0f;
};
