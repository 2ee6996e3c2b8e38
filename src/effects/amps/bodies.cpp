#include "effects/amps/bodies.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdint>
#include <numbers>
#include <span>

#include "dsp/math/gain.h"
#include "dsp/sampleRate.h"

namespace {

constexpr double kRate = 44100.0;  // at which the shapes are described

struct Mode {
    double hz;
    double q;
};
/// The first modes are those of a real guitar: air, top, back, across and along. The many above
/// are drawn; `hz` and `octaves` place a hill or valley of `db` among them.
struct Wood {
    std::span<const Mode> lowest;
    double hillDb, hillHz, hillOctaves;
};

// clang-format off
constexpr Mode kDreadnoughtModes[] = {{100, 18}, {185, 25}, {230, 30}, {290, 30}, {380, 30}};
constexpr Mode kOrchestraModes[] =   {{108, 20}, {200, 25}, {245, 30}, {310, 30}, {410, 30}};
constexpr Mode kConcertModes[] =     {{115, 20}, {215, 25}, {260, 30}, {330, 30}, {430, 30}};
constexpr Mode kJumboModes[] =       {{ 90, 18}, {165, 25}, {205, 30}, {260, 30}, {350, 30}};
constexpr Mode kBluegrassModes[] =   {{ 96, 15}, {172, 20}, {218, 25}, {275, 30}, {365, 30}};
constexpr Mode kPiezoModes[] =       {{190, 8}};

constexpr Wood kDreadnought = {kDreadnoughtModes,  0, 1000, 1.0};
constexpr Wood kOrchestra =   {kOrchestraModes,    0, 1000, 1.0};
constexpr Wood kConcert =     {kConcertModes,      4,  700, 0.7};
constexpr Wood kJumbo =       {kJumboModes,       -5,  570, 0.5};
// A simulator's own filters lift the lows and highs: this one leaves those alone.
constexpr Wood kFullJumbo =   {kJumboModes,       12,  700, 1.2};
constexpr Wood kPiezo =       {kPiezoModes,        5, 2100, 0.6};
constexpr Wood kBluegrass =   {kBluegrassModes,    0, 1000, 1.0};

/// Where a response peaks and how high, and how it gets there: a seed for its modes, the share of
/// them that start together (the more, the less energy behind the peak), and when they start.
struct Body {
    const Wood& wood;
    int peakAt;
    double peak;
    uint32_t seed;
    double together;
    int startsAt;
};
constexpr Body kImagers[kBodies] = {
    {kDreadnought, 15, -0.8786,  70, 0.15108, 15},
    {kOrchestra,   14, -0.9463,  56, 0.16368, 13},
    {kConcert,     47,  0.9660,  44, 0.13488, 47},
    {kJumbo,       31,  0.9660,  56, 0.19001, 30},
    {kPiezo,       15, -0.9659,  12, 0.22338, 15},
    {kBluegrass,   76,  0.9661, 104, 0.16049, 75},
};
constexpr Body kSimulators[kBodies] = {
    {kDreadnought,  4, -0.9431,  89, 0.22142,  4},
    {kOrchestra,    4, -0.9441, 116, 0.28581,  4},
    {kConcert,      4, -0.9692, 115, 0.26615,  4},
    {kFullJumbo,    5, -0.9447, 941, 0.12201,  4},
    kImagers[0],
    kImagers[5],
};
constexpr Body kRoomy = {kDreadnought, 278, -0.218745, 70, 0.15108, 278};
// clang-format on

/// The same numbers everywhere, evenly from 0 to 1.
class Dice {
public:
    explicit Dice(uint32_t seed) : m_state(seed) {}
    double throwOne() {
        m_state = m_state * 48271 % 2147483647;
        return static_cast<double>(m_state) / 2147483647.0;
    }

private:
    uint64_t m_state;
};

/// Modes summed into a response of a given length.
class Ringing {
public:
    Ringing(const Body& body, double rate, int samples)
        : m_body(body), m_rate(rate), m_sum(static_cast<std::size_t>(samples)) {
        Dice dice(body.seed);
        for (std::size_t i = 0; i < body.wood.lowest.size(); ++i) {
            const bool carries = i < 2 && body.wood.lowest.size() > 1;  // air and top
            add(body.wood.lowest[i], decibels(carries ? 8.0 : 2.0), dice.throwOne());
        }
        for (double hz = 450.0 + 30.0 * dice.throwOne(); hz < 14000.0;) {
            const double q = 30.0 + 20.0 * dice.throwOne();
            const double toNext = (40.0 + 20.0 * dice.throwOne()) * std::max(1.0, hz / 2000.0);
            const double level = decibels(hillDb(hz) + 8.0 * (dice.throwOne() - 0.5)) *
                                 std::min(1.0, 5000.0 / hz) * std::sqrt(toNext / 50.0);
            add({hz, q}, level, dice.throwOne());
            hz += toNext;
        }
        fadeOut();
    }
    const std::vector<double>& samples() const { return m_sum; }

private:
    static double decibels(double db) { return std::pow(10.0, db / 20.0); }
    double hillDb(double hz) const {
        const Wood& wood = m_body.wood;
        const double away = std::log2(hz / wood.hillHz) / wood.hillOctaves;
        return wood.hillDb * std::exp(-away * away);
    }
    /// All modes are equally loud over the first 10 ms, however fast they die.
    void add(const Mode& mode, double level, double phase) {
        if (mode.hz > 0.45 * m_rate) return;
        const double decay = std::numbers::pi * mode.hz / mode.q;  // per second
        const double energy = (1.0 - std::exp(-0.019 * decay)) / (2.0 * decay);
        const double turn = std::numbers::pi * (2.0 * phase - 1.0) * (1.0 - m_body.together);
        std::complex<double> now = std::polar(level / std::sqrt(energy), turn);
        const std::complex<double> step =
            std::polar(std::exp(-decay / m_rate), 2.0 * std::numbers::pi * mode.hz / m_rate);
        for (std::size_t i = first(); i < m_sum.size(); ++i, now *= step) m_sum[i] += now.real();
    }
    std::size_t first() const {
        return static_cast<std::size_t>(std::lround(m_body.startsAt * m_rate / kRate));
    }
    void fadeOut() {
        const std::size_t length = m_sum.size() * 3 / 10;
        for (std::size_t i = 1; i <= length; ++i) {
            const double way =
                std::numbers::pi * static_cast<double>(i) / static_cast<double>(length);
            m_sum[m_sum.size() - length + i - 1] *= 0.5 + 0.5 * std::cos(way);
        }
    }

    const Body& m_body;
    double m_rate;
    std::vector<double> m_sum;
};

std::vector<float> responseOf(const Body& body, int whole, int samples) {
    const double rate = g_sampleRate;
    const auto atThisRate = [rate](int count) { return static_cast<int>(count * rate / kRate); };
    const double peak =
        Ringing(body, kRate, whole).samples()[static_cast<std::size_t>(body.peakAt)];
    const double scale = body.peak / peak * kRate / rate;
    const Ringing ringing(body, rate, atThisRate(whole));
    std::vector<float> response;
    for (const double sample : ringing.samples()) {
        response.push_back(static_cast<float>(scale * sample));
    }
    response.resize(static_cast<std::size_t>(atThisRate(samples)));
    return response;
}

}  // namespace

std::vector<float> bodyResponse(BodySet set, int body, int samples) {
    return responseOf((set == BodySet::Imager ? kImagers : kSimulators)[body], 453, samples);
}

std::vector<float> roomyBodyResponse() { return responseOf(kRoomy, 1024, 1024); }
