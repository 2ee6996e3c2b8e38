/*
 * Serves a sound held in memory as a stream, so a test knows which samples a reader of the stream
 * should get.
 */
#pragma once

#include <algorithm>

#include "media/IAudioReadableStream.h"
#include "media/wav.h"

/// Plays a sound from memory.
class SoundStream : public IAudioReadableStream {
public:
    explicit SoundStream(Sound sound) : m_sound(std::move(sound)) {}

    int getPosition() override { return m_position; }
    void setPosition(int frame) override { m_position = frame; }
    int getLength() override { return static_cast<int>(m_sound.frames()); }
    int getChannelCount() override { return static_cast<int>(m_sound.channels.size()); }
    int getSampleRate() override { return m_sound.rateHz; }
    int getSamples(float** channels, int frames) override {
        // At frame 900 of 1000 a request for 600 gives 100, and at the end it gives 0. The
        // position must lie within the sound, as setPosition takes it unchecked.
        const int count = std::min(frames, getLength() - m_position);
        for (const auto& channel : m_sound.channels) {
            std::copy_n(channel.begin() + m_position, count, *channels++);
        }
        m_position += count;
        return count;
    }

private:
    Sound m_sound;
    int m_position = 0;
};
