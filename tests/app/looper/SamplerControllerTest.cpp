#include "app/looper/SamplerController.h"

#include <gtest/gtest.h>

#include <QTest>

#include "app/ToolBench.h"
#include "app/clips/AudioClipExchange.h"
#include "app/desktop/Pasteboard.h"
#include "core/events/EventManager.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "engine/graph/BufferBank.h"
#include "media/library/MusicItem.h"
#include "media/wav.h"
#include "practice/looper/takeFiles.h"
#include "support/StandInPrograms.h"
#include "support/UsageLog.h"

namespace {

class LooperInTheApp : public UsageLogTest {
protected:
    void SetUp() override {
        switchOn();
        ASSERT_TRUE(main.start());
        looper.emplace(main.model<CSamplerModel>("sampler"), main.parts());
        files = looper->files();
        QObject::connect(files, &SamplerFiles::failed,
                         [this](const QString& why) { failure = why; });
        QObject::connect(files, &SamplerFiles::asked, [this](const QString& title) {
            question = title;
            if (saysYes) files->confirm();
        });
    }
    void TearDown() override {
        main.close();
        for (const auto& file : {takePath(), undoPath(), nextTakePath(), replacedTakePath()}) {
            removeTake(file);  // a start without a take brings back the replaced one
        }
        std::filesystem::remove_all(samplerDocPath());
    }
    void finishJob() {
        ASSERT_TRUE(QTest::qWaitFor([this] { return !files->isBusy(); }, 30000));
    }
    void act(const char* row) {
        files->act(row);
        finishJob();
    }
    /// One second at 48 kHz, whose channels average 0.3.
    void pasteFromAnotherProgram() {
        const auto file = cachePath() / "clip.wav";
        ASSERT_TRUE(writeWav(file, {48000, {std::vector(48000, 0.5f), std::vector(48000, 0.1f)}}));
        ASSERT_TRUE(Pasteboard::general().setItems({{"audio/x-wav", *readWhole(file, 1 << 20)}}));
        act("Import.AudioPaste");
    }
    static float sampleOfTake() {
        float sample = 0.0f;
        float* channel = &sample;
        const auto reader = SamplerFileReader::open(takePath());
        (*reader)->setPosition(5000);
        (*reader)->getSamples(&channel, 1);
        return sample;
    }

    ToolBench main;
    std::optional<SamplerController> looper;
    SamplerFiles* files = nullptr;
    QString failure, question;
    bool saysYes = true;
};

}  // namespace

TEST_F(LooperInTheApp, aCopyComesBackAtItsOwnLevel) {
    Pasteboard::general().clear();
    act("Import.AudioPaste");
    EXPECT_EQ(std::exchange(failure, {}), "There is nothing to paste. Copy a sound first.");
    pasteFromAnotherProgram();
    EXPECT_EQ(Take::of(takePath())->loopFrames, 44100);
    EXPECT_NEAR(sampleOfTake(), 0.3f, 1e-3f);

    main.volume.setOutputVolumeToValue(0.5f);
    ASSERT_LT(main.volume.volumeInDb(), -3.0f);
    AppPreference::setStringValue("Rock/Pop", kLoopName);
    act("Export.AudioCopy");
    act("Import.AudioPaste");
    EXPECT_NEAR(sampleOfTake(), 0.3f, 2e-3f);
    EXPECT_EQ(files->title(), "Rock-Pop");

    Pasteboard::general().clear();  // as after a restart
    std::filesystem::remove(takePath());
    files->browser()->setShown(true);
    files->browser()->select(files->browser()->list()->source().at(0).items.at(0).id);
    finishJob();
    EXPECT_NEAR(sampleOfTake(), 0.3f, 2e-3f);
    EXPECT_EQ(failure.toStdString(), "");
}

TEST_F(LooperInTheApp, asksBeforeALoopOrItsExportIsReplacedOrDeleted) {
    int questions = 0;
    FileManagerController& browser = *files->browser();
    QObject::connect(files, &SamplerFiles::asked, [&] { ++questions; });
    QObject::connect(&browser, &FileManagerController::removalWanted, [&] { ++questions; });
    pasteFromAnotherProgram();
    saysYes = false;
    AppPreference::setStringValue("Riff", kLoopName);
    act("Export.Save");
    act("Export.Save");
    EXPECT_EQ(questions, 1);
    act("Export.iTunes");
    EXPECT_TRUE(exists(tempHome.path / "Music/Voxari/Riff.m4a"));
    act("Export.iTunes");
    EXPECT_EQ(questions, 2);

    main.practice->metronome.setTempo(90.0f);  // or the same loop would come
    act("Import.AudioPaste");
    EXPECT_EQ(questions, 2);
    const auto unsaved = *readWhole(takePath(), 1 << 20);
    act("Import.AudioPaste");
    EXPECT_EQ(question, "Leave \"Untitled\" without saving?");
    browser.select("Riff");
    files->importSong(QVariant::fromValue(MusicItem::read(cachePath() / "clip.wav")));
    finishJob();
    EXPECT_EQ(questions, 5);
    EXPECT_EQ(*readWhole(takePath(), 1 << 20), unsaved);
    questions = 2;

    AppPreference::setStringValue("Take two", kLoopName);
    act("Export.iTunes");
    files->offerTitle();
    EXPECT_EQ(AppPreference::stringValueOf(kLoopName, ""), "Take two") << "to save it under";

    browser.setShown(true);
    for (int row = 0; row < browser.list()->rowCount(); ++row) browser.list()->remove(row);
    EXPECT_EQ(questions, 3);
    EXPECT_TRUE(exists(*fullPathOfDoc("Riff")));
    browser.remove("Riff");
    EXPECT_FALSE(exists(*fullPathOfDoc("Riff")));
}

TEST_F(LooperInTheApp, aRecordingHasNoNameAndUndoBringsTheOldOneBack) {
    pasteFromAnotherProgram();
    AppPreference::setStringValue("Riff", kLoopName);
    act("Export.Save");
    EXPECT_EQ(files->title(), "Riff");
    AppPreference::setIntValue(static_cast<int>(SamplerStartMode::Manual), "SamplerStartMode");
    AppPreference::announce("SamplerStartMode");
    AppPreference::removeValueOf("SamplerStartMode");
    looper->record();
    BufferBank in, out;
    for (int c = 0; c < 2; ++c) in[c].resize(256);
    for (int packet = 0; packet < 200; ++packet) {
        main.model<CSamplerModel>("sampler").Process(
            {.channels = 2, .inputs = in.data(), .outputs = out.data()});
    }
    looper->stop();
    ASSERT_TRUE(QTest::qWaitFor([&] { return looper->isIdle(); }, 30000));
    EXPECT_EQ(files->title(), "Untitled");
    looper->undo();
    ASSERT_TRUE(QTest::qWaitFor([&] { return looper->isIdle(); }, 30000));
    EXPECT_EQ(files->title(), "Riff");
    looper.emplace(main.model<CSamplerModel>("sampler"), main.parts());
    EXPECT_EQ(looper->files()->title(), "Riff") << "after a restart";
}

TEST_F(LooperInTheApp, footSwitchesWorkWithoutItsScreenAndClosingEndsTheRun) {
    pasteFromAnotherProgram();
    EventManager& events = EventManager::sharedInstance();
    events.fireEventDescriptor("Sampler.ToggleDub");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return events.valueForEvent("Sampler.ToggleDub").asBool(); }, 30000));
    events.fireEventDescriptor("Sampler.TogglePlay");
    EXPECT_TRUE(QTest::qWaitFor([&] { return looper->isIdle(); }, 30000));
    events.fireEventDescriptor("Sampler.ToggleRecord");
    EXPECT_TRUE(main.practice->metronome.isActive());
    main.close();
    EXPECT_TRUE(looper->isIdle());
    EXPECT_FALSE(main.practice->metronome.isActive());
}

TEST_F(LooperInTheApp, theBrowserNumbersMarksAndFollowsItsFolder) {
    pasteFromAnotherProgram();
    act("Export.AudioCopy");
    ASSERT_TRUE(saveTake("b"));
    FileManagerController& browser = *files->browser();
    ListModel& list = *browser.list();
    browser.select("b");
    finishJob();
    browser.setShown(true);
    EXPECT_EQ(browser.markedRow(), 3);  // below two headers and the clip
    ASSERT_TRUE(saveTake("a"));
    std::filesystem::last_write_time(samplerDocPath(), {});  // however coarse the disk's clock is
    ASSERT_TRUE(QTest::qWaitFor([&] { return browser.markedRow() == 4; }, 30000));
    EXPECT_EQ(list.source().at(1).items.at(1).text, "2. b");
    EXPECT_EQ(list.source().at(1).items.at(1).detail, "0:01");

    QObject::connect(&browser, &FileManagerController::failed,
                     [this](const QString& why) { failure = why; });
    list.remove(1);
    EXPECT_EQ(failure, "This sound is on the clipboard, so it can't be deleted here.");
}

TEST_F(LooperInTheApp, theMailProgramGetsTitleAndFile) {
    const StandInPrograms programs;
    programs.add("xdg-mime", "echo mailer.desktop");
    programs.add("xdg-email", R"(test -s "$5" && echo "$3|${5##*/}" > part && mv part got)");
    pasteFromAnotherProgram();
    AppPreference::setStringValue("My $riff", kLoopName);
    act("Export.Email");
    ASSERT_TRUE(QTest::qWaitFor([&] { return exists(programs.folder / "got"); }, 30000));
    EXPECT_EQ(*readWhole(programs.folder / "got", 100), "My $riff|Song.m4a\n");
    programs.add("xdg-mime", "true");
    act("Export.Email");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !failure.isEmpty(); }, 30000));
    EXPECT_EQ(failure, "To send mail, set up a mail program on this computer first.");
}

TEST_F(LooperInTheApp, usageEventsTellWhatAPressHasDone) {
    looper->play();     // there is no take
    looper->overdub();  // so this records
    looper->play();
    ASSERT_TRUE(QTest::qWaitFor([&] { return looper->isIdle(); }, 30000));
    pasteFromAnotherProgram();
    looper->play();
    ASSERT_TRUE(QTest::qWaitFor([&] { return looper->isPlaying(); }, 30000));
    looper->record();  // does nothing while it plays
    looper->overdub();
    std::string told;
    for (const std::string& event : events()) {
        if (event.starts_with("Sampler_")) told += event.substr(8) + ' ';
    }
    EXPECT_EQ(told, "Record Stop ClickLoad Play Dub ");
}
