/*
 * Keeps the books between an engine and its inner stream: how much input was pulled, how much of
 * it the output stands for, and where the input came from. getSamples() has the engine stretch,
 * the engine fetches its input through pull(), and getPosition() maps the output back across the
 * jumps of a loop. At the end of the input the engine gets silence while its last sound fades out.
 */
#include "song/stretch/PhaseVocoder.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kLongestRead = 256;  // a loop jumps between two reads
constexpr int kTailFrames = 768;   // of the output
constexpr float kLoudest = 32.0f;  // a file of floats may hold what overflows a transform

}  // namespace

void PhaseVocoder::reset() {
    m_isStarted = false;
    m_pulled = 0;
    m_given = 0.0;
    m_end.reset();
    m_jumps.clear();
}

void PhaseVocoder::prime() {
    if (!m_isStarted) start();
    m_isStarted = true;
}

int PhaseVocoder::getPosition() {
    if (m_jumps.empty()) return m_inner->getPosition();
    // The output never stands for more than was really read. With jumps {0, 1000} and {500, 200},
    // a count of 520 drops the first one and gives position 220.
    const int64_t given = std::min<int64_t>(std::llround(m_given), m_end.value_or(m_pulled));
    while (m_jumps.size() > 1 && m_jumps[1].input <= given) m_jumps.pop_front();
    return m_jumps[0].position + static_cast<int>(given - m_jumps[0].input);
}

void PhaseVocoder::setPosition(int frame) {
    m_inner->setPosition(frame);
    reset();
}

int PhaseVocoder::getSamples(float** channels, int frames) {
    prime();
    // The tail has faded out completely, and only now does the stream report its end.
    if (tailGain(m_given) == 0.0f) return 0;
    const double before = m_given;
    m_given += stretch(channels, frames);
    for (int i = 0; m_end && i < frames; ++i) {
        // The end may fall inside this block, so the gain is worked out for each frame; those
        // before the end keep a gain of 1.
        const float gain = tailGain(before + (m_given - before) * i / frames);
        for (int c = 0; c < kChannels; ++c) channels[c][i] *= gain;
    }
    return frames;
}

/// The engines smear the last sound past the end of the input. That tail fades out.
float PhaseVocoder::tailGain(double input) const {
    if (!m_end) return 1.0f;
    const double past = input - static_cast<double>(*m_end);
    // The tail is measured in output frames, but `past` in input frames: at speed 2 it spans 1536
    // of them, and the gain is 0.5 after 768.
    return static_cast<float>(std::clamp(1.0 - past / (kTailFrames * m_speed), 0.0, 1.0));
}

void PhaseVocoder::pull(float* const* channels, int frames) {
    for (int done = 0; done < frames;) {
        float* rest[] = {channels[0] + done, channels[1] + done};
        done += pullPiece(rest, std::min(frames - done, kLongestRead));
    }
}

int PhaseVocoder::pullPiece(float** channels, int frames) {
    // Asked before the read, which moves it on.
    const int position = m_inner->getPosition();
    const int count = m_end ? 0 : m_inner->getSamples(channels, frames);
    if (count <= 0) {
        // From here on the inner stream is not read, and m_pulled stands still, so later calls set
        // the same end.
        m_end = m_pulled;
        for (int c = 0; c < kChannels; ++c) std::fill_n(channels[c], frames, 0.0f);
        return frames;
    }
    // A jump is noted only where the position doesn't follow on: 500 frames after position 1000 it
    // should be 1500, and if it is 200, {500, 200} is added.
    if (m_jumps.empty() || m_jumps.back().position + m_pulled - m_jumps.back().input != position) {
        m_jumps.push_back({m_pulled, position});
    }
    m_pulled += count;
    for (int c = 0; c < kChannels; ++c) {
        std::transform(channels[c], channels[c] + count, channels[c],
                       [](float sample) { return std::clamp(sample, -kLoudest, kLoudest); });
    }
    return count;
}
