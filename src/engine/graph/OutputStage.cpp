/*
 * Runs the first channel through its sections in series; the first reads the input, the later ones
 * work in place.
 */
#include "engine/graph/OutputStage.h"

int OutputStage::Process(const ProcessBuffers& buffers) noexcept {
    const int32_t frames = buffers.frames();
    const float* from = buffers.inputs[0].buffer();
    float* to = buffers.outputs[0].resize(frames);
    m_sections[0].process(from, to, frames);
    m_sections[1].process(to, to, frames);
    if (!m_headset) m_sections[2].process(to, to, frames);
    return 1;
}
