#include "audio/render/MainRenderBlock.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "audio/devices/routeClass.h"

namespace {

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
    Number seen = highest;
    while (value > seen && !highest.compare_exchange_weak(seen, value)) {
    }
}

}  // namespace

void MainRenderBlock::setInputChannel(std::string_view text) {
    constexpr std::string_view kTexts[] = {"Left", "Right", "MixLeftAndRight"};
    const auto found = std::ranges::find(kTexts, text);
    if (found != std::end(kTexts)) m_inputChannel = static_cast<int32_t>(found - kTexts);
}

float MainRenderBlock::outputMaxVolumeInDB() noexcept {
    const float peak = m_peak.exchange(0.0f);
    return peak < 0.00001f ? -1000.0f : 20.0f * std::log10(peak);
}

void MainRenderBlock::process(const SoundBlock& block) noexcept {
    const Stopwatch watch;
    const auto channels = std::min(static_cast<int32_t>(block.channels.size()), kMaxChannels);
    takeInput(block, channels);
    runTree(block, channels);
    giveOutput(block, channels);
    raise(m_longestSeconds, watch.seconds());
}

void MainRenderBlock::takeInput(const SoundBlock& block, int32_t channels) noexcept {
    const auto frames = static_cast<std::size_t>(block.frames);
    for (int32_t c = 0; c < channels; ++c) {
        std::copy_n(block.channels[static_cast<std::size_t>(c)], frames,
                    m_inputs[static_cast<std::size_t>(c)].resize(block.frames));
    }
    if (inputMuted) {
        for (int32_t c = 0; c < channels; ++c) {
            std::ranges::fill(m_inputs[static_cast<std::size_t>(c)].span(), 0.0f);
        }
        return;
    }
    if (channels < 2) return;
    const std::span<float> guitar = m_inputs[0].span();
    const std::span<const float> other = m_inputs[1].span();
    if (m_inputChannel == Right) std::ranges::copy(other, guitar.begin());
    if (m_inputChannel == MixLeftAndRight) {
        std::ranges::transform(guitar, other, guitar.begin(),
                               [](float a, float b) { return 0.5f * (a + b); });
    }
}

void MainRenderBlock::runTree(const SoundBlock& block, int32_t channels) noexcept {
    for (int32_t c = 0; c < channels; ++c) {
        AutoBuffer& output = m_outputs[static_cast<std::size_t>(c)];
        output.resize(block.frames);
        std::ranges::fill(output.span(), 0.0f);
    }
    if (!m_root) return;
    TimeOutHandler timeout(0.9 * block.frames / sampleRateHz);
    const ProcessBuffers buffers{.channels = channels,
                                 .inputs = m_inputs.data(),
                                 .outputs = m_outputs.data(),
                                 .timeStamp = &block.time,
                                 .timeoutHandler = &timeout};
    const ScopeLock held(m_lock);
    m_root->Process(buffers);
}

void MainRenderBlock::giveOutput(const SoundBlock& block, int32_t channels) noexcept {
    m_levelDb += 0.1f * (outputLevelTargetDb - m_levelDb);
    const float gain = std::pow(10.0f, m_levelDb / 20.0f);
    const bool turnOver = !m_toSpeaker && leaksIntoInput(routeClass);
    for (int32_t c = 0; c < channels; ++c) {
        const std::span<const float> from = m_outputs[static_cast<std::size_t>(c)].span();
        const float factor = outputMuted ? 0.0f : turnOver && c % 2 == 1 ? -gain : gain;
        std::ranges::transform(from, block.channels[static_cast<std::size_t>(c)],
                               [factor](float sample) { return factor * sample; });
        if (!from.empty()) raise(m_peak, gain * *std::ranges::max_element(from));
    }
}
