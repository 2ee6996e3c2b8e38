#pragma once

#include <array>

#include "dsp/delay/DelayLine.h"
#include "dsp/fades/Fade.h"
#include "dsp/fades/StepSound.h"

/// Plays a pattern of taps from a line for each channel, and places each between the sides. Any
/// change is a crossfade from the old pattern to the new one.
class TapPanner {
public:
    static constexpr std::size_t kMostTaps = 32;
    struct Tap {
        double delay = 0.0;  // samples; it is held within the line
        float level = 0.0f;
        float pan = 0.5f;  // 0 folds both lines to the left; 0.5 keeps each on its side

        bool operator==(const Tap&) const = default;
    };

    TapPanner() noexcept { m_arrival.setOn(true); }
    void setTap(std::size_t index, const Tap& tap) noexcept;

    /// Before each step of kStepFrames. `line` tells how long the lines are.
    void plan(const DelayLine& line) noexcept;
    /// Adds the taps of the frames that were written last. With one channel `right` is empty, and
    /// the taps have no side.
    void process(const DelayLine& leftLine, const DelayLine& rightLine, std::span<float> left,
                 std::span<float> right, int at) const noexcept;

    /// A tap as it is played.
    struct Voice {
        int32_t whole;  // its delay
        float fraction;
        float level;
        float staysLeft, staysRight;  // the shares of each line that don't cross over
    };

private:
    struct Pattern {
        std::array<Voice, kMostTaps> voices;  // only those that are heard
        std::size_t count = 0;

        void addTo(const DelayLine& leftLine, const DelayLine& rightLine, std::span<float> left,
                   std::span<float> right) const noexcept;
    };

    std::array<Tap, kMostTaps> m_taps;
    bool m_changed = false;
    Pattern m_now, m_before;
    Fade m_arrival;
};
