/*
 * An all-pass over a circular buffer that belongs to someone else. `processBlock` cuts the sound
 * where the buffer turns, and `run` handles each straight piece.
 */
#include "effects/reverb/tanks/revAllPass.h"

#include <algorithm>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

/// Between two turns of the buffer.
HOT_LOOP void run(const float* in, float* buffer, float* out, int frames, float feedback) noexcept {
    int i = 0;
    for (; i + kLanes <= frames; i += kLanes) {
        Lanes heard, x;
        loadLanes(buffer + i, heard);
        loadLanes(in + i, x);
        // Both values are loaded before anything is stored, which lets `in` and `out` be the same.
        storeLanes(heard - x, out + i);
        storeLanes(x + feedback * heard, buffer + i);
    }
    for (; i < frames; ++i) {
        const float heard = buffer[i], x = in[i];
        out[i] = heard - x;
        buffer[i] = x + feedback * heard;
    }
}

}  // namespace

void revAllPass::setBuffer(float* buffer, int32_t length) noexcept {
    m_buffer = buffer;
    m_length = length;
    if (m_position >= length) m_position = 0;
}

void revAllPass::clear() noexcept {
    if (m_buffer) std::fill_n(m_buffer, m_length, 0.0f);
}

void revAllPass::processBlock(const float* in, float* out, int32_t frames) noexcept {
    for (int32_t i = 0; i < frames;) {
        // With a length of 100 and the position at 90, 30 frames run as 10 and 20. The buffer must
        // hold at least one sample.
        const int32_t straight = std::min(frames - i, m_length - m_position);
        run(in + i, m_buffer + m_position, out + i, straight, m_feedback);
        m_position += straight;
        if (m_position == m_length) m_position = 0;
        i += straight;
    }
}
