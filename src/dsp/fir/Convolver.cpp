/*
 * Convolves a stream with its taps by summing the first ones directly and multiplying spectra for
 * the rest. process() cuts the input at partition borders; processWithin() adds the direct sum to
 * what m_fromTail holds for these frames, and as soon as 64 frames are in, finishPartition() has
 * playTail() work out what the tail adds to the next partition. As the tail starts 64 taps in,
 * that is early enough and nothing is delayed. The transforms' plans and roots are shared by all
 * convolvers through fourier().
 */
#include "dsp/fir/Convolver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/fft/fftwPlan.h"
#include "dsp/fir/firBlock.h"
#include "dsp/math/hotLoop.h"

namespace {

using Partition = Convolver::Partition;
using Spectrum = Convolver::Spectrum;
constexpr int kPartition = Convolver::kPartition;
constexpr int kLongestDirect = 128;  // up to here partitions are no faster

/// Adds a[k] * b[-k] for `count` neighbours to `sum`.
HOT_LOOP void addProducts(const Spectrum* a, const Spectrum* b, std::size_t count, Spectrum* sum) {
    for (std::size_t p = 0; p < count; ++p, ++a, --b) {
        for (int k = 0; k < kPartition; ++k) {
            sum->re[k] += a->re[k] * b->re[k] - a->im[k] * b->im[k];
            sum->im[k] += a->re[k] * b->im[k] + a->im[k] * b->re[k];
        }
    }
}

// A partition and the silence after it would need a transform of twice its length. It is enough to
// transform x[n] * r^n, where r is the first root of 1 of order 4 * kPartition: a product of two
// such transforms brings back the convolution's first half as real parts and its second half as
// imaginary parts. That is half as long, and complex throughout.

/// Real and imaginary parts by turns, as FFTW wants them.
struct alignas(64) Bins {
    float values[2 * kPartition];
};

HOT_LOOP void twist(const float* in, const Spectrum& roots, Bins& out) {
    for (int n = 0; n < kPartition; ++n) {
        out.values[2 * n] = in[n] * roots.re[n];
        out.values[2 * n + 1] = in[n] * roots.im[n];
    }
}

HOT_LOOP void untwist(const Bins& in, const Spectrum& roots, Partition& first, Partition& second) {
    for (int n = 0; n < kPartition; ++n) {
        const float re = in.values[2 * n];
        const float im = in.values[2 * n + 1];
        // Multiplies by the conjugate root. Sample n arrives as r^n * (first + i * second),
        // because r^kPartition is i.
        first[n] = re * roots.re[n] + im * roots.im[n];
        second[n] = im * roots.re[n] - re * roots.im[n];
    }
}

HOT_LOOP void split(const Bins& in, Spectrum& out) {
    for (int k = 0; k < kPartition; ++k) {
        out.re[k] = in.values[2 * k];
        out.im[k] = in.values[2 * k + 1];
    }
}

HOT_LOOP void join(const Spectrum& in, Bins& out) {
    for (int k = 0; k < kPartition; ++k) {
        out.values[2 * k] = in.re[k];
        out.values[2 * k + 1] = in.im[k];
    }
}

class Fourier {
public:
    Fourier() : m_forward(makePlan(FFTW_FORWARD)), m_inverse(makePlan(FFTW_BACKWARD)) {
        for (int n = 0; n < kPartition; ++n) {
            const double angle = std::numbers::pi * n / (2 * kPartition);
            m_roots.re[n] = static_cast<float>(std::cos(angle));
            m_roots.im[n] = static_cast<float>(std::sin(angle));
        }
    }

    void forward(const float* in, Spectrum& out) const noexcept {
        Bins samples, bins;
        twist(in, m_roots, samples);
        run(m_forward, samples, bins);
        split(bins, out);
    }
    void inverse(const Spectrum& in, Partition& first, Partition& second) const noexcept {
        Bins bins, samples;
        join(in, bins);
        run(m_inverse, bins, samples);
        untwist(samples, m_roots, first, second);
    }

private:
    using Plan = FftwOwned<fftwf_plan>;
    static fftwf_complex* data(Bins& bins) noexcept {
        return reinterpret_cast<fftwf_complex*>(bins.values);
    }
    static Plan makePlan(int direction) {
        Bins in, out;  // in place would be slower
        return makeFftwPlan([&] {
            return fftwf_plan_dft_1d(kPartition, data(in), data(out), direction, FFTW_ESTIMATE);
        });
    }
    static void run(const Plan& plan, Bins& in, Bins& out) noexcept {
        // The plan was made with other arrays, which FFTW permits if the new ones are aligned
        // alike; alignas(64) on Bins sees to that.
        fftwf_execute_dft(plan.get(), data(in), data(out));
    }

    Plan m_forward;
    Plan m_inverse;
    Spectrum m_roots;
};

const Fourier& fourier() {
    // Built on first use, which is in the constructor of the first convolver with a tail, so
    // process() finds the plans ready.
    static const Fourier once;
    return once;
}

// 128 taps are all summed directly; 200 leave 64 in the head and 136 for three partitions, the
// last one filled up with zeros.
std::size_t directTaps(std::size_t taps) { return taps <= kLongestDirect ? taps : kPartition; }

}  // namespace

Convolver::Convolver(std::span<const float> taps)
    : m_head(directTaps(taps.size())),
      m_tail((taps.size() - m_head.size() + kPartition - 1) / kPartition),
      m_input(m_head.size() + kPartition),
      m_past(m_tail.size()) {
    replaceTaps(taps);
}

// The sizes stay as constructed, so the number of taps must too. Past input is kept as spectra and
// goes on with the new tail, while m_fromTail and m_fromTailNext still hold results of the old
// one.
void Convolver::replaceTaps(std::span<const float> taps) noexcept {
    std::copy_n(taps.begin(), m_head.size(), m_head.begin());
    taps = taps.subspan(m_head.size());
    for (Spectrum& spectrum : m_tail) {
        Partition part = {};
        const std::size_t count = std::min<std::size_t>(taps.size(), kPartition);
        std::transform(taps.begin(), taps.begin() + count, part.begin(),
                       [](float tap) { return tap / kPartition; });  // FFTW doesn't scale
        fourier().forward(part.data(), spectrum);
        taps = taps.subspan(count);
    }
}

void Convolver::clear() noexcept {
    std::fill(m_input.begin(), m_input.end(), 0.0f);
    std::fill(m_past.begin(), m_past.end(), Spectrum{});
    m_fromTail = m_fromTailNext = {};
    // m_newest may stay where it is, as a ring of zeros is the same from any place.
    m_filled = 0;
}

void Convolver::process(const float* in, float* out, int frames) noexcept {
    if (m_head.empty()) {
        if (in != out) std::copy_n(in, frames, out);
        return;
    }
    while (frames > 0) {
        // m_filled is below kPartition here, so count is at least 1: 100 frames with 30 already
        // filled go as 34, 64 and 2.
        const int count = std::min(frames, kPartition - m_filled);
        processWithin(in, out, count);
        in += count;
        out += count;
        frames -= count;
        if (m_filled == kPartition) finishPartition();
    }
}

void Convolver::processWithin(const float* in, float* out, int frames) noexcept {
    float* const input = m_input.data() + headLength() + m_filled;
    std::copy_n(in, frames, input);
    firBlock(m_head.data(), headLength(), input, out, frames);
    for (int i = 0; i < frames; ++i) out[i] += m_fromTail[m_filled + i];
    m_filled += frames;
}

void Convolver::finishPartition() noexcept {
    // Without a tail m_past is empty, and playTail() would take a remainder by 0.
    if (!m_tail.empty()) playTail();
    // The newest frames become the head's past: with 100 taps, 64 to 163 move to 0 to 99.
    std::copy_n(m_input.begin() + kPartition, m_head.size(), m_input.begin());
    m_filled = 0;
}

void Convolver::playTail() noexcept {
    m_newest = (m_newest + 1) % m_past.size();
    fourier().forward(m_input.data() + headLength(), m_past[m_newest]);
    const std::size_t unwrapped = m_newest + 1;
    Spectrum sum;
    // The newest input meets the first tail partition, older input the later ones. With three
    // partitions and m_newest at 1 this call pairs tail 0 and 1 with past 1 and 0, and the next
    // call tail 2 with past 2.
    addProducts(m_tail.data(), &m_past[m_newest], unwrapped, &sum);
    addProducts(m_tail.data() + unwrapped, &m_past.back(), m_past.size() - unwrapped, &sum);

    // m_fromTailNext, the second half of the previous result, belongs to the partition now
    // beginning and must be taken before inverse() overwrites it.
    m_fromTail = m_fromTailNext;
    Partition first;
    fourier().inverse(sum, first, m_fromTailNext);
    for (int i = 0; i < kPartition; ++i) m_fromTail[i] += first[i];
}
