/*
 * Holds the transform, its pool of work areas and the windowed helper against numpy. The expected
 * values are computed from the same signal expression as the input, so both sides change together.
 * A pooled area is taken, used for transforms of its size, and released for the next user.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "dsp/fft/FftHelper.h"
#include "dsp/fft/RealFft.h"
#include "support/numpy.h"

namespace {

const std::string kSignal = "np.sin(np.arange(64.0)**2)";

void expectNear(std::span<const float> values, std::span<const double> expected, double error) {
    ASSERT_EQ(values.size(), expected.size());
    for (std::size_t i = 0; i < values.size(); ++i) EXPECT_NEAR(values[i], expected[i], error) << i;
}

}  // namespace

TEST(RealFft, packsTheConjugateOfNumpysTransform) {
    const auto signal = numpy(kSignal);
    // The view lays 33 complex bins out as 66 numbers, real and imaginary in turn, so bins[64] is
    // the real part of the bin at half the rate. That bin and bin 0 have no imaginary part, which
    // is why they can share a[0] and a[1].
    const auto bins = numpy("np.fft.rfft(" + kSignal + ").view(float)");
    auto area = FftWorkPool::get(6);
    auto a = signal;
    RealFft::transform(*area, 1, a.data());
    EXPECT_NEAR(a[0], bins[0], 1e-12);
    EXPECT_NEAR(a[1], bins[64], 1e-12);
    for (int k = 1; k < 32; ++k) {
        EXPECT_NEAR(a[2 * k], bins[2 * k], 1e-12) << k;
        EXPECT_NEAR(a[2 * k + 1], -bins[2 * k + 1], 1e-12) << k;
    }
    RealFft::transform(*area, -1, a.data());
    // The way back is not normalised; without the scale the signal would come out too loud.
    for (int i = 0; i < 64; ++i) EXPECT_NEAR(a[i] * area->scale, signal[i], 1e-14) << i;
    FftWorkPool::release(std::move(area));
}

TEST(FftWorkPool, lendsEachAreaOnceAndUsesItAgain) {
    auto first = FftWorkPool::get(9);
    const auto second = FftWorkPool::get(9);
    const auto* const address = first.get();
    EXPECT_NE(address, second.get());
    FftWorkPool::release(std::move(first));
    EXPECT_EQ(FftWorkPool::get(9).get(), address);
}

TEST(FftHelper, agreesWithNumpyThereAndBack) {
    const std::string windowed = kSignal + "*np.hanning(65)[:64]";
    const auto signal = toFloats(numpy(kSignal));
    FftHelper fft;
    // The second setup must replace the first, window included, or the Hann comparison below
    // fails.
    fft.setup(64, FftHelper::Flat);
    fft.setup(64, FftHelper::Hann);
    fft.forward(signal.data());
    float magnitudes[32], phases[32], samples[64];
    fft.getMagnitudes(magnitudes, 32);
    fft.getPhases(phases, 32);
    expectNear(std::span(magnitudes).subspan(1), numpy("abs(np.fft.fft(" + windowed + "))[1:32]"),
               1e-5);
    expectNear(std::span(phases).subspan(1), numpy("np.angle(np.fft.fft(" + windowed + "))[1:32]"),
               1e-4);
    fft.setPolar(magnitudes, phases, 32);
    fft.inverse(samples);
    // The window is not undone: what returns is the windowed signal.
    expectNear(samples, numpy(windowed), 1e-6);

    fft.forward(signal.data());
    fft.autocorrelate(samples, 64);
    expectNear(samples,
               numpy("np.fft.irfft(np.append(abs(np.fft.rfft(" + windowed + "))[:32]**2, 0))"),
               1e-5);
}

TEST(FftHelper, givesNoFaintSoundMoreThanTheMagnitudeThatWasSet) {
    const std::vector<float> signal = toFloats(numpy(kSignal)), wanted(32, 0.5f);
    FftHelper fft;
    fft.setup(64, FftHelper::Flat);
    // Squared in single precision, 1e-20 is already subnormal and 1e-24 becomes 0, yet the
    // magnitude that was set must still come out, even from silence.
    for (const float level : {1.0f, 1e-15f, 1e-18f, 1e-20f, 1e-24f, 0.0f}) {
        SCOPED_TRACE(level);
        std::vector<float> faint = signal, magnitudes(32);
        for (float& sample : faint) sample *= level;
        fft.forward(faint.data());
        fft.setMagnitudes(wanted.data(), 32);
        fft.getMagnitudes(magnitudes.data(), 32);
        expectNear(magnitudes, std::vector<double>(32, 0.5), 1e-4);
    }
}
