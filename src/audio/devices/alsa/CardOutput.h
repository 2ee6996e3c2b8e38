#pragma once

#include <zita-alsa-pcmi.h>

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

/// The way out of a sound card. On the thread that plays it.
class CardOutput {
public:
    using Period = std::array<std::vector<float>, 2>;  // left and right

    explicit CardOutput(std::unique_ptr<Alsa_pcmi> pcm);

    Alsa_pcmi& pcm() noexcept { return *m_pcm; }
    const Alsa_pcmi& pcm() const noexcept { return *m_pcm; }

    /// How many frames there is room for, once it is a period; 0 when it ran dry and began anew.
    int32_t wait() noexcept;
    void write(const Period& sound) noexcept;
    /// For an output that follows an input with the same clock, of which so many frames are waiting
    /// still: keeps the delay between them. `sound` changes.
    ///
    /// After either way stood still for a moment, more or less is on its way than before. That
    /// would stay: the guitar would come late, or be torn by the least delay of this thread. So a
    /// period is left out or put in, without a click.
    void writeInStep(Period& sound, int32_t waiting) noexcept;
    /// How often nothing was left to play. On any thread.
    int timesRunDry() const noexcept { return m_timesRunDry; }

private:
    const std::unique_ptr<Alsa_pcmi> m_pcm;
    const int32_t m_frames;  // of a period
    float m_excess = 0.0f;   // frames on their way beyond those that should be, smoothed
    Period m_before;
    bool m_isLeftOut = false;  // the period before
    std::atomic<int> m_timesRunDry = 0;
};
