/*
 * Plays a guitar part through effects at their start values and compares the loudness before and
 * after. gainDb does the work for the tests: it builds a fresh player from the registry entry,
 * plays a stretch of m_guitar and adds the entry's own startDb, so that the result is what a
 * player of the effect would hear.
 */
#include "EffectTest.h"
#include "effects/registry.h"
#include "measure/guitar.h"
#include "measure/loudness.h"
#include "support/sanitized.h"

namespace {

class StartValues : public EffectTest {
protected:
    /// What an effect that a player picks adds to the guitar, in dB.
    double gainDb(const EffectEntry& entry, int from, int to, Values turned = {}) {
        // `turned` is appended, not merged: an index can occur twice, and the later value has to
        // win.
        Values values = startValues(entry.create()->parameterRows());
        values.insert(values.end(), turned.begin(), turned.end());
        FxPlayer player = playerOf(entry.key, values, 120.0f);
        // Times are in seconds: 8 to 10 are the samples 352800 to 441000. The guitar must last at
        // least until `to`, as nothing checks it.
        const std::vector<float> part(m_guitar.begin() + from * 44100,
                                      m_guitar.begin() + to * 44100);
        const FxPlayer::Channels in(static_cast<std::size_t>(player.channels()), part);
        return loudness(player.play(in, 64), 44100.0) - loudness(in, 44100.0) + entry.startDb;
    }

    // GoogleTest builds a new fixture for each test, so the guitar is made once a test and not
    // once an effect.
    const std::vector<float> m_guitar = playedGuitar(44100.0f);
};

}  // namespace

TEST_F(StartValues, noPickIsAShock) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    for (const EffectEntry& entry : listEffects()) {
        const Category category = entry.category;
        const std::string_view key = entry.key;
        // Amps and their cabinet are measured in a chain.
        if (!entry.offered || category == Category::Amp || entry.cabinet != CabinetRole::None)
            continue;
        // Drives push what follows them, and a wah has a peak.
        const bool isMeantToRaise = category == Category::STOMP || key == "Ulvo2.CryWah";
        // The absolute value counts, so an effect that is much too quiet fails as well.
        EXPECT_LT(std::abs(gainDb(entry, 0, 24)), isMeantToRaise ? 8.0 : 3.5) << key;
    }
}

TEST_F(StartValues, areAsLoudAsTheGuitar) {
    const std::pair<const char*, Values> cases[] = {
        {"VANTLE.TrebleBooster", {}},
        {"Ulvo2.TrebleBooster", {}},
        {"TrebleBooster", {}},
        {"OlvexDelay.CustomBeat", {}},
        {"Ulvo2.ReverseDelay", {}},
        {"Ulvo2.RedComp", {}},
        {"Ulvo2.GuitarModeling", {}},
        {"Ulvo2.DigitechWhammy", {}},
        {"Ulvo2.DigitechWhammy", {{3, 0}}},             // as a shifter
        {"Ulvo2.DigitechWhammy", {{3, 0}, {2, 1.0f}}},  // and at the toe
        {"Whammy", {}},
        {"Whammy", {{2, 0}, {3, 0.1f}}},  // off the heel of the shifter
    };
    for (const auto& [key, turned] : cases) {
        // The stretch of two seconds catches effects that are right on average but far off in one
        // place.
        for (const auto& [from, to] : {std::pair{0, 24}, {8, 10}}) {
            EXPECT_NEAR(gainDb(*findEffect(key), from, to, turned), 0.0, 3.0)
                << key << " from " << from;
        }
    }
}

TEST_F(StartValues, compressorsHoldAHardChordMoreThanASoftOne) {
    for (const char* key : {"Ulvo2.CompRack", "Ulvo2.LA2A", "LA2AComp"}) {
        const EffectEntry& entry = *findEffect(key);
        // The hard chord must gain at least 1 dB less than the soft one: if the soft one gains 2
        // dB, the hard one has to stay below 1 dB.
        EXPECT_LT(gainDb(entry, 8, 9), gainDb(entry, 20, 22) - 1.0) << key;
        EXPECT_NEAR(gainDb(entry, 0, 24), 0.0, 0.2) << key;
    }
}
