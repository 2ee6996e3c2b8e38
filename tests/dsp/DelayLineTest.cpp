/*
 * Reads a delay line by whole samples, by fractions and in blocks, and compares the result with
 * the moment at which each sample was written. The block tests ask for the echo before the block
 * itself is written, so their delays stay longer than the block. Clearing must silence the past
 * without disturbing later writes.
 */
#include "dsp/delay/DelayLine.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

namespace {

/// A line over which a ramp was written: a sound's height tells when it was.
class DelayLineTest : public testing::Test {
protected:
    DelayLineTest() { m_line.resize(1000); }

    // The count starts at 1 and goes on through a clear, so a 0 read back can only be silence.
    void write(int frames) {
        std::vector<float> ramp;
        for (int i = 0; i < frames; ++i) ramp.push_back(static_cast<float>(++m_time));
        m_line.write(ramp);
    }
    DelayLine m_line;
    int m_time = 0;
};

TEST(DelayLine, readsWhatWasWritten) {
    DelayLine line;
    EXPECT_EQ(line.readLinear(3.0), 0.0f);
    line.resize(0.01f, 1000.0f);  // 10 samples, far less than it will hold
    for (int i = 0; i <= 100; ++i) line.write(static_cast<float>(i));
    EXPECT_EQ(line.read(0), 100.0f);
    EXPECT_EQ(line.read(7), 93.0f);
    EXPECT_FLOAT_EQ(line.readLinear(2.25), 97.75f);

    // The longest delay stops two short of the length, and whatever is longer, even infinity, is
    // held there.
    const float oldest = 100.0f - static_cast<float>(line.length() - 2);
    for (const double tooLong : {1e3, 1e30, std::numeric_limits<double>::infinity()}) {
        EXPECT_EQ(line.readLinear(tooLong), oldest);
    }
    for (const double none : {-1.0, std::numeric_limits<double>::quiet_NaN()}) {
        EXPECT_EQ(line.readLinear(none), 100.0f);
    }

    line.clear();
    line.write(5.0f);
    EXPECT_EQ(line.read(0), 5.0f);
    EXPECT_EQ(line.read(1), 0.0f);
    EXPECT_EQ(line.readLinear(0.5), 2.5f);
}

TEST_F(DelayLineTest, readsBlocksAheadAlongALine) {
    for (const auto& [delay, slope] : {std::pair{40.25, 0.0}, {997.0, -0.25}, {300.5, 2.0}}) {
        SCOPED_TRACE(delay);
        for (int turn = 0; turn < 60; ++turn) {  // several times round
            std::array<float, 32> echo;
            m_line.readAhead(delay, slope, echo);
            for (int i = 0; i < 32; ++i) {
                // Sample i of the coming block will be number m_time + 1 + i; its delay grows by
                // the slope with each sample, from 300.5 to 362.5 over 32 samples at slope 2.
                const double expected = m_time + 1 + i - (delay + slope * i);
                ASSERT_NEAR(echo[i], std::max(0.0, expected), expected > 1.0 ? 1e-3 : 1.0);
            }
            write(32);
        }
    }
}

TEST_F(DelayLineTest, forgetsAtOnce) {
    write(700);
    m_line.clear();
    EXPECT_EQ(m_line.readLinear(0.0), 0.0f);
    write(20);
    std::array<float, 8> echo;
    m_line.readAhead(24.0, 0.0, echo);
    // The block starts at 721 - 24 = 697. Samples 697 to 700 came before the clear and stay
    // silent; 701 is the first after it.
    EXPECT_EQ(echo, (std::array<float, 8>{0, 0, 0, 0, 701, 702, 703, 704}));
    m_line.readAhead(200.0, 0.0, echo);
    EXPECT_EQ(echo, (std::array<float, 8>{}));
}

}  // namespace
