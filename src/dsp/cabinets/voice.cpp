#include "dsp/cabinets/voice.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <span>

#include "dsp/RealFft.h"
#include "dsp/firDesign.h"

namespace {

struct Peak {
    float hz;
    float db;
    float q;
};

struct Box {
    float resonanceHz;
    float resonanceDb;
    float lowerCornerHz;
    Peak dip;            // where half a wave fits the depth, or the back wave cancels
    float neighboursDb;  // the other cones, heard a little later
    float presence;      // factor on the frequency of the speaker's peaks: small cones are brighter
};
// clang-format off
constexpr Box kBoxes[][2] = {
    //          open                                         closed
    /* 1x10 */ {{160, 4,  95, {420, -2, 1.5f}, -60, 1.26f}, {130, 6, 80, {600, -3, 1.5f}, -60, 1.26f}},
    /* 1x12 */ {{138, 5,  78, {300, -2, 1.5f}, -60, 1.00f}, {120, 7, 68, {520, -3, 1.5f}, -60, 1.00f}},
    /* 2x12 */ {{120, 6,  70, {280, -2, 1.5f}, -20, 1.00f}, {110, 6.5f, 59, {500, -3, 1.5f}, -20, 1.00f}},
    /* 4x12 */ {{115, 6,  66, {330, -2, 1.5f}, -17, 1.00f}, {112, 6.5f, 59, {490, -4, 1.7f}, -17, 1.00f}},
    /* 4x10 */ {{135, 5,  74, {340, -2, 1.5f}, -17, 1.15f}, {120, 7, 66, {520, -3, 1.5f}, -17, 1.15f}},
    /* 2x10 */ {{ 98, 5,  52, {400, -2, 1.5f}, -20, 1.00f}, { 95, 6, 50, {450, -3, 1.5f}, -20, 1.00f}},
    /* 6x10 */ {{ 90, 6,  47, {420, -4, 1.2f}, -17, 1.00f}, { 88, 7, 46, {420, -4, 1.2f}, -17, 1.00f}},
    /* 8x10 */ {{ 82, 7,  43, {380, -5, 1.2f}, -16, 0.95f}, { 80, 8, 42, {380, -5, 1.2f}, -16, 0.95f}},
    /* 2x12 bass */ {{95, 6, 48, {480, -3, 1.3f}, -20, 1.0f}, {92, 7, 46, {480, -3, 1.3f}, -20, 1.0f}},
    /* 1x18 */ {{ 66, 7,  35, {300, -4, 1.2f}, -60, 1.00f}, { 64, 7, 35, {300, -4, 1.2f}, -60, 1.00f}},
};

struct Cone {
    float upperCornerHz;
    std::array<Peak, 4> peaks;
};
constexpr Cone kCones[] = {
    /* G12M */           {6100, {{{2600, 5, 1.2f}, { 600, 2.0f, 0.9f}}}},
    /* G12H-75 */        {6450, {{{3000, 5, 1.2f}, { 130, -1.0f, 1.0f}}}},
    /* G12M-65 */        {6100, {{{2400, 4, 1.1f}, { 600, 1.5f, 0.9f}, {110, 1.5f, 1.0f}}}},
    /* G12-65 */         {6250, {{{2800, 4, 1.0f}, { 120, -1.5f, 1.0f}}}},
    /* Vintage 30 */     {6700, {{{3700, 5, 1.6f}, {2000, 2.5f, 2.5f}, {1600, -2.5f, 3.0f}}}},
    /* Blue */           {6900, {{{2300, 4, 2.2f}, {4500, 6, 2.2f}, {3200, -2.5f, 3.0f}}}},
    /* Neo Creamback */  {6550, {{{3100, 5, 1.2f}, { 600, 1, 0.9f}, {110, 1.5f, 1.0f}, {3700, 1.5f, 3.0f}}}},
    /* G12H-150 */       {6300, {{{2600, 3, 0.9f}, { 120, 1.5f, 0.8f}}}},
    /* G12H Anniv. */    {6750, {{{3500, 6, 1.5f}, {1750, 2.5f, 2.0f}, {120, -2.5f, 0.8f}}}},
    /* A-Type */         {7000, {{{4000, 6, 1.4f}, { 700, -2.5f, 1.0f}}}},
    /* V-Type */         {6600, {{{2800, 4, 1.2f}, {3800, 1.5f, 2.5f}, {500, 1, 1.0f}}}},
    /* G12T-75 */        {8000, {{{2700, 7, 1.4f}, { 800, -2.5f, 1.4f}}}},
    /* G12H-55 */        {6450, {{{3200, 5, 1.3f}, {  85, 3, 1.0f}}}},
    /* Classic Lead */   {7100, {{{3500, 6, 1.2f}, {1600, 1, 2.0f}}}},
    /* Gold */           {6700, {{{4000, 5, 1.3f}, {2300, 2.5f, 2.5f}, {3000, -1, 3.0f}}}},
    /* Jensen C12 */     {7200, {{{3500, 6, 1.4f}, {  90, -3, 1.0f}, {500, -1, 1.0f}}}},
    /* Jensen P12 */     {6600, {{{3000, 4, 1.1f}, {  90, -2, 1.0f}, {700, 1, 0.8f}}}},
    /* Fane */           {6900, {{{3000, 4, 0.9f}, {1200, 1, 1.0f}}}},
    /* Roland */         {8500, {{{4500, 7, 1.2f}}}},
    /* Eminence */       {6450, {{{2600, 5, 1.2f}, { 110, 1.5f, 0.8f}}}},
    /* C90 */            {6450, {{{2500, 4, 1.1f}, { 110, 2, 0.8f}, {1500, 1, 1.5f}}}},
    /* bass */           {4700, {{{2400, 3, 1.3f}, { 900, 1, 1.0f}}}},
    /* bass, eighteen */ {3100, {{{1500, 2, 1.0f}}}},
    /* bass with horn */ {6500, {{{2700, 3, 1.2f}, {5000, 3, 1.5f}}}},
};

/// Decibels against an SM57 on the same spot.
constexpr float kMicHz[] = {100, 250, 700, 2000, 3150, 4000, 5000, 6300, 8000, 12000};
constexpr float kMicDb[][std::size(kMicHz)] = {
    /* SM57 */  {0, 0, 0,  0,  0,  0,  0,  0,  0,  0},
    /* MD421 */ {3, 2, 0,  0,  1,  2,  0, -3, -1,  0},
    /* R121 */  {4, 3, 0, -1, -2, -3, -4, -5, -5, -7},
    /* C414 */  {2, 0, 0, -1, -2, -3, -3, -3,  0,  2},
};
/// What a microphone at the edge of the cone hears, against one before the cap.
constexpr float kEdgeDb[std::size(kMicHz)] = {1, 2, 0, -2, -3, -6, -8, -9, -9, -9};
// clang-format on

/// The same numbers on every machine.
class Dice {
public:
    explicit Dice(uint32_t seed) : m_state(seed * 2654435761u + 1u) { roll(0.0f, 1.0f); }
    float roll(float from, float to) {
        m_state = m_state * 6364136223846793005u + 1442695040888963407u;
        return from + (to - from) * static_cast<float>(m_state >> 40) * 0x1p-24f;
    }

private:
    uint64_t m_state;
};

/// A resonance, as an equaliser draws it.
class Resonance {
public:
    Resonance(const Peak& peak) : m_perHz2(1.0 / (double(peak.hz) * peak.hz)) {
        const double gain = std::pow(10.0, peak.db / 20.0);
        m_up = gain / (double(peak.q) * peak.q);
        m_down = 1.0 / (gain * peak.q * peak.q);
    }
    double power(double hz) const {
        const double x2 = hz * hz * m_perHz2;
        const double off = (1.0 - x2) * (1.0 - x2);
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
        Dice box(1000u * voice.cone + voice.box + 500u);
        m_peaks.push_back(Peak{190.0f, 2.5f, 0.5f});
        m_peaks.push_back(Peak{m_box.resonanceHz * box.roll(0.94f, 1.06f),
                               m_box.resonanceDb + box.roll(-1.5f, 1.5f), 1.1f});
        m_peaks.push_back(Peak{m_box.dip.hz * box.roll(0.9f, 1.1f), m_box.dip.db, m_box.dip.q});
        for (const Peak& peak : m_cone.peaks) {
            const float shift = peak.hz > 1000.0f ? m_box.presence * cone.roll(0.95f, 1.05f) : 1.0f;
            if (peak.hz > 0.0f) m_peaks.push_back(Peak{peak.hz * shift, peak.db, peak.q});
        }
        character(box, 150.0f, 2500.0f, 4, 4.0f);
        character(cone, 1200.0f, 6000.0f, 2, 2.5f);
        modes(box, 300.0f, 1500.0f, 10);
        modes(cone, 1500.0f, 6500.0f, 11);
        modes(cone, 7000.0f, 14000.0f, 5);
        setCorners(cone.roll(0.98f, 1.02f));
        // The nearer the microphone, the more lows it hears.
        const float nearDb = std::clamp(2.0f * std::log2(4.0f / voice.distanceCm), -3.0f, 4.0f);
        m_peaks.push_back(Peak{70.0f, nearDb, 0.6f});
    }

    double at(double hz) const {
        const double top = 1.0 / (1.0 + std::pow(hz / m_top, kTopSlope)) + floor(hz);
        return between(hz) * micPower(hz) * top / (1.0 + std::pow(m_bottom / hz, kBottomSlope));
    }

private:
    static constexpr double kBottomSlope = 8.0;  // 24 dB per octave
    static constexpr double kTopSlope = 14.0;

    /// Broad deviations that tell one maker's cabinet from the other.
    void character(Dice& dice, float fromHz, float toHz, int count, float mostDb) {
        for (int i = 0; i < count; ++i) {
            const float place = (i + dice.roll(0.0f, 1.0f)) / count;
            const float hz = fromHz * std::pow(toHz / fromHz, place);
            m_peaks.push_back(Peak{hz, dice.roll(-mostDb, mostDb), dice.roll(1.0f, 2.5f)});
        }
    }
    /// Standing waves in the box, and cones that break up: peaks and dips in turn.
    void modes(Dice& dice, float fromHz, float toHz, int count) {
        float sign = dice.roll(0.0f, 1.0f) < 0.5f ? -1.0f : 1.0f;
        for (int i = 0; i < count; ++i) {
            const float hz = fromHz * std::pow(toHz / fromHz, (i + dice.roll(0.0f, 1.0f)) / count);
            const float strength = dice.roll(0.0f, 1.0f);
            m_peaks.push_back(
                Peak{hz, sign * (2.0f + 4.0f * strength * strength), dice.roll(4.0f, 10.0f)});
            sign = -sign;
        }
    }
    /// Bends both ends down so that they lie 10 dB down at the corners.
    void setCorners(double shift) {
        constexpr int kSteps = 24;
        double mean = 0.0;
        for (int i = 0; i < kSteps; ++i) mean += between(200.0 * std::pow(5.0, (i + 0.5) / kSteps));
        const auto over = [&](double hz) {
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
        const auto* const above = std::lower_bound(kMicHz + 1, std::end(kMicHz) - 1, bounded);
        const double part = std::log(bounded / above[-1]) / std::log(*above / above[-1]);
        const auto i = above - kMicHz;
        const auto db = [&](auto at) { return m_mic[at] + m_place * kEdgeDb[at]; };
        return toPower(std::lerp(db(i - 1), db(i), part));
    }
    double neighbours(double hz) const {
        const double gain = std::pow(10.0, m_box.neighboursDb / 20.0) / (1.0 + hz / 3000.0);
        const double turn = -2.0 * std::numbers::pi * hz;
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

constexpr int kLog2Size = 13;

}  // namespace

std::vector<float> designCabinet(const CabinetVoice& voice, float rateHz) {
    const Response response(voice);
    auto area = FftWorkPool::get(kLog2Size);
    std::vector<double> taps(area->size);
    const double step = static_cast<double>(rateHz) / area->size;
    double mean = 0.0;
    int counted = 0;
    for (int k = 1; k <= area->size / 2; ++k) {
        const double hz = k * step;
        const double value = response.at(hz);
        if (hz >= 200.0 && hz <= 1000.0) {
            mean += value;
            ++counted;
        }
        taps[k == area->size / 2 ? 1 : 2 * k] = std::sqrt(value + 1e-7);
    }
    const double gain = std::sqrt(toPower(voice.levelDb) / (mean / counted)) * area->scale;
    taps[0] = taps[2] * 0.3;
    RealFft::transform(*area, -1, taps.data());
    FftWorkPool::release(std::move(area));
    MinimumPhase(taps, 1);

    // Room for 21 ms; what is left then fades.
    const auto length = static_cast<std::size_t>(942.0f * rateHz / 44100.0f);
    const std::size_t fade = length * 200 / 942;
    std::vector<float> result(length);
    for (std::size_t i = 0; i < length; ++i) {
        const double left = static_cast<double>(length - i) / static_cast<double>(fade);
        const double window = left < 1.0 ? 0.5 - 0.5 * std::cos(std::numbers::pi * left) : 1.0;
        result[i] = static_cast<float>(gain * window * taps[i]);
    }
    return result;
}
