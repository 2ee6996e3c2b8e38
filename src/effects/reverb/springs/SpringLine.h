#pragma once

#include "dsp/delay/DelayLine.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/fades/Fade.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/reverb/springs/AllPassRow.h"

/// The spring of `springrevb`: a delay line whose feedback is dispersed. It counts in samples at
/// any rate.
class SpringLine {
public:
    static constexpr int32_t kLongest = 5000;

    SpringLine();
    void clear() noexcept;
    /// A new delay fades in.
    void setDelay(int32_t samples) noexcept;
    void setFeedback(float gain) noexcept { m_feedback.set(gain); }

    /// Before each step of kStepFrames.
    void plan() noexcept;
    void process(std::span<float> sound, int at) noexcept;

private:
    /// The line's output, `late` samples before its newest one.
    void read(int32_t late, std::span<float> out, int at) const noexcept;

    std::array<FiltBiquad, 4> m_transducer;
    DelayLine m_line;
    AllPassRow m_dispersion;
    int32_t m_target = 1, m_delay = 1, m_delayBefore = 1;
    Glide m_feedback;
    Fade m_arrival;
};
