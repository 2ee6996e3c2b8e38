/*
 * Checks that packs written by older versions keep their loudness when they are loaded now. Each
 * test drives a preamp with the guitar, writes a small pack with a given version to disk, plays
 * the preamp's sound through it and compares the level with a reference. The reference is the old
 * effect played directly, a formula for its gain, or the same data under another version.
 */
#include <gtest/gtest.h>

#include "core/text/numbers.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "measure/loudness.h"
#include "packs/PackFiles.h"
#include "packs/documents/AmpModel.h"
#include "packs/sound/ModelFx.h"
#include "support/sanitized.h"

namespace {

using Values = std::vector<float>;

// The place of a value in the list becomes its id: two values a and b give [{'id': 0, 'value': a},
// {'id': 1, 'value': b}], and no values give [].
std::string params(const Values& values) {
    std::string text = "[";
    for (std::size_t i = 0; i < values.size(); ++i) {
        text += (i ? ", " : "") + ("{'id': " + std::to_string(i) + ", 'value': ") +
                formatNumber(values[i]) + "}";
    }
    return text + "]";
}

/// How loud a pack of this version plays a sound.
double loudnessOf(const std::string& version, const Json::Value& data, const Values& sound) {
    // The pack is written and then loaded by its id, so the model has gone through the same
    // reading of files as a player's pack.
    writePack(OlvexAmpPack::amps(), version, data, json("{'elements': {}}"));
    const auto model = std::make_shared<AmpModel>();
    const auto loaded = model->loadWithId(kPackId);
    EXPECT_TRUE(loaded) << loaded.error();
    FxPlayer player(std::make_unique<ModelFx>(model));
    player.settle();
    return loudnessDb(player.play({sound}, 64)[0]);
}

// The sound of the preamp alone, which is both the input of the packs and the level they are
// measured from.
Values driven(const char* preamp) {
    FxPlayer player(preamp);
    player.settle();
    return player.play({testGuitar(44100.0f)}, 64)[0];
}

}  // namespace

TEST(Upgrade, keepsTheLevelOfOldCabinets) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    constexpr std::pair<const char*, int> kCabinets[] = {
        {"olvex.glassypreamp", 1}, {"olvex.glassypreamp", 10}, {"olvex.metalpreamp", 24}};
    for (const auto& [preamp, cabinet] : kCabinets) {
        const Values sound = driven(preamp);
        for (const float microphone : {0.0f, 0.001f}) {
            for (const float across : {0.5f, 1.0f}) {
                SCOPED_TRACE(testing::Message()
                             << preamp << ", cabinet " << cabinet << ", microphone " << microphone
                             << " at " << across);
                // The cabinet is chosen in thousandths, so number 24 becomes 0.024. The order is
                // that of the parameters 0 to 4.
                const Values values{static_cast<float>(cabinet * 0.001), microphone, 0.6f, across,
                                    0.5f};
                FxPlayer old("olvex.cab");
                // The old effect gets the very values that the pack stores, so the two differ only
                // by what loading makes of them.
                for (int i = 0; i < 5; ++i) old.fx().setParameter(i, values[i]);
                old.settle();
                const double before = loudnessDb(old.play({sound}, 64)[0]);
                const Json::Value data = chain({block("olvex.cab", params(values))});
                EXPECT_NEAR(loudnessOf("1.6", data, sound), before, 1.0);
            }
        }
    }
}

TEST(Upgrade, keepsTheLevelOfOldEqualisers) {
    // Their knob once went from -6 to 6 dB.
    const Values sound = driven("olvex.glassypreamp");
    const double plain = loudnessDb(sound);
    for (const float knob : {0.0f, 0.25f, 0.5f, 1.0f}) {
        const Json::Value data = chain(
            {block("olvex.transformer", "[]", "false"), block("olvex.eq1", params({1.0f, knob}))});
        for (const char* version : {"1.0", "1.5"}) {
            // The knob at 0 means -6 dB, at 0.25 it means -3, at 0.5 nothing and at 1 it means +6.
            // The transformer in front must add no gain of its own, or this sum would not hold.
            EXPECT_NEAR(loudnessOf(version, data, sound), plain + 12.0 * knob - 6.0, 0.2) << knob;
        }
    }
}

TEST(Upgrade, leavesACabinetAloneThatWasNotConverted) {
    const Values sound = driven("olvex.glassypreamp");
    const Json::Value data =
        chain({block("olvex.transformer", "[]", "false"), block("olvex.cab2")});
    // An empty version must lead to the same level as 2.0, with next to no tolerance, because the
    // data is the same.
    EXPECT_NEAR(loudnessOf("", data, sound), loudnessOf("2.0", data, sound), 0.01);
}
