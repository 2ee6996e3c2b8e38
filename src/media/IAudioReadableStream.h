#pragma once

/// A source of decoded sound, from which the listener pulls. Numbers are frames at the stream's own
/// rate.
class IAudioReadableStream {
public:
    virtual ~IAudioReadableStream() = default;

    virtual int getPosition() = 0;
    virtual void setPosition(int frame) = 0;
    virtual int getLength() = 0;
    virtual int getChannelCount() = 0;
    virtual int getSampleRate() = 0;
    /// Writes up to `frames` frames into a buffer for each channel, and returns how many; 0 at the
    /// end.
    virtual int getSamples(float** channels, int frames) = 0;
};
