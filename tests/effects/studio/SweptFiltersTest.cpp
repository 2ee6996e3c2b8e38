// The swept filters against plain loops, on a plucked string.

#include "measure/PluckedString.h"
#include "studio.h"

using namespace studio;
using namespace cookbook;

namespace {

using SweptFilters = studio::Test;
using State = std::array<double, 2>;

/// Loud enough to drive the envelopes beyond their ends.
Sound pluck() {
    Sound sound(frames(0.8));
    PluckedString(110.0f, 5, 1.0f, false, g_sampleRate).addTo(sound, 0.6f);
    const float scale = 1.5f / peakOf(sound);
    for (float& sample : sound) sample *= scale;
    return sound;
}

// Calls `step` once for each sample in order, as it carries the filter's memory from one to the
// next. It is taken by value, so a functor with its own state starts afresh in each call. -60 dB
// allows an error of a thousandth of the sound's amplitude.
template <class Step>
void expectSame(FxPlayer player, Step step) {
    const Sound in = pluck();
    Sound expected;
    for (const double x : in) expected.push_back(static_cast<float>(step(x)));
    EXPECT_LT(differenceDb(expected, play(player, in)), -60.0);
}

// Reference for the guitar envelope filters: a detector moves the frequency between `lowHz` and
// `highHz`, and the mode picks the filter that is swept. The tests fill the fields by position, so
// their order matters; detector and states keep their initial values.
struct GuitarFilter {
    float mode, direction;
    double lowHz, highHz, q, detectorDb, peakLevel;
    bool keepsLows;

    double operator()(double in) {
        // With `keepsLows` the detector hears a boost around 800 Hz, and what lies below 200 Hz
        // goes round the swept filter to be added back at the end. Each filter needs a state of
        // its own.
        const double heard = keepsLows ? bell(6, 800, 1).step(in, states[0]) : in;
        const double lows = keepsLows ? lowPass(200, 0.7).step(in, states[1]) : 0.0;
        const double x = keepsLows ? highPass(200, 0.7).step(in, states[2]) : in;
        // For 200 to 3000 Hz a level of 0.25 makes a way of 700 Hz: 900 Hz going up or 2300 Hz
        // going down. The pluck drives the level above 1, hence the clamp.
        const double way = detector.step(heard * gainOf(detectorDb)) * (highHz - lowHz);
        const double hz = std::clamp(direction < 0.5f ? lowHz + way : highHz - way, lowHz, highHz);
        if (mode == 0.0f) return lows + lowPass(hz, q).step(x, states[3]);
        if (mode == 0.45f) return lows + highPass(hz, q).step(x, states[3]);
        // The bell lifts its centre by 36 dB, about 63 times; `peakLevel` 0.12589255 brings that
        // down to about 7.9.
        const double y = peakLevel * bell(36, hz, q / 2).step(x, states[3]);
        return lows + (mode == 0.65f ? 0.5 * (x + y) : y);
    }

    Detector detector{0.0159, 0.1224};
    State states[4] = {};
};

}  // namespace

TEST_F(SweptFilters, envelopeFiltersInEveryModeRangeAndDirection) {
    for (const float mode : {0.0f, 0.35f, 0.45f, 0.65f}) {
        for (const float direction : {0.0f, 1.0f}) {
            for (const float range : {0.0f, 1.0f}) {
                SCOPED_TRACE(testing::Message() << mode << ' ' << direction << ' ' << range);
                const Values values = {{0, mode}, {1, 0.7f}, {2, 1.0f}, {3, range}, {4, direction}};
                const GuitarFilter high = {mode, direction, 200, 3000, 6.2, 8, 0.18883881, true};
                const GuitarFilter low = {mode, direction, 100, 1200, 6.2, 8, 0.18883881, true};
                expectSame(playerOf("MuTron", values), range ? low : high);
                // The range switch works the other way round here than in MuTron: 1 selects the
                // high range.
                expectSame(playerOf("Ulvo2.MuTronIII", values), range ? high : low);
                expectSame(playerOf("QTron", {{0, mode}, {1, direction}, {2, range}, {3, 0.6f}}),
                           GuitarFilter{mode, direction, range ? 300.0 : 400.0,
                                        range ? 1400.0 : 2200.0, 5.08, 3, 0.12589255, false});
            }
        }
    }
}

TEST_F(SweptFilters, theBassFilterInEveryModeAndDirection) {
    for (const float mode : {0.3f, 0.4f, 0.5f, 0.6f, 0.7f}) {
        for (int switches = 0; switches < 8; ++switches) {
            SCOPED_TRACE(testing::Message() << mode << ' ' << switches);
            const bool isDown = switches & 1, isLow = switches & 2, isOn = switches & 4;
            const auto code = [](bool second) { return second ? 0.6f : 0.4f; };
            // The lambda holds these two by reference, so they must be made anew for each case.
            Detector detector(0.01, 0.08);
            State state{};
            expectSame(
                playerOf("Ulvo2.BassEnvelopeFilter", {{0, 0.8f},
                                                      {1, mode},
                                                      {2, code(isDown)},
                                                      {3, code(isLow)},
                                                      {5, 0.9f},
                                                      {6, code(isOn)}}),
                [&](double x) {
                    const double envelope = detector.step(isOn ? 1.8 * x : x);
                    // With `isDown` the frequency rises with the envelope, otherwise it falls from
                    // the top. In silence the latter gives 200 + 1.8 * 1800 = 3440 Hz, which is
                    // clamped to 3200.
                    const double way = 1.8 * (isDown ? envelope : 1 - envelope);
                    const double hz = std::clamp(200 + way * (isLow ? 1400 : 1800), 200.0, 3200.0);
                    const auto design = mode == 0.3f                   ? lowPass
                                        : mode == 0.4f || mode == 0.7f ? bandPass
                                                                       : highPass;
                    return 0.8 * design(hz, 2.0005).step(x, state) + (mode == 0.7f ? x : 0.2 * x);
                });
        }
    }
}

TEST_F(SweptFilters, theAutoWahFollowsItsWave) {
    const double rateHz = 9.92 * taper(0.8) + 0.08, baseHz = 260, topHz = 260 + 1340 * 0.9;
    int counter = 16000 - 160;  // it ran while the player settled, but for the blocks of the switch
    // The rate is about 6.48 Hz, so a period takes 6805 counts and 15840 becomes 2230. This
    // matches the reset in the loop, which also keeps the counter at 0 to 6804.
    counter %= static_cast<int>(std::ceil(44100 / rateHz));
    State state{};
    expectSame(playerOf("AutoWah01", {{0, 0.8f}, {1, 0.9f}, {2, 0.2f}, {3, 0.7f}}), [&](double x) {
        // The wave is at its top when the counter is 0: 1466 Hz, falling to 260 Hz half a period
        // later.
        const double height = 0.5 + 0.5 * std::cos(2 * std::numbers::pi * rateHz * counter / 44100);
        if (++counter * rateHz >= 44100) counter = 0;
        return 1.4 * bandPass(std::lerp(baseHz, topHz, height), 2).step(x, state) + 0.3 * x;
    });
}
