#pragma once

#include "dsp/delay/DelayLine.h"
#include "dsp/fades/Crossfade.h"

/// A delay of whole samples, from 0 on. It crossfades to another length, so no pitch bends.
class SwitchedDelay {
public:
    static constexpr std::size_t kLongest = 256;  // frames at a time

    /// Main thread: makes room for this time at the current rate, and clears.
    void resize(float seconds) {
        m_most = static_cast<int>(seconds * g_sampleRate) + 1;
        m_line.resize(m_most + static_cast<int>(kLongest) + 2);
        m_delay.clear();
    }
    void setDelay(int samples) noexcept { m_delay.choose(std::clamp(samples, 0, m_most)); }
    void clear() noexcept { m_line.clear(); }

    void process(std::span<float> block) noexcept {
        m_line.write(block);
        m_delay.process(block, [this](int delay, auto&, std::span<float> sound) {
            if (delay > 0) m_line.readAhead(delay + static_cast<double>(sound.size()), 0.0, sound);
        });
    }

private:
    DelayLine m_line;
    Crossfade<int> m_delay;
    int m_most = 0;
};
