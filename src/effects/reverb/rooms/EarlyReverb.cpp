#include "effects/reverb/rooms/EarlyReverb.h"

#include <cmath>

namespace {

constexpr ReverbVoice kNoVoice = {};
constexpr float kGlideSeconds = 0.01f;

}  // namespace

EarlyReverb::EarlyReverb(std::span<const ParamRow> rows, int channels)
    : TableFx(rows), m_channels(channels), m_voice(&kNoVoice) {
    m_output.jumpTo(1.0f);
    m_model.setWet(1.0f);  // each voice's own glides behind the model
}

void EarlyReverb::tune(const EarlyReflections::Taps& taps) {
    m_reflections.setTaps(taps);
    m_model.setRate(static_cast<int32_t>(g_sampleRate));
    for (OnePoleGlide* gain : {&m_earlyGain, &m_reverbGain, &m_level, &m_output}) {
        gain->setTime(kGlideSeconds, g_sampleRate);
    }
}

void EarlyReverb::reset() {
    m_reflections.clear();
    m_model.clear();
}

void EarlyReverb::setVoice(const ReverbVoice& voice) noexcept {
    m_voice = &voice;
    m_earlyGain.setTarget(voice.earlyGain);
    m_reverbGain.setTarget(voice.reverbGain * voice.wet);
    voice.early.design(m_earlyShelf);
    for (FiltBiquad& filter : m_reverbShelf) voice.reverb.design(filter);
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
        std::array<float*, 2> at{param.ppOutputs[0], param.ppOutputs[channels - 1]};
        for (int32_t done = 0; done < param.iFrames; done += kChunk) {
            const int32_t frames = std::min(kChunk, param.iFrames - done);
            play({at.data(), static_cast<std::size_t>(channels)}, frames);
            for (float*& sample : at) sample += frames;
        }
    });
}

void EarlyReverb::play(std::span<float* const> channels, int32_t frames) noexcept {
    std::array<float, kChunk> early, wet;
    const float* left = channels.front();
    const float* right = channels.back();
    for (int32_t i = 0; i < frames; ++i) early[i] = 0.5f * (left[i] + right[i]);
    const std::span walls{early.data(), static_cast<std::size_t>(frames)};
    m_reflections.process(walls, walls);
    m_earlyShelf.process(early.data(), early.data(), frames);
    m_secondEarlyShelf.process(early.data(), early.data(), frames);
    m_earlyGain.scale(early.data(), early.data(), frames);

    const OnePoleGlide reverb = m_reverbGain, level = m_level, output = m_output;
    for (std::size_t c = 0; c < channels.size(); ++c) {
        m_model.processChannel(c, channels[c], wet.data(), frames);
        m_reverbShelf[c].process(wet.data(), wet.data(), frames);
        m_reverbGain = reverb;  // the same way for both channels
        m_reverbGain.scale(wet.data(), wet.data(), frames);
        for (int32_t i = 0; i < frames; ++i) wet[i] += early[i];
        m_tone[c].process(wet.data(), wet.data(), frames);
        m_level = level;
        m_level.scale(wet.data(), wet.data(), frames);
        for (int32_t i = 0; i < frames; ++i) channels[c][i] += wet[i];
        m_output = output;
        m_output.scale(channels[c], channels[c], frames);
    }
}
