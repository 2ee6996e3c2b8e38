/*
 * Turns a block of input into a block of output: the inputs are copied and the guitar mixed into
 * the first, the tree fills cleared outputs, then level, mute and sign are applied, and the
 * ceiling works on the result in place. Shares and gains at the end of one block are the start of
 * the next, so changes run as ramps instead of clicks. The main thread's wishes arrive through
 * atomics, and peak and longest time go back the same way.
 */
#include "audio/render/MainRenderBlock.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "audio/devices/routeClass.h"
#include "dsp/math/peakOf.h"
#include "dsp/math/smoothStep.h"

namespace {

constexpr float kMuteSeconds = 0.005f;   // at least, however short the block
constexpr float kInputSeconds = 0.010f;  // the same, from one input to another; 5 ms to both

/// How much of the left and the right input makes the guitar.
using Shares = std::array<float, 2>;
constexpr Shares kShares[] = {{1.0f, 0.0f}, {0.0f, 1.0f}, {0.5f, 0.5f}};  // by InputChannel

// Starts when it is made. The steady clock never runs backwards, so setting the system time
// doesn't disturb it.
class Stopwatch {
public:
    double seconds() const noexcept {
        return std::chrono::duration<double>(Clock::now() - m_start).count();
    }

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point m_start = Clock::now();
};

/// Leaves a tenth of the block's time for what comes after the tree.
class TimeOutHandler : public qk::audioprocessor::AudioProcessor::ITimeoutHandler {
public:
    explicit TimeOutHandler(double budgetSeconds) : m_budgetSeconds(budgetSeconds) {}
    bool IsTimedOut() override { return m_watch.seconds() > m_budgetSeconds; }

private:
    const double m_budgetSeconds;
    Stopwatch m_watch;
};

template <class Number>
void raise(std::atomic<Number>& highest, Number value) noexcept {
    // The main thread may reset the value to 0 in between. A failed exchange reloads `seen`, and
    // the loop compares again, so a reset doesn't swallow the new value.
    Number seen = highest;
    while (value > seen && !highest.compare_exchange_weak(seen, value)) {
    }
}

/// Copies with a gain that runs along a straight line, and is `last` at the last sample.
void glide(std::span<const float> from, float* to, float before, float last) noexcept {
    const auto frames = static_cast<int32_t>(from.size());
    const float step = (last - before) / static_cast<float>(frames);
    for (int32_t i = 0; i < frames; ++i) {
        // Counted back from the end, so that the last sample gets exactly `last`. Four frames from
        // 0 to 1 get 0.25, 0.5, 0.75 and 1.
        to[i] = from.data()[i] * (last - step * static_cast<float>(frames - 1 - i));
    }
}

}  // namespace

void MainRenderBlock::setInputChannel(std::string_view text) {
    constexpr std::string_view kTexts[] = {"Left", "Right", "MixLeftAndRight"};
    const auto found = std::ranges::find(kTexts, text);
    // The index is the enum's value and also picks from kShares, so the three must keep the same
    // order.
    if (found != std::end(kTexts)) m_inputChannel = static_cast<int32_t>(found - kTexts);
}

float MainRenderBlock::outputMaxVolumeInDB() noexcept {
    const float peak = m_peak.exchange(0.0f);
    // The limit is -100 dB and keeps zero out of the logarithm. A peak of 0.5 gives about -6 dB.
    return peak < 0.00001f ? -1000.0f : 20.0f * std::log10(peak);
}

void MainRenderBlock::process(const SoundBlock& block) noexcept {
    const Stopwatch watch;
    const auto channels = std::min(static_cast<int32_t>(block.channels.size()), kMaxChannels);
    takeInput(block, channels);
    runTree(block, channels);
    const float volume = giveOutput(block, channels);
    m_ceiling.process(block.channels.first(static_cast<std::size_t>(channels)), block.frames,
                      sampleRateHz, volume);
    raise(m_longestSeconds, watch.seconds());
}

void MainRenderBlock::takeInput(const SoundBlock& block, int32_t channels) noexcept {
    const auto frames = static_cast<std::size_t>(block.frames);
    for (int32_t c = 0; c < channels; ++c) {
        std::copy_n(block.channels[static_cast<std::size_t>(c)], frames,
                    m_inputs[static_cast<std::size_t>(c)].resize(block.frames));
    }
    // With a single channel it stands for both sides, so "Right" and the mix give the same guitar
    // as "Left". This comes before the clearing below, because a guitar from the right still needs
    // that input while it fades out.
    mixGuitar(m_inputs[channels > 1 ? 1 : 0].span());
    if (!inputMuted) return;
    for (int32_t c = 1; c < channels; ++c) {
        std::ranges::fill(m_inputs[static_cast<std::size_t>(c)].span(), 0.0f);
    }
}

/// Into the first input, which holds the left side.
void MainRenderBlock::mixGuitar(std::span<const float> right) noexcept {
    const std::span<float> guitar = m_inputs[0].span();
    const auto frames = static_cast<float>(guitar.size());
    // A mute is a wish for no share of either side, and so takes the same ramp as a change of
    // input.
    const Shares wish = inputMuted ? Shares{} : kShares[m_inputChannel];
    // The first block starts at the wish, without a ramp.
    const Shares before = m_hasPlayed ? m_shares : wish;
    // The most a share may move in this block. 128 frames at 44100 Hz allow 0.29: from left to
    // right takes four blocks, from left to both two.
    const float step = frames / (kInputSeconds * static_cast<float>(sampleRateHz));
    for (std::size_t side = 0; side < wish.size(); ++side) {
        m_shares[side] = before[side] + std::clamp(wish[side] - before[side], -step, step);
    }
    // The first input already is the left side, so a steady full left needs no work.
    if (before == kShares[Left] && m_shares == before) return;
    const float leftStep = (m_shares[0] - before[0]) / frames;
    const float rightStep = (m_shares[1] - before[1]) / frames;
    for (std::size_t i = 0; i < guitar.size(); ++i) {
        const auto ahead = static_cast<float>(guitar.size() - 1 - i);
        guitar[i] = (m_shares[0] - leftStep * ahead) * guitar[i] +
                    (m_shares[1] - rightStep * ahead) * right[i];
    }
}

void MainRenderBlock::runTree(const SoundBlock& block, int32_t channels) noexcept {
    for (int32_t c = 0; c < channels; ++c) {
        AutoBuffer& output = m_outputs[static_cast<std::size_t>(c)];
        output.resize(block.frames);
        // Without a root, or where the tree writes nothing, the output is silence.
        std::ranges::fill(output.span(), 0.0f);
    }
    if (!m_root) return;
    // The time runs from here, without the copying before. 441 frames at 44100 Hz last 10 ms, so
    // the tree has 9 ms.
    TimeOutHandler timeout(0.9 * block.frames / sampleRateHz);
    const ProcessBuffers buffers{.channels = channels,
                                 .inputs = m_inputs.data(),
                                 .outputs = m_outputs.data(),
                                 .timeStamp = &block.time,
                                 .timeoutHandler = &timeout};
    m_root->Process(buffers);
}

float MainRenderBlock::giveOutput(const SoundBlock& block, int32_t channels) noexcept {
    // A tenth of the remaining way per block: from 0 towards -20 dB come -2, then -3.8. The pace
    // depends on the number of blocks, so short blocks arrive sooner.
    m_levelDb += 0.1f * (outputLevelTargetDb - m_levelDb);
    const float gain = std::pow(10.0f, m_levelDb / 20.0f);
    const bool turnOver = !m_toSpeaker && leaksIntoInput(routeClass);
    const float muteStep =
        static_cast<float>(block.frames) / (kMuteSeconds * static_cast<float>(sampleRateHz));
    // 64 frames at 44100 Hz move it by 0.29, so a mute takes four blocks; from 221 frames on, it
    // takes one.
    m_unmuted = std::clamp(m_unmuted + (outputMuted ? -muteStep : muteStep), 0.0f, 1.0f);
    const float heard = gain * smoothStep(m_unmuted);
    float highest = heard;
    for (std::size_t c = 0; c < static_cast<std::size_t>(channels); ++c) {
        const std::span<const float> from = m_outputs[c].span();
        if (from.empty()) continue;
        // Every second channel changes its sign, so equal sound on a pair leaks with opposite
        // signs.
        const float factor = turnOver && c % 2 == 1 ? -heard : heard;
        const float before = m_hasPlayed ? m_gains[c] : factor;
        glide(from, block.channels[c], before, factor);
        // A straight line is highest at one of its ends. The end is `heard`, so only the start is
        // compared; in a fade-out it is the larger one.
        highest = std::max(highest, std::abs(before));
        m_gains[c] = factor;
        // Measured with the level but without the mute, so the display goes on while the output is
        // muted.
        raise(m_peak, gain * peakOf(from));
    }
    m_hasPlayed = true;
    return highest;
}
