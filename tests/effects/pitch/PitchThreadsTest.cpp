// The pitch effects are edited while they play; the thread sanitizer judges.

#include <gtest/gtest.h>

#include <thread>

#include "core/threads/FlushDenormals.h"
#include "effects/MultiChannelFx.h"
#include "effects/families.h"
#include "measure/tone.h"

TEST(PitchThreads, everyEffectIsEditedWhileItPlays) {
    const std::vector<float> tone = sineTone(220.0f, 0.002f, 44100.0f);
    const std::vector<float> analysis(2048, 10.0f);
    for (const EffectEntry& entry : pitchEffects()) {
        DSPLib::MultiChannelFx fx(entry.key);
        fx.setEnabled(true);
        std::atomic<int> blocks = 0;
        // Declared after the effect and the counter, so it is stopped and joined before they are
        // destroyed.
        std::jthread audio([&](const std::stop_token& stop) {
            const FlushDenormals flush;
            for (; !stop.stop_requested(); ++blocks) {
                // The effect writes into its input, so each block starts from a fresh copy; 0.002
                // s are 88 frames, enough for 64.
                std::vector<float> sound = tone;
                float* block = sound.data();
                fx.process({1, 64, &block, &block, nullptr});
                std::this_thread::yield();
            }
        });
        for (const float value : {0.25f, 0.5f, 1.0f, 0.0f}) {
            for (int32_t i = 0; i < fx.getParameterCount(); ++i) {
                fx.setParameter(i, value);
                EXPECT_FALSE(fx.getParameterText(i).empty());
            }
            // 8192 bytes are the 2048 floats.
            fx.setBinaryData(0, analysis.data(), 8192);
            // Waits for ten more blocks, so that the audio thread surely runs between two rounds
            // of edits.
            for (const int until = blocks + 10; blocks < until;) std::this_thread::yield();
        }
        EXPECT_FALSE(fx.isBroken()) << entry.key;
    }
}
