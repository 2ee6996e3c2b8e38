#pragma once

#include <array>
#include <atomic>
#include <string_view>

#include "audio/io/ProcessBlock.h"
#include "dsp/envelopes/OutputCeiling.h"
#include "engine/graph/BufferBank.h"

/// Runs the tree of processors on every block: chooses the input, sets the level, measures, limits.
/// The main thread sets the public values while it plays.
class MainRenderBlock : public ProcessBlock {
public:
    enum InputChannel : int32_t { Left, Right, MixLeftAndRight };

    void process(const SoundBlock& block) noexcept override;

    /// "Left", "Right" or "MixLeftAndRight"; any other text changes nothing.
    void setInputChannel(std::string_view text);
    /// "Speaker"; any other text means headphones.
    void setOutputType(std::string_view text) { m_toSpeaker = text == "Speaker"; }

    /// The highest sample since the last call, in dB; -1000 without any.
    float outputMaxVolumeInDB() noexcept;
    /// The longest time that a block took since the last call.
    double takeLongestRenderSeconds() noexcept { return m_longestSeconds.exchange(0.0); }

    /// Before the first block.
    void setRoot(qk::audioprocessor::AudioProcessor* root) noexcept { m_root = root; }
    /// Before the first block: the level starts at its target, and not at 0 dB.
    void startAtTargetLevel() noexcept { m_levelDb = outputLevelTargetDb; }

    std::atomic<float> outputLevelTargetDb = -100.0f;
    std::atomic<bool> outputMuted = false;
    std::atomic<bool> inputMuted = true;
    std::atomic<RouteClass> routeClass = RouteClass::BuiltIn;
    std::atomic<int32_t> sampleRateHz = 44100;

private:
    void takeInput(const SoundBlock& block, int32_t channels) noexcept;
    void mixGuitar(std::span<const float> right) noexcept;
    void runTree(const SoundBlock& block, int32_t channels) noexcept;
    /// Tells the highest gain that it applied.
    float giveOutput(const SoundBlock& block, int32_t channels) noexcept;

    qk::audioprocessor::AudioProcessor* m_root = nullptr;
    BufferBank m_inputs;
    BufferBank m_outputs;
    OutputCeiling m_ceiling;
    float m_levelDb = 0.0f;                     // follows the target, once a block
    std::array<float, 2> m_shares{};            // of left and right in the guitar
    float m_unmuted = 1.0f;                     // from 0 to 1, in 5 ms
    std::array<float, kMaxChannels> m_gains{};  // at the end of the last block
    bool m_hasPlayed = false;
    std::atomic<int32_t> m_inputChannel = Left;
    std::atomic<bool> m_toSpeaker = false;
    std::atomic<float> m_peak = 0.0f;
    std::atomic<double> m_longestSeconds = 0.0;
};
