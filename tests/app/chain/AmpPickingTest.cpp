#include <gtest/gtest.h>

#include "app/chain/SoundFlowController.h"
#include "app/chain/cabinetSwitch.h"
#include "audio/AudioEngine.h"
#include "audio/render/volumeToDb.h"
#include "chainsound/ChainSound.h"
#include "core/text/formatWide.h"
#include "effects/amps/ClassicAmp.h"
#include "effects/registry.h"
#include "engine/presets/PresetEntry.h"
#include "engine/presets/PresetManager.h"
#include "measure/guitar.h"
#include "packs/OlvexModelTable.h"
#include "support/TempHome.h"
#include "support/sanitized.h"

namespace {

constexpr char kHarborLight[] = "3D6A1E52-7C84-4B0F-9A51-2E8F60C1B7D4";

class AmpPickingTest : public testing::Test {
protected:
    AmpPickingTest() { OlvexModelTable(model.Manager()).start(); }

    /// An amp with a cabinet before it and two behind it, all off.
    void buildChain() {
        for (const char* id : {"olvex.cab2", "Twin", "Noisegate", "olvex.cab2", "olvex.cab2"}) {
            model.Fxs().Insert(model.Fxs().Count(), model.Manager().FindDescriptor(id)->CreateFx());
        }
    }
    IFxDescriptor& descriptor(const std::string& id) { return *model.Manager().FindDescriptor(id); }
    void pickAmp(const std::string& id) {
        flow.selectFx(flow.currentAmp());
        flow.pickWithDescriptor(descriptor(id));
    }
    std::string switches() {
        std::string all;
        for (CFx& fx : model.Fxs()) all += fx.active ? '1' : '0';
        return all;
    }

    SoundFlowModel model;
    SoundFlowController flow{model};
};

}  // namespace

TEST_F(AmpPickingTest, theFirstCabinetBehindAnAmpIsOnForHeadsOnly) {
    buildChain();
    for (const char* withSpeaker : {"JCM800", "SVT", "AcousticPro", kHarborLight}) {
        SCOPED_TRACE(withSpeaker);
        pickAmp("Ulvo2.EvhOrrel");
        EXPECT_EQ(switches(), "00010");
        pickAmp(withSpeaker);
        EXPECT_EQ(switches(), "00000");
    }
    OlvexModelTable::modelOf(flow.currentAmp())->setupBlockWithID("olvex.cab", true);
    EXPECT_TRUE(needsCabinet(*flow.currentAmp())) << "a pack whose own cabinet is off";

    // The player may switch it back, and neither a pedal nor a preset undoes that.
    model.Fxs().At(3)->ActivateFx();
    flow.selectFx(model.Fxs().At(2));
    flow.pickWithDescriptor(*model.Manager().FindDescriptor("Fuzz"));
    ASSERT_TRUE(flow.loadPresetFromDocument(*XmlDocument::parse(flow.currentStatusXMLString())));
    EXPECT_EQ(switches(), "00010");
}

TEST_F(AmpPickingTest, theSoundStaysAsLoudWhateverThePlayerDoesWithTheCabinet) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> whole = playedGuitar(44100.0f);
    const std::vector<float> guitar(whole.begin() + 8 * 44100, whole.begin() + 18 * 44100);
    constexpr int kCabinet = 5, kLevel = 2;
    int heads = 0;
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        const std::string file = "Preset." + std::to_string(slot) + ".VoxariPreset";
        SCOPED_TRACE(file);
        ASSERT_TRUE(
            flow.loadPreset(PresetManager::defaultManager().factoryDefaultPresetDir() / file));
        CFx& cabinet = *model.Fxs().At(kCabinet);
        const bool isHead = cabinet.active;
        EXPECT_EQ(cabinet.GetParameter(kLevel), 0.75f) << "not 0 dB, for which heads are levelled";
        const double before = ChainSound::of(model, guitar).lufs();
        flow.toggleFx(cabinet);
        EXPECT_FALSE(cabinet.active);
        EXPECT_EQ(flow.noteOn(cabinet), isHead ? "" : "Built into the amp");
        if (!isHead) continue;
        ++heads;
        // As the program finds it at its next start.
        ASSERT_TRUE(
            flow.loadPresetFromDocument(*XmlDocument::parse(flow.currentStatusXMLString())));
        EXPECT_NEAR(ChainSound::of(model, guitar).lufs(), before, 3.0);
        flow.toggleFx(*model.Fxs().At(kCabinet));
        EXPECT_EQ(flow.currentAmp()->Trim(), 1.0f);
    }
    EXPECT_GT(heads, 5);
}

TEST_F(AmpPickingTest, aSoundIsAsLoudAsItsPresetOrCountsAsChanged) {
    buildChain();
    pickAmp("Ulvo2.EvhOrrel");
    CFx& amp = *flow.currentAmp();
    amp.ActivateFx();
    CFx& cabinet = *model.Fxs().At(3);
    for (const float level : {0.75f, 0.0f}) {
        cabinet.SetParameter(2, level);
        cabinet.Deactivate();  // without making up for it, as earlier builds did
        amp.SetTrim(1.0f);
        const XmlDocument preset = flow.currentPreset();
        EXPECT_TRUE(flow.isPlaying(preset));
        for (int i = 0; i < 2; ++i) flow.toggleFx(cabinet);
        const float trim = amp.Trim();
        ASSERT_NE(trim, 1.0f);
        EXPECT_FALSE(flow.isPlaying(preset));
        const XmlDocument now = flow.currentPreset();
        ASSERT_TRUE(flow.loadPresetFromDocument(now));
        EXPECT_FLOAT_EQ(amp.Trim(), trim);
        EXPECT_TRUE(flow.isPlaying(now));
    }
}

TEST_F(AmpPickingTest, withoutItsCabinetAnAmpStaysAsLoudAsThatWasSet) {
    buildChain();
    pickAmp("Ulvo2.EvhOrrel");
    SoundFlowController::switchFx(*flow.currentAmp(), true);
    const XmlDocument whole = flow.currentPreset();
    constexpr int kMaster = 2, kMicrophone = 5, kMute = 3;
    constexpr float k12DbLess = 0.55f, kHead = 1.48f;
    const struct {
        std::map<int, float> faders;
        std::function<void()> lose;
        float level;
    } kCases[] = {
        {{}, [&] { flow.toggleFx(*model.Fxs().At(3)); }, 1.0f},
        {{{kMaster, k12DbLess}}, [&] { flow.toggleFx(*model.Fxs().At(3)); }, 0.251189f},
        {{{kMicrophone, k12DbLess}}, [&] { flow.toggleFx(*model.Fxs().At(3)); }, 0.251189f},
        {{{kMaster, k12DbLess}}, [&] { flow.replaceFx(3, descriptor("Fuzz"), true); }, 0.251189f},
        {{{kMaster, 0.0f}}, [&] { flow.replaceFx(3, descriptor("Fuzz"), true); }, 1.0f},
        {{{kMute, 1.0f}}, [&] { flow.replaceFx(3, descriptor("Fuzz"), true); }, 1.0f},
        {{{kMaster, 0.1f}}, [&] { flow.replaceFx(3, descriptor("Fuzz"), true); }, 0.1f},
        // There its fader still counts.
        {{{kMaster, k12DbLess}}, [&] { flow.exchangeFx(1, 3); }, 1.0f},
    };
    for (const auto& [faders, lose, level] : kCases) {
        SCOPED_TRACE(level);
        ASSERT_TRUE(flow.loadPresetFromDocument(whole));
        for (const auto& [fader, value] : faders) model.Fxs().At(3)->SetParameter(fader, value);
        lose();
        EXPECT_NEAR(flow.currentAmp()->Trim(), kHead * level, 1e-4);
        const XmlDocument before = flow.currentPreset();
        for (int i = 0; i < 2; ++i) SoundFlowController::toggleFx(*flow.currentAmp());
        EXPECT_TRUE(flow.isPlaying(before));
        pickAmp("Twin");
        EXPECT_NEAR(flow.currentAmp()->Trim(), level, 1e-4) << "as loud as the one before";
    }
}

TEST_F(AmpPickingTest, aSecondCabinetStaysOff) {
    buildChain();
    pickAmp("Ulvo2.EvhOrrel");
    SoundFlowController::switchFx(*flow.currentAmp(), true);
    for (const bool isAmpOn : {true, false}) {
        SoundFlowController::switchFx(*flow.currentAmp(), isAmpOn);
        const std::string before = switches();
        SoundFlowController::toggleFx(*model.Fxs().At(4));
        EXPECT_EQ(flow.noteOn(*model.Fxs().At(4)), "Off while another is on");
        flow.replaceFx(2, descriptor("olvex.cab2"), true);
        EXPECT_EQ(switches(), before);
        flow.replaceFx(2, descriptor("Fuzz"), false);
        EXPECT_EQ(switches(), before);
    }
    SoundFlowController::switchFx(*flow.currentAmp(), true);
    SoundFlowController::toggleFx(*model.Fxs().At(0));
    ASSERT_EQ(switches(), "11010") << "not behind the amp";
    flow.exchangeFx(0, 2);
    EXPECT_EQ(switches(), "01010");

    pickAmp("Twin");
    EXPECT_EQ(switches(), "01000");
    for (const int place : {2, 3, 4}) {
        SoundFlowController::toggleFx(*model.Fxs().At(place));
        EXPECT_EQ(switches(), "01000");
        EXPECT_EQ(flow.noteOn(*model.Fxs().At(place)), "Built into the amp");
    }
}

TEST_F(AmpPickingTest, theCabinetIsSwitchedInPresetsToo) {
    buildChain();
    auto preset = XmlDocument::parse(flow.currentStatusXMLString());
    for (const bool isNeeded : {true, false}) {
        switchCabinetBehind(*preset, 1, isNeeded);
        ASSERT_TRUE(flow.loadPresetFromDocument(*preset));
        EXPECT_EQ(switches(), isNeeded ? "00010" : "00000");
    }
}

TEST_F(AmpPickingTest, rowsCallHeadsWhatHasNoSpeaker) {
    for (const EffectEntry& entry : listEffects()) {
        if (!entry.offered || entry.category != Category::Amp) continue;
        const auto fx = entry.create();
        const auto* amp = dynamic_cast<ClassicAmp*>(fx.get());
        const bool isHead = amp && amp->design().cabinet.kind == Stage::Kind::None;
        EXPECT_EQ(entry.cabinet == CabinetRole::Needs, isHead) << entry.key;
    }
}

TEST_F(AmpPickingTest, everyAmpIsAsLoudAsThePresetAndNoneClips) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> guitar = playedGuitar(44100.0f);
    const double volumeDb = volumeToDb(AudioEngine().volume());
    // Its head is turned up so far that something behind must be far down: not the cabinet.
    const auto edgeOfClean =
        PresetManager::defaultManager().factoryDefaultPresetDir() / "Preset.6.VoxariPreset";
    ASSERT_TRUE(flow.loadPreset(edgeOfClean));
    const double presetLufs = ChainSound::of(model, guitar).lufs();
    for (IFxDescriptor* amp : model.Manager().FindCategory("Amp")->GetDescriptors()) {
        const std::string id = toUtf8(amp->GetId());
        if (OlvexAmpPack::amps().isUserPack(id) && !OlvexAmpPack::amps().isShipped(id)) continue;
        pickAmp(id);
        const ChainSound sound = ChainSound::of(model, guitar);
        EXPECT_NEAR(sound.lufs(), presetLufs, 4.0) << id;
        EXPECT_LT(sound.peakDb() + volumeDb, 0.0) << id;
    }
}
