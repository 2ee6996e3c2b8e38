/*
 * Checks that filters and knob tapers sound the same whether a signal arrives in one call or in
 * many short ones, which holds only if their state carries over exactly between calls. A table
 * pairs each name with a factory, because every run needs a fresh block without the state of the
 * run before. A second test compares the first-order filters with their recursions, computed in
 * double precision.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <random>
#include <vector>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/filters/ThreeBands.h"
#include "dsp/resampling/FiltAliasing.h"

namespace {

using Process = std::function<void(const float* in, float* out, int frames)>;

// Each call of make() returns a new process function that owns a block already set up.
struct Block {
    const char* name;
    std::function<Process()> make;
};

/// The process form `run` of a new T, after `setUp`.
template <class T>
std::function<Process()> blockOf(void (T::*run)(const float*, float*, int32_t) noexcept,
                                 void (*setUp)(T&)) {
    // The block is built inside this lambda and not outside it, so that no two runs share state.
    return [=]() -> Process {
        T block;
        setUp(block);
        // The inner lambda holds its own copy of the block, and `mutable` lets the process method
        // change the state in it.
        return
            [=](const float* in, float* out, int frames) mutable { (block.*run)(in, out, frames); };
    };
}

const Block kBlocks[] = {
    {"biquad",
     blockOf<FiltBiquad>(&FiltBiquad::process, [](auto& f) { f.designPeaking(9, 200, 2); })},
    {"precise biquad",
     blockOf<FiltBiquad>(&FiltBiquad::processPrecise, [](auto& f) { f.designLowPass(0, 200, 2); })},
    {"low-pass",
     blockOf<FiltOnePole>(&FiltOnePole::process, [](auto& f) { f.setLowPassCutoff(300); })},
    {"high-pass", blockOf<FiltOnePole>(&FiltOnePole::processHighPass,
                                       [](auto& f) { f.setHighPassCutoff(300); })},
    {"DC blocker",
     blockOf<FiltOnePole>(&FiltOnePole::processDcBlock, [](auto& f) { f.setDcBlockCutoff(20); })},
    {"anti-alias", blockOf<FiltAliasing>(&FiltAliasing::process, [](auto&) {})},
    {"taper", blockOf<KnobTaper>(&KnobTaper::process, [](auto& k) { k.set(0.7f); })},
    {"three bands",
     []() -> Process {
         // The mix is needed only while the bands are set; the returned lambda keeps the bands
         // alone.
         BandMix mix;
         mix.add({2.0f, 0.3f, 1.0f, 200.0f, 3000.0f}, 1.0f);
         ThreeBands bands;
         bands.set(mix);
         return [bands](const float* in, float* out, int frames) mutable {
             bands.process(in, out, frames);
         };
     }},
};

std::vector<float> noise() {
    // The fixed seed gives every block and every run the same signal.
    std::minstd_rand random(3);
    std::uniform_real_distribution<float> spread(-1.0f, 1.0f);
    std::vector<float> sound(4000);
    for (float& sample : sound) sample = spread(random);
    return sound;
}

}  // namespace

TEST(Blocks, soundTheSameHoweverTheSoundIsCut) {
    const auto input = noise();
    for (const Block& block : kBlocks) {
        std::vector<float> whole(input.size());
        // The reference run writes to a separate buffer, while the runs below overwrite their
        // input; a block that read a sample after writing its place would show up here.
        block.make()(input.data(), whole.data(), static_cast<int>(input.size()));
        // Blocks of 1 and 7 are shorter than eight samples, so they never fill a group of eight,
        // while 64 and 256 are whole groups.
        for (const int frames : {1, 7, 64, 256}) {
            auto sound = input;  // and in place
            const Process process = block.make();
            for (std::size_t done = 0; done < sound.size(); done += frames) {
                // 4000 is no multiple of 7, 64 or 256, so the last block is shorter: 3, 32 and 160
                // samples.
                const int length = std::min<int>(frames, sound.size() - done);
                process(sound.data() + done, sound.data() + done, length);
            }
            float worst = 0.0f;
            for (std::size_t i = 0; i < sound.size(); ++i) {
                worst = std::max(worst, std::abs(sound[i] - whole[i]));
            }
            // A tolerance is used because the vector path and the path for single samples may
            // round differently.
            EXPECT_LT(worst, 1e-5f) << block.name << " in blocks of " << frames;
        }
    }
}

// The plain recursions of first order, which eight samples at a time must give as well.
TEST(FiltOnePole, followsItsDifferenceEquation) {
    const auto input = noise();
    std::vector<float> output(input.size());
    // About 0.9312. The filters are given only a cutoff in hertz, so this test presumes that they
    // run at 44100 Hz.
    const double pole = std::exp(-2.0 * std::numbers::pi * 500.0 / 44100.0);
    struct Case {
        double b0, b1;
        void (FiltOnePole::*process)(const float*, float*, int32_t) noexcept;
    };
    // Low-pass: y = (1 - pole) * x + pole * y1, with a gain of 1 at 0 Hz. High-pass: y = pole * (x
    // - x1 + y1). The DC blocker is the same without the factor on the input, so its gain is
    // slightly higher.
    for (const auto& [b0, b1, process] : {Case{1.0 - pole, 0.0, &FiltOnePole::processLowPass},
                                          Case{pole, -pole, &FiltOnePole::processHighPass},
                                          Case{1.0, -1.0, &FiltOnePole::processDcBlock}}) {
        FiltOnePole filter;
        // All three get the same cutoff, so whichever method the row names works with the pole
        // computed above.
        filter.setLowPassCutoff(500.0f);
        filter.setHighPassCutoff(500.0f);
        filter.setDcBlockCutoff(500.0f);
        (filter.*process)(input.data(), output.data(), static_cast<int>(input.size()));
        double x1 = 0.0, y = 0.0, worst = 0.0;
        for (std::size_t i = 0; i < input.size(); ++i) {
            // x1 must still hold the previous input here, so it is updated only afterwards.
            y = b0 * input[i] + b1 * x1 + pole * y;
            x1 = input[i];
            worst = std::max(worst, std::abs(y - output[i]));
        }
        EXPECT_LT(worst, 1e-5) << b0 << ' ' << b1;
    }
}
