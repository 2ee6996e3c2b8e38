#pragma once

#include <cstdint>
#include <deque>
#include <optional>

#include "media/AudioReadableStreamDecorator.h"

/// An engine for time-stretching and pitch-shifting: it changes the speed of a stream of two
/// channels without its pitch, and the pitch without the speed. Both may change while it runs.
/// All that the stream gives comes out, without a delay in front. One thread.
class PhaseVocoder : public AudioReadableStreamDecorator {
public:
    static constexpr int kChannels = 2;

    explicit PhaseVocoder(IAudioReadableStream& inner) : AudioReadableStreamDecorator(&inner) {}

    /// 2 plays twice as fast.
    void setSpeed(float factor) { m_speed = factor; }
    /// 2 is an octave up.
    void setPitch(float ratio) { m_pitch = ratio; }
    /// Forgets the sound that it holds, and starts anew where the inner stream stands.
    void reset();
    /// Reads what the first frame needs, so that it comes at once when it is asked for.
    void prime();

    /// Where the next frame to come out lay in the inner stream, which has been read further.
    int getPosition() override;
    void setPosition(int frame) override;
    int getSamples(float** channels, int frames) override;

protected:
    /// Before the first frame, and the first after a reset.
    virtual void start() = 0;
    /// Writes that many frames, and returns how many frames of the input they stand for.
    virtual double stretch(float** channels, int frames) = 0;

    /// The next frames of the input. Silence follows its end, which drains the engine.
    void pull(float* const* channels, int frames);
    float speed() const { return m_speed; }
    float pitch() const { return m_pitch; }

private:
    /// From this frame of the input on, it comes from that position.
    struct Jump {
        int64_t input;
        int position;
    };

    int pullPiece(float** channels, int frames);
    float tailGain(double input) const;

    float m_speed = 1.0f;
    float m_pitch = 1.0f;
    bool m_isStarted = false;
    // Frames of the input since the start:
    int64_t m_pulled = 0;
    double m_given = 0.0;
    std::optional<int64_t> m_end;
    std::deque<Jump> m_jumps;  // the first is that of what comes out now
};
