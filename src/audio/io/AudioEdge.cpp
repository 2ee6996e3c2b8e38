/*
 * Carries sound between a device, with its own period and rate, and a renderer that takes blocks
 * of a fixed length. prepare sizes the buffers and has to come before playBlock, which then takes
 * the input in, renders while a full block waits, and gives the output back. Both queues hold
 * interleaved stereo, and frames that don't fill a block wait there for the next part.
 */
#include "audio/io/AudioEdge.h"

#include <unistd.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>
#include <utility>

#include "core/threads/FlushDenormals.h"

namespace {

constexpr float kFilterSeconds = 0.00045f;  // of delay, there and back each

/// Ready to give a frame for the first that it gets.
bool setUp(Resampler& resampler, int32_t fromHz, int32_t toHz) {
    // Half the filter, in frames of the slower rate: 0.00045 s at 44100 Hz is 19.8, so 20. The
    // resampler takes only 8 to 96.
    const auto halfLength =
        std::lround(kFilterSeconds * static_cast<float>(std::min(fromHz, toHz)));
    if (resampler.setup(static_cast<unsigned>(fromHz), static_cast<unsigned>(toHz), 2,
                        static_cast<unsigned>(std::clamp(halfLength, 8l, 96l))) != 0) {
        return false;
    }
    // Silence one frame short of the filter's length, so that the next frame completes it: 39 for
    // a half length of 20. The output count of 1 keeps process going until that is used up;
    // nothing comes out yet.
    resampler.inp_count = static_cast<unsigned>(resampler.inpsize() - 1);
    resampler.inp_data = nullptr;
    resampler.out_count = 1;
    resampler.out_data = nullptr;
    return resampler.process() == 0;
}

/// What may leave the program: within full scale, and a number.
float bounded(float sample) noexcept {
    return std::isfinite(sample) ? std::clamp(sample, -1.0f, 1.0f) : 0.0f;
}

}  // namespace

// A power of two from 32 to 256. At equal rates, a period of 480 frames gives 256, and one of 100
// gives 64.
int32_t blockFramesFor(const DeviceFormat& device, int32_t rateHz) noexcept {
    const int64_t fitting = int64_t{device.frames} * rateHz / std::max(device.rateHz, 1);
    return static_cast<int32_t>(
        std::bit_floor(static_cast<uint64_t>(std::clamp(fitting, int64_t{32}, int64_t{256}))));
}

bool AudioEdge::prepare(const DeviceFormat& device, int32_t rateHz) {
    m_device = device;
    m_rateHz = rateHz;
    m_blockFrames = blockFramesFor(device, rateHz);
    const bool resamples = device.rateHz != rateHz;
    // 512 frames from 44100 to 48000 Hz are 557.3: some periods give 558, hence the 1 more.
    const int32_t periodAtOurRate =
        static_cast<int32_t>(int64_t{device.frames} * rateHz / device.rateHz) + 1;
    m_period.assign(2 * static_cast<std::size_t>(device.frames), 0.0f);
    m_in.init(m_blockFrames + periodAtOurRate);
    m_out.init(3 * m_blockFrames + 2 * periodAtOurRate);
    m_left.assign(static_cast<std::size_t>(m_blockFrames), 0.0f);
    m_right = m_left;
    // Silence that bridges the longest wait for a full block.
    const int32_t bridge = m_blockFrames - (resamples ? 1 : std::gcd(device.frames, m_blockFrames));
    // With periods of 480 frames and blocks of 256, the silence is 256 - 32 = 224: the first
    // period renders one block, and 224 + 256 is just the 480 that it owes.
    m_out.added(bridge);
    m_delaySeconds = 1.0 * bridge / rateHz + (resamples ? 2.0 * kFilterSeconds : 0.0);
    m_periods = 0;
    m_threadId = 0;
    return !resamples ||
           (setUp(m_toTree, device.rateHz, rateHz) && setUp(m_toDevice, rateHz, device.rateHz));
}

void AudioEdge::playBlock(const DeviceBlock& block) noexcept {
    const FlushDenormals flushed;
    if (m_threadId == 0) m_threadId = gettid();
    // A server may change its period while it runs.
    for (int32_t done = 0; done < block.frames; done += m_device.frames) {
        // m_period holds one prepared period and no more, so a longer block goes through in parts.
        playPart({{block.in[0] + done, block.in[1] + done},
                  {block.out[0] + done, block.out[1] + done},
                  std::min(m_device.frames, block.frames - done)});
    }
    ++m_periods;
}

void AudioEdge::playPart(const DeviceBlock& block) noexcept {
    takeInput(block);
    while (m_in.count() >= m_blockFrames) render();
    giveOutput(block);
}

void AudioEdge::takeInput(const DeviceBlock& block) noexcept {
    const bool resamples = m_device.rateHz != m_rateHz;
    float* to = resamples ? m_period.data() : m_in.end();
    for (int32_t i = 0; i < block.frames; ++i) {
        to[2 * i] = block.in[0][i];
        to[2 * i + 1] = block.in[1][i];
    }
    if (!resamples) return m_in.added(block.frames);
    const int32_t room = m_in.room();
    m_toTree.inp_count = static_cast<unsigned>(block.frames);
    m_toTree.inp_data = m_period.data();
    // All the room is offered so that the input runs out first; what is left of the count tells
    // how many frames came.
    m_toTree.out_count = static_cast<unsigned>(room);
    m_toTree.out_data = m_in.end();
    m_toTree.process();
    m_in.added(room - static_cast<int32_t>(m_toTree.out_count));
}

void AudioEdge::render() noexcept {
    const float* from = m_in.front();
    for (std::size_t i = 0; i < m_left.size(); ++i) {
        m_left[i] = from[2 * i];
        m_right[i] = from[2 * i + 1];
    }
    m_in.drop(m_blockFrames);
    float* const channels[] = {m_left.data(), m_right.data()};
    m_renderer.performThru({channels, m_blockFrames, nextTime()});
    if (m_out.room() < m_blockFrames) m_out.drop(m_blockFrames);  // periods became shorter
    float* to = m_out.end();
    for (std::size_t i = 0; i < m_left.size(); ++i) {
        to[2 * i] = m_left[i];
        to[2 * i + 1] = m_right[i];
    }
    m_out.added(m_blockFrames);
}

void AudioEdge::giveOutput(const DeviceBlock& block) noexcept {
    const float* from = m_out.front();
    int32_t ready = std::min(block.frames, m_out.count());
    int32_t used = ready;
    if (m_device.rateHz != m_rateHz) {
        // The resampler stops when the block is full; the frames that it didn't take stay in m_out
        // for the next part.
        m_toDevice.inp_count = static_cast<unsigned>(m_out.count());
        m_toDevice.inp_data = m_out.front();
        m_toDevice.out_count = static_cast<unsigned>(block.frames);
        m_toDevice.out_data = m_period.data();
        m_toDevice.process();
        from = m_period.data();
        ready = block.frames - static_cast<int32_t>(m_toDevice.out_count);
        used = m_out.count() - static_cast<int32_t>(m_toDevice.inp_count);
    }
    for (int32_t i = 0; i < ready; ++i) {
        block.out[0][i] = bounded(from[2 * i]);
        block.out[1][i] = bounded(from[2 * i + 1]);
    }
    std::fill(block.out[0] + ready, block.out[0] + block.frames, 0.0f);
    std::fill(block.out[1] + ready, block.out[1] + block.frames, 0.0f);
    m_out.drop(used);
}

/// Counts frames, and what the clock says was lost when the sound stood still.
AudioTimeStamp AudioEdge::nextTime() noexcept {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point now = Clock::now();
    if (m_lastBlock == Clock::time_point{}) m_lastBlock = now;
    const double passed = std::chrono::duration<double>(now - m_lastBlock).count();
    // A stop of 2 s at 48000 Hz moves the time on by 96000 frames; shorter gaps up to half a
    // second add nothing. prepare doesn't reset the clock, so a pause between two devices counts
    // too.
    if (passed > 0.5) m_sampleTime += std::floor(passed * m_rateHz);
    m_lastBlock = now;
    return {std::exchange(m_sampleTime, m_sampleTime + m_blockFrames)};
}
