/*
 * A damped comb over a circular buffer of its owner, playable by the sample or by the block.
 * Blocks are cut at the buffer's turn and run in groups of eight, with leftovers going through
 * `process`; the low-pass state passes from one to the other. A buffer has to be set before any
 * sound.
 */
#include "effects/reverb/tanks/revComb.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

/// What is too small for a normal number costs a hundred times the work.
float normal(float x) noexcept { return std::abs(x) < FLT_MIN ? 0.0f : x; }

/// Whole groups of eight, between two turns of the buffer. Answers the last state of the low-pass.
HOT_LOOP float runGroups(const float* in, float* buffer, float* sum, int frames, float damp1,
                         float damp2, float feedback, float filterStore) noexcept {
    DecayLanes lowPass(damp1, filterStore);
    for (int i = 0; i < frames; i += kLanes) {
        Lanes heard, total, x;
        loadLanes(buffer + i, heard);
        loadLanes(sum + i, total);
        loadLanes(in + i, x);
        // Added before damping, as `process` returns it too.
        storeLanes(total + heard, sum + i);
        heard *= damp2;
        lowPass.step(heard);
        storeLanes(x + feedback * heard, buffer + i);
    }
    return lowPass.last();
}

/// The same without a low-pass, for any number of frames.
HOT_LOOP void runUndamped(const float* in, float inGain, float* __restrict buffer,
                          float* __restrict sum, int frames, float feedback) noexcept {
    for (int i = 0; i < frames; ++i) {
        sum[i] += buffer[i];
        buffer[i] = inGain * in[i] + feedback * buffer[i];
    }
}

}  // namespace

void revComb::setBuffer(float* buffer, int32_t length) noexcept {
    m_buffer = buffer;
    m_length = length;
    if (m_position >= length) m_position = 0;
}

void revComb::clear() noexcept {
    if (m_buffer) std::fill_n(m_buffer, m_length, 0.0f);
}

float revComb::process(float in) noexcept {
    const float heard = normal(m_buffer[m_position]);
    // With a damping of 0.25 and an empty state, a sample of 1 leaves 0.75, and silence after it
    // 0.1875.
    m_filterStore = normal(heard * m_damp2 + m_filterStore * m_damp1);
    m_buffer[m_position] = in + m_filterStore * m_feedback;
    advance(1);
    return heard;
}

void revComb::processBlock(const float* in, float* out, int32_t frames) noexcept {
    // Wipes the output before the input is read, so the two must not share memory.
    std::fill_n(out, frames, 0.0f);
    addBlock(in, out, frames);
}

void revComb::addBlock(const float* in, float* sum, int32_t frames) noexcept {
    for (int32_t i = 0; i < frames;) {
        const int32_t straight = std::min(frames - i, m_length - m_position);
        // Too little for a group, before the turn or at the block's end: one sample goes alone,
        // then the stretch is measured again. From the start of a 20-sample buffer, 20 frames run
        // as a group of 16 and four singles.
        if (straight < kLanes) {
            sum[i] += process(in[i]);
            ++i;
            continue;
        }
        const int32_t run = straight - straight % kLanes;
        m_filterStore = runGroups(in + i, m_buffer + m_position, sum + i, run, m_damp1, m_damp2,
                                  m_feedback, m_filterStore);
        advance(run);
        i += run;
    }
}

// Leaves the low-pass state untouched and, unlike `addBlock`, scales the input itself.
void revComb::addUndamped(const float* in, float inGain, float* sum, int32_t frames) noexcept {
    for (int32_t i = 0, run; i < frames; i += run) {
        run = std::min(frames - i, m_length - m_position);
        runUndamped(in + i, inGain, m_buffer + m_position, sum + i, run, m_feedback);
        advance(run);
    }
}
