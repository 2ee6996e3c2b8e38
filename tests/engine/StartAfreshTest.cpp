// An effect that comes back from being off starts afresh, whatever it was played before.

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "EngineFx.h"
#include "core/text/formatWide.h"
#include "core/threads/FlushDenormals.h"
#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "engine/chain/FxDescriptor.h"
#include "measure/guitar.h"
#include "support/sanitized.h"

namespace {

constexpr int kBlock = 64;

class StartAfresh : public testing::TestWithParam<std::string> {
protected:
    /// An effect in a chain, with these values.
    struct Played {
        explicit Played(const std::string& key)
            : descriptor(fromUtf8(key)), fx(descriptor.CreateFx()) {
            fx->SetChannels(2);
        }
        /// In blocks; nothing means silence. Answers what came out.
        std::vector<float> play(std::span<const float> sound, float seconds) {
            std::vector<float> heard;
            const auto frames = static_cast<std::size_t>(seconds * g_sampleRate);
            while (heard.size() < frames) {
                std::vector<float> block(kBlock);
                if (heard.size() + kBlock <= sound.size()) {
                    std::copy_n(sound.begin() + std::ssize(heard), kBlock, block.begin());
                }
                const Sound out = player.play(*fx, {block, block});
                heard.insert(heard.end(), out[0].begin(), out[0].end());
            }
            return heard;
        }

        FxDescriptor descriptor;
        std::unique_ptr<CFx> fx;
        Player player;
    };

    float anyValue(CFx& fx, int index) {
        const auto [type, values] = fx.GetEffect()->getParameterRange(index);
        if (type != 0) return values[m_random() % values.size()];
        return std::lerp(values[0], values[1], 0.01f * static_cast<float>(m_random() % 101));
    }

    const FlushDenormals m_flush;
    std::minstd_rand m_random{7};
};

float rmsDb(std::span<const float> sound) {
    double sum = 1e-12;
    for (const double sample : sound) sum += sample * sample;
    return gainToDb(static_cast<float>(std::sqrt(sum / static_cast<double>(sound.size()))));
}

TEST_P(StartAfresh, whateverItWasPlayed) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    static const std::vector<float> guitar = testGuitar(g_sampleRate);
    const std::span<const float> chord = std::span(guitar).subspan(639450, 44100);
    for (int trial = 0; trial < 3; ++trial) {
        Played played(GetParam()), fresh(GetParam()), steady(GetParam());
        const int count = played.fx->GetParameterCount();
        played.fx->ActivateFx();
        played.play(chord, 0.6f);
        played.fx->Deactivate();
        played.play(chord.subspan(26460), 0.05f);
        const int turned = count ? static_cast<int>(m_random() % count) : 0;
        if (count) played.fx->SetParameter(turned, anyValue(*played.fx, turned));
        for (int i = 0; i < count; ++i) {
            for (Played* other : {&fresh, &steady}) {
                other->fx->SetParameter(i, played.fx->GetParameter(i));
            }
        }

        std::vector<float> silence[2], sound[2];
        for (Played* each : {&played, &fresh}) {
            each->play({}, 0.2f);
            each->fx->ActivateFx();
            silence[each == &fresh] = each->play({}, 0.1f);
            sound[each == &fresh] = each->play(chord, 0.3f);
        }
        SCOPED_TRACE(testing::Message() << "parameter " << turned << " at "
                                        << (count ? played.fx->GetParameter(turned) : 0.0f));
        steady.fx->ActivateFx();
        steady.play({}, 1.0f);
        const float hum = peakOf(steady.play({}, 0.1f));  // of effects that sound by themselves
        for (const auto& heard : silence) EXPECT_LT(peakOf(heard), std::max(0.001f, 1.5f * hum));
        constexpr std::size_t kWindow = 2205;
        for (std::size_t at = 1323; at + kWindow <= sound[0].size(); at += kWindow) {
            const float db = rmsDb(std::span(sound[0]).subspan(at, kWindow));
            const float freshDb = rmsDb(std::span(sound[1]).subspan(at, kWindow));
            EXPECT_NEAR(std::max(db, -80.0f), std::max(freshDb, -80.0f), 0.5f) << "frame " << at;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Registry, StartAfresh, testing::ValuesIn(listEffectKeys()),
                         [](const auto& info) {
                             std::string name = info.param;
                             std::ranges::replace_if(
                                 name, [](char c) { return !std::isalnum(c); }, '_');
                             return name;
                         });

}  // namespace
