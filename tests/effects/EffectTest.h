#pragma once

#include <gtest/gtest.h>

#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"

/// Runs as the audio thread does, at 44.1 kHz, and leaves that rate behind.
class EffectTest : public testing::Test {
protected:
    EffectTest() { g_sampleRate = 44100.0f; }
    ~EffectTest() override { g_sampleRate = 44100.0f; }
    const FlushDenormals m_flush;
};
