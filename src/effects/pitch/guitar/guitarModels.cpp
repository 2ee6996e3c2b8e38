#include "effects/pitch/guitar/guitarModels.h"

#include <cmath>
#include <numeric>

#include "dsp/fir/firDesign.h"
#include "dsp/math/gain.h"
#include "dsp/sampleRate.h"

namespace {

// kKnotBins and kModels. Made by tools/generate/guitars.py.
#include "effects/pitch/guitar/guitarTables.inc"

static_assert(std::size(kKnotBins) == GuitarModelRecord::kKnots);
static_assert(std::size(kModels) == kGuitarModels * kPickups);

constexpr int kLastBin = std::tuple_size_v<GuitarSpectrum> - 1;

/// Where the player's guitar has next to nothing, noise would be raised without end: the ratio is
/// limited to 20 dB above its mean from 200 to 1000 Hz.
GuitarSpectrum limitedRatio(const GuitarSpectrum& own, const GuitarSpectrum& wanted) {
    constexpr int kFrom = 19, kTo = 93;
    GuitarSpectrum ratio;
    std::ranges::transform(wanted, own, ratio.begin(),
                           [](float to, float from) { return from > 1e-5f ? to / from : 1.0f; });
    const float mean = std::accumulate(&ratio[kFrom], &ratio[kTo], 0.0f) / (kTo - kFrom);
    for (float& gain : ratio) gain = std::min(gain, 10.0f * mean);
    return ratio;
}

}  // namespace

const GuitarModelRecord& guitarModel(int model, int pickup) {
    return kModels[model * kPickups + pickup];
}

GuitarSpectrum GuitarModelRecord::spectrum() const {
    GuitarSpectrum magnitudes;
    for (std::size_t knot = 1; knot < kKnots; ++knot) {
        const int from = kKnotBins[knot - 1], to = kKnotBins[knot];
        for (int k = from; k <= to; ++k) {
            const float way = static_cast<float>(k - from) / static_cast<float>(to - from);
            magnitudes[k] = dbToGain(std::lerp(spectrumDb[knot - 1], spectrumDb[knot], way));
        }
    }
    return magnitudes;
}

std::vector<float> designModelFilter(const GuitarSpectrum& own, const GuitarSpectrum& wanted) {
    // It is designed at the current rate: resampled taps would fold the raised treble into the
    // middle.
    const GuitarSpectrum ratio = limitedRatio(own, wanted);
    const float rate = g_sampleRate;
    GuitarSpectrum frequencies, magnitudes;
    for (int k = 0; k <= kLastBin; ++k) {
        frequencies[k] = static_cast<float>(k) / kLastBin;
        const float bin = std::min<float>(k * rate / kGuitarSpectrumRate, kLastBin - 1);
        const int below = static_cast<int>(bin);
        magnitudes[k] = std::lerp(ratio[below], ratio[below + 1], bin - static_cast<float>(below));
    }
    const std::size_t length = rate > 64000.0f ? 2048 : 1024;
    std::vector<float> linearPhase(2 * length - 1);
    FirFromMagnitude().design(frequencies, magnitudes, linearPhase);
    std::vector<double> taps(linearPhase.begin(), linearPhase.end());
    MinimumPhase(taps, 4);
    return {taps.begin(), taps.begin() + static_cast<std::ptrdiff_t>(length)};
}
