/*
 * Checks two pitch pedals whose treadle slides between a heel and a toe interval. The tests pick
 * the interval by entry and mode, hold or rock the treadle, and measure tuning, delay, clicks,
 * leftovers of old notes and heap use. A table row per pedal holds what differs, the parameter
 * numbers and the tuning error allowed, so that one test body can serve both.
 */
#include <numbers>

#include "effects/pitch/PitchFixture.h"
#include "effects/registry.h"
#include "measure/HeapWatch.h"

namespace {

struct Pedal {
    const char* key;
    int treadle, mode;
    float cents;
};
constexpr Pedal kPedals[] = {{"Ulvo2.DigitechWhammy", 2, 3, 1.0f}, {"Whammy", 3, 2, 5.0f}};

class TreadlePedals : public PitchFixture {
protected:
    static Values setting(const Pedal& pedal, float mode, int entry, float position) {
        return {{0, static_cast<float>(entry) / 10.0f},
                {1, 1.0f},
                {pedal.mode, mode},
                {pedal.treadle, position}};
    }
    /// From the heel to the toe and back once a second.
    static std::vector<FxPlayer::Turn> rocking(const Pedal& pedal, int seconds) {
        std::vector<FxPlayer::Turn> turns;
        for (int i = 0; i < 100 * seconds; ++i) {
            const float at = 0.01f * static_cast<float>(i);
            // Swings from -0.02 to 1.02 before the clamp, so the treadle rests at either end for
            // about 0.09 s. At 0.25 s it is half way, at 0.5 s at the toe.
            const float way = 0.5f - 0.52f * std::cos(2.0f * std::numbers::pi_v<float> * at);
            turns.push_back({at, pedal.treadle, std::clamp(way, 0.0f, 1.0f)});
        }
        return turns;
    }
};

TEST_F(TreadlePedals, playEveryIntervalInTune) {
    // By mode and entry, the semitones at heel and toe. The other tests rely on this order: in
    // mode 0, entry 1 is an octave up and entry 7 an octave down.
    constexpr float kSweeps[2][9][2] = {
        {{0, 24}, {0, 12}, {0, 7}, {0, 5}, {0, 2}, {0, -5}, {0, -7}, {0, -12}, {0, -24}},
        {{-12, 12}, {-7, -5}, {-5, -3}, {7, 11}, {7, 9}, {5, 7}, {4, 5}, {3, 4}, {2, 4}}};
    int turn = 0;
    for (const Pedal& pedal : kPedals) {
        for (int i = 0; i < 18; ++i) {
            for (const float position : {0.37f, 1.0f}) {
                // Steps through the three rates from case to case instead of playing each case at
                // each rate.
                g_sampleRate = kRates[++turn % 3];
                const int mode = i / 9, entry = i % 9;
                const auto [heel, toe] = kSweeps[mode][entry];
                // At 0.37 the sweep from 0 to 24 asks for 8.88 semitones, so tuning is also
                // checked between whole semitones.
                const float semitones = std::lerp(heel, toe, position);
                // Leaves out a single case, the toe of the sweep to -24 on the pedal that is
                // allowed 5 cents.
                if (semitones < -12.0f && pedal.cents > 1.0f) continue;
                const Sound out =
                    play(pedal.key, setting(pedal, mode, entry, position), sine(440.0f, 0.5f));
                EXPECT_NEAR(
                    centsFrom(part(out, 0.2f, 0.5f), shifted(440.0, semitones), g_sampleRate), 0.0f,
                    pedal.cents)
                    << pedal.key << ", " << semitones << " semitones at " << g_sampleRate;
            }
        }
    }
}

TEST_F(TreadlePedals, splicingPedalLowersTheLowStringsInTune) {
    const Pedal& pedal = kPedals[1];
    int turn = 0;
    for (const float hz : {82.41f, 98.0f, 110.0f, 146.83f}) {
        for (const auto& [entry, semitones] : {std::pair{5, -5.0}, {6, -7.0}, {7, -12.0}}) {
            g_sampleRate = kRates[++turn % 3];
            const Sound out = play(pedal.key, setting(pedal, 0, entry, 1), sine(hz, 1.2f));
            EXPECT_NEAR(centsFrom(part(out, 0.2f, 1.2f), shifted(hz, semitones), g_sampleRate),
                        0.0f, pedal.cents)
                << hz << " Hz, " << semitones << " semitones at " << g_sampleRate;
        }
    }
}

TEST_F(TreadlePedals, answerWithin45MsAnOctaveEitherWay) {
    for (const Pedal& pedal : kPedals) {
        for (const float rate : kRates) {
            g_sampleRate = rate;
            for (const int entry : {1, 4, 5, 7}) {
                const Sound out = play(pedal.key, setting(pedal, 0, entry, 1), sine(220.0f, 0.3f));
                EXPECT_LT(onsetMs(out), 45.0f)
                    << pedal.key << ", entry " << entry << " at " << rate;
            }
        }
    }
}

TEST_F(TreadlePedals, rockWithoutClicks) {
    for (const Pedal& pedal : kPedals) {
        for (const auto& [mode, entry] : {std::pair{0, 1}, {0, 7}, {1, 0}}) {
            const Sound out = play(pedal.key, setting(pedal, mode, entry, 0), sine(220.0f, 6.0f),
                                   rocking(pedal, 6));
            // The third difference passes 6 kHz and above, and leaves 1e-4 of a tone at 440 Hz.
            float highest = 0.0f;
            // Starting later skips the onset and provides the three samples that are looked back
            // on.
            for (std::size_t i = framesOf(0.2f); i < out.size(); ++i) {
                const float treble = out[i] - 3.0f * out[i - 1] + 3.0f * out[i - 2] - out[i - 3];
                highest = std::max(highest, std::abs(treble));
            }
            EXPECT_LT(20.0f * std::log10(highest / peakOf(out)), -35.0f)
                << pedal.key << ", entry " << entry;
        }
    }
}

TEST_F(TreadlePedals, splicingPedalIsDryAtTheHeelAndKeepsNoOldNote) {
    const Pedal& pedal = kPedals[1];
    Sound in = sine(220.0f, 1.0f);
    in.resize(framesOf(2.0f));
    const Sound out = play(pedal.key, setting(pedal, 0, 1, 1), in,
                           {{0.3f, pedal.treadle, 0.0f}, {1.5f, pedal.treadle, 1.0f}});
    // At the heel the samples equal those of the input, so the dry sound arrives without any
    // delay.
    EXPECT_TRUE(std::ranges::equal(part(out, 0.6f, 1.0f), part(in, 0.6f, 1.0f)));
    // The tone ended at 1.0 s; stepping on the toe at 1.5 s must not bring back stored sound.
    EXPECT_LT(peakOf(part(out, 1.2f, 2.0f)), 1e-4f);
}

TEST_F(TreadlePedals, splicingPedalAllocatesOnlyToChangeItsPitch) {
    FxPlayer player("Whammy");
    player.fx().setParameter(2, 0.0f);
    player.settle();
    const FxPlayer::Channels in{sine(220.0f, 0.1f)};
    for (int block = 0; block < 4000; ++block) {
        // The factor 7 visits all ten entries in leaps: 0, 7, 4, 1, 8, 5, 2, 9, 6, 3.
        player.fx().setParameter(0, static_cast<float>(block / 400 * 7 % 10) / 10.0f);
        player.fx().setParameter(3, block / 100 % 2 ? 1.0f : 0.0f);
        player.load(in, 0, 32);
        // Made after the parameters are set and the input is loaded, so that only process() is
        // counted.
        const HeapWatch watch;
        player.process();
        ASSERT_LE(watch.uses(), 10) << "five allocations and five releases; block " << block;
    }
}

TEST_F(TreadlePedals, stopsAndTextsFollowTheMode) {
    const auto fx = createEffect("Ulvo2.DigitechWhammy");
    EXPECT_EQ(fx->getParameterText(0), L"P4 Up/P5 Up");
    // The mode at the start has nine entries, so 0.9 has no name and shows as a number.
    EXPECT_EQ(fx->getParameterText(0, 0.9f), L"9.0");
    EXPECT_EQ(fx->getParameterRange(0).values.size(), 9u);
    fx->setParameter(3, 0.0f);
    EXPECT_EQ(fx->getParameterText(0, 0.9f), L"2 Oct Down");
    EXPECT_EQ(fx->getParameterRange(0).values.size(), 10u);
    EXPECT_EQ(fx->panelStops(0).size(), 9u) << "the last two sound alike";
}

}  // namespace
