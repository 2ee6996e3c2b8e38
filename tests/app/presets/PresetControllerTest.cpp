/*
 * Drives a PresetController with method calls and named events and checks what comes of it: the
 * place in focus, the preset heard, the files in the banks and the lines told to the player. Bank
 * 1 starts with presets in slots 0, 1, 2, 4, 5, 9 and 31. Some tests destroy the controller and
 * build it again on the same flow, to see what a restart finds. EventManager and PlayerNews are
 * shared instances, so lines left from before are read away where the next one matters.
 */
#include <QSignalSpy>
#include <set>

#include "app/presets/PresetsTest.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "support/SmallDisk.h"

namespace fs = std::filesystem;

namespace {

class PresetControllerTest : public PresetsTest {};

// Leaves out the slots but counts equal texts, so a preset that moved compares equal while a lost
// or doubled one doesn't.
std::multiset<std::string> contentOf(const Files& files) {
    std::multiset<std::string> all;
    for (const auto& [slot, text] : files) all.insert(text);
    return all;
}
// -9 stands for an event without a value. -1 can't, because Preset.ChangeTo uses it to clear the
// focus.
void fire(const char* event, int value = -9) {
    Json::Value param;
    if (value != -9) param["value"] = value;
    EventManager::sharedInstance().fireEventDescriptor(event, param);
}

std::string toldLine() {
    const std::string line = PlayerNews::sharedInstance().line();
    PlayerNews::sharedInstance().next();
    return line;
}

}  // namespace

TEST_F(PresetControllerTest, eventsLeadFromPresetToPreset) {
    // A page holds four places, so slot 9 is on page 2 and slot 31 on page 7. Steps skip empty
    // places and wrap at the ends: 5 leads to 9, and 31 to 0. An empty place such as 6, a slot
    // such as 40 or a page such as 8 changes nothing, while -1 clears the focus. Turning pages
    // leaves the focus where it was.
    const struct {
        int from;
        const char* event;
        int value, focused, page;
    } kCases[] = {
        // clang-format off
        {-1, "Preset.NextPreset",         -9,  0, 0}, {31, "Preset.NextPreset",         -9,  0, 0},
        {-1, "Preset.PrevPreset",         -9, 31, 7}, { 0, "Preset.PrevPreset",         -9, 31, 7},
        { 4, "Preset.NextPreset",         -9,  5, 1}, { 5, "Preset.ChangeTo",           40,  5, 1},
        { 5, "Preset.NextPreset",         -9,  9, 2}, { 9, "Preset.PrevPreset",         -9,  5, 1},
        { 5, "Preset.ChangeTo",           -1, -1, 0}, { 5, "Preset.ChangeTo",            9,  9, 2},
        { 5, "Preset.ChangeToPagePreset1", -9, 4, 1}, { 5, "Preset.ChangeTo",            6,  5, 1},
        { 9, "Preset.ChangeToPagePreset3", -9, 9, 2}, { 0, "Preset.PrevPresetPage",     -9,  0, 7},
        {31, "Preset.NextPresetPage",     -9, 31, 0}, { 5, "Preset.ChangeToPresetPage",  6,  5, 6},
        { 5, "Preset.ChangeToPresetPage",  8,  5, 1},
        // clang-format on
    };
    for (const auto& [from, event, value, focused, page] : kCases) {
        SCOPED_TRACE(testing::Message() << event << " " << value << " from " << from);
        presets->play(from);
        fire(event, value);
        EXPECT_EQ(presets->focused(), focused);
        EXPECT_EQ(presets->page(), page);
        EXPECT_EQ(EventManager::sharedInstance().valueForEvent("Preset.ChangeTo"), focused);
    }
}

TEST_F(PresetControllerTest, playsAndComesBackToItsPlace) {
    std::string told;
    const auto kept = observeNotification("PresetNameAndIndexChanged", [&](const auto& news) {
        told = news.info["presetName"].asString() + " " + news.info["presetIndex"].asString();
    });
    presets->play(9);
    EXPECT_EQ(heard(), 9);
    EXPECT_EQ(told, "Number 9 9");

    presets->play(5);
    presets->showTab(2);
    EXPECT_EQ(presets->focused(), -1);
    presets->showTab(1);
    EXPECT_EQ(presets->focused(), 5) << "the light comes back without a load";
    presets.reset();
    presets.emplace(flow);
    EXPECT_EQ(presets->focused(), 5) << "after a start";
    EXPECT_EQ(presets->tab(), 1);
}

TEST_F(PresetControllerTest, whereNothingCanBePlayedALineSaysSoAndNothingChanges) {
    while (!toldLine().empty()) continue;
    presets->play(9);
    // The page shown, not the one of the sound, decides what a page event means: here PagePreset4
    // is slot 3, or 1D, though slot 9 sounds on page 2.
    presets->showPage(0);
    ASSERT_TRUE(writeWhole(manager().filePathOfPresetNumber({"Bank 1", 1}), "<broken"));
    manager().postPresetChangeNotification({"Bank 1", 1});
    EXPECT_EQ(presets->playable(), (QList{true, false, true, false}));
    for (const auto& [event, line] :
         {std::pair{"Preset.ChangeToPagePreset4", "1D is empty"},
          {"Preset.ChangeToPagePreset2", "1B can't be played. The preset is damaged."}}) {
        fire(event);
        EXPECT_EQ(toldLine(), line);
        EXPECT_EQ(heard(), 9);
        EXPECT_EQ(presets->focused(), 9);
        EXPECT_EQ(presets->sounding(), 9);
        EXPECT_EQ(presets->page(), 0);
    }
    presets->showTab(2);
    for (const char* event : {"Preset.NextPreset", "Preset.PrevPreset"}) {
        fire(event);
        EXPECT_EQ(toldLine(), "This bank is empty");
    }
    EXPECT_EQ(heard(), 9);

    tellPlayer("News");
    // Bank 2 is shown here and is empty. The answer for slot 2 takes the place of the one for slot
    // 1, which doesn't come up later; the news waits behind it.
    presets->play(1);
    presets->play(2);
    EXPECT_EQ(toldLine(), "1C is empty") << "the newest answer first";
    presets->play(1);
    presets->showTab(1);
    presets->play(9);
    EXPECT_EQ(toldLine(), "News") << "the next sound ends the answer";
    EXPECT_EQ(toldLine(), "");
}

TEST_F(PresetControllerTest, stepsGoOnPastWhatCannotBePlayed) {
    while (!toldLine().empty()) continue;
    constexpr char kUnknown[] =
        R"(<VoxariPreset name="New"><Fxs><Fx descriptor="New"/></Fxs></VoxariPreset>)";
    const auto write = [](int slot, const char* text) {
        ASSERT_TRUE(writeWhole(manager().filePathOfPresetNumber({"Bank 1", slot}), text));
    };
    write(2, kUnknown);
    manager().postPresetChangeNotification({"Bank 1", 2});
    write(4, "<broken");  // and nobody has told
    presets->showPage(0);
    EXPECT_EQ(presets->playable(), (QList{true, true, false, false}));
    EXPECT_FALSE(presets->places()->isDamaged(2));
    presets->play(1);
    // From 1 the way up passes 2 (unknown effect), 3 (empty) and 4 (broken) to reach 5, and the
    // way down passes them again, without a word to the player.
    for (const auto& [event, slot] :
         {std::pair{"Preset.NextPreset", 5}, {"Preset.PrevPreset", 1}}) {
        fire(event);
        EXPECT_EQ(presets->focused(), slot);
        EXPECT_EQ(heard(), slot);
        EXPECT_EQ(toldLine(), "");
    }
    // Now no preset in the bank can be played. The step ends with the old sound and a single line,
    // for slot 0.
    for (const int slot : {0, 1, 5, 9, 31}) write(slot, kUnknown);
    fire("Preset.NextPreset");
    EXPECT_EQ(heard(), 1);
    EXPECT_EQ(toldLine(), "1A can't be played. None of the preset's effects is known here");
    EXPECT_EQ(toldLine(), "");
}

TEST_F(PresetControllerTest, goesOnFromItsPlaceAfterTheBanksWereRestored) {
    const auto file = manager().filePathOfPresetNumber({"Bank 1", 5});
    const std::string before = *readWhole(file, 1 << 20);
    // heard() goes by this number: 0.05 is heard as 5 and 0.07 as 7. Both have four characters,
    // and the name stays the same.
    const std::size_t value = before.find("0.05");
    ASSERT_NE(value, before.npos);
    for (const bool restarts : {false, true}) {
        SCOPED_TRACE(restarts);
        ASSERT_TRUE(writeWhole(file, before));
        presets->play(5);
        ASSERT_TRUE(writeWhole(file, std::string(before).replace(value, 4, "0.07")));
        postNotification({"PresetRestoreCompleteNotification", "", {}});
        // The restore changes the file, not the sound. Choosing the same place again must then
        // load the new content, although the focus is already there.
        EXPECT_EQ(presets->focused(), 5);
        EXPECT_EQ(presets->page(), 1);
        EXPECT_EQ(heard(), 5);
        if (restarts) {
            presets.reset();
            presets.emplace(flow);
        }
        fire("Preset.ChangeTo", 5);
        EXPECT_EQ(heard(), 7) << "under the same name";
        fire("Preset.NextPreset");
        EXPECT_EQ(presets->focused(), 9);
    }
}

TEST_F(PresetControllerTest, savesRenamesAndDeletes) {
    const QSignalSpy failures(&*presets, &PresetController::failed);
    presets->play(9);
    const Files before = filesOf("Bank 1");
    // A blank name and an empty one are refused, and neither touches a file.
    save(4, "  ");
    presets->rename(presets->at(4), "");
    EXPECT_EQ(failures.count(), 2);
    EXPECT_EQ(filesOf("Bank 1"), before);

    save(4, " New \"one\" ");
    EXPECT_EQ(presets->focused(), 4);
    EXPECT_EQ(presets->places()->nameOf(4), "New \"one\"");
    const auto saved =
        manager().openAsXmlDocAtPath(manager().filePathOfPresetNumber({"Bank 1", 4}));
    EXPECT_EQ(saved->root().attribute("description"), "words");
    EXPECT_EQ(saved->root().attribute("category"), "Jazz");
    presets->play(0);
    presets->play(4);
    // Slot 4 holds what sounded at the time of saving, which came from slot 9.
    EXPECT_EQ(heard(), 9);

    presets->rename(presets->at(1), "Other");
    EXPECT_EQ(presets->places()->nameOf(1), "Other");
    presets->play(1);
    EXPECT_EQ(heard(), 1) << "the name only";
    presets->remove(at({1, 2}));
    EXPECT_EQ(heard(), 1);
    EXPECT_FALSE(presets->places()->exists(1));
    EXPECT_EQ(filesOf("Bank 1").size(), before.size() - 2);
}

TEST_F(PresetControllerTest, showsWhatAnotherProgramPutsIntoTheBank) {
    QSignalSpy shown(presets->places(), &PresetPlaces::dataChanged);
    // Copied past the controller and without a notification. wait() runs the event loop until the
    // signal comes, and gives false after five seconds.
    fs::copy_file(manager().filePathOfPresetNumber({"Bank 1", 9}),
                  manager().filePathOfPresetNumber({"Bank 1", 3}));
    ASSERT_TRUE(shown.wait());
    EXPECT_EQ(presets->places()->nameOf(3), "Number 9");
}

TEST_F(PresetControllerTest, aPlaceStaysTheSameWhenAnotherBankComes) {
    for (const int slot : {0, 1, 2}) fill(slot, "Bank 2");
    const Files there = filesOf("Bank 2");
    // A PresetSlot holds its bank as well as its number, so these still mean Bank 1 after the tab
    // changes.
    const PresetSlot first = presets->at(0), second = presets->at(1), third = presets->at(2);
    presets->showTab(2);
    presets->play(0);
    presets->rename(third, "Third");
    presets->remove({second});
    presets->reorder(third, 1);
    presets->save(first, "Mine", {});
    EXPECT_EQ(filesOf("Bank 2"), there);
    EXPECT_EQ(manager().nameOfPresetNumber({"Bank 1", 0}), "Mine");
    EXPECT_EQ(manager().nameOfPresetNumber({"Bank 1", 1}), "Third");
    EXPECT_EQ(presets->bank(), "Bank 1") << "what sounds is shown";
    EXPECT_EQ(presets->sounding(), 0);
}

TEST_F(PresetControllerTest, noPresetIsLostWhateverIsMoved) {
    // A damaged preset must be moved along with the others.
    ASSERT_TRUE(writeWhole(manager().filePathOfPresetNumber({"Bank 1", 5}), "<broken"));
    const Files before = filesOf("Bank 1");
    presets->play(2);
    // First 9 goes to 1, and 1 to 8 move up. Then 0 goes to 31 and the rest move down, which
    // leaves 9's preset at 0 and 2's back at 2. The third call moves an empty place from 3 to 6,
    // so 4 to 6 come down by one.
    presets->reorder(presets->at(9), 1);
    presets->reorder(presets->at(0), 31);
    presets->reorder(presets->at(3), 6);
    EXPECT_EQ(contentOf(filesOf("Bank 1")), contentOf(before));
    EXPECT_EQ(filesOf("Bank 1").at(0), before.at(9));
    EXPECT_EQ(filesOf("Bank 1").at(31), before.at(0));
    const int sounding = presets->focused();
    EXPECT_EQ(filesOf("Bank 1").at(sounding), before.at(2)) << "the light went with its preset";

    const Files ordered = filesOf("Bank 1");
    // The presets fill the empty places of the target in the order given: the sounding one lands
    // in slot 0 here, and in slot 1 with the move below.
    presets->copy(at({sounding, 0}), 2);
    EXPECT_EQ(filesOf("Bank 1"), ordered);
    EXPECT_EQ(filesOf("Bank 2"), (Files{{0, before.at(2)}, {1, before.at(9)}}));
    presets->move(at({0, sounding}), 3);
    EXPECT_EQ(filesOf("Bank 3"), (Files{{0, before.at(9)}, {1, before.at(2)}}));
    EXPECT_EQ(filesOf("Bank 1").size(), ordered.size() - 2);
    // The sounding preset now lives in Bank 3, so Bank 1 has no focus.
    EXPECT_EQ(presets->focused(), -1);
    presets->showTab(3);
    EXPECT_EQ(presets->focused(), 1);
}

TEST_F(PresetControllerTest, aBankWithTooFewEmptyPlacesTakesNone) {
    for (int slot = 1; slot < 32; ++slot) fill(slot, "Bank 2");
    const Files before = filesOf("Bank 1"), there = filesOf("Bank 2");
    const QSignalSpy failures(&*presets, &PresetController::failed);
    // Two presets for the one empty slot 0: the move is refused as a whole, with one failure for
    // both.
    presets->move(at({0, 1}), 2);
    EXPECT_EQ(failures.count(), 1);
    EXPECT_EQ(filesOf("Bank 1"), before);
    EXPECT_EQ(filesOf("Bank 2"), there);
    presets->move(at({0}), 2);
    EXPECT_EQ(filesOf("Bank 2").at(0), before.at(0));
}

TEST_F(PresetControllerTest, aFullDiskLosesNothing) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "mounting isn't allowed";
    const fs::path bank = disk.path / "Small.bank";
    fs::create_directory(bank);
    // The link puts the bank on the small disk, so a move into it crosses to another file system.
    fs::create_directory_symlink(bank, manager().presetDir() / "Small.bank");
    presets->setBank("Small", 2);
    const Files before = filesOf("Bank 1");
    ASSERT_TRUE(writeWhole(disk.path / "rest", std::string(60 * 1024, 'x')));

    const QSignalSpy failures(&*presets, &PresetController::failed);
    presets->move(at({0, 1, 2, 4, 5, 9}), 2);
    EXPECT_EQ(failures.count(), 1);
    const auto here = filesOf("Bank 1"), there = filesOf("Small");
    // A move may stop halfway. The two banks together must then hold the same texts as before,
    // none missing and none in both.
    auto all = contentOf(here);
    all.merge(contentOf(there));
    EXPECT_EQ(all, contentOf(before));
    presets->showTab(2);
    presets->reorder(presets->at(0), 5);
    EXPECT_EQ(contentOf(filesOf("Small")), contentOf(there));
    save(7, "No room");
    EXPECT_FALSE(presets->places()->exists(7));
    ASSERT_EQ(failures.count(), 2);
    EXPECT_EQ(failures.back(),
              (QVariantList{"\"No room\" was not saved", "No space left on device"}));
}

TEST_F(PresetControllerTest, banksAreRenamedButNeverReplaced) {
    const QSignalSpy refusals(&*presets, &PresetController::bankRefused);
    presets->play(9);
    // The same bank on two tabs: a rename has to show in both.
    presets->setBank("Bank 1", 3);
    for (const char* name : {"", "  ", "a/b", "..", "Bank 2"}) presets->renameBank(1, name);
    ASSERT_EQ(refusals.count(), 5);
    EXPECT_EQ(refusals[2], (QVariantList{1, "a/b", "\"a/b\" is not a valid bank name",
                                         "Use up to 200 letters, and no slash."}));
    EXPECT_EQ(refusals.back().at(3), "Bank Bank 2 already exists");
    EXPECT_EQ(presets->tabs(), (QStringList{"Factory", "Bank 1", "Bank 2", "Bank 1"}));
    presets->renameBank(1, "Summer tour");
    EXPECT_EQ(presets->tabs(), (QStringList{"Factory", "Summer tour", "Bank 2", "Summer tour"}));
    EXPECT_EQ(presets->focused(), 9);
    EXPECT_EQ(filesOf("Summer tour").size(), 7u);
    // There is no such bank, so the tab keeps the one it has.
    presets->setBank("Gone", 1);
    EXPECT_EQ(presets->bank(), "Summer tour");
}

TEST_F(PresetControllerTest, anotherBankTakesNoTabTwiceAndNeverTheFactorys) {
    std::filesystem::create_directory(manager().pathOfBank("Extra"));
    std::filesystem::create_directory(manager().pathOfBank("Tour"));
    const QStringList before = presets->tabs();
    // A bank that already has a tab is shown there. Another one replaces the bank of the tab in
    // view, but when that is the factory's, it goes to tab 3 instead.
    presets->openBank("Bank 2");
    EXPECT_EQ(presets->tab(), 2);
    EXPECT_EQ(presets->tabs(), before);
    presets->openBank("Extra");
    EXPECT_EQ(presets->tabs(), (QStringList{"Factory", "Bank 1", "Extra", "Bank 3"}));
    presets->showTab(0);
    presets->openBank("Tour");
    EXPECT_EQ(presets->tabs(), (QStringList{"Factory", "Bank 1", "Extra", "Tour"}));
    EXPECT_EQ(presets->bank(), "Tour");
}

TEST_F(PresetControllerTest, presetsFromBeforeThereWereBanksAreFound) {
    presets.reset();
    forget();
    // The old file has to lie there before the controller is built. The new controller then shows
    // it in Bank 1 under the same number, 7, which is 2D.
    ASSERT_TRUE(
        writeWhole(manager().filePathOfPresetNumberNotUnderBank(7), "<VoxariPreset name='Old'/>"));
    presets.emplace(flow);
    EXPECT_EQ(presets->tabs(), (QStringList{"Factory", "Bank 1", "Bank 2", "Bank 3"}));
    EXPECT_EQ(presets->placesOf("Bank 1").mid(6, 2), (QStringList{"2C", "2D Old"}));
}
