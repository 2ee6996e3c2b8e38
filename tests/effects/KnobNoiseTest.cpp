// Turning a knob under a held note leaves nothing but the new sound.

#include <gtest/gtest.h>

#include "EffectTest.h"
#include "effects/registry.h"
#include "measure/crackle.h"
#include "support/sanitized.h"

namespace {

/// The first hundredth of its way goes from 60 to 160 Hz.
bool isSteep(std::string_view key, std::string_view label) {
    return key.ends_with(".BassDeluxe") && label == "High Cut";
}

class KnobNoise : public EffectTest, public testing::WithParamInterface<std::string> {};

TEST_P(KnobNoise, cannotBeHeard) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const auto fx = createEffect(GetParam());
    const auto rows = fx->parameterRows();
    for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
        if (!isContinuous(rows[i]) || isSteep(GetParam(), rows[i].label)) continue;
        const Crackle crackle = crackleOf(GetParam(), i);
        EXPECT_FALSE(crackle.isAudible())
            << rows[i].label << " at " << crackle.position << " is " << crackle.db
            << " dB too loud; without steps " << crackle.evenDb << " dB";
    }
}

INSTANTIATE_TEST_SUITE_P(Registry, KnobNoise, testing::ValuesIn(listEffectKeys()), effectLabel);

}  // namespace
