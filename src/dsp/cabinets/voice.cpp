/*
 * Turns a cabinet's description into a short impulse response by drawing its loudness curve first.
 * designCabinet() gets that curve from magnitudes(), transforms it into taps, makes them minimum
 * phase, then cuts and fades them. The curve is a Response, which multiplies resonances,
 * microphone and corner slopes as powers; magnitudes() takes the root and sets the level. Its
 * constructor draws from two seeded generators, so the order and number of rolls decide how a
 * voice sounds: one more roll in between changes what follows it.
 */
#include "dsp/cabinets/voice.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

#include "dsp/cabinets/parts.h"
#include "dsp/fft/RealFft.h"
#include "dsp/fir/firDesign.h"

namespace {

// The enums index these tables unchecked, so a new last enumerator needs its row, and its name
// here.
static_assert(std::size(kBoxes) == std::size_t(Size::One18) + 1);
static_assert(std::size(kCones) == std::size_t(Speaker::BassHorn) + 1);
static_assert(std::size(kMicDb) == std::size_t(Mic::C414) + 1);

/// The same numbers on every machine.
class Dice {
public:
    // The first number is thrown away; without that, later rolls would move up by one and voices
    // would change.
    explicit Dice(uint32_t seed) : m_state(seed * 2654435761u + 1u) { roll(0.0f, 1.0f); }
    float roll(float from, float to) {
        m_state = m_state * 6364136223846793005u + 1442695040888963407u;
        // The top 24 bits fit a float exactly, so the share runs from 0 to just below 1.
        return from + (to - from) * static_cast<float>(m_state >> 40) * 0x1p-24f;
    }

private:
    uint64_t m_state;
};

/// A resonance, as an equaliser draws it.
class Resonance {
public:
    // Not explicit, because m_peaks.push_back(Peak{...}) relies on the conversion. The frequency
    // must not be 0, as it is divided by.
    Resonance(const Peak& peak) : m_perHz2(1.0 / (double(peak.hz) * peak.hz)) {
        const double gain = std::pow(10.0, peak.db / 20.0);
        m_up = gain / (double(peak.q) * peak.q);
        m_down = 1.0 / (gain * peak.q * peak.q);
    }
    double power(double hz) const {
        const double x2 = hz * hz * m_perHz2;
        const double off = (1.0 - x2) * (1.0 - x2);
        // Far from the peak this nears 1; at its centre `off` is 0 and the square of the gain
        // remains. For +6 dB the gain is about 2, so 2 / 0.5 = 4 in power, whatever the q.
        return (off + m_up * x2) / (off + m_down * x2);
    }

private:
    double m_perHz2;
    double m_up;
    double m_down;
};

double toPower(double db) { return std::pow(10.0, db / 10.0); }

class Response {
public:
    explicit Response(const CabinetVoice& voice)
        : m_box(kBoxes[int(voice.size)][int(voice.back)]),
          m_cone(kCones[int(voice.speaker)]),
          m_mic(kMicDb[int(voice.mic)]),
          m_place(voice.place) {
        Dice cone(voice.cone);
        // The cone's number is mixed in, so the same box number gives another box with other
        // cones: cone 1 and box 0 make 1500.
        Dice box(1000u * voice.cone + voice.box + 500u);
        m_peaks.push_back(Peak{190.0f, 2.5f, 0.5f});
        m_peaks.push_back(Peak{m_box.resonanceHz * box.roll(0.94f, 1.06f),
                               m_box.resonanceDb + box.roll(-1.5f, 1.5f), 1.1f});
        m_peaks.push_back(Peak{m_box.dip.hz * box.roll(0.9f, 1.1f), m_box.dip.db, m_box.dip.q});
        for (const Peak& peak : m_cone.peaks) {
            const float shift = peak.hz > 1000.0f ? m_box.presence * cone.roll(0.95f, 1.05f) : 1.0f;
            // Entries at 0 Hz are skipped, since Resonance would divide by zero.
            if (peak.hz > 0.0f) m_peaks.push_back(Peak{peak.hz * shift, peak.db, peak.q});
        }
        character(box, 150.0f, 2500.0f, 4, 4.0f);
        character(cone, 1200.0f, 6000.0f, 2, 2.5f);
        modes(box, 300.0f, 1500.0f, 10);
        modes(cone, 1500.0f, 6500.0f, 11);
        modes(cone, 7000.0f, 14000.0f, 5);
        // Comes after the resonances, because it measures them through between(), and before the
        // peak for the distance, so that moving the microphone leaves the corners where they are.
        setCorners(cone.roll(0.98f, 1.02f));
        // The nearer the microphone, the more lows it hears.
        const float nearDb = std::clamp(2.0f * std::log2(4.0f / voice.distanceCm), -3.0f, 4.0f);
        // 4 cm is neutral: 2 cm gives +2 dB and 8 cm gives -2 dB.
        m_peaks.push_back(Peak{70.0f, nearDb, 0.6f});
    }

    double at(double hz) const {
        // floor() is the member below, not the rounding function. It is added to the top slope
        // before the bottom one applies, so it can't fill up the lows.
        const double top = 1.0 / (1.0 + std::pow(hz / m_top, kTopSlope)) + floor(hz);
        return between(hz) * micPower(hz) * top / (1.0 + std::pow(m_bottom / hz, kBottomSlope));
    }

private:
    static constexpr double kBottomSlope = 8.0;  // 24 dB per octave
    // 42 dB per octave. Both exponents act on power, where an octave is a factor of 2 to the 14th.
    static constexpr double kTopSlope = 14.0;

    /// Broad deviations that tell one maker's cabinet from the other.
    void character(Dice& dice, float fromHz, float toHz, int count, float mostDb) {
        for (int i = 0; i < count; ++i) {
            // One peak falls in each of `count` slots of equal width in octaves, so they can't all
            // crowd together. From 150 to 2500 Hz in 4 slots, the first ends near 303 Hz.
            const float place = (i + dice.roll(0.0f, 1.0f)) / count;
            const float hz = fromHz * std::pow(toHz / fromHz, place);
            // Braces fix the order of the two rolls from left to right; arguments in parentheses
            // could be evaluated in either order.
            m_peaks.push_back(Peak{hz, dice.roll(-mostDb, mostDb), dice.roll(1.0f, 2.5f)});
        }
    }
    /// Standing waves in the box, and cones that break up: peaks and dips in turn.
    void modes(Dice& dice, float fromHz, float toHz, int count) {
        float sign = dice.roll(0.0f, 1.0f) < 0.5f ? -1.0f : 1.0f;
        for (int i = 0; i < count; ++i) {
            const float hz = fromHz * std::pow(toHz / fromHz, (i + dice.roll(0.0f, 1.0f)) / count);
            const float strength = dice.roll(0.0f, 1.0f);
            // The square favours weak modes: they span 2 to 6 dB, but a strength of 0.5 gives just
            // 3 dB.
            m_peaks.push_back(
                Peak{hz, sign * (2.0f + 4.0f * strength * strength), dice.roll(4.0f, 10.0f)});
            sign = -sign;
        }
    }
    /// Bends both ends down so that they lie 10 dB down at the corners.
    void setCorners(double shift) {
        constexpr int kSteps = 24;
        double mean = 0.0;
        // A sum until over() divides it by kSteps: the power at 24 points spaced evenly in octaves
        // from 200 Hz to 1 kHz.
        for (int i = 0; i < kSteps; ++i) mean += between(200.0 * std::pow(5.0, (i + 0.5) / kSteps));
        const auto over = [&](double hz) {
            // Solves the slope for a tenth of the mean power. Where the curve is at the mean this
            // is 9, so the bottom turns at 9^(1/8) = 1.32 times its corner. The limit of 0.1 keeps
            // the root real where the resonances alone already lie about 10 dB down.
            return std::max(10.0 * between(hz) * kSteps / mean - 1.0, 0.1);
        };
        const double bottom = m_box.lowerCornerHz;
        const double top = m_cone.upperCornerHz * shift;
        m_bottom = bottom * std::pow(over(bottom), 1.0 / kBottomSlope);
        m_top = top / std::pow(over(top), 1.0 / kTopSlope);
    }
    /// What is left above the corner: the dust cap rings on.
    double floor(double hz) const {
        return toPower(-20.0) / (1.0 + std::pow(hz / (1.3 * m_cone.upperCornerHz), 4.0));
    }

    double between(double hz) const {
        double total = neighbours(hz);
        for (const Resonance& peak : m_peaks) total *= peak.power(hz);
        return total;
    }
    double micPower(double hz) const {
        const double bounded = std::clamp<double>(hz, kMicHz[0], std::end(kMicHz)[-1]);
        // The search leaves out both ends of the table, so above[-1] and *above exist for the
        // lowest and the highest frequency too. Between them the decibels run straight over the
        // logarithm of the frequency.
        const auto* const above = std::lower_bound(kMicHz + 1, std::end(kMicHz) - 1, bounded);
        const double part = std::log(bounded / above[-1]) / std::log(*above / above[-1]);
        const auto i = above - kMicHz;
        const auto db = [&](auto at) { return m_mic[at] + m_place * kEdgeDb[at]; };
        return toPower(std::lerp(db(i - 1), db(i), part));
    }
    double neighbours(double hz) const {
        const double gain = std::pow(10.0, m_box.neighboursDb / 20.0) / (1.0 + hz / 3000.0);
        const double turn = -2.0 * std::numbers::pi * hz;
        // The other speakers arrive 0.8 and 1.2 ms late and comb the sound. At 500 Hz that is 0.4
        // and 0.6 of a turn, which leaves 1 - 1.62 * gain before squaring.
        return std::norm(1.0 + std::polar(gain, turn * 0.0008) + std::polar(gain, turn * 0.0012));
    }

    const Box& m_box;
    const Cone& m_cone;
    const float* m_mic;
    double m_place;
    std::vector<Resonance> m_peaks;
    double m_bottom = 0.0;
    double m_top = 0.0;
};

/// The magnitudes at equal distances from 0 Hz to half the rate.
std::vector<double> magnitudes(const CabinetVoice& voice, double hzPerBin, int bins) {
    const Response response(voice);
    std::vector<double> result(static_cast<std::size_t>(bins));
    double sum = 0.0;
    int counted = 0;
    for (int k = 1; k < bins; ++k) {
        const double hz = k * hzPerBin;
        const double power = response.at(hz);
        result[k] = std::sqrt(power + 1e-7);  // -70 dB: nothing is cut off completely
        if (hz < 200.0 || hz > 1000.0) continue;
        sum += power;
        ++counted;
    }
    // The loop starts at bin 1, because the bottom slope divides by the frequency.
    result[0] = 0.3 * result[1];
    // The root turns a ratio of mean powers into a gain for magnitudes. At least one bin must lie
    // between 200 Hz and 1 kHz, or this is 0 / 0.
    const double gain = std::sqrt(toPower(voice.levelDb) * counted / sum);
    for (double& magnitude : result) magnitude *= gain;
    return result;
}

/// Half a cosine at the end of the response.
double fade(std::size_t left, std::size_t length) {
    // `left` counts down to 1 at the last sample, so the end is almost but not exactly 0.
    if (left >= length) return 1.0;
    return 0.5 - 0.5 * std::cos(std::numbers::pi * double(left) / double(length));
}

}  // namespace

std::vector<float> designCabinet(const CabinetVoice& voice, float rateHz) {
    constexpr int kLog2Size = 13;
    auto area = FftWorkPool::get(kLog2Size);
    const int half = area->size / 2;
    const auto wanted = magnitudes(voice, double(rateHz) / area->size, half + 1);
    std::vector<double> taps(area->size);
    // The spectrum is packed: real parts in the even places, imaginary parts, here 0, in the odd
    // ones.
    for (int k = 0; k < half; ++k) taps[2 * k] = wanted[k] * area->scale;
    // Bin 0 has no imaginary part, so its place carries the bin at half the rate.
    taps[1] = wanted[half] * area->scale;
    RealFft::transform(*area, -1, taps.data());
    FftWorkPool::release(std::move(area));
    // Must come before the cut: with no phase, half of the response lies wrapped round at the end
    // of the taps.
    MinimumPhase(taps, 1);

    // 1025 samples at 48 kHz. It must not exceed the number of taps, which the loop reads without
    // a check.
    const auto length = static_cast<std::size_t>(942.0f * rateHz / 44100.0f);  // 21 ms
    std::vector<float> result(length);
    for (std::size_t i = 0; i < length; ++i) {
        result[i] = static_cast<float>(taps[i] * fade(length - i, length * 200 / 942));
    }
    return result;
}
