/*
 * Tests amp packs from their files on disk to the sound they make. The fixture writes a pack, has
 * the model table load it and plays steady samples through the effect, so a level at the end tells
 * which stages were on. Other tests compare the document of blocks with the stages played, collect
 * the news for the player, carry values through presets and edit the chain while another thread
 * plays it.
 */
#include "packs/sound/OlvexFx.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/events/notifications.h"
#include "engine/EngineFx.h"
#include "engine/chain/SoundFlowModel.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "packs/OlvexModelTable.h"
#include "packs/PackFiles.h"

namespace {

const OlvexAmpPack& kAmps = OlvexAmpPack::amps();

/// A block that makes everything twice as loud.
Json::Value twice(const std::string& id = "olvex.peaveyeq1") {
    // 0.700687 stands for 6.0 dB, a factor of 10^(6/20), about 2. At 0.5 the block leaves the
    // level as it is.
    return block(id, "[{'id': 8, 'value': 0.700687}]");
}
const Json::Value kLevel = json(
    "{'elements': {'items': [{'type': 'knob', 'paramID': '8', 'indexID': 'olvex.peaveyeq1',"
    " 'res': '', 'position': ''}]}}");

/// What the player is told while this lives.
struct News {
    // Declared before the registration, so the list exists before the first notification and
    // outlives the last. The callback keeps a pointer to this object, which therefore must stay
    // where it is.
    std::vector<std::string> titles;
    Registration listening = observeNotification(
        kPackNews, [this](const Notification& n) { titles.push_back(n.info["title"].asString()); });
};
using Titles = std::vector<std::string>;

/// One amp pack in a chain that can play.
class OlvexFxTest : public testing::Test {
protected:
    OlvexFxTest() {
        model.PushFormat({.sampleRate = 44100, .channels = 2, .routeType = RouteClass::Usb},
                         kAllChanged);
    }

    OlvexAmp& makeAmp(const Json::Value& data,
                      const Json::Value& panel = json("{'elements': {}}")) {
        // The files must be written before addAmp reads them. The id is the same on each call, so
        // a later call replaces the earlier pack.
        writePack(kAmps, "2.0", data, panel);
        return static_cast<OlvexAmp&>(*table.addAmp(kPackId)->CreateFx());
    }
    /// What the effect makes of two steady channels.
    std::pair<float, float> answer(CFx& fx) {
        fx.SetFormat({.sampleRate = 44100, .channels = 2}, kAllChanged);
        fx.ActivateFx();
        Sound out;
        // 400 blocks of 64 frames are about 0.58 s, which gives the effect time to settle; just
        // the last sample of each channel is returned.
        for (int i = 0; i < 400; ++i) {
            out = player.play(fx, {std::vector(64, 0.2f), std::vector(64, 0.1f)});
        }
        return {out[0].back(), out[1].back()};
    }

    // The table is built from the model's manager, so the model must be declared before it and is
    // destroyed after it.
    SoundFlowModel model;
    OlvexModelTable table{model.Manager()};
    Player player;
};

}  // namespace

TEST_F(OlvexFxTest, hearsBothChannelsAndWritesTheSameToBoth) {
    const auto [left, right] = answer(makeAmp(chain({twice()})));
    // The channels are averaged and then doubled: (0.2 + 0.1) / 2 * 2 = 0.3.
    EXPECT_NEAR(left, 0.3f, 1e-3f);
    EXPECT_EQ(left, right);
    // With its one block switched off the amp doesn't even average the channels, and they stay
    // apart.
    const auto passed = answer(makeAmp(chain({block("olvex.peaveyeq1", "[]", "false")})));
    EXPECT_EQ(passed, std::pair(0.2f, 0.1f)) << "no stage is on";
}

TEST_F(OlvexFxTest, itsControlsAreThoseOfAnyEffect) {
    OlvexAmp& amp = makeAmp(chain({twice()}), kLevel);
    // The panel has one knob, for parameter 8 of the block, so the effect offers one parameter, at
    // index 0.
    ASSERT_EQ(amp.GetParameterCount(), 1);
    EXPECT_STREQ(amp.GetEffect()->parameterRows()[0].label, "Level");
    EXPECT_EQ(amp.GetParameterText(0), L"6.0dB");
    amp.SetParameter(0, 0.5f);
    // Without the gain the average of the two channels remains.
    EXPECT_NEAR(answer(amp).first, 0.15f, 1e-3f);
    EXPECT_EQ(table.olvexAmpModelWithId(kPackId)->getParameterAtIndex(0), 0.5f);
}

TEST_F(OlvexFxTest, aPackThatCantBeReadPassesTheSoundOrKeepsTheOldOne) {
    const Json::Value good = chain({twice()});
    // A file of the pack and the text that replaces it. The rest of the pack stays good, so the
    // one file must be enough to refuse it.
    const std::pair<const char*, std::string> kBroken[] = {
        {"data.json", ""},
        {"data.json", "{\"sigPath\": {\"blocks\": {\"items\": ["},
        {"data.json", "[]"},
        {"data.json", std::string(100000, '[')},
        {"data.json", formatJson(chain({json("{'id': 'olvex.preamp', 'params': 7}")}))},
        {"template.json", "{}"},
        {"template.json", "{\"elements\": {\"items\": [{\"type\": \"knob\"}]}}"},
        {"meta.json", "{}"},
        {"meta.json", "{\"id\": \"x\", \"displayName\": \"Tomorrow\", \"version\": \"2.1\"}"},
    };
    // One digit short of a whole id; the number of the case completes it, which works for up to
    // ten cases.
    const std::string other = "00000000-0000-4000-8000-00000000000";
    for (std::size_t i = 0; i < std::size(kBroken); ++i) {
        const auto& [file, text] = kBroken[i];
        SCOPED_TRACE(file + text.substr(0, 60));
        EXPECT_NEAR(answer(makeAmp(good)).first, 0.3f, 1e-3f);
        writeText(kAmps.folder() / kPackId / file, text);
        // The table already has this pack from its good files, so the sound stays at 0.3 after the
        // failed reading.
        EXPECT_NEAR(answer(*table.addAmp(kPackId)->CreateFx()).first, 0.3f, 1e-3f);
        const std::string id = other + std::to_string(i);
        // Under a new id there is no earlier version to fall back on, so the sound passes
        // unchanged. The move also clears the old place for the next round.
        std::filesystem::rename(kAmps.folder() / kPackId, kAmps.folder() / id);
        // Made after the first failed reading, so it hears of the second alone.
        const News news;
        EXPECT_EQ(answer(*table.addAmp(id)->CreateFx()), std::pair(0.2f, 0.1f));
        EXPECT_EQ(news.titles, Titles({"Not loaded"}));
    }
}

TEST_F(OlvexFxTest, hostileDocumentsDoNoHarm) {
    const Json::Value kWrong[] = {
        json("{'sigPath': 5}"),
        json("{'sigPath': {'blocks': [1, 2], 'noisegate': 'yes'}}"),
        json("{'sigPath': {'blocks': {'items': {'id': 3}}}}"),
        chain({json("3"), json("null"), json("{'id': {'a': 1}}")}),
        chain(
            {block("olvex.preamp", "[{'id': 1e30, 'value': 1e300}, {'id': -1}, 5, {'id': 'x'}]")}),
        chain({block("olvex.cab", "[{'id': 0, 'value': [1, 'a', {}]}, {'id': 4, 'value': -1e9}]")}),
        chain({block("olvex.toneMatching", "[{'id': 0, 'value': [1e300, 'a', {}, -1]}]")}),
        chain({block("olvex.CabAMCombine", "[{'id': 0, 'value': []}, {'id': 100, 'value': 7}]")}),
        chain(std::vector(3000, block("olvex.preamp"))),
    };
    // 1.0 and 1.6 send the documents through the migration first, while 2.0 hands them over as
    // they are.
    for (const char* version : {"1.0", "1.6", "2.0"}) {
        for (const Json::Value& data : kWrong) {
            SCOPED_TRACE(version + formatJson(data).substr(0, 300));
            writePack(kAmps, version, data, json("{'elements': {'items': 7}, 'brand': [1]}"));
            const auto [left, right] = answer(*table.addAmp(kPackId)->CreateFx());
            // No particular sound is asked for, just that nothing crashes and the samples are
            // numbers.
            EXPECT_TRUE(std::isfinite(left) && std::isfinite(right));
        }
    }
}

TEST_F(OlvexFxTest, blocksThatNobodyCanPlayAreLeftOutAndThePlayerIsTold) {
    const auto ids = [](OlvexAmp& amp) {
        std::string all;
        auto& stages = amp.model().sigPath().sigPath();
        for (int i = 0; i < stages.GetBlockCount(); ++i) all += stages.GetBlock(i).GetName() + " ";
        return all;
    };
    const Json::Value cab = block("olvex.cab"), reverb = block("olvex.reverb");
    const Json::Value transformer = block("olvex.transformer"), preamp = block("olvex.preamp");
    const std::string zeros = "[{'id': 0, 'value': [0, 0, 0]}]";
    const struct {
        std::vector<Json::Value> blocks;
        // The names in playing order, with a space after each. The chain is put in order on
        // loading: a reverb goes behind the transformer and before the cab, which is played as
        // cab2, and eq2 is played as eq.
        std::string played;
        // An IRLoader that is switched off is dropped without a word, and one that is on is
        // reported. A lone preamp is still played, but the player hears of a signal path error.
        Titles told;
    } kCases[] = {
        {{preamp, transformer, cab, reverb},
         "olvex.preamp olvex.transformer olvex.reverb olvex.cab2 ",
         {}},
        {{reverb, preamp, transformer}, "olvex.preamp olvex.transformer olvex.reverb ", {}},
        {{preamp}, "olvex.preamp ", {"Signal Path Error"}},
        {{reverb, block("olvex.CabAMCombine", zeros)}, "olvex.reverb ", {}},
        {{reverb, block("olvex.IRLoader", "[]", "false")}, "olvex.reverb ", {}},
        {{reverb, block("olvex.IRLoader")}, "olvex.reverb ", {"Unsupported Module"}},
        {{reverb, block("olvex.tone"), block("olvex.eq2")},
         "olvex.reverb olvex.eq ",
         {"Unsupported Module"}},
    };
    for (const auto& [blocks, played, told] : kCases) {
        SCOPED_TRACE(played);
        // Has to live before the amp is made, because the news comes while the pack loads.
        const News news;
        OlvexAmp& amp = makeAmp(chain(blocks));
        EXPECT_EQ(ids(amp), played);
        EXPECT_EQ(news.titles, told);
        if (auto found = amp.model().sigPath().findBlock("olvex.reverb")) {
            // Where a reverb is kept, it is switched off.
            EXPECT_FALSE(found->core().active);
        }
    }
}

TEST_F(OlvexFxTest, anAmpWithoutItsSignalPathIsEmptyAndThePlayerIsTold) {
    const News news;
    // An empty object is read as a pack without blocks, unlike the "[]" above, which counts as not
    // loaded.
    OlvexAmp& amp = makeAmp(json("{}"));
    EXPECT_EQ(amp.model().sigPath().sigPath().GetBlockCount(), 0);
    EXPECT_EQ(news.titles, Titles({"Signal Path Error"}));
}

TEST_F(OlvexFxTest, theStagesFollowTheDocumentAndTheRate) {
    OlvexAmp& amp = makeAmp(chain({twice()}));
    SigPathModel& document = amp.model().sigPath();
    const auto expectSame = [&] {
        ASSERT_EQ(document.blocks().length(), document.sigPath().GetBlockCount());
        for (int i = 0; i < document.sigPath().GetBlockCount(); ++i) {
            // Addresses are compared: a stage must be the very core of the block at the same
            // index, not an equal copy, or edits to the document wouldn't be heard.
            EXPECT_EQ(&document.blocks().at(i).as<BlockModel>()->core(),
                      &document.sigPath().GetBlock(i));
        }
    };
    UndoManager undo;
    for (const char* id : {"olvex.eq1", "olvex.tonestack", "olvex.cab"}) {
        // Each goes in at index 1, so the order becomes peaveyeq1, cab, tonestack, eq1, and the
        // exchange of 0 and 3 below swaps the two ends.
        document.blocks().addAt(BlockModel::createBlockWithId(id, OlvexType::Amp), 1, &undo);
        expectSame();
    }
    document.blocks().exchange(0, 3, &undo);
    expectSame();
    document.blocks().removeAt(1, &undo);
    expectSame();
    while (undo.canUndo()) undo.undo();
    expectSame();
    // Three insertions, one exchange and one removal taken back leave the block from the start.
    EXPECT_EQ(document.sigPath().GetBlockCount(), 1);

    amp.PushFormat({.sampleRate = 32000, .channels = 2}, kAllChanged);
    // A new rate must reach the effects already in the chain, not just those made later.
    EXPECT_EQ(document.sigPath().GetBlock(0).GetEffect()->sampleRate(), 32000.0f);
    amp.PushFormat({.sampleRate = 44100, .channels = 2}, kAllChanged);
    EXPECT_EQ(g_sampleRate, 44100.0f);
}

TEST_F(OlvexFxTest, presetsHoldItsValuesAlsoWhileItCantBeRead) {
    // 0.25 differs from the pack's own 0.700687, so a value lost on the way would show.
    std::string text =
        "<VoxariPreset><Fxs><Fx active=\"true\" selected=\"true\""
        " descriptor=\"OlvexAmp\" ampId=\"" +
        std::string(kPackId) +
        "\"><Parameters><Parameter index=\"0\" value=\"0.25\"/>"
        "</Parameters></Fx></Fxs></VoxariPreset>";
    // The pack can be read at 2.0 but not at 2.1. Each round loads the preset that the round
    // before has written, so the value must also survive being written while the pack is
    // unreadable.
    for (const char* version : {"2.0", "2.1", "2.0", "2.1"}) {  // of each start
        SCOPED_TRACE(version);
        writePack(kAmps, version, chain({twice()}), kLevel);
        // A new model and a new table stand for a new start of the program, with nothing
        // remembered but the preset's text.
        SoundFlowModel started;
        OlvexModelTable packs(started.Manager());
        packs.addAmp(kPackId);
        SigPathPresetHelper presets(&started.Manager(), &started);
        ASSERT_TRUE(presets.LoadPresetFromText(text));
        ASSERT_EQ(started.Fxs().Count(), 1);
        auto& amp = static_cast<OlvexAmp&>(*started.Fxs().At(0));
        EXPECT_EQ(&amp.model(), packs.olvexAmpModelWithId(kPackId));
        const XmlDocument written("VoxariPreset");
        presets.WritePreset(written.root());
        text = written.text();

        writePack(kAmps, "2.0", chain({twice()}), kLevel);
        // Loading reads the pack's own values again, so the state is taken before and put back
        // after. In the rounds with 2.1 this is also the moment when the pack becomes readable.
        const FxState before = FxState::of(amp);
        amp.load();
        before.putInto(amp);
        EXPECT_EQ(amp.GetParameter(0), 0.25f);
    }
}

// Nothing is compared here: the test passes if both threads get through the edits without a crash
// or a hang.
TEST_F(OlvexFxTest, playsOnWhileItIsEdited) {
    OlvexAmp& amp = makeAmp(chain({twice(), block("olvex.preamp"), block("olvex.cab")}), kLevel);
    amp.ActivateFx();
    model.Fxs().Insert(0, &amp);
    std::atomic<bool> ended = false;
    std::thread audio([&] {
        // The thread has a player of its own, so what the two threads share is the model and its
        // amp.
        Player own;
        while (!ended) own.play(model, {std::vector(64, 0.1f), std::vector(64, 0.1f)});
    });
    SigPathModel& document = amp.model().sigPath();
    for (int i = 0; i < 60; ++i) {
        amp.SetParameter(0, static_cast<float>(i % 10) * 0.1f);
        const auto added = BlockModel::createBlockWithId("olvex.eq2", OlvexType::Amp);
        document.blocks().add(added);
        added->set("isActive", i % 2 == 0);
        // With the added block there are four, so index 3 is valid. The added block moves to 1 and
        // the last of the old ones to 3, which makes preamp and cab change places from round to
        // round.
        document.blocks().exchange(1, 3);
        document.findBlock("olvex.cab")->setParamValueTo(static_cast<float>(i % 40) * 0.001f, 0);
        document.blocks().remove(added);
        // Six times in the 60 rounds the whole pack is loaded anew, which replaces the blocks
        // while they may be playing.
        if (i % 10 == 0) (void)amp.model().loadWithId(kPackId);
        // Switches the amp off and on in turn, starting with off at i = 0, since it was activated
        // above.
        if (i % 7 == 0) amp.active ? amp.Deactivate() : amp.ActivateFx();
        model.Mend();
    }
    // Must come before join, which would otherwise wait forever for the loop to end.
    ended = true;
    audio.join();
}
