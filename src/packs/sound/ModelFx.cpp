/*
 * Plays a user-built model as one effect. Questions about a parameter go through drivenBy() to the
 * stage that holds the value, and an index that drives nothing gets an empty text or a default
 * range. For sound, process() first fills the outputs, and play() then runs the chain once over
 * their average.
 */
#include "packs/sound/ModelFx.h"

#include <algorithm>

ModelFx::ModelFx(std::shared_ptr<OlvexBaseModel> model)
    : m_model(std::move(model)), m_chain(m_model->sigPath().sigPath()) {}

std::wstring ModelFx::getParameterText(int32_t index) {
    const auto [block, parameter] = m_model->drivenBy(index);
    return block ? block->core().GetParameterText(parameter) : std::wstring();
}

std::wstring ModelFx::getParameterText(int32_t index, float value) {
    const auto [block, parameter] = m_model->drivenBy(index);
    return block ? block->core().GetEffect()->getParameterText(parameter, value) : std::wstring();
}

ParameterRange ModelFx::getParameterRange(int32_t index) {
    const auto [block, parameter] = m_model->drivenBy(index);
    return block ? block->core().GetEffect()->getParameterRange(parameter) : ParameterRange();
}

void ModelFx::onSampleRateChanged() {
    for (int i = 0; i < m_chain.GetBlockCount(); ++i) {
        m_chain.GetBlock(i).GetEffect()->setSampleRate(g_sampleRate);
    }
}

void ModelFx::reset() { m_chain.ResetFx(); }

void ModelFx::process(const ProcessParam& param) {
    for (int32_t c = 0; c < param.iChannels; ++c) {
        // After this loop only the outputs are read, so channels that share a buffer need no copy.
        if (param.ppInputs[c] == param.ppOutputs[c]) continue;
        std::copy_n(param.ppInputs[c], param.iFrames, param.ppOutputs[c]);
    }
    processBuffersWithBypass(param.ppOutputs, param.ppOutputs, param.iFrames, param.iChannels,
                             [&] { play(param.ppOutputs, param.iChannels, param.iFrames); });
}

/// In place. A chain without a stage that is on leaves the channels as they are.
void ModelFx::play(float** channels, int32_t count, int32_t frames) noexcept {
    float* const mixed = m_in[0].resize(frames);
    for (int32_t i = 0; i < frames; ++i) {
        float sum = 0.0f;
        for (int32_t c = 0; c < count; ++c) sum += channels[c][i];
        // With two channels at 0.5 and 0.1 the stages hear 0.3.
        mixed[i] = sum / static_cast<float>(count);
    }
    // The mix lies in a buffer of its own, so a false result leaves the channels with the copied
    // input.
    if (!m_chain.Process({.channels = 1, .inputs = m_in.data(), .outputs = m_out.data()})) return;
    for (int32_t c = 0; c < count; ++c) std::copy_n(m_out[0].buffer(), frames, channels[c]);
}
