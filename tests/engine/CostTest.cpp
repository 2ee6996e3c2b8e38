/*
 * Measures what one more effect adds to the time of a SoundFlowModel, in units of a plain biquad
 * over the same 64 frames. The effect does nothing, so the price is that of the machinery around
 * it. It is taken once for a chain without and once with a stereo effect in it.
 */
#include <gtest/gtest.h>

#include "EngineFx.h"
#include "engine/chain/SoundFlowModel.h"
#include "measure/bestTime.h"
#include "measure/plainBiquad.h"
#include "support/sanitized.h"

namespace {

constexpr int kFrames = 64;

class NothingFx : public GainFx {
    void run(std::span<float>) noexcept override {}
};

}  // namespace

TEST(Cost, aPlaceInTheChainCostsLessThanTwoBiquads) {
    if (kSanitized) GTEST_SKIP() << "sanitizers have a price of their own";
    TestDescriptor<NothingFx> nothing(L"Nothing");
    TestDescriptor<CrossFx> cross(L"Cross");
    std::vector<float> block(kFrames);
    float state[4] = {};
    const double biquad = bestNanoseconds([&] { plainBiquad(block, state); });
    for (const bool stereo : {false, true}) {
        SoundFlowModel model;
        model.PushFormat({.sampleRate = 44100, .channels = 2, .routeType = RouteClass::Usb},
                         kAllChanged);
        if (stereo) model.Fxs().Insert(0, cross.CreateFx());  // stays off
        BufferBank in, out;
        for (AutoBuffer& channel : in) channel.resize(kFrames);
        const auto play = [&] {
            model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
        };
        const double before = bestNanoseconds(play);
        constexpr int kPlaces = 10;
        for (int i = 0; i < kPlaces; ++i) {
            CFx* fx = nothing.CreateFx();
            fx->ActivateFx();
            model.Fxs().Insert(model.Fxs().Count(), fx);
        }
        for (int i = 0; i < 100; ++i) play();
        // If a block takes 500 ns before and 1500 ns with the ten places, one place costs 100 ns;
        // with a biquad of 80 ns the result is 1.25.
        const double place = (bestNanoseconds(play) - before) / kPlaces / biquad;
        RecordProperty(stereo ? "stereo" : "mono", std::to_string(place));
        EXPECT_LT(place, 2.0);
    }
}
