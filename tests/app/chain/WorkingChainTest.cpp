/*
 * Follows the working chain into its state file and back, and checks what a preset may contain.
 * Each test writes XML, lets the controller restore or load it, and compares the file with the
 * chain. Writing happens on its own while the event loop runs, so the tests wait in getsWritten
 * instead of calling saveStatus. Entries whose effect can't be made have to survive in the file
 * although the model doesn't hold them.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "app/chain/SoundFlowController.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "engine/presets/PresetEntry.h"
#include "engine/presets/PresetManager.h"
#include "support/TempHome.h"

namespace {

namespace fs = std::filesystem;

// Carries a switch and a value, so a test can see that the entry is kept whole and not just by its
// descriptor.
const std::string kUnknown =
    R"(<Fx active="true" descriptor="Future"><Parameters><Parameter index="3" value="0.125"/>)"
    R"(</Parameters></Fx>)";
const std::string kMissingPack = R"(<Fx descriptor="OlvexAmp" ampId="gone"/>)";
const std::string kFuzz = R"(<Fx descriptor="Fuzz"/>)";

std::string preset(const std::string& entries, const std::string& name = "") {
    return "<VoxariPreset name='" + name + "'><Fxs>" + entries + "</Fxs></VoxariPreset>";
}

std::string times(int count, const std::string& text) {
    std::string all;
    while (count-- > 0) all += text;
    return all;
}

class WorkingChainTest : public testing::Test {
protected:
    // Removes the whole tree, since one test puts a folder where the state file belongs.
    ~WorkingChainTest() override { fs::remove_all(state); }

    // A file that isn't there reads as empty, so waiting for a first write needs no case of its
    // own.
    std::string saved() {
        const auto text = readWhole(state, 1 << 20);
        return text ? *text : "";
    }
    // Needs a file that parses and a descriptor on each entry, as both are dereferenced directly.
    std::string savedKeys() {
        const auto document = XmlDocument::parse(saved());
        std::string keys;
        for (const XmlElement& entry : presetElements(*document)) {
            keys += *entry.attribute("descriptor") + " ";
        }
        return keys;
    }
    // Keeps the event loop running for up to ten seconds and compares with the chain as it is at
    // each look, so a later change is waited for too.
    bool getsWritten() {
        return QTest::qWaitFor([this] { return saved() == flow.currentStatusXMLString(); }, 10000);
    }
    Result<void> load(const std::string& text) {
        EXPECT_TRUE(writeWhole(file, text));
        return flow.loadPreset(file);
    }

    const fs::path state = SoundFlowController::currentStateFileName();
    const fs::path file = docPath() / "other.VoxariPreset";
    SoundFlowModel model;
    SoundFlowController flow{model};
};

}  // namespace

TEST_F(WorkingChainTest, isWrittenWhenItChangesAndOnlyThen) {
    flow.restoreStatus();
    // Restoring is not a change: after 300 ms there must still be no file.
    QTest::qWait(300);
    EXPECT_FALSE(fs::exists(state));
    model.Fxs().At(0)->SetParameter(0, 0.123f);  // behind the controller's back
    EXPECT_TRUE(getsWritten());
    SoundFlowController::toggleFx(*model.Fxs().At(1));
    EXPECT_TRUE(getsWritten());
}

TEST_F(WorkingChainTest, aSaveThatFailsIsToldOnceAndTriedAgain) {
    flow.restoreStatus();
    QSignalSpy failed(&flow, &SoundFlowController::failed);
    // A folder with something in it stands at the file's path, so writing there fails. The second
    // failure in a row must not be told again.
    fs::create_directories(state / "in the way");
    flow.saveStatus();
    flow.saveStatus();
    EXPECT_EQ(failed.count(), 1);
    fs::remove_all(state);
    // Nobody calls saveStatus here: the controller tries again by itself once the path is free.
    EXPECT_TRUE(getsWritten());
    EXPECT_EQ(failed.count(), 1);
}

TEST_F(WorkingChainTest, effectsThatAreNotHereKeepTheirPlacesUntilAnotherPresetComes) {
    QSignalSpy missing(&flow, &SoundFlowController::effectsMissing);
    const std::string mixed = preset(kUnknown + kFuzz + kMissingPack + kFuzz);
    ASSERT_TRUE(writeWhole(state, mixed));
    flow.restoreStatus();
    EXPECT_EQ(model.Fxs().Count(), 2);
    flow.saveStatus();
    // The model has just the two Fuzzes, yet the file keeps all four entries, the unavailable ones
    // at places 0 and 2.
    EXPECT_EQ(savedKeys(), "Future Fuzz OlvexAmp Fuzz ");
    EXPECT_NE(saved().find(R"(index="3" value="0.125")"), std::string::npos);
    EXPECT_NE(saved().find(R"(ampId="gone")"), std::string::npos);
    EXPECT_EQ(missing.count(), 1) << "an amp that went must not go without a word";

    // Another preset drops the kept entries, so they don't turn up in a chain they never belonged
    // to.
    ASSERT_TRUE(load(preset(kFuzz + kFuzz)));
    EXPECT_TRUE(getsWritten());
    EXPECT_EQ(savedKeys(), "Fuzz Fuzz ");
    ASSERT_TRUE(load(mixed));
    ASSERT_EQ(missing.count(), 2);
    EXPECT_EQ(missing[0][0], 2);
    EXPECT_EQ(missing[1][0], 2);
}

TEST_F(WorkingChainTest, aChainOfNothingButMissingEffectsIsKeptToo) {
    ASSERT_TRUE(writeWhole(state, preset(kUnknown + kMissingPack)));
    flow.restoreStatus();
    // The model still gets effects to play, and these are saved after the kept entries; hence the
    // comparison of the beginning only.
    EXPECT_GT(model.Fxs().Count(), 0);
    flow.saveStatus();
    EXPECT_TRUE(savedKeys().starts_with("Future OlvexAmp "));
}

TEST_F(WorkingChainTest, presetsThatWouldFreezeTheWindowAreRefusedOrCut) {
    // Only the last of the values is 0.25, so reading 0.25 proves that all were applied up to the
    // limit: 1000 pass and 1001 are refused.
    const auto withValues = [](int count) {
        return preset("<Fx descriptor='Fuzz'><Parameters>" +
                      times(count - 1, "<Parameter index='0' value='0.5'/>") +
                      "<Parameter index='0' value='0.25'/></Parameters></Fx>");
    };
    ASSERT_TRUE(load(withValues(1000)));
    EXPECT_EQ(model.Fxs().At(0)->GetParameter(0), 0.25f);
    const std::string before = flow.currentStatusXMLString();
    EXPECT_FALSE(load(withValues(1001)));
    // A document type with an entity is refused, even a harmless one, because entities can grow
    // without bound.
    EXPECT_FALSE(load("<!DOCTYPE VoxariPreset [<!ENTITY e 'x'>]>" + preset(kFuzz, "&e;")));
    EXPECT_EQ(flow.currentStatusXMLString(), before);

    std::string told;
    QObject::connect(&flow, &SoundFlowController::loadedFrom,
                     [&told](const auto&, const std::string& name) { told = name; });
    // The euro sign takes three bytes in UTF-8, so a cut to 200 characters leaves 600 bytes and
    // never half a character. The name read from the file must be cut in the same way.
    ASSERT_TRUE(load(preset(kFuzz, times(100000, "€"))));
    EXPECT_EQ(told, times(200, "€"));
    EXPECT_EQ(PresetManager::defaultManager().nameOfPresetFileAtPath(file), told);
}
