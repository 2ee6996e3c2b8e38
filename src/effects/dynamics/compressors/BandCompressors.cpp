/*
 * Low-passes the input once for each crossover, turns neighbouring low-passes into bands by
 * subtraction, compresses each band in its own rider and sums them back into the emptied input
 * buffer.
 */
#include "effects/dynamics/compressors/BandCompressors.h"

#include <algorithm>

#include "dsp/math/inParts.h"

void BandCompressors::setCrossover(int band, float hz) noexcept {
    m_bands[band].crossover.designLowPass(0.0f, hz, 0.7f);
}

void BandCompressors::process(std::span<float> block) noexcept {
    inParts<kLongest>(block, [this](std::span<float> part) { processPart(part); });
}

void BandCompressors::processPart(std::span<float> sound) noexcept {
    const std::size_t frames = sound.size();
    const int top = m_count - 1;
    alignas(64) std::array<std::array<float, kLongest>, kMostBands> bands;
    for (int b = 0; b < top; ++b) {
        m_bands[b].crossover.process(sound.data(), bands[b].data(), static_cast<int32_t>(frames));
    }
    // The highest band has no crossover: it starts as the whole input, and the loop below takes
    // the last low-pass from it.
    std::ranges::copy(sound, bands[top].begin());
    std::ranges::fill(sound, 0.0f);
    // From the top down, because bands[b - 1] must still be the plain low-pass when it is
    // subtracted. Going up, it would already be a compressed band.
    for (int b = top; b >= 0; --b) {
        if (b > 0) {
            for (std::size_t i = 0; i < frames; ++i) bands[b][i] -= bands[b - 1][i];
        }
        m_bands[b].rider.process({bands[b].data(), frames});
        m_bands[b].gain.addTo(sound, bands[b].data());
    }
}
