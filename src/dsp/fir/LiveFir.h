#pragma once

#include <memory>
#include <span>

#include "dsp/fir/Convolver.h"

/// An impulse response that can be replaced while it plays: prepare builds the next one, apply lets
/// it in. It first hears the sound for as long as it rings, and then the sound glides over; what
/// comes meanwhile waits for its turn. For cabinets, equalisers and loaders of responses; one for
/// each channel. Without a response, or with one without taps, the signal passes as it is.
class LiveFir {
public:
    /// Main thread, without the effect's lock: may take long. Frees what no longer plays.
    void prepare(std::span<const float> taps);
    /// Under the effect's lock. All stays as it is when nothing was prepared.
    void apply() noexcept;
    /// The same at once, for a response that rings too long to wait for: it hears `past`, the sound
    /// that came in last, which is overwritten.
    void applyAfter(std::span<float> past) noexcept;
    bool isChanging() const noexcept { return m_isWaiting || m_toGlide > 0; }
    /// Forgets what was played.
    void clear() noexcept;

    void process(std::span<float> block) noexcept;

private:
    void letIn() noexcept;
    void glide(std::span<float> block) noexcept;

    std::unique_ptr<Convolver> m_next;
    std::unique_ptr<Convolver> m_waiting;
    std::unique_ptr<Convolver> m_live = std::make_unique<Convolver>();
    std::unique_ptr<Convolver> m_leaving;  // still heard while the sound glides over
    bool m_isNextReady = false;
    bool m_isWaiting = false;
    bool m_wasHeard = false;
    int m_toListen = 0;  // frames until the glide begins
    int m_toGlide = 0;   // frames
};
