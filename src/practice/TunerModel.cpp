#include "practice/TunerModel.h"

#include <algorithm>

int TunerModel::Process(const ProcessBuffers& buffers) noexcept {
    if (!active) return 0;
    if (tuner.Process(buffers.inputs[0].span())) m_news.set(tuner.reading());
    buffers.outputs[0].resize(buffers.frames());
    std::ranges::fill(buffers.outputs[0].span(), 0.0f);
    return 1;
}

/// The sound may be running unless the rate is a new one.
void TunerModel::SetFormat(const SystemParam& newFormat, uint32_t) {
    if (newFormat.sampleRate == m_rateHz) return;
    m_rateHz = newFormat.sampleRate;
    tuner.SetSampleRate(static_cast<float>(m_rateHz));
}
