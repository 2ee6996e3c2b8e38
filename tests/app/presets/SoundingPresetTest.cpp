/*
 * Checks which slot and name the sound in the chain is said to come from, when it counts as
 * edited, and how a sound left unsaved comes back. Playing a slot loads its file into the model,
 * where parameter 5 of the first effect holds the slot divided by 100, so heard() tells which
 * sound is there. flow.saveStatus() writes the state file, and restoreStatus() reads it back as
 * after a start. PlayerNews is a shared instance that outlives the fixture, and the fixture does
 * not name the state file among what it clears, so several tests remove it themselves.
 */
#include <QSignalSpy>

#include "app/chain/FxTrial.h"
#include "app/presets/PresetsTest.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"

namespace {

class SoundingPresetTest : public PresetsTest {
protected:
    /// What the top bar shows.
    std::string label() const {
        // Slot first, then name, as in "3 Number 2"; -1 stands for a sound that belongs to no
        // slot. The slot counts within the preset's own bank, whichever tab is shown.
        const CurrentPreset& current = presets->current;
        const auto& slot = current.value().slot;
        return std::to_string(slot ? slot->index : -1) + " " +
               current.property("name").toString().toStdString();
    }
    // Goes through the event manager, as a foot switch or program change does. Unlike play(), it
    // leaves the chain alone if that slot already sounds.
    static void changeTo(int slot) {
        EventManager::sharedInstance().fireEventDescriptor("Preset.ChangeTo",
                                                           jsonObject({{"value", slot}}));
    }
    // Only the controller is made anew; model and flow live on. The state is written first so that
    // there is something to restore, and the controller exists before restoreStatus() so that it
    // can take up the slot. The file goes last, or a later restoreStatus() would find it.
    void restart() {
        flow.saveStatus();
        presets.emplace(flow);
        flow.restoreStatus();
        std::filesystem::remove(SoundFlowController::currentStateFileName());
    }
};

}  // namespace

TEST_F(SoundingPresetTest, theLightGoesWithItsPresetAndOutWithIt) {
    presets->play(2);
    // Slot 9 goes to place 0 and pushes 0, 1 and 2 up by one, so the preset that sounds moves from
    // 2 to 3.
    presets->reorder(presets->at(9), 0);
    EXPECT_EQ(label(), "3 Number 2");
    presets->rename(presets->at(3), "Mine");
    presets->renameBank(1, "  Tour ");
    EXPECT_EQ(presets->bank(), "Tour");
    EXPECT_EQ(presets->sounding(), 3);
    presets->move(at({3}), 2);
    // sounding() is a place in the bank on view. The preset is now slot 0 of tab 2 while tab 1 is
    // still shown, so no place is lit although the label has the new slot.
    EXPECT_EQ(presets->sounding(), -1);
    EXPECT_EQ(label(), "0 Mine");
    presets->showTab(2);
    EXPECT_EQ(presets->sounding(), 0);
    presets->remove(at({0}));
    EXPECT_EQ(presets->sounding(), -1);
    EXPECT_EQ(label(), "-1 Mine");
}

TEST_F(SoundingPresetTest, whatIsUnsavedStaysSoWhereverThePresetGoes) {
    presets->play(2);
    for (const bool isEdited : {false, true}) {
        if (isEdited) model.Fxs().At(0)->SetParameter(5, 0.77f);
        // A change is noted when the state is written, so this comes before isEdited() is asked.
        flow.saveStatus();
        EXPECT_EQ(presets->isEdited(), isEdited);
        presets->reorder(presets->at(9), 0);
        EXPECT_EQ(presets->isEdited(), isEdited);
    }
    // The place is asked for, not written as a number, because the reordering above has shifted
    // the preset.
    presets->move(at({presets->sounding()}), 2);
    EXPECT_TRUE(presets->isEdited());
    std::filesystem::remove(SoundFlowController::currentStateFileName());
}

TEST_F(SoundingPresetTest, theDefaultPresetHasNoSlotAndKeepsItsName) {
    presets->play(9);
    ASSERT_TRUE(flow.loadPreset(SoundFlowController::appDefaultFileName()));
    // The first pass checks the state right after loading, the second the same state after a
    // start.
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(presets->focused(), -1);
        EXPECT_EQ(presets->sounding(), -1);
        EXPECT_EQ(label(), "-1 First Light");
        restart();
    }
}

TEST_F(SoundingPresetTest, theFirstStartPlaysTheFirstPresetOfTheFactory) {
    std::filesystem::remove(SoundFlowController::currentStateFileName());
    const std::string bank = manager().factoryBankName();
    ASSERT_TRUE(flow.loadPreset(SoundFlowController::appDefaultFileName()));
    // The chain still holds the default preset, so slot 0 of the factory bank gets that very
    // sound. This lets a start without a state file recognise the slot as its source.
    ASSERT_TRUE(
        flow.savePreset(manager().filePathOfPresetNumber({bank, 0}), "First Light", "", ""));
    flow.restoreStatus();
    EXPECT_EQ(label(), "0 First Light");
    EXPECT_EQ(presets->tab(), 0);
    EXPECT_EQ(presets->sounding(), 0);
    EXPECT_EQ(presets->focused(), 0);
    EXPECT_FALSE(presets->isEdited());

    fill(0, bank);  // of the player's own
    // Slot 0 now holds another preset, so the same start must not claim it: the default name
    // stays, without a slot.
    flow.restoreStatus();
    EXPECT_EQ(label(), "-1 First Light");
    EXPECT_EQ(presets->sounding(), -1);
}

TEST_F(SoundingPresetTest, knobsReturnToWhatWasSaved) {
    presets->play(9);
    // This reference is used again after save(), so saving must leave the effect object in place.
    CFx& amp = *model.Fxs().At(0);
    amp.SetParameter(5, 0.77f);
    EXPECT_FLOAT_EQ(flow.defaultParameter(amp, 5), 0.09f);
    save(3, "Louder");
    amp.SetParameter(5, 0.2f);
    // The value to return to follows the last save, 0.77, and neither the file first loaded, 0.09,
    // nor the knob's present 0.2.
    EXPECT_FLOAT_EQ(flow.defaultParameter(amp, 5), 0.77f);
    EXPECT_EQ(label(), "3 Louder");
}

TEST_F(SoundingPresetTest, knobsReturnToThePresetAlsoAfterAStartOrAState) {
    // Looks the amp up on each call, since a load or a start may put another object in its place.
    const auto defaultNow = [&] { return flow.defaultParameter(*model.Fxs().At(0), 5); };
    const auto other =
        manager().openAsXmlDocAtPath(manager().filePathOfPresetNumber({"Bank 1", 4}));
    presets->play(9);
    EXPECT_FALSE(presets->isEdited());
    model.Fxs().At(0)->SetParameter(5, 0.77f);
    const XmlDocument state = flow.currentStatus();
    restart();
    EXPECT_EQ(heard(), 77);
    EXPECT_FLOAT_EQ(defaultNow(), 0.09f);
    EXPECT_TRUE(presets->isEdited());

    ASSERT_TRUE(flow.loadPresetFromDocument(*other));  // as a preview from the cloud
    EXPECT_FLOAT_EQ(defaultNow(), 0.04f);
    // A preset document sets sound and defaults alike, here both to 0.04. A state keeps them
    // apart: 0.77 sounds, while the knob still returns to 0.09.
    ASSERT_TRUE(flow.loadPresetFromDocument(state));
    EXPECT_EQ(heard(), 77);
    EXPECT_FLOAT_EQ(defaultNow(), 0.09f);

    presets->play(9);
    model.Fxs().At(0)->SetParameter(5, 0.5f);
    flow.saveStatus();
    EXPECT_TRUE(presets->isEdited());
    save(9, "Number 9");
    EXPECT_FALSE(presets->isEdited());
}

TEST_F(SoundingPresetTest, aSoundThatWasNotSavedComesBackUntilTheNextOneIsChanged) {
    PlayerNews& news = PlayerNews::sharedInstance();
    // fill() leaves the sound of slot 31 in the chain; cleared, it cannot be taken for an unsaved
    // one.
    model.Clear();
    presets->play(9);
    changeTo(2);
    EXPECT_EQ(news.offered(), "") << "it was as it was saved";
    changeTo(9);
    model.Fxs().At(0)->SetParameter(5, 0.77f);
    // The changed 0.77 now waits. Passing through 4 and 5 without touching them must not push it
    // out.
    presets->play(4);
    changeTo(5);  // as a guitarist does who looks for it
    flow.saveStatus();
    EXPECT_NE(news.offered(), "");
    restart();
    EXPECT_EQ(heard(), 5);
    news.takeBack();
    EXPECT_EQ(heard(), 77);
    EXPECT_EQ(label(), "9 Number 9");
    EXPECT_EQ(presets->focused(), 9);
    EXPECT_TRUE(presets->isEdited());
    EXPECT_FLOAT_EQ(flow.defaultParameter(*model.Fxs().At(0), 5), 0.09f);
    EXPECT_EQ(news.offered(), "");

    presets->play(4);
    model.Fxs().At(0)->SetParameter(5, 0.5f);
    news.takeBack();  // sooner than the change is noted
    EXPECT_EQ(heard(), 77);
    // Taking back swaps the two sounds: 77 came and 50 went to wait, so a second call brings 50.
    news.takeBack();
    EXPECT_EQ(heard(), 50) << "nor is that one lost";
    changeTo(4);
    model.Fxs().At(0)->SetParameter(5, 0.4f);
    // As soon as the new change to 0.4 is noted, the sound that waited is given up.
    flow.saveStatus();
    EXPECT_EQ(news.offered(), "");

    // Keeps the 0.40 sound as a document, so that the save below writes it and not the chain,
    // which by then plays slot 9. As slot 9 is the one that sounds, the chain takes on 40, and
    // nothing unsaved is left to offer.
    const XmlDocument earlier = flow.currentPreset();
    presets->play(9);  // while a form to save the other one there is open
    ASSERT_TRUE(presets->save(presets->at(9), "Saved late", {}, &earlier));
    EXPECT_EQ(heard(), 40);
    EXPECT_EQ(news.offered(), "");
}

TEST_F(SoundingPresetTest, whatIsOnlyTriedIsNeitherKeptNorEndsTheWayBack) {
    PlayerNews& news = PlayerNews::sharedInstance();
    const struct {
        const char* end;
        std::function<void()> happens;
        const char* amp;
        // What sounds after each further takeBack(). Two entries mean that the sounds swap, so one
        // still waits at the end; an empty list means that the choice counted as a change and
        // ended the wait of 77.
        std::vector<const char*> back;  // by one way back after the other
    } kEnds[] = {
        {"the cross", [&] { flow.trial()->bringBack(); }, "Plexi 4", {"Plexi 77"}},
        {"closed or killed", [&] { restart(); }, "Plexi 4", {"Plexi 77"}},
        {"another preset", [&] { presets->play(5); }, "Plexi 5", {"Plexi 77"}},
        {"another screen", [&] { flow.leaveTrial(); }, "Twin", {"Plexi 77", "Twin"}},
        {"another screen, and another preset",
         [&] {
             // Twin stays in the chain after leaving but is not yet a change of the player's, so
             // playing slot 5 drops it and 77 goes on waiting.
             flow.leaveTrial();
             presets->play(5);
         },
         "Plexi 5",
         {"Plexi 77"}},
        {"another screen, and closed",
         [&] {
             flow.leaveTrial();
             restart();
         },
         "Twin",
         {"Plexi 77", "Twin"}},
        {"a choice", [&] { flow.endTrial(); }, "Twin", {}},
    };
    const auto sound = [&] {
        const std::string amp = model.Fxs().At(0)->GetName();
        // Parameter 5 tells the slot only on the amp that fill() sets up, so another amp is told
        // by its name alone.
        return amp == "Plexi" ? amp + " " + std::to_string(heard()) : amp;
    };
    for (const auto& [end, happens, amp, back] : kEnds) {
        SCOPED_TRACE(end);
        news.takeBack();
        presets->play(9);
        model.Fxs().At(0)->SetParameter(5, 0.77f);
        presets->play(4);
        flow.saveStatus();
        flow.selectFx(model.Fxs().At(0));
        flow.beginTrial();
        flow.trial()->put(*model.Manager().FindDescriptor("Twin"));
        flow.saveStatus();
        EXPECT_FALSE(presets->isEdited());
        happens();
        flow.saveStatus();
        EXPECT_EQ(sound(), amp);
        for (const char* one : back) {
            news.takeBack();
            EXPECT_EQ(sound(), one);
        }
        EXPECT_EQ(news.offered() != "", back.size() > 1);
    }
    std::filesystem::remove(SoundFlowController::currentStateFileName());
}

TEST_F(SoundingPresetTest, anUnsavedSoundBelongsToWhereItsPresetIsByNow) {
    const auto swapBanks = [&](const std::function<void()>& meanwhile) {
        // Read before the restore, because putBanks() assigns other banks to the tabs.
        const Tabs before = tabs();
        const auto backup = docPath() / "backup";
        std::filesystem::create_directories(backup / "Live");
        putBanks(backup, {"", "Live"});
        meanwhile();
        putBanks(replacedBanks(), before);
    };
    const struct {
        const char* meanwhile;
        std::function<void()> happens;
        const char* label;
    } kCases[] = {
        {"another of that name moves up", [&] { presets->reorder(presets->at(0), 4); }, "4 Clean"},
        {"the same, and a start",
         [&] {
             presets->reorder(presets->at(0), 4);
             restart();
         },
         "4 Clean"},
        {"the same, and a kill before the chain was written again",
         [&] {
             // restart() would write the state after the reordering. Here the file is older than
             // the move and still has to lead to slot 4.
             flow.saveStatus();
             presets->reorder(presets->at(0), 4);
             presets.emplace(flow);
             flow.restoreStatus();
             std::filesystem::remove(SoundFlowController::currentStateFileName());
         },
         "4 Clean"},
        {"to another bank", [&] { presets->move(at({0}), 2); }, "0 Clean"},
        {"a new name", [&] { presets->rename(presets->at(0), "Cleaner"); }, "0 Cleaner"},
        {"another name for the bank", [&] { presets->renameBank(1, "Tour"); }, "0 Clean"},
        {"deleted", [&] { presets->remove(at({0})); }, "-1 Clean"},
        {"replaced under the same name", [&] { save(0, "Clean"); }, "-1 Clean"},
        {"a backup is restored, and the banks come back", [&] { swapBanks([] {}); }, "0 Clean"},
        {"the same, with a start between", [&] { swapBanks([&] { restart(); }); }, "0 Clean"},
    };
    for (const auto& [meanwhile, happens, expected] : kCases) {
        SCOPED_TRACE(meanwhile);
        startAfresh();
        // Two presets share one name. When slot 0 goes to 4, the other moves into 0, so neither
        // name nor old number is enough to find the right one.
        for (const int slot : {0, 1}) presets->rename(presets->at(slot), "Clean");
        presets->play(0);
        model.Fxs().At(0)->SetParameter(5, 0.77f);
        presets->play(2);
        happens();
        PlayerNews::sharedInstance().takeBack();
        EXPECT_EQ(heard(), 77);
        EXPECT_EQ(label(), expected);
    }
}

TEST_F(SoundingPresetTest, onlyWhatThePlayerChangedCountsAsUnsaved) {
    const auto other =
        manager().openAsXmlDocAtPath(manager().filePathOfPresetNumber({"Bank 1", 4}));
    for (const bool isChanged : {false, true}) {
        for (const bool restarts : {false, true}) {
            SCOPED_TRACE(testing::Message() << isChanged << restarts);
            presets->play(9);
            model.Fxs().At(0)->SetParameter(5, 0.77f);
            ASSERT_TRUE(flow.loadPresetFromDocument(*other));  // as a preview from the cloud
            // A preview left as it came is not kept, so 77 goes on waiting; once changed to 0.66,
            // it takes the place of 77.
            if (isChanged) model.Fxs().At(0)->SetParameter(5, 0.66f);
            if (restarts) restart();
            presets->play(1);
            PlayerNews::sharedInstance().takeBack();
            EXPECT_EQ(heard(), isChanged ? 66 : 77);
        }
    }
}

TEST_F(SoundingPresetTest, aSoundWhosePresetIsGoneCountsAsUnsaved) {
    const struct {
        const char* what;
        std::function<void()> happens;
        int heard;
    } kCases[] = {
        {"deleted", [&] { presets->remove(at({4})); }, 4},
        {"the same, and a start",
         [&] {
             presets->remove(at({4}));
             restart();
         },
         4},
        {"replaced by an older backup",
         [&] {
             const auto bank = docPath() / "backup" / "Live.bank";
             // The backup holds slot 2 alone: 4 must be missing for its sound to count as unsaved,
             // and 2 must be there because each round ends by playing it.
             const auto preset = manager().filePathOfPresetNumber({"Bank 1", 2});
             std::filesystem::create_directories(bank);
             std::filesystem::copy(preset, bank / preset.filename());
             putBanks(bank.parent_path(), {"", "Live"});
         },
         4},
        {"two deleted, one after the other",
         [&] {
             presets->remove(at({4}));
             presets->play(5);
             presets->remove(at({5}));
         },
         5},
        {"deleted while the player's own work waits",
         [&] {
             // A real change outranks a sound that merely lost its preset: 77 comes back, not the
             // 5 deleted later.
             model.Fxs().At(0)->SetParameter(5, 0.77f);
             presets->play(5);
             presets->remove(at({5}));
         },
         77},
    };
    for (const auto& [what, happens, expected] : kCases) {
        SCOPED_TRACE(what);
        startAfresh();
        // Has to follow startAfresh(), whose fill() calls leave a sound in the chain.
        model.Clear();
        presets->play(4);
        happens();
        presets->play(2);
        EXPECT_EQ(heard(), 2);
        PlayerNews::sharedInstance().takeBack();
        EXPECT_EQ(heard(), expected);
    }
}

TEST_F(SoundingPresetTest, nameChainAndFocusComeBackTogetherWhenThePowerIsCut) {
    fill(6, "Bank 2");
    presets->play(9);
    flow.saveStatus();
    presets->play(2);  // cut before the chain was written
    presets->showTab(2);
    presets->play(6);
    // Not restart(), which would write the state first. The file still tells of slot 9, while bank
    // and focus have moved on to slot 6 of tab 2; all must return to 9 together.
    presets.emplace(flow);
    flow.restoreStatus();
    EXPECT_EQ(heard(), 9);
    EXPECT_EQ(label(), "9 Number 9");
    EXPECT_EQ(presets->sounding(), 9);
    EXPECT_EQ(presets->focused(), 9);
    std::filesystem::remove(SoundFlowController::currentStateFileName());
}

TEST_F(SoundingPresetTest, inOlderFilesTheFocusTellsWhereTheChainCameFrom) {
    presets->play(9);
    flow.saveStatus();
    const auto file = SoundFlowController::currentStateFileName();
    const auto kept = manager().openAsXmlDocAtPath(file);
    // Without these the state no longer names its origin, and slot 9 has to come from the focus
    // that play(9) left.
    for (const char* name : {"name", "bank", "slot"}) kept->root().removeAttribute(name);
    ASSERT_TRUE(manager().saveAsXmlDoc(*kept, file));
    presets.emplace(flow);
    flow.restoreStatus();
    EXPECT_EQ(label(), "9 Number 9");
    std::filesystem::remove(file);
}

TEST_F(SoundingPresetTest, theFootSwitchOfThePresetThatSoundsChangesNothing) {
    const QSignalSpy loads(&flow, &SoundFlowController::presetLoaded);
    presets->play(9);
    CFx& amp = *model.Fxs().At(0);
    amp.SetParameter(5, 0.77f);
    // A second mark beside the 0.77: a reload would also undo the switch.
    SoundFlowController::toggleFx(amp);
    const bool isOn = amp.active;
    // Slot 9 is on this page, so the second event reaches it by its place there, and the first by
    // its number.
    presets->showPage(2);
    changeTo(9);
    EventManager::sharedInstance().fireEventDescriptor("Preset.ChangeToPagePreset2", {});
    EXPECT_EQ(loads.count(), 1);
    EXPECT_EQ(heard(), 77);
    EXPECT_EQ(amp.active, isOn);
    presets->play(9);
    EXPECT_EQ(heard(), 9) << "a finger loads it again";
}

TEST_F(SoundingPresetTest, aProgramChangeBringsBackASlotThatAPreviewOrDownloadDisplaced) {
    const auto other =
        manager().openAsXmlDocAtPath(manager().filePathOfPresetNumber({"Bank 1", 4}));
    presets->play(9);
    ASSERT_TRUE(flow.loadPresetFromDocument(*other));
    EXPECT_EQ(label(), "-1 Number 4");
    EXPECT_EQ(presets->focused(), -1);
    EXPECT_EQ(presets->page(), 2);
    // The slot no longer sounds since the preview came, so the same program change now has to load
    // it.
    changeTo(9);
    EXPECT_EQ(heard(), 9);

    ASSERT_TRUE(manager().saveAsXmlDoc(*other, manager().filePathOfPresetNumber({"Bank 1", 9})));
    // Tells the controller that the file under the sounding slot is another one, so that
    // changeTo(9) loads it and does not pass it over as already playing.
    manager().postPresetChangeNotification({"Bank 1", 9});
    changeTo(9);
    EXPECT_EQ(heard(), 4);
}
