/*
 * Plays sine tones through PitchEngine and measures the pitch and height that come out. The helper
 * play feeds the sound in place in uneven blocks, so the results must not depend on the block
 * length. One test compares the pitch asked for with the pitch heard, the other follows how a tone
 * builds up over time.
 */
#include "dsp/pitch/PitchEngine.h"

#include <gtest/gtest.h>

#include "core/threads/FlushDenormals.h"
#include "dsp/response.h"
#include "measure/tone.h"

namespace {

/// Blocks of many lengths.
void play(PitchEngine& engine, std::vector<float>& sound) {
    const FlushDenormals flush;
    const auto all = static_cast<int32_t>(sound.size());
    // The sizes run 1, 7, 49, 42, 294, 252, 259 and then from 7 again. They do not reach zero,
    // which would stop the loop from advancing.
    for (int32_t done = 0, size = 1; done < all; done += size, size = size * 7 % 301) {
        size = std::min(size, all - done);
        engine.process(sound.data() + done, sound.data() + done, size);
    }
}

/// The height of a frequency in the last second.
double heightAt(const std::vector<float>& sound, double hz) {
    // A sine of height a sums to a * n / 2 over n samples, hence half of 44100. The sound must
    // last at least a second.
    return gainAt({sound.end() - 44100, sound.end()}, hz, 44100.0) / 22050.0;
}

TEST(PitchEngine, isInTuneAtEveryShift) {
    // Where asked and heard differ, the form limits the shift: OctaveUp turns 13 into 12, and
    // Downward turns 5 into 0.
    constexpr struct {
        PitchEngine::Form form;
        float asked, heard;
    } kCases[] = {
        {PitchEngine::Upward, 0, 0},         {PitchEngine::Upward, 5, 5},
        {PitchEngine::Upward, 12, 12},       {PitchEngine::Upward, 23.9f, 23.9f},
        {PitchEngine::OctaveUp, 5, 5},       {PitchEngine::OctaveUp, 13, 12},
        {PitchEngine::Downward, -5, -5},     {PitchEngine::Downward, -30, -24},
        {PitchEngine::Downward, 5, 0},       {PitchEngine::Harmonic, -5, -5},
        {PitchEngine::Harmonic, 2.3f, 2.3f}, {PitchEngine::Harmonic, 30, 24},
    };
    for (const auto& [form, asked, heard] : kCases) {
        SCOPED_TRACE(testing::Message() << "form " << form << ", shift " << asked);
        PitchEngine engine(form);
        engine.setPitchShift(asked);
        auto sound = sineTone(440.0f, 1.5f, 44100.0f);
        play(engine, sound);
        // Only the last third is measured, after the start of the tone has passed.
        const auto steady = std::span(sound).last(22050);
        const double hz = 440.0 * std::exp2(heard / 12.0);
        EXPECT_NEAR(centsFrom(steady, hz, 44100.0), 0.0f, 0.5f);
        EXPECT_GT(toneLevel(steady, hz, 44100.0), 0.02f);
    }
}

TEST(PitchEngine, risesAtItsOwnPace) {
    PitchEngine engine(PitchEngine::Spectral);
    engine.setPitchShift(12.0f);       // not in this form
    engine.setMagnitudeAttack(0.01f);  // 63 % after 100 hops
    auto sound = sineTone(441.0f, 3.0f, 44100.0f);
    play(engine, sound);
    const double whole = heightAt(sound, 441.0);
    EXPECT_GT(whole, 0.3);
    constexpr double kLate = (1024 + 256) / 44100.0;
    // The delay of 1280 samples plus 100 hops of 64 puts this near sample 7680. The 1000 samples
    // around it hold ten whole periods of 441 Hz.
    const auto risen = sound.begin() + static_cast<int>((kLate + 100 * 64 / 44100.0) * 44100.0);
    EXPECT_NEAR(gainAt({risen - 500, risen + 500}, 441.0, 44100.0) / 500.0 / whole, 0.63, 0.1);
}

}  // namespace
