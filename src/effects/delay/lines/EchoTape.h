#pragma once

#include <span>

#include "dsp/delay/DelayLine.h"
#include "dsp/fades/Fade.h"
#include "dsp/fades/StepSound.h"
#include "dsp/filters/FiltOnePole.h"

/// A delay line in a feedback loop, worked a step of kStepFrames at a time. This is the recording
/// side; the subclasses differ in how they play back. Times are in samples.
class EchoTape {
public:
    /// See expectFeedback. A high note passes the DC blocker unchanged; a low one loses a little
    /// each time, which counts in a line that is made for endless repeats.
    static constexpr float kUsualBlockHz = 5.0f, kEndlessBlockHz = 1.0f;

    explicit EchoTape(float dcBlockHz = kUsualBlockHz) noexcept : m_dcBlockHz(dcBlockHz) {
        erase(1.0f);
    }
    virtual ~EchoTape() = default;

    /// Main thread: makes room for this time, and clears.
    void resize(int32_t samples);
    /// Main thread: the same for the current rate.
    void resizeToSeconds(float seconds);
    /// At once; for when nobody listens.
    virtual void clear() noexcept { erase(1.0f); }
    /// The echoes fade out within 6 ms and the line is cleared; then the recording fades in.
    void fadeOut() noexcept {
        if (!m_silent) m_gate.setOn(false);
    }

    /// The time that the playback goes to. Over a silent line it is there at once, so that a new
    /// effect keeps time from the first note.
    virtual void setTarget(double samples) noexcept = 0;
    /// The next target is reached by a crossfade, where a glide would bend the pitch.
    virtual void leap() noexcept {}
    /// For loops without a high-pass of their own. A sound card's offset, seams and jitter add a
    /// little DC with each pass: at a feedback that would keep it, a DC blocker fades in.
    void expectFeedback(float gain) noexcept { m_blocksDc.setOn(gain > 0.95f); }
    /// Before each step. `wobble` is added to where a head wants to go, `sway` to where it is.
    void plan(double wobble = 0.0, double sway = 0.0) noexcept;

    /// How many of the frames from `at` on have their echo in the line already; at least 1.
    virtual int ready(int /*at*/, std::size_t wanted) const noexcept {
        return static_cast<int>(wanted);
    }
    /// Their echoes. The frames themselves must be written next.
    void read(std::span<float> echoes, int at) noexcept;
    /// Adds the feedback to what is about to be written: `echoes`, each a sample later.
    void addFeedback(std::span<float> sound, const float* echoes, const Ramp& gain,
                     int at) noexcept;
    /// Uses `sound` up.
    void write(std::span<float> sound, int at) noexcept;

    /// The whole loop: `sound` becomes its echoes. `played` works in place on what is read, and
    /// `recorded` on what is written; both are told where in the step it lies.
    template <class Played, class Recorded>
    void repeat(std::span<float> sound, const Ramp& feedback, int at, Played&& played,
                Recorded&& recorded) noexcept {
        while (!sound.empty()) {
            const auto part = sound.first(static_cast<std::size_t>(ready(at, sound.size())));
            StepSound written(part);
            read(part, at);
            played(part, at);
            addFeedback(written, part.data(), feedback, at);
            recorded(std::span<float>(written), at);
            write(written, at);
            sound = sound.subspan(part.size());
            at += written.frames();
        }
    }
    /// For `repeat`.
    static constexpr auto kUntouched = [](std::span<float>, int) noexcept {};

    const DelayLine& line() const noexcept { return m_line; }

protected:
    virtual void move(double wobble, double sway) noexcept = 0;
    virtual void playBack(std::span<float> echoes, int at) noexcept = 0;

    bool isSilent() const noexcept { return m_silent; }
    bool isFadingOut() const noexcept { return m_gate.target() == 0.0f; }
    const Ramp& gate() const noexcept { return m_gate; }
    /// Plays backwards from the sample that is `age` before the next one to be written.
    void readBackwards(int32_t age, std::span<float> out) const noexcept;

private:
    void erase(float gate) noexcept;

    DelayLine m_line;
    Fade m_gate{Fade::kQuickSteps};
    float m_dcBlockHz;
    FiltOnePole m_dcBlock;
    Fade m_blocksDc;
    float m_lastEcho = 0.0f;
    bool m_silent = true;
};
