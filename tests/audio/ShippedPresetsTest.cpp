#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <set>

#include "audio/AudioEngine.h"
#include "audio/render/MainRenderBlock.h"
#include "audio/render/volumeToDb.h"
#include "chainsound/ChainSound.h"
#include "core/files/folders.h"
#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "engine/presets/PresetManager.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "measure/tone.h"
#include "support/TempHome.h"
#include "support/sanitized.h"

namespace {

std::vector<std::filesystem::path> shippedPresets() {
    std::vector<std::filesystem::path> files{resourcePath() / "appDefault.Preset"};
    const auto bank = PresetManager::defaultManager().factoryDefaultPresetDir();
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        files.push_back(bank / ("Preset." + std::to_string(slot) + ".VoxariPreset"));
    }
    return files;
}

/// A tree that gives what comes in.
class Wire : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            copyBuffer(buffers.inputs[c], buffers.outputs[c]);
        }
        return 1;
    }
    std::string GetName() override { return "Wire"; }
};

/// What leaves the program at the volume of the first start.
void playOut(std::vector<std::vector<float>>& channels) {
    Wire wire;
    MainRenderBlock out;
    out.setRoot(&wire);
    out.inputMuted = false;
    out.outputLevelTargetDb = volumeToDb(AudioEngine().volume());
    out.startAtTargetLevel();
    for (std::size_t at = 0; at + 64 <= channels[0].size(); at += 64) {
        out.process({std::array{&channels[0][at], &channels[1][at]}, 64, {}});
    }
}

ChainSound play(int slot, std::span<const float> guitar) {
    SoundFlowModel chain;
    const auto file = shippedPresets().at(static_cast<std::size_t>(slot) + 1);
    EXPECT_TRUE(SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file));
    return ChainSound::of(chain, guitar);
}

}  // namespace

TEST(ShippedPresets, areEquallyLoudAndNeverClip) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> guitar = playedGuitar(44100.0f);
    const double volumeDb = volumeToDb(AudioEngine().volume());
    const char* const kPlaces[] = {"NG", "NG", "FILT", "STOMP", "Amp", "FILT", "MOD", "DLY", "RVB"};
    std::set<std::string> names;
    std::vector<double> levels;
    for (const auto& file : shippedPresets()) {
        const std::string name = PresetManager::defaultManager().nameOfPresetFileAtPath(file);
        SCOPED_TRACE(name);
        names.insert(name);

        SoundFlowModel chain;
        ASSERT_TRUE(SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file));
        ASSERT_EQ(chain.Fxs().Count(), 9);
        for (int place = 0; place < 9; ++place) {
            IFxCategory* const category = chain.Fxs().At(place)->GetDescriptor()->GetCategory();
            EXPECT_EQ(toUtf8(category->GetName()), kPlaces[place]);
        }
        const ChainSound sound = ChainSound::of(chain, guitar);
        levels.push_back(sound.lufs());
        EXPECT_LT(sound.peakDb() + volumeDb, -0.5);
    }
    EXPECT_EQ(names.size(), levels.size() - 1) << "the first sound is also in the bank";
    const auto [quietest, loudest] = std::ranges::minmax(levels);
    // They are matched over several ways to play, of which this is one.
    EXPECT_LT(loudest - quietest, 1.5);
}

TEST(ShippedPresets, aGuitarPlayedHardDoesntClipAtTheOutput) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    std::vector<float> guitar = testGuitar(44100.0f);
    for (float& sample : guitar) sample *= 3.162f;  // peaks at full scale
    ChainSound sound = play(5, guitar);             // "Surf Tremolo"
    ASSERT_GT(sound.peakDb() + volumeToDb(AudioEngine().volume()), 1.0) << "nothing to limit";
    playOut(sound.channels);
    EXPECT_NEAR(sound.peakDb(), -0.3, 0.01);
}

TEST(ShippedPresets, gatesLeaveAHeldNoteAlone) {
    constexpr float kPeak = 0.01f;  // played softly
    const std::vector<float> note = sineTone(740.0f, 1.0f, 44100.0f, kPeak);
    int gates = 0;
    for (const auto& file : shippedPresets()) {
        SCOPED_TRACE(file);
        SoundFlowModel chain;
        ASSERT_TRUE(SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file));
        CFx& gate = *chain.Fxs().At(0);
        if (!gate.active) continue;
        ++gates;
        FxPlayer player(gate.GetName());
        for (int i = 0; i < gate.GetParameterCount(); ++i) {
            player.fx().setParameter(i, gate.GetParameter(i));
        }
        player.settle();
        const std::vector<float> out = player.play({note}, 64)[0];
        float furthest = 0.0f;
        for (std::size_t i = note.size() / 2; i < note.size(); ++i) {
            furthest = std::max(furthest, std::abs(out[i] - note[i]));
        }
        EXPECT_LT(furthest, 0.09f * kPeak);
    }
    EXPECT_GT(gates, 0);
}

TEST(ShippedPresets, acousticsMadeOfAnElectricGuitarDontHiss) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    std::minstd_rand dice(1);
    std::normal_distribution<float> white(0.0f, dbToGain(-80.0f));
    std::vector<float> hiss(2 * 44100);
    std::ranges::generate(hiss, [&] { return white(dice); });
    for (const int slot : {28, 29, 30}) EXPECT_LT(play(slot, hiss).lufs(), -50.0) << slot;
}
