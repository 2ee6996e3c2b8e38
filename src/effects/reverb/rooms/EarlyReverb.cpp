/*
 * Adds a room to one or two channels: reflections computed once from their average, and a
 * reverberator that gives each channel its own sound. A voice supplies the gains, shelves and
 * ranges; size and damping are remembered as knob positions, so that a new voice can translate
 * them afresh. process cuts the block into chunks, and play builds the room in buffers of its own
 * before adding it to the input.
 */
#include "effects/reverb/rooms/EarlyReverb.h"

#include <cmath>

namespace {

// Lets setSize and setDamping read a range before a voice has been chosen.
constexpr ReverbVoice kNoVoice = {};

}  // namespace

EarlyReverb::EarlyReverb(std::span<const ParamRow> rows, int channels)
    : TableFx(rows), m_channels(channels), m_voice(&kNoVoice) {
    m_output.set(1.0f);
    m_model.setWet(1.0f);  // each voice's own glides behind the model
}

void EarlyReverb::tune(const EarlyReflections::Taps& taps) {
    m_reflections.setTaps(taps);
    m_model.setRate(static_cast<int32_t>(g_sampleRate));
}

void EarlyReverb::reset() {
    m_reflections.clear();
    m_model.clear();
}

void EarlyReverb::setVoice(const ReverbVoice& voice) noexcept {
    m_voice = &voice;
    m_earlyGain.set(voice.earlyGain);
    m_reverbGain.set(voice.reverbGain * voice.wet);
    voice.early.design(m_earlyShelf);
    for (FiltBiquad& filter : m_reverbShelf) voice.reverb.design(filter);
    // The knobs have not moved, but their ranges have: 0.5 means 0.8 in a room from 0.7 to 0.9,
    // and something else in the next.
    setSize(m_size);
    setDamping(m_damping);
}

void EarlyReverb::setSize(float size) noexcept {
    m_size = size;
    m_model.setRoomSize(std::lerp(m_voice->leastRoom, m_voice->mostRoom, size));
}

void EarlyReverb::setDamping(float damping) noexcept {
    m_damping = damping;
    m_model.setDamp(std::lerp(m_voice->dampAt0, m_voice->dampAt1, damping));
}

void EarlyReverb::setTreble(float knob) noexcept {
    for (FiltBiquad& filter : m_tone) filter.designLowPass(0.0f, 7500.0f * knob + 500.0f, 0.7f);
}

void EarlyReverb::process(const ProcessParam& param) {
    const int32_t channels = std::min<int32_t>(param.iChannels, m_channels);
    processInPlace(param, channels, [&] {
        // With one channel both pointers are the same.
        std::array<float*, 2> at{param.ppOutputs[0], param.ppOutputs[channels - 1]};
        for (int32_t done = 0; done < param.iFrames; done += kChunk) {
            const int32_t frames = std::min(kChunk, param.iFrames - done);
            play({at.data(), static_cast<std::size_t>(channels)}, frames);
            for (float*& sample : at) sample += frames;
        }
    });
}

void EarlyReverb::play(std::span<float* const> channels, int32_t frames) noexcept {
    using Chunk = std::array<float, kChunk>;
    const auto size = static_cast<std::size_t>(frames);
    const std::span left{channels.front(), size};
    // Empty for one channel, so the gains below do not treat the same samples twice.
    const std::span right{channels.back(), channels.size() > 1 ? size : 0};

    Chunk early;
    // A single channel is added to itself and halved, which leaves it at its own level.
    for (std::size_t i = 0; i < size; ++i) early[i] = 0.5f * (left[i] + channels.back()[i]);
    const std::span walls{early.data(), size};
    m_reflections.process(walls, walls);
    m_earlyShelf.process(early.data(), early.data(), frames);
    m_secondEarlyShelf.process(early.data(), early.data(), frames);
    m_earlyGain.scale(walls);

    std::array<Chunk, 2> memory;
    const std::span wetLeft{memory[0].data(), left.size()},
        wetRight{memory[1].data(), right.size()};
    for (std::size_t c = 0; c < channels.size(); ++c) {
        float* const wet = memory[c].data();
        m_model.processChannel(c, channels[c], wet, frames);
        m_reverbShelf[c].process(wet, wet, frames);
    }
    // Scaled in one call between the two loops, so that both channels share the same course of the
    // gain.
    m_reverbGain.scale(wetLeft, wetRight);
    for (std::size_t c = 0; c < channels.size(); ++c) {
        float* const wet = memory[c].data();
        // The reflections join after the reverb's gain, as they have their own, but before the
        // tone filter and the level, which act on both.
        for (std::size_t i = 0; i < size; ++i) wet[i] += early[i];
        m_tone[c].process(wet, wet, frames);
    }
    m_level.scale(wetLeft, wetRight);
    for (std::size_t c = 0; c < channels.size(); ++c) {
        // The input is still untouched here and becomes the dry part; m_output then scales dry and
        // wet together.
        for (std::size_t i = 0; i < size; ++i) channels[c][i] += memory[c][i];
    }
    m_output.scale(left, right);
}
