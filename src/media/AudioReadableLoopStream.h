#pragma once

#include <atomic>

#include "media/AudioReadableStreamDecorator.h"

/// Jumps back to the start of a loop after the block that crossed its end.
class AudioReadableLoopStream : public AudioReadableStreamDecorator {
public:
    using AudioReadableStreamDecorator::AudioReadableStreamDecorator;

    // Any thread, while another one reads.
    void setLoop(bool on, int start, int end) {
        m_start = start;
        m_end = end;
        m_isOn = on;
    }
    void getLoop(bool* on, int* start, int* end) const {
        *on = m_isOn;
        *start = m_start;
        *end = m_end;
    }

    int getSamples(float** channels, int frames) override {
        const int count = m_inner ? m_inner->getSamples(channels, frames) : 0;
        if (count > 0 && m_isOn && getPosition() > m_end) setPosition(m_start);
        return count;
    }

private:
    std::atomic<bool> m_isOn = false;
    std::atomic<int> m_start = 0;
    std::atomic<int> m_end = 0;
};
