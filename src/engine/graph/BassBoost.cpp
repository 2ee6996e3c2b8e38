/*
 * Runs the first channel through a low shelf, then in place through a high shelf, into the first
 * output.
 */
#include "engine/graph/BassBoost.h"

void BassBoost::Design() noexcept {
    m_bass.designLowShelf(3.0f, 110.0f, 4.0f);
    m_treble.designHighShelf(-3.0f, 4500.0f, 4.0f);
}

int BassBoost::Process(const ProcessBuffers& buffers) noexcept {
    const int32_t frames = buffers.frames();
    float* to = buffers.outputs[0].resize(frames);
    m_bass.process(buffers.inputs[0].buffer(), to, frames);
    m_treble.process(to, to, frames);
    return 1;
}
