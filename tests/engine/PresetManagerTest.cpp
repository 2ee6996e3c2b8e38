/*
 * Runs the preset manager on real files in a temporary home folder: paths, bank names and order,
 * moving presets between slots, downloads and the factory bank. Tests put plain texts into slots
 * with fill, call the manager and read the slots back with contentOf, so a lost, doubled or
 * changed file shows up as a difference between two lists. Some tests bring about trouble with a
 * mount, a full disk or a dangling link, and the contents must survive it. The home folder comes
 * from the environment, so it has to be set before a manager is made.
 */
#include "engine/presets/PresetManager.h"

#include <gtest/gtest.h>
#include <sys/mount.h>

#include <cstdlib>
#include <random>
#include <set>

#include "core/AppPreference.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/SmallDisk.h"
#include "support/TempHome.h"

namespace fs = std::filesystem;

namespace {

/// A name for each slot of a bank; empty slots are "-". Broken files answer with their text.
using Slots = std::vector<std::string>;

class PresetManagerTest : public testing::Test {
protected:
    // The manager member already exists when this body runs and was made with the earlier home, so
    // setHome puts a new one in its place.
    PresetManagerTest() { setHome(tempHome.path / "presets"); }
    ~PresetManagerTest() override {
        // Points back to the shared temporary home before this test's folder goes, so that nothing
        // later looks into a removed one.
        setenv("XDG_DATA_HOME", tempHome.path.c_str(), 1);
        fs::remove_all(tempHome.path / "presets");
    }
    void setHome(const fs::path& home) {
        setenv("XDG_DATA_HOME", home.c_str(), 1);
        manager = PresetManager();
    }
    void fill(const std::string& bank, const Slots& slots) {
        // Makes only the last folder of the path, and doesn't mind one that is already there.
        fs::create_directory(manager.pathOfBank(bank));
        for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
            // An empty slot is one without a file. A list shorter than the bank leaves the slots
            // after its end as they are.
            if (slots[i] == "-") continue;
            ASSERT_TRUE(writeWhole(manager.filePathOfPresetNumber({bank, i}), slots[i]));
        }
    }
    Slots contentOf(const std::string& bank) {
        Slots slots;
        for (int i = 0; i < PresetManager::kSlots; ++i) {
            // A file that can't be read, or isn't there, counts as empty.
            const auto text = readWhole(manager.filePathOfPresetNumber({bank, i}), 1 << 20);
            slots.push_back(text ? *text : "-");
        }
        return slots;
    }

    PresetManager manager;
};

std::string presetNamed(const std::string& name) {
    // The name goes into the markup as it is, so it must not hold a single quote, an ampersand or
    // an opening angle bracket.
    return "<VoxariPreset name='" + name + "' category='Rock'><Fxs/></VoxariPreset>";
}

/// Every other slot filled, one of them with what is no preset.
Slots someSlots() {
    Slots slots(PresetManager::kSlots, "-");
    for (int i = 0; i < PresetManager::kSlots; i += 2) slots[i] = presetNamed(std::to_string(i));
    slots[6] = "<broken";
    return slots;
}

// The same move on a plain list, to compare with. The target counts after the removal: moving 1 to
// 3 in a, b, c, d leaves a, c, d and then gives a, c, d, b, so the moved one always ends up at
// `to`.
void move(Slots& slots, int from, int to) {
    const std::string taken = slots[from];
    slots.erase(slots.begin() + from);
    slots.insert(slots.begin() + to, taken);
}

}  // namespace

TEST_F(PresetManagerTest, everyPathStaysInItsFolder) {
    EXPECT_EQ(manager.filePathOfPresetNumber({"Bank 1", 5}),
              docPath() / "Preset/Bank 1.bank/Preset.5.VoxariPreset");
    EXPECT_EQ(manager.filePathOfCloudPresetID("123"),
              docPath() / "Downloaded/Cloud.123.VoxariPreset");
    for (const char* name : {"", " ", "..", "../../etc", "a/b", "a\\b"}) {
        EXPECT_FALSE(manager.isValidBankName(name));
        // A refused name gives an empty path, not one that leads out of the preset folder.
        EXPECT_EQ(manager.pathOfBank(name), fs::path());
        EXPECT_EQ(manager.filePathOfPresetNumber({name, 0}), fs::path());
        EXPECT_EQ(manager.filePathOfCloudPresetID(name), fs::path());
    }
    // The two slots just outside the range 0 to 31.
    for (const int slot : {-1, 32}) {
        EXPECT_EQ(manager.filePathOfPresetNumber({"Bank 1", slot}), fs::path());
        EXPECT_FALSE(manager.presetExistWithIndex({"Bank 1", slot}));
        EXPECT_FALSE(manager.copyPresetNumber({"Bank 1", slot}, {"Bank 1", 0}));
    }
    std::string labels;
    // Four slots share a number and are told apart by a letter: slot 31 is 31 / 4 + 1 = 8 and 31 %
    // 4 = 3, hence 8D.
    for (const int slot : {0, 3, 4, 31}) labels += PresetManager::numericIndexToString(slot) + " ";
    EXPECT_EQ(labels, "1A 1D 2A 8D ");
}

TEST_F(PresetManagerTest, aDownloadedPresetNeverReplacesAnotherWithItsId) {
    const auto save = [this](const char* name, const char* id) {
        return manager.saveDownloaded(*XmlDocument::parse(presetNamed(name)), id);
    };
    // Five saves under one id make three files, as the second Ada and the second Milo are there
    // already. A multiset would show a file saved twice, and it doesn't depend on the order of the
    // list.
    for (const char* name : {"Ada", "Milo", "Ada", "Milo", "Third"}) ASSERT_TRUE(save(name, "1"));
    std::multiset<std::string> names;
    for (const std::string& file : manager.downloadedPresetFilePaths()) {
        names.insert(manager.nameOfPresetFileAtPath(manager.downloadedPresetDir() / file));
    }
    EXPECT_EQ(names, (std::multiset<std::string>{"Ada", "Milo", "Third"}));
    // The first to come keeps the plain path of the id; the later ones had to go elsewhere.
    EXPECT_EQ(manager.nameOfPresetFileAtPath(manager.filePathOfCloudPresetID("1")), "Ada");
    EXPECT_FALSE(save("Out", "../1"));
}

TEST_F(PresetManagerTest, banksAreListedByNameAndTabsComeFirst) {
    for (const char* bank : {"Bank 10", "Factory", "acoustic", "Bank 2", "Gig Set"}) fill(bank, {});
    using Names = std::vector<std::string>;
    // Case doesn't count, and numbers in names go by their value, so 2 stands before 10.
    EXPECT_EQ(manager.bankList(), Names({"acoustic", "Bank 2", "Bank 10", "Factory", "Gig Set"}));
    AppPreference::setStringValue("Factory", "SoundFlow.Preset.Tab.0.BankName");
    AppPreference::setStringValue("Gig Set", "SoundFlow.Preset.Tab.1.BankName");
    // This tab names a bank without a folder, and tab 2 is left out. Neither the gap nor the
    // missing folder keeps Gone from its place behind the other tabs.
    AppPreference::setStringValue("Gone", "SoundFlow.Preset.Tab.3.BankName");
    EXPECT_EQ(manager.orderedBankList(),
              Names({"Factory", "Gig Set", "Gone", "acoustic", "Bank 2", "Bank 10"}));
    // Afterwards Gone has left the list and Gig Set is back at its place by name, while Factory
    // still leads.
    manager.reconstructBanklistFromDisk();
    EXPECT_EQ(manager.orderedBankList(),
              Names({"Factory", "acoustic", "Bank 2", "Bank 10", "Gig Set"}));
}

TEST_F(PresetManagerTest, renamingABankNeverReplacesAnother) {
    fill("rock", {"mine"});
    // An empty folder is the hard case, as a plain rename of a folder on POSIX systems replaces an
    // empty target without an error.
    fs::create_directory(manager.pathOfBank("Empty"));
    for (const char* name : {"Empty", "../x", ""}) EXPECT_FALSE(manager.renameBank("rock", name));
    EXPECT_FALSE(manager.renameBank("Missing", "New"));
    // A change of case alone is a real rename, and the bank's own name is accepted too.
    EXPECT_TRUE(manager.renameBank("rock", "Rock"));
    EXPECT_TRUE(manager.renameBank("Rock", "Rock"));
    EXPECT_EQ(manager.bankList(), std::vector<std::string>({"Empty", "Rock"}));
    EXPECT_EQ(contentOf("Rock")[0], "mine");
}

TEST_F(PresetManagerTest, reorderingIsAPermutationWithABrokenFileAmongThem) {
    Slots expected = someSlots();
    fill("Bank 1", expected);
    // Makes the same move on disk and in the list, then compares all 32 slots, so an error shows
    // at the move that caused it.
    const auto reorder = [&](int from, int to) {
        EXPECT_TRUE(manager.reorderPreset({"Bank 1", from}, to));
        move(expected, from, to);
        EXPECT_EQ(contentOf("Bank 1"), expected) << from << " to " << to;
    };
    reorder(4, 0);
    reorder(1, 3);
    std::minstd_rand random;
    // The generator has its default seed, so each run makes the same moves. Equal positions can be
    // drawn and have to succeed as well.
    for (int i = 0; i < 100; ++i) reorder(random() % 32, random() % 32);
    EXPECT_FALSE(manager.reorderPreset({"Bank 1", 0}, 32));
}

TEST_F(PresetManagerTest, aFailedReorderIsUndoneAndACrashLosesNothing) {
    const Slots slots = someSlots();
    fill("Bank 1", slots);
    // A slot in use by the system can't be renamed.
    const fs::path stuck = manager.filePathOfPresetNumber({"Bank 1", 9});
    // Slot 9 is odd and so empty in someSlots. A folder stands there now, and mounting something
    // on it makes the system refuse to rename it. Moves between 2 and 20 have to pass it in both
    // directions, so each fails halfway and must put back what it has already shifted. Without the
    // right to mount, this part is left out.
    fs::create_directory(stuck);
    if (mount("tmpfs", stuck.c_str(), "tmpfs", 0, "size=4k") == 0) {
        EXPECT_FALSE(manager.reorderPreset({"Bank 1", 2}, 20));
        EXPECT_FALSE(manager.reorderPreset({"Bank 1", 20}, 2));
        umount(stuck.c_str());
        EXPECT_EQ(contentOf("Bank 1"), slots);
    }
    fs::remove(stuck);

    // Leaves the bank as if the program had stopped in the middle of a move, with the taken preset
    // under its interim name. The next manager puts it into the first free slot, which is 1, as
    // slot 0 is filled.
    fs::rename(manager.filePathOfPresetNumber({"Bank 1", 4}),
               manager.pathOfBank("Bank 1") / "Reordered.VoxariPreset");
    manager = PresetManager();
    EXPECT_EQ(contentOf("Bank 1")[1], slots[4]);
}

TEST_F(PresetManagerTest, aFullDiskLosesNoPreset) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "mounting isn't allowed here";
    setHome(disk.path);
    // The second preset is padded beyond 5000 bytes, so it can't fit into the room of the small
    // one.
    fill("Bank 1", {presetNamed("old"), presetNamed("other") + std::string(5000, ' ')});
    std::string filling(4096, 'x');
    // Writes files of 4096 bytes until one fails; the loop needs no body.
    for (int i = 0; writeWhole(disk.path / std::to_string(i), filling); ++i) {
    }
    const Slots before = contentOf("Bank 1");
    EXPECT_FALSE(manager.setName("new", {"Bank 1", 0}));
    EXPECT_FALSE(manager.copyPresetNumber({"Bank 1", 1}, {"Bank 1", 0}));
    EXPECT_FALSE(manager.copyPresetNumber({"Bank 1", 1}, {"Bank 1", 2}));
    EXPECT_EQ(contentOf("Bank 1"), before);
    // Reordering and deleting have to work even with no room left. The old preset goes from slot 0
    // to 1 and the other one to 0, where it is deleted, so slot 1 holds what was in slot 0 before.
    EXPECT_TRUE(manager.reorderPreset({"Bank 1", 0}, 1));
    EXPECT_TRUE(manager.deletePresetWithIndex({"Bank 1", 0}));
    EXPECT_EQ(contentOf("Bank 1")[1], before[0]);
}

TEST_F(PresetManagerTest, slotsAreNamedCopiedMovedAndDeleted) {
    fill("A", {presetNamed("Clean"), "-", "<broken"});
    fill("B", {});
    // Quotes and a letter beyond ASCII have to survive being written into an attribute and read
    // back, which the names of bank B show further down.
    EXPECT_TRUE(manager.setName("Über \"Gain\"", {"A", 0}));
    EXPECT_FALSE(manager.setName("x", {"A", 1}));
    EXPECT_FALSE(manager.setName("x", {"A", 2}));
    EXPECT_EQ(manager.openAsXmlDocAtPath(manager.filePathOfPresetNumber({"A", 0}))
                  ->root()
                  .attribute("category"),
              "Rock");
    EXPECT_TRUE(manager.copyPresetNumber({"A", 0}, {"B", 9}));
    EXPECT_TRUE(manager.transferPresetNumber({"A", 0}, {"B", 0}));
    // A broken file can't be given a name, but it can be moved like any other.
    EXPECT_TRUE(manager.transferPresetNumber({"A", 2}, {"B", 5}));
    // Source and target are the same here, and the file must still be there afterwards, as the
    // list of slots below proves.
    EXPECT_TRUE(manager.transferPresetNumber({"B", 5}, {"B", 5}));
    // The source is empty, so this fails and must leave the preset in B 0 alone.
    EXPECT_FALSE(manager.transferPresetNumber({"A", 1}, {"B", 0}));
    EXPECT_TRUE(manager.allPresetsOfBank("A").empty());
    EXPECT_EQ(manager.allPresetsUnderBank(),
              std::vector<PresetSlot>({{"B", 0}, {"B", 5}, {"B", 9}}));
    EXPECT_EQ(manager.allEmptyOfBank("B").size(), 29u);
    const Slots names = manager.orderedPresetsInBank("B");
    // Slot 5 holds the broken file and adds nothing to the text, so just the two good names
    // remain.
    EXPECT_EQ(names[0] + names[5] + names[9], "Über \"Gain\"Über \"Gain\"");
    EXPECT_TRUE(manager.deletePresetWithIndex({"B", 5}));
    // The second call finds the slot empty and still returns true.
    EXPECT_TRUE(manager.deletePresetWithIndex({"B", 5}));
    EXPECT_FALSE(manager.presetExistWithIndex({"B", 5}));

    // Only the first fits the pattern: the others differ in the case of the first letter or in the
    // ending.
    for (const char* name : {"Cloud.123.VoxariPreset", "cloud.1.VoxariPreset", "Cloud.1.bak"}) {
        ASSERT_TRUE(writeWhole(manager.downloadedPresetDir() / name, ""));
    }
    EXPECT_EQ(manager.downloadedPresetFilePaths(), Slots({"Cloud.123.VoxariPreset"}));
}

TEST_F(PresetManagerTest, wholeFoldersTakeTheirPlaceAtOnce) {
    const fs::path resources = tempHome.path / "resources";
    fs::create_directories(resources / "Factory Default Presets");
    setenv("VOXARI_RESOURCES", resources.c_str(), 1);
    ASSERT_TRUE(writeWhole(manager.factoryDefaultPresetDir() / "Preset.0.VoxariPreset", "factory"));
    const fs::path unreadable = manager.factoryDefaultPresetDir() / "Preset.1.VoxariPreset";
    // A link to nowhere is listed in the folder but can't be copied, so the copy fails partway.
    fs::create_symlink("nowhere", unreadable);
    manager.createFactoryBankIfNeeded();
    EXPECT_FALSE(manager.isValidExistingBank("Factory")) << "whole or not at all";
    fs::remove(unreadable);
    manager.createFactoryBankIfNeeded();
    EXPECT_EQ(contentOf("Factory")[0], "factory");
    ASSERT_TRUE(manager.deletePresetWithIndex({"Factory", 0}));
    manager.createFactoryBankIfNeeded();
    EXPECT_EQ(contentOf("Factory")[0], "-") << "what the player did to it stays";
    manager.copyFactoryPresetsIfPresetFolderNotExist();
    EXPECT_FALSE(fs::exists(manager.filePathOfPresetNumberNotUnderBank(0)));
    // With the whole preset folder moved away the copy does take place. The player's folder is put
    // back afterwards in place of the new one.
    fs::rename(manager.presetDir(), docPath() / "Elsewhere");
    manager.copyFactoryPresetsIfPresetFolderNotExist();
    EXPECT_TRUE(fs::exists(manager.filePathOfPresetNumberNotUnderBank(0)));
    fs::remove_all(manager.presetDir());
    fs::rename(docPath() / "Elsewhere", manager.presetDir());
    unsetenv("VOXARI_RESOURCES");
}
