#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "effects/frame/IFxCommon.h"

/// Plays sound through one effect, as a chain would: at the current g_sampleRate, in blocks.
class FxPlayer {
public:
    using Channels = std::vector<std::vector<float>>;
    /// A parameter is set before the first block that begins at or after this time of the sound.
    struct Turn {
        float seconds;
        int index;
        float value;
    };

    /// `key` is one of the registry. Switched off, until settle.
    explicit FxPlayer(std::string_view key, int maxFrames = 256);
    explicit FxPlayer(std::unique_ptr<IFxCommon> fx, int maxFrames = 256);

    IFxCommon& fx() noexcept { return *m_fx; }
    /// 1 for an effect that knows one channel only, else 2. The latter can be told to play one.
    int channels() const noexcept { return m_channels; }
    void setChannels(int channels) noexcept { m_channels = channels; }
    void setInPlace(bool on) noexcept { m_inPlace = on; }

    /// Switches the effect on and feeds it silence until fades and glides have arrived.
    void settle();
    /// Plays all of `in`, which has one channel or two, in blocks of `frames`.
    Channels play(const Channels& in, int frames, std::vector<Turn> turns = {});

    // One block by hand: load, process, and look at the buffers.
    void load(const Channels& in, std::size_t at, int frames) noexcept;
    void process() noexcept;
    std::span<const float> input(int channel) const noexcept { return m_in.block(channel); }
    std::span<const float> output(int channel) const noexcept {
        return (m_inPlace ? m_in : m_out).block(channel);
    }

private:
    struct Buffers {
        static constexpr int kCount = 4;  // some effects that route sound use so many
        explicit Buffers(int maxFrames);
        std::span<const float> block(int channel) const noexcept {
            return {pointers[static_cast<std::size_t>(channel)], frames};
        }

        std::array<std::vector<float>, kCount> memory;
        std::array<float*, kCount> pointers;
        std::size_t frames = 0;
    };

    std::unique_ptr<IFxCommon> m_fx;
    int m_channels = 1;
    bool m_inPlace = false;
    Buffers m_in, m_out, m_sideChain;
};
