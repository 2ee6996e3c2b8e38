/*
 * Checks that a pack on disk and the model loaded from it stay in step: through saving, copying,
 * renaming, bypassing, the older XML form, a killed process and a full disk. A test writes a pack
 * into the player's folder, loads it by id into a model, changes or saves the model, and then
 * compares the files or a freshly loaded model. Nearly all tests use the same id, so each one
 * writes the pack it needs before it loads.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "packs/PackFiles.h"
#include "packs/documents/AmpModel.h"
#include "packs/documents/DistortionModel.h"
#include "packs/storage/packXml.h"
#include "support/SmallDisk.h"

namespace fs = std::filesystem;

namespace {

// These fractions are exact in binary, so they can be compared for equality after a trip through
// float and text.
const std::string kNumbers = "{'id': 0, 'value': [0.5, -0.25, 0.125]}";

/// What each file of a pack says.
Json::Value documentsOf(const fs::path& pack) {
    Json::Value all;
    for (const char* file : {"data.json", "template.json", "meta.json"}) {
        const auto text = readWhole(pack / file, 1 << 24);
        // A file that can't be read is represented by its error, so two states differ also when
        // one of them lacks a file.
        all[file] = text ? *parseJson(*text) : Json::Value(text.error());
    }
    return all;
}

// On the panel, control 0 is the preamp's parameter 13, here 0.7, and control 1 is parameter 2 of
// both equalizers. The cabinet is the one block that is off, which the bypass test relies on.
void writeAmp() {
    writePack(
        OlvexAmpPack::amps(), "2.0",
        chain({block("olvex.preamp", "[{'id': 13, 'value': 0.7}]"), block("olvex.transformer"),
               block("olvex.reverb"), block("olvex.toneMatching", "[" + kNumbers + "]"),
               block("olvex.eq1", "[{'id': 2, 'value': -3.1}]"), block("olvex.eq2"),
               block("olvex.cab", "[]", "false")}),
        twoKnobs());
}

void writePedal(const std::string& version = "1.0") {
    Json::Value data = chain({block("olvex.power"), block("olvex.eq1"), block("olvex.eq2")});
    // The panel style, and the order set below, are extras that must come through a save
    // unchanged.
    data["panelStyle"] = "VerticalTypeSAB";
    Json::Value panel = twoKnobs();
    panel["elements"]["items"][0]["order"] = 3;
    writePack(OlvexAmpPack::distortions(), version, data, panel);
}

// The pack for `kind` must have been written already. The files are compared from the first save
// on, not with what was written by hand, because a save may fill in what was left out. Saving
// again must then change nothing.
template <class Model>
void expectSameAfterSaving(const OlvexAmpPack& kind) {
    Model first, second;
    ASSERT_TRUE(first.loadWithId(kPackId));
    ASSERT_TRUE(first.save());
    const Json::Value saved = documentsOf(kind.folderOf(kPackId));
    ASSERT_TRUE(second.loadWithId(kPackId));
    ASSERT_TRUE(second.save());
    EXPECT_EQ(documentsOf(kind.folderOf(kPackId)), saved);

    // The copy must take this file along although its content is no PNG; the model just doesn't
    // offer it as the icon.
    writeText(kind.folderOf(kPackId) / "icon.png", "picture");
    const auto copy = second.saveAs("Copy");
    ASSERT_TRUE(copy) << copy.error();
    const Json::Value copied = documentsOf(kind.folderOf(*copy));
    EXPECT_EQ(copied["data.json"], saved["data.json"]);
    EXPECT_EQ(copied["template.json"], saved["template.json"]);
    EXPECT_EQ(copied["meta.json"]["id"], *copy);
    EXPECT_EQ(copied["meta.json"]["version"], saved["meta.json"]["version"]);
    EXPECT_TRUE(fs::exists(kind.folderOf(*copy) / "icon.png"));
    // From here `first` stands for the copy, so remove() deletes the copy and leaves the pack
    // under kPackId for the caller to look at.
    ASSERT_TRUE(first.loadWithId(*copy));
    EXPECT_EQ(first.controlPanel().getStr("iconImage"), "") << "that is no picture";
    EXPECT_TRUE(first.isCustom());
    EXPECT_TRUE(first.remove());
    EXPECT_FALSE(kind.isUserPack(*copy));
}

}  // namespace

TEST(Pack, survivesSavingAndLoading) {
    writeAmp();
    // The model knows nothing of this file in a subfolder, so it shows whether a save keeps what
    // else lies in the pack.
    writeText(OlvexAmpPack::amps().folderOf(kPackId) / "notes" / "mine.txt", "kept");
    expectSameAfterSaving<AmpModel>(OlvexAmpPack::amps());
    EXPECT_TRUE(fs::exists(OlvexAmpPack::amps().folderOf(kPackId) / "notes" / "mine.txt"));
    const Json::Value amp = documentsOf(OlvexAmpPack::amps().folderOf(kPackId));
    const Json::Value& blocks = amp["data.json"]["sigPath"]["blocks"]["items"];
    ASSERT_EQ(blocks.size(), 7u);
    EXPECT_TRUE(blocks[2]["isActive"].asBool()) << "a reverb that never runs stays on in the file";
    // Three numbers were written and 2048 come back, with the given ones still in front. The
    // parameter with id 100 was not written either; it comes with the save.
    EXPECT_EQ(blocks[3]["params"][0]["value"].size(), 2048u);
    EXPECT_EQ(blocks[3]["params"][0]["value"][1], -0.25);
    EXPECT_EQ(blocks[3]["params"][1]["id"], 100);
    EXPECT_EQ(amp["meta.json"]["sortID"], "A.1");

    writePedal();
    expectSameAfterSaving<DistortionModel>(OlvexAmpPack::distortions());
    const Json::Value pedal = documentsOf(OlvexAmpPack::distortions().folderOf(kPackId));
    EXPECT_EQ(pedal["data.json"]["panelStyle"], "VerticalTypeSAB");
    EXPECT_EQ(pedal["template.json"]["elements"]["items"][0]["order"], 3);
}

TEST(Pack, savingKeepsWhatNobodyCanPlay) {
    // This block stands at both ends of the chain. The model takes up just the two blocks between,
    // yet the save must put both loaders back at places 0 and 3, with their parameters untouched.
    const Json::Value loader = block("olvex.IRLoader", "[" + kNumbers + "]");
    writePack(OlvexAmpPack::amps(), "2.0",
              chain({loader, block("olvex.transformer"), block("olvex.reverb"), loader}),
              twoKnobs());
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    ASSERT_EQ(model.sigPath().blocks().length(), 2u);
    ASSERT_TRUE(model.save());
    const Json::Value saved = documentsOf(OlvexAmpPack::amps().folderOf(kPackId));
    const Json::Value& blocks = saved["data.json"]["sigPath"]["blocks"]["items"];
    ASSERT_EQ(blocks.size(), 4u);
    EXPECT_EQ(blocks[0], loader);
    EXPECT_EQ(blocks[3], loader);
}

TEST(Pack, renamingChangesNothingElse) {
    // Version 1.6 is older than the 2.0 of the other amps here. A rename rewrites the meta data,
    // and if it disturbed the version, the same 0.3 could be read differently at the next load.
    writePack(OlvexAmpPack::amps(), "1.6", chain({block("olvex.eq1", "[{'id': 1, 'value': 0.3}]")}),
              twoKnobs());
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    const Json::Value before = model.serializeToJson();
    // A refused name must leave the pack as it is; the comparison below covers these attempts too.
    for (const char* name : {"", "a/b", "a\\b"}) EXPECT_FALSE(model.rename(name)) << name;
    ASSERT_TRUE(model.rename("Other"));
    EXPECT_EQ(OlvexAmpPack::amps().nameOf(kPackId), "Other");
    ASSERT_TRUE(model.loadWithId(kPackId));
    EXPECT_EQ(model.serializeToJson(), before) << "the pack counts as older than it is";
}

TEST(Pack, controlsTurnTheirBlocks) {
    writeAmp();
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    ASSERT_EQ(model.numberOfParameters(), 2);
    // Controls are numbered in the order of the panel's items, so 0 is the preamp knob with the
    // 0.7 from its block.
    EXPECT_FLOAT_EQ(model.getParameterAtIndex(0), 0.7f);
    EXPECT_STREQ(model.parameterRows()[0].label, "Gain");
    model.setParameterAtIndex(1, 4.5f);
    // One control has two blocks in its indexID, and a turn must reach both.
    for (const char* id : {"olvex.eq1", "olvex.eq2"}) {
        EXPECT_FLOAT_EQ(model.sigPath().findBlock(id)->paramValueForIndex(2), 4.5f) << id;
    }
    // With two controls, -1 and 2 are the nearest wrong indices. Setting there does nothing and
    // reading gives 0.
    for (const int outside : {-1, 2}) {
        model.setParameterAtIndex(outside, 1.0f);
        EXPECT_EQ(model.getParameterAtIndex(outside), 0.0f);
    }
}

TEST(Pack, aBypassedBlockRemembersWhetherItWasOn) {
    writeAmp();
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    for (const char* id : {"olvex.preamp", "olvex.cab"}) {
        const auto block = model.sigPath().findBlock(id);
        const bool wasOn = block->getBool("isActive");
        // The second true is the point: it must not take the bypassed state for the one to
        // remember. The preamp goes off, off, on; the cabinet was off before and stays off even
        // when the bypass ends.
        for (const bool bypass : {true, true, false}) {
            model.setupBlockWithID(id, bypass);
            EXPECT_EQ(block->getBool("isActive"), wasOn && !bypass) << id;
        }
    }
    // Saved while bypassed, the block must still be on in the file, for a bypass is not part of
    // the pack.
    model.setupBlockWithID("olvex.preamp", true);
    ASSERT_TRUE(model.save());
    ASSERT_TRUE(model.loadWithId(kPackId));
    EXPECT_TRUE(model.sigPath().findBlock("olvex.preamp")->getBool("isActive"));
}

TEST(Pack, levelsHaveAFileOfTheirOwn) {
    writeAmp();
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    model.set("outputLevel", 0.7);
    // There is no file of levels yet, hence false. Afterwards the file holds the 0.7 from the
    // model, and an empty object for the input level, which was not set.
    EXPECT_FALSE(model.loadGlobalSetting());
    EXPECT_EQ(*readPackFile(OlvexAmpPack::amps().folderOf(kPackId) / "global.json"),
              json("{'inputLevel': {}, 'outputLevel': {'level': 0.7}}"));
    // Saving the pack must leave the levels' file in place, since another model reads it next.
    ASSERT_TRUE(model.save());
    AmpModel other;
    ASSERT_TRUE(other.loadWithId(kPackId));
    EXPECT_TRUE(other.loadGlobalSetting());
    EXPECT_EQ(other.getFloat("outputLevel"), 0.7f);
}

TEST(Pack, theOlderFormSaysTheSame) {
    // The brand holds a quote and an ampersand, which XML must escape and bring back.
    writePack(OlvexAmpPack::amps(), "2.0",
              chain({block("olvex.preamp", "[{'id': 13, 'value': 0.75}]"), block("olvex.eq1"),
                     block("olvex.cab", "[]", "false")}),
              json("{'brand': 'Oak \\\"&', 'elements': {'items': [{'type': 'knob', 'paramID': '13',"
                   "'indexID': 'olvex.preamp', 'res': 'a', 'position': ''}]}}"));
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    const Json::Value sigPath = model.sigPath().serializeToJson()["blocks"];
    const Json::Value panel = model.controlPanel().serializeToJson();
    XmlDocument written("root");
    writeSigPathXml(model.sigPath().serializeToJson(), written.root());
    writePanelXml(panel, written.root());
    const auto read = XmlDocument::parse(written.text());
    ASSERT_TRUE(read);
    EXPECT_EQ(readPanelXml(read->root().child("Panel")), panel);
    // The same model takes in what was read, so the first state had to be put aside in `sigPath`
    // above.
    ASSERT_TRUE(model.sigPath().deserializeJson(readSigPathXml(read->root().child("SigPath"))));
    const Json::Value again = model.sigPath().serializeToJson()["blocks"];
    ASSERT_EQ(again["items"].size(), sigPath["items"].size());
    for (Json::ArrayIndex i = 0; i < again["items"].size(); ++i) {
        const Json::Value &before = sigPath["items"][i], &after = again["items"][i];
        for (const char* key : {"id", "name", "isActive", "selected"}) {
            EXPECT_EQ(after[key], before[key]);
        }
        for (Json::ArrayIndex p = 0; p < before["params"].size(); ++p) {
            // Numbers pass through text in the older form, so a small difference is allowed; the
            // other keys must match exactly.
            EXPECT_NEAR(after["params"][p]["value"].asDouble(),
                        before["params"][p]["value"].asDouble(), 1e-5);
        }
    }
}

TEST(Pack, theOlderFormHasParametersButNoData) {
    const auto matching = block("olvex.toneMatching",
                                "[{'id': 0, 'value': [0.1, 0.2]}, {'id': 100, 'value': 0.5},"
                                " {'id': 1, 'value': 0.25}]");
    XmlDocument written("root");
    writeSigPathXml(chain({matching})["sigPath"], written.root());
    std::string all;
    for (const XmlElement& one : written.root().child("SigPath").child("Block").children()) {
        all += *one.attribute("id") + "=" + *one.attribute("value") + " ";
    }
    // The list of numbers is dropped, and the parameters that are left are numbered anew from 0:
    // id 100 becomes 0 and id 1 stays 1 because it comes second.
    EXPECT_EQ(all, "0=0.5 1=0.25 ");
}

TEST(Pack, onlySmallPicturesAreShown) {
    writeAmp();
    const fs::path icon = OlvexAmpPack::amps().folderOf(kPackId) / "icon.png";
    // Makes the first 24 bytes of a PNG: the signature, the length and name of the IHDR chunk,
    // then width and height as big-endian numbers. (0, 64) gives 64 pixels and (1, 0) gives 65536.
    // Cut to 20 bytes, the height is missing.
    const auto png = [](char high, char low) {  // the same across and down
        const std::string side{0, high, 0, low};
        // The explicit length is needed because the text begins with zero bytes.
        return "\x89PNG\r\n\x1A\n" + std::string("\0\0\0\rIHDR", 8) + side + side;
    };
    for (const auto& [text, isShown] : {std::pair{png(0, 64), true}, std::pair{png(1, 0), false},
                                        std::pair{png(0, 64).substr(0, 20), false}}) {
        writeText(icon, text);
        AmpModel model;
        ASSERT_TRUE(model.loadWithId(kPackId));
        EXPECT_EQ(model.controlPanel().getStr("iconImage"), isShown ? icon.string() : "");
    }
}

TEST(Pack, isWholeWheneverTheProgramEnds) {
    writeAmp();
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    // Knob and brand always change together.
    for (int run = 0; run < 12; ++run) {
        int saved[2];
        ASSERT_EQ(pipe(saved), 0);
        const pid_t child = fork();
        if (child == 0) {
            // Each run counts from its own thousand, so values from different runs don't get
            // confused.
            for (int i = run * 1000;; ++i) {
                model.setParameterAtIndex(1, static_cast<float>(i));
                model.controlPanel().set("brand", i);
                // One byte after each save tells the parent that a whole pack is on disk. The text
                // is empty, so the byte sent is its closing zero.
                if (!model.save() || write(saved[1], "", 1) != 1) _exit(1);
            }
        }
        char once;
        // Waits for the first save, so that the kill can't come before anything was written.
        EXPECT_EQ(::read(saved[0], &once, 1), 1);
        // From 0 to 18.7 milliseconds in steps of 1.7, so that the kill hits different moments of
        // a save.
        usleep(static_cast<useconds_t>(1700 * run));
        kill(child, SIGKILL);
        for (const int end : saved) close(end);
        waitpid(child, nullptr, 0);
        AmpModel found;
        const auto loaded = found.loadWithId(kPackId);
        ASSERT_TRUE(loaded) << loaded.error();
        ASSERT_NE(found.controlPanel().getStr("brand"), "Oak");
        // The knob is kept in data.json and the brand in template.json. Had the kill left one file
        // new and the other old, the two numbers would differ, such as 3005 and 3004.
        ASSERT_EQ(found.getParameterAtIndex(1), found.controlPanel().getFloat("brand"));
    }
    // A killed save may leave a draft, whose name starts with a dot. None may remain after the
    // clean-up.
    removeDrafts(OlvexAmpPack::amps().folder());
    for (const auto& entry : fs::directory_iterator(OlvexAmpPack::amps().folder())) {
        EXPECT_FALSE(entry.path().filename().string().starts_with('.')) << entry.path();
    }
}

TEST(Pack, staysWhenTheDiskIsFull) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "mounting isn't allowed here";
    // The player's folder now lies on the small disk. The last line of the test points it back for
    // those that follow.
    setenv("XDG_DATA_HOME", disk.path.c_str(), 1);
    writeAmp();
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    const Json::Value before = documentsOf(OlvexAmpPack::amps().folderOf(kPackId));
    model.setParameterAtIndex(0, 0.1f);
    const auto saved = model.save();
    // The three numbers written by hand fit, but the save writes 2048, and that is more than the
    // disk takes.
    EXPECT_FALSE(saved) << "two thousand numbers fit on the disk";
    EXPECT_FALSE(saved.error().empty());
    EXPECT_EQ(documentsOf(OlvexAmpPack::amps().folderOf(kPackId)), before);
    setenv("XDG_DATA_HOME", tempHome.path.c_str(), 1);
}

TEST(Pack, idsNeverLeadElsewhere) {
    writeAmp();
    const fs::path outside = OlvexAmpPack::amps().folder().parent_path() / "Outside";
    // This is a complete pack one level above the amps, so "../Outside" would find it if ids were
    // simply joined to the folder.
    writeText(outside / "meta.json", "{\"id\": \"../Outside\", \"displayName\": \"Trap\"}");
    writeText(outside / "data.json", "{}");
    for (const char* id : {"", ".", "..", "../Outside", "/etc", "Outside"}) {
        AmpModel model;
        EXPECT_FALSE(model.loadWithId(id)) << id;
        // The id is also set directly, because saving, renaming and removing must each check it
        // for themselves and not rely on a load.
        model.set("ampId", id);
        model.set("ampName", "Trap");
        EXPECT_FALSE(model.save()) << id;
        EXPECT_FALSE(model.rename("Trap")) << id;
        EXPECT_FALSE(model.remove()) << id;
    }
    EXPECT_TRUE(fs::exists(outside / "data.json"));
    EXPECT_TRUE(OlvexAmpPack::amps().isUserPack(kPackId));
}
