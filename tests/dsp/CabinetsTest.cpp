/*
 * Measures the impulse responses of the cabinets in third-octave bands and checks that they
 * resemble real ones, differ from each other, and keep their tone at other sample rates. Each
 * response becomes a Measured whose bands are relative to its own level in the middle, so
 * comparisons see tone and not loudness. The last test sends an impulse through CabSim and expects
 * the response itself back. The rate is global, so the test that changes it sets it back at its
 * end.
 */
#include "dsp/cabinets/cabinets.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <string>
#include <vector>

#include "dsp/cabinets/CabSim.h"
#include "dsp/cabinets/names.h"
#include "dsp/fft/RealFft.h"
#include "dsp/sampleRate.h"

namespace {

// clang-format off
// Third octaves from 80 Hz to 8 kHz, in dB of their mean from 200 to 1000 Hz: between these lie nine
// in ten of real cabinets for guitars.
using Bands = std::array<double, 21>;
constexpr Bands kLow =  {-8, -3,  1, 3, 3, 1, 0, -2, -5, -3, -3, -5, -4, -7, -4, -2, -3, -3, -6, -14, -29};
constexpr Bands kHigh = { 4,  9, 10, 8, 5, 4, 2,  1,  0,  1,  1,  1,  1,  1,  3,  5,  4,  4,  2,  -4, -13};
// clang-format on
constexpr int kFrom200 = 4;
// This end is exclusive: bands 4 to 11 are averaged, centred from 202 Hz to 1016 Hz.
constexpr int kTo1000 = 12;

// The bands are stored with levelDb already taken off; adding it back gives the absolute level.
struct Measured {
    std::string name;
    Bands bands;
    double levelDb;
    double lateDb;  // what comes after the first 512 samples
    bool forBass;
};

Bands thirdOctaves(std::span<const float> taps) {
    auto area = FftWorkPool::get(14);
    // The vector starts at zero, so a short response is padded; one longer than area->size would
    // not fit.
    std::vector<double> a(area->size);
    std::copy(taps.begin(), taps.end(), a.begin());
    RealFft::transform(*area, 1, a.data());
    const double hzPerBin = g_sampleRate / static_cast<double>(area->size);
    Bands bands;
    for (std::size_t i = 0; i < bands.size(); ++i) {
        const double centre = 80.0 * std::pow(2.0, static_cast<double>(i) / 3.0);
        // 1.1225 is about the sixth root of two, half a band to either side. The first band runs
        // from 71.3 to 89.8 Hz.
        const int from = static_cast<int>(std::ceil(centre / 1.1225 / hzPerBin));
        const int to = static_cast<int>(centre * 1.1225 / hzPerBin);
        double power = 0.0;
        // The transform leaves the real and imaginary parts of bin k side by side at 2k and 2k +
        // 1.
        for (int k = from; k <= to; ++k) power += std::norm(std::complex(a[2 * k], a[2 * k + 1]));
        // Taking the mean per bin and not the sum keeps the wider bands at high frequencies from
        // reading louder.
        bands[i] = 10.0 * std::log10(power / (to - from + 1));
    }
    FftWorkPool::release(std::move(area));
    return bands;
}

Measured measure(std::string name, std::span<const float> taps, bool forBass = false) {
    const auto energy = [](std::span<const float> part) {
        return std::inner_product(part.begin(), part.end(), part.begin(), 0.0);
    };
    Measured result{std::move(name), thirdOctaves(taps), 0.0, 0.0, forBass};
    result.levelDb = std::accumulate(&result.bands[kFrom200], &result.bands[kTo1000], 0.0) /
                     (kTo1000 - kFrom200);
    for (double& band : result.bands) band -= result.levelDb;
    // The response needs at least 512 taps for subspan. With exactly 512 the late energy is zero
    // and the result minus infinity, which counts as no tail.
    result.lateDb = 10.0 * std::log10(energy(taps.subspan(512)) / energy(taps));
    return result;
}

std::vector<Measured> measureNamed() {
    std::vector<Measured> all;
    for (const NamedCabinet& cabinet : namedCabinets()) {
        // The comparison below relies on the order of the enumerators: whatever stands from Bass
        // to BassHorn counts as a bass speaker.
        const Speaker speaker = cabinet.voice.speaker;
        all.push_back(measure(std::to_string(cabinet.bank) + "/" + std::to_string(cabinet.entry),
                              cabinetResponse(cabinet.bank, cabinet.entry),
                              speaker >= Speaker::Bass && speaker <= Speaker::BassHorn));
    }
    return all;
}

std::vector<Measured> measureCaptured() {
    std::vector<Measured> all;
    // 45 speakers with two settings of the flag and three of the last index make 270. For i = 4
    // this asks for speaker 1, true and 1.
    for (int i = 0; i < 270; ++i) {
        const int speaker = 1 + i / 6;
        const auto taps = speakerResponse(speaker, i / 3 % 2 == 1, i % 3);
        all.push_back(measure("speaker " + std::to_string(speaker), taps));
    }
    return all;
}

/// The root mean square of what is left between two when they are equally loud.
double distance(const Bands& a, const Bands& b) {
    double sum = 0.0;
    double squares = 0.0;
    for (std::size_t i = 0; i < a.size(); ++i) {
        const double difference = a[i] - b[i];
        sum += difference;
        squares += difference * difference;
    }
    const double mean = sum / static_cast<double>(a.size());
    // This is the standard deviation of the differences, so a constant offset cancels: if b lies 3
    // dB above a in every band, the result is sqrt(9 - 9) = 0.
    return std::sqrt(squares / static_cast<double>(a.size()) - mean * mean);
}

void expectApart(const std::vector<Measured>& all, double leastDb) {
    for (std::size_t i = 0; i < all.size(); ++i) {
        // j stays below i, so each pair is compared once and no response with itself.
        for (std::size_t j = 0; j < i; ++j) {
            EXPECT_GT(distance(all[i].bands, all[j].bands), leastDb) << all[i].name << all[j].name;
        }
    }
}

void expectReal(const Measured& cabinet) {
    SCOPED_TRACE(cabinet.name);
    // Less than a tenth of the energy may come after the first 512 samples, 11.6 ms at 44100 Hz.
    EXPECT_LT(cabinet.lateDb, -10.0);
    // The limits describe guitar cabinets, so a bass cabinet is only checked for its tail.
    if (cabinet.forBass) return;
    double outside = 0.0;
    for (std::size_t i = 0; i < kLow.size(); ++i) {
        // Adds the decibels by which a band leaves its limits, or zero within them. A first band
        // at 6 dB exceeds its limit of 4 by 2. The mean over 21 bands may reach almost 1.5, so
        // small excursions are allowed.
        outside += std::max({0.0, cabinet.bands[i] - kHigh[i], kLow[i] - cabinet.bands[i]});
    }
    EXPECT_LT(outside / static_cast<double>(kLow.size()), 1.5);
}

}  // namespace

TEST(Cabinets, soundLikeRealOnesAndNeverAlike) {
    const auto named = measureNamed();
    EXPECT_EQ(named.size(), 63u);
    for (const Measured& cabinet : named) expectReal(cabinet);
    expectApart(named, 2.0);

    const auto captured = measureCaptured();
    for (const Measured& cabinet : captured) expectReal(cabinet);
    expectApart(captured, 1.0);
}

TEST(Cabinets, soundTheSameAtEveryRate) {
    // Measured before the loop changes the rate, as the reference for all three.
    const Measured usual = measure("", cabinetResponse(0, 12));
    for (const float rate : {32000.0f, 48000.0f, 96000.0f}) {
        g_sampleRate = rate;
        const Measured here = measure("", cabinetResponse(0, 12));
        EXPECT_NEAR(here.levelDb, usual.levelDb, 0.3) << rate;
        EXPECT_LT(distance(here.bands, usual.bands), 0.4) << rate;
    }
    g_sampleRate = 44100.0f;
}

TEST(Cabinets, playAsManyTapsAsAsked) {
    const auto response = classicCabinetResponse(3);
    for (const int taps : {471, 512, 942}) {
        CabSim cabinet;
        cabinet.setCabinet(3);
        // 471 is the length a CabSim plays when none is set, so that case leaves the call out.
        if (taps != 471) cabinet.setLength(taps);
        std::vector<float> impulse(1000);
        impulse[0] = 1.0f;
        cabinet.process(impulse.data(), impulse.data(), 1000);
        // The response must match tap by tap and then stop dead; after the last tap asked for, the
        // output is zero.
        for (int i = 0; i < 1000; ++i) EXPECT_NEAR(impulse[i], i < taps ? response[i] : 0, 1e-5);
        // Cabinet 0 passes sound through unchanged at once, without a glide or a rest of the old
        // response.
        cabinet.setCabinet(0);
        impulse[0] = 0.5f;
        cabinet.process(impulse.data(), impulse.data(), 1);
        EXPECT_EQ(impulse[0], 0.5f);
    }
    // Numbers that name no cabinet or speaker give an empty response.
    EXPECT_TRUE(cabinetResponse(0, 49).empty());
    EXPECT_TRUE(speakerResponse(46, false, 0).empty());
}
