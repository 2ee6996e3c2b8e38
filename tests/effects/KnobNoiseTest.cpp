// Turning a knob under a held note leaves nothing but the new sound.

#include <gtest/gtest.h>

#include <algorithm>

#include "EffectTest.h"
#include "effects/registry.h"
#include "measure/crackle.h"
#include "support/sanitized.h"

namespace {

// Controls whose steps are heard, each with the reason.
struct Exception {
    std::string_view key;
    std::string_view label;
    const char* reason;
};
// clang-format off
constexpr Exception kExceptions[] = {
    {"Ulvo2.BassDeluxe",          "High Cut",  "its first hundredth goes from 60 to 160 Hz"},
    {"VANTLE.BassDeluxe",         "High Cut",  "the same"},
    {"olvex.IRLoader",            "Delay",     "it glides in pitch, and fast"},
    {"Ulvo2.DelayHarmonizer",     "Time",      "the same"},
    {"DelayYsk",                  "Time",      "the same"},
    {"OlvexDelay.PingPongDelay",  "Time",      "the same"},
    {"OlvexDelay.StandardDelay",  "Time",      "the same"},
    {"OlvexDelay.TapeDelay",      "Time",      "the same"},
    {"OlvexDelay.MultiHeadDelay", "Time",      "the same"},
    {"VANTLE.DelayEchoTape",      "Time",      "the same"},
    {"mastering.Reverb",          "Pre-Delay", "the same"},
};
// clang-format on

bool isExcepted(std::string_view key, std::string_view label) {
    return std::ranges::any_of(
        kExceptions, [&](const Exception& one) { return one.key == key && one.label == label; });
}

class KnobNoise : public EffectTest, public testing::WithParamInterface<std::string> {};

TEST_P(KnobNoise, cannotBeHeard) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const auto fx = createEffect(GetParam());
    const auto rows = fx->parameterRows();
    for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
        if (!isContinuous(rows[i]) || isExcepted(GetParam(), rows[i].label)) continue;
        const Crackle crackle = crackleOf(GetParam(), i);
        EXPECT_FALSE(crackle.isAudible())
            << rows[i].label << " at " << crackle.position << " is " << crackle.db
            << " dB too loud; without steps " << crackle.evenDb << " dB";
    }
}

INSTANTIATE_TEST_SUITE_P(Registry, KnobNoise, testing::ValuesIn(listEffectKeys()), effectLabel);

}  // namespace
