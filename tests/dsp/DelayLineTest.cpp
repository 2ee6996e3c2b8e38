#include "dsp/DelayLine.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

/// A line over which a ramp was written: a sound's height tells when it was.
class DelayLineTest : public testing::Test {
protected:
    DelayLineTest() { m_line.resize(1000); }

    void write(int frames) {
        std::vector<float> ramp;
        for (int i = 0; i < frames; ++i) ramp.push_back(static_cast<float>(++m_time));
        m_line.write(ramp);
    }
    DelayLine m_line;
    int m_time = 0;
};

TEST_F(DelayLineTest, readsBlocksAheadAlongALine) {
    for (const auto& [delay, slope] : {std::pair{40.25, 0.0}, {997.0, -0.25}, {300.5, 2.0}}) {
        SCOPED_TRACE(delay);
        for (int turn = 0; turn < 60; ++turn) {  // several times round
            std::array<float, 32> echo;
            m_line.readAhead(delay, slope, echo);
            for (int i = 0; i < 32; ++i) {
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
    EXPECT_EQ(echo, (std::array<float, 8>{0, 0, 0, 0, 701, 702, 703, 704}));
    m_line.readAhead(200.0, 0.0, echo);
    EXPECT_EQ(echo, (std::array<float, 8>{}));
}

}  // namespace
