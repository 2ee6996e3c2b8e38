/*
 * Edits effects from one thread while another plays through them without a pause, and expects that
 * none of them breaks. Playing owns the sound thread and counts its blocks; the test turns
 * controls, loads data and uses that count to wait until each round of edits has been played
 * through.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>

#include "effects/MultiChannelFx.h"
#include "measure/guitar.h"

namespace {

/// A sound card that plays a guitar through an effect until it goes.
class Playing {
public:
    explicit Playing(DSPLib::MultiChannelFx& fx) : m_thread([this, &fx] { play(fx); }) {}
    // The flag must be set before the join, or the loop would never end. Joining here also keeps
    // the members alive until the thread has stopped using them.
    ~Playing() {
        m_isOver = true;
        m_thread.join();
    }
    int blocks() const { return m_blocks; }

private:
    void play(DSPLib::MultiChannelFx& fx) {
        constexpr int kFrames = 64;
        std::vector<float> left(kFrames), right(kFrames);
        float* channels[] = {left.data(), right.data()};
        // 400000 is 6250 blocks of 64, so the position wraps exactly and the last copy ends at
        // sample 400000.
        for (std::size_t at = 0; !m_isOver; at = (at + kFrames) % 400000) {
            std::copy_n(m_guitar.begin() + at, kFrames, left.begin());
            std::copy_n(m_guitar.begin() + at, kFrames, right.begin());
            // The same buffers are given twice, so the guitar is copied in afresh before each
            // block.
            fx.process({2, kFrames, channels, channels, nullptr});
            ++m_blocks;
        }
    }

    const std::vector<float> m_guitar = testGuitar(44100.0f);
    std::atomic<bool> m_isOver = false;
    std::atomic<int> m_blocks = 0;
    // Declared last because members are initialised in this order: the thread starts at once and
    // uses everything above.
    std::thread m_thread;
};

}  // namespace

TEST(BuilderStages, playOnWhileTheyAreEdited) {
    std::vector<float> taps(2048);
    for (std::size_t i = 0; i < taps.size(); ++i)
        taps[i] = std::exp(-0.01f * i) * std::sin(0.3f * i);
    const auto bytes = static_cast<int32_t>(taps.size() * sizeof(float));
    for (const char* key : {"olvex.cab2", "olvex.cab2celestion", "olvex.cab", "olvex.CabAMCombine",
                            "olvex.IRLoader", "olvex.toneMatching", "olvex.tonestack", "olvex.eq",
                            "olvex.preamp", "olvex.poweramp", "olvex.transformer", "XD.PreDist"}) {
        SCOPED_TRACE(key);
        DSPLib::MultiChannelFx fx(key);
        fx.setChannels(2);
        fx.setEnabled(true);
        // Declared after the effect, so it is destroyed first and the thread has ended before the
        // effect goes.
        Playing playing(fx);
        for (int round = 0; round < 4; ++round) {
            // The count and the rows are read anew at each step, because setting a control can
            // change how many there are, as with the tonestack's type.
            for (int i = 0; i < fx.getParameterCount(); ++i) {
                const auto choices = fx.parameterRows()[i].choices();
                // A control with two choices goes 0, 1, 0, 1 through the rounds; one with more
                // than four shows its first four.
                fx.setParameter(i, choices[round % choices.size()]);
            }
            if (fx.getBinaryDataSize(0) > 0) {
                EXPECT_TRUE(fx.setBinaryData(0, taps.data(), bytes));
            }
            for (const int target = playing.blocks() + 20; playing.blocks() < target;) {
                std::this_thread::yield();
            }
        }
        EXPECT_FALSE(fx.isBroken());
    }
}
