#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>

#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "measure/FxPlayer.h"

/// Runs as the audio thread does, at 44.1 kHz, and leaves that rate behind.
class EffectTest : public testing::Test {
protected:
    EffectTest() { g_sampleRate = 44100.0f; }
    ~EffectTest() override { g_sampleRate = 44100.0f; }
    const FlushDenormals m_flush;
};

/// Parameters by their index, set one after the other.
using Values = std::vector<std::pair<int, float>>;

/// The effect on, with these values, and its glides arrived.
inline FxPlayer playerOf(std::string_view key, const Values& values = {}, float tempo = 60.0f) {
    FxPlayer player(key);
    for (const auto& [index, value] : values) player.fx().setParameter(index, value);
    player.fx().setTempo(tempo);
    player.settle();
    return player;
}

/// Names a test after the key of its effect.
inline std::string effectLabel(const testing::TestParamInfo<std::string>& info) {
    std::string name = info.param;
    std::ranges::replace_if(
        name, [](char c) { return !std::isalnum(c); }, '_');
    return name;
}
