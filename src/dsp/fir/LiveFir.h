#pragma once

#include <memory>
#include <span>

#include "dsp/fir/Convolver.h"

/// An impulse response that can be replaced while it plays: prepare builds the next one, apply lets
/// it in, and the sound glides over. For cabinets, equalisers and loaders of responses; one for
/// each channel. Without a response, or with one without taps, the signal passes as it is.
class LiveFir {
public:
    /// Main thread, without the effect's lock: may take long. Frees what no longer plays.
    void prepare(std::span<const float> taps);
    /// Under the effect's lock. All stays as it is when nothing was prepared.
    void apply() noexcept;
    /// The same for a response that answers late, and would leave a gap if it began in silence: it
    /// first hears `past`, the sound that came in last, which is overwritten.
    void applyAfter(std::span<float> past) noexcept;
    /// Forgets what was played.
    void clear() noexcept;

    void process(std::span<float> block) noexcept;

private:
    void glide(std::span<float> block) noexcept;

    std::unique_ptr<Convolver> m_next;
    std::unique_ptr<Convolver> m_live = std::make_unique<Convolver>();
    std::unique_ptr<Convolver> m_leaving;  // still heard while the sound glides over
    bool m_isNextReady = false;
    bool m_wasHeard = false;
    int m_toGlide = 0;  // frames
};
