/*
 * Designs linear-phase FIRs by sampling a magnitude response, and converts FIRs to minimum phase
 * by way of the cepstrum. Both ways work on a packed spectrum: a[0] holds 0 Hz, a[1] half the
 * rate, and the pairs after them the real and imaginary parts of the bins between.
 * lateEnergyToMinimumPhase measures where a response has its weight before it hands a
 * double-precision copy to MinimumPhase. The work areas are borrowed from FftWorkPool and released
 * once the last transform is done.
 */
#include "dsp/fir/firDesign.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>
#include <numeric>
#include <vector>

#include "dsp/fft/RealFft.h"
#include "dsp/math/toInt.h"

using std::numbers::pi;

namespace {

// The exponent of the smallest power of two that holds `size`, at least 1: 1000 and 1024 give 10,
// 1025 gives 11.
int log2AtLeast(std::size_t size) { return std::bit_width(std::max<std::size_t>(size, 2) - 1); }

/// The magnitudes at `last` + 1 equally spaced frequencies. Points are counted from 1, so that the
/// borders between the intervals fall where fir2 has them.
std::vector<double> sampleResponse(std::span<const float> frequencies,
                                   std::span<const float> magnitudes, int last) {
    std::vector<double> response(last + 1, magnitudes[0]);
    const int stepWidth = last / 25;
    int begin = 1;
    for (std::size_t i = 1; i < frequencies.size(); ++i) {
        const double from = i == 1 ? 0.0 : frequencies[i - 1];
        const double to = i + 1 == frequencies.size() ? 1.0 : frequencies[i];
        int end = toInt(std::clamp(to, 0.0, 1.0) * (last + 1));
        // A step has no width of its own, so it becomes a ramp centred on the border: with `last`
        // = 512 it starts 10 points earlier, over the end of the interval before, and spans 20.
        if (from == to) {
            begin -= stepWidth / 2;
            end = begin + stepWidth;
        }
        // A ramp near either end may reach outside the response. Only the points are bounded, not
        // the slope, which still counts from the true `begin`.
        for (int point = std::max(begin, 1); point <= std::min(end, last + 1); ++point) {
            const double part = end == begin ? 0.0 : double(point - begin) / (end - begin);
            response[point - 1] = std::lerp(magnitudes[i - 1], magnitudes[i], part);
        }
        begin = end + 1;
    }
    return response;
}

// Falls from 1 in the middle to 0.08 at both ends. A single tap would divide by zero and so keeps
// its full weight.
double hamming(std::size_t i, std::size_t size) {
    return size < 2 ? 1.0 : 0.54 - 0.46 * std::cos(2.0 * pi * double(i) / double(size - 1));
}

/// Replaces the spectrum of an FIR by one of the same magnitudes and the least phase.
void leastPhase(FftWorkArea& area, std::vector<double>& a) {
    const int half = area.size / 2;
    // The magnitudes are needed again at the end, when `a` has long been overwritten.
    const std::vector<double> spectrum = a;
    const auto magnitude = [&](int k) { return std::hypot(spectrum[2 * k], spectrum[2 * k + 1]); };
    // The small addend keeps the logarithm of an empty bin finite.
    const auto logarithm = [](double value) { return std::log(std::abs(value) + 1e-50); };
    a[0] = logarithm(spectrum[0]);
    a[1] = logarithm(spectrum[1]);
    for (int k = 1; k < half; ++k) {
        a[2 * k] = logarithm(magnitude(k));
        a[2 * k + 1] = 0.0;
    }
    RealFft::transform(area, -1, a.data());  // the cepstrum: its odd part makes the phase
    // The cepstrum of a real logarithm is even. Clearing entries 0 and `half` and negating the
    // upper half makes it odd, so that its transform is purely imaginary: the phase, read from a[2
    // * k + 1].
    a[0] = a[half] = 0.0;
    for (int i = 1; i < half; ++i) a[i] *= area.scale;
    for (int i = half + 1; i < area.size; ++i) a[i] *= -area.scale;
    RealFft::transform(area, 1, a.data());
    for (int k = 1; k < half; ++k) {
        const double phase = a[2 * k + 1];
        a[2 * k] = magnitude(k) * std::cos(phase);
        a[2 * k + 1] = magnitude(k) * std::sin(phase);
    }
    a[0] = spectrum[0];
    a[1] = spectrum[1];
}

// The centre of gravity of the taps: 1, 1 gives 0.5 samples. Taps that add up to 0 have none, and
// read 0.
double delayAtZeroHz(std::span<const double> taps) {
    double sum = 0.0;
    double moment = 0.0;
    for (std::size_t i = 0; i < taps.size(); ++i) {
        sum += taps[i];
        moment += taps[i] * double(i);
    }
    return sum == 0.0 ? 0.0 : moment / sum;
}

}  // namespace

void FirFromMagnitude::design(std::span<const float> frequencies, std::span<const float> magnitudes,
                              std::span<float> taps) const {
    // The transform has 2 * last points, which always hold the taps: 1024 points up to 1023 taps,
    // 4096 for 1500.
    const int last = taps.size() < 1024 ? 512 : 1 << log2AtLeast(taps.size());
    const auto response = sampleResponse(frequencies, magnitudes, last);
    const double delay = (double(taps.size()) - 1.0) / 2.0;
    std::vector<double> a(2 * last);
    for (int k = 1; k < last; ++k) {
        a[2 * k] = response[k] * std::cos(pi * k * delay / last);
        a[2 * k + 1] = response[k] * std::sin(pi * k * delay / last);
    }
    a[0] = response[0];
    // Half the rate has only a real part. For an even length, such as 4 taps with a delay of 1.5,
    // the cosine is about 0 there, as the symmetry of the taps demands.
    a[1] = response[last] * std::cos(pi * delay);

    auto area = FftWorkPool::get(log2AtLeast(a.size()));
    RealFft::transform(*area, -1, a.data());
    for (std::size_t i = 0; i < taps.size(); ++i) {
        taps[i] = static_cast<float>(a[i] * area->scale * hamming(i, taps.size()));
    }
    FftWorkPool::release(std::move(area));
}

void MinimumPhase(std::span<double> taps, int padFactor, bool normalise, double* groupDelay) {
    // The cepstrum wraps around in the transform, and zeros after the taps lessen that. 100 taps
    // with a factor of 2 ask for 256 points; factors below 1 count as 1.
    auto area = FftWorkPool::get(log2AtLeast(taps.size() * std::max(padFactor, 1)));
    std::vector<double> a(area->size);
    std::copy(taps.begin(), taps.end(), a.begin());
    RealFft::transform(*area, 1, a.data());
    leastPhase(*area, a);
    RealFft::transform(*area, -1, a.data());
    const double scale = normalise ? area->scale : 1.0;
    std::transform(a.begin(), a.begin() + taps.size(), taps.begin(),
                   [=](double sample) { return sample * scale; });
    FftWorkPool::release(std::move(area));
    if (groupDelay) *groupDelay = delayAtZeroHz(taps);
}

bool lateEnergyToMinimumPhase(std::span<float> taps) {
    const std::size_t quarter = taps.size() / 4;
    const auto energy = [&](std::size_t begin) {
        const auto part = taps.subspan(begin, quarter);
        return std::accumulate(part.begin(), part.end(), 0.0,
                               [](double sum, float tap) { return sum + std::abs(tap); });
    };
    const double early = energy(0);
    // Compares sums of magnitudes, not squares: of 1024 taps, the first 256 against the 256 in the
    // middle, from 384 on. The middle must hold more than three times as much. A nearly silent
    // first quarter returns false too, and so do fewer than four taps, whose quarter is empty.
    if (early <= 1e-5 || 3.0 * early >= energy(taps.size() / 8 + quarter)) return false;
    std::vector<double> precise(taps.begin(), taps.end());
    MinimumPhase(precise);
    std::copy(precise.begin(), precise.end(), taps.begin());
    return true;
}
