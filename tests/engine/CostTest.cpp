#include <gtest/gtest.h>

#include <chrono>

#include "EngineFx.h"
#include "engine/SoundFlowModel.h"
#include "measure/plainBiquad.h"

namespace {

constexpr int kFrames = 64;

class NothingFx : public GainFx {
    void run(std::span<float>) noexcept override {}
};

/// The best of many turns: other programs don't count.
template <class Work>
double nanoseconds(const Work& work) {
    double best = 1e9;
    for (int turn = 0; turn < 300; ++turn) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < 20; ++i) work();
        const std::chrono::duration<double, std::nano> taken =
            std::chrono::steady_clock::now() - start;
        best = std::min(best, taken.count() / 20);
    }
    return best;
}

}  // namespace

TEST(Cost, aPlaceInTheChainCostsLessThanTwoBiquads) {
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    GTEST_SKIP() << "sanitizers have a price of their own";
#endif
    TestDescriptor<NothingFx> nothing(L"Nothing");
    TestDescriptor<CrossFx> cross(L"Cross");
    std::vector<float> block(kFrames);
    float state[4] = {};
    const double biquad = nanoseconds([&] { plainBiquad(block, state); });
    for (const bool stereo : {false, true}) {
        SoundFlowModel model;
        model.PushFormat({.sampleRate = 44100, .channels = 2, .routeType = 2}, kAllChanged);
        if (stereo) model.Fxs().Insert(0, cross.CreateFx());  // stays off
        BufferBank in, out;
        for (AutoBuffer& channel : in) channel.resize(kFrames);
        const auto play = [&] {
            model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
        };
        const double before = nanoseconds(play);
        constexpr int kPlaces = 10;
        for (int i = 0; i < kPlaces; ++i) {
            CFx* fx = nothing.CreateFx();
            fx->ActivateFx();
            model.Fxs().Insert(model.Fxs().Count(), fx);
        }
        for (int i = 0; i < 100; ++i) play();
        const double place = (nanoseconds(play) - before) / kPlaces / biquad;
        RecordProperty(stereo ? "stereo" : "mono", std::to_string(place));
        EXPECT_LT(place, 2.0);
    }
}
