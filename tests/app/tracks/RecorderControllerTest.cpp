/*
 * Tests the eight-track recorder through its file jobs: import, copy and paste, save, open, clear
 * and export. A job is started by a call on RecorderFiles and answers later through signals; the
 * fixture keeps the last text in said, and heard() waits for the end of the job and takes it. Many
 * tests then read samples or remove files behind the recorder's back, in the working project or in
 * a saved one. Opening the controller again stands for a new start of the program, after which
 * PlayerNews tells what is missing.
 */
#include "app/tracks/RecorderController.h"

#include <gtest/gtest.h>

#include <QTest>

#include "app/ToolBench.h"
#include "app/clips/AudioClipExchange.h"
#include "app/desktop/Pasteboard.h"
#include "core/AppPreference.h"
#include "core/events/PlayerNews.h"
#include "core/files/folders.h"
#include "media/library/MusicItem.h"
#include "media/wav.h"
#include "support/SmallDisk.h"
#include "support/StandInPrograms.h"
#include "support/UsageLog.h"

namespace {

class TracksInTheApp : public UsageLogTest {
protected:
    void SetUp() override {
        // Comes before the start so that the events of the recorder get logged.
        switchOn();
        ASSERT_TRUE(main.start());
        open();
    }
    void open() {
        // Replaces any controller from before, so files has to be fetched and connected anew;
        // after tracks.reset() it must not be used until open() has run.
        tracks.emplace(main.model<RecorderModel>("recorder"), main.parts());
        files = tracks->files();
        const auto hear = [this](const QString& text) { said = text; };
        QObject::connect(files, &RecorderFiles::asked, hear);
        QObject::connect(files, &RecorderFiles::noted, hear);
        QObject::connect(files, &RecorderFiles::nameWanted, hear);
        QObject::connect(files, &RecorderFiles::told,
                         [=](const auto& title, const auto& text) { hear(title + '|' + text); });
    }
    void TearDown() override {
        main.close();
        std::filesystem::remove_all(workingProjectPath());
        std::filesystem::remove_all(recorderPath());
    }
    /// What the player was last told or asked, once the job has ended.
    std::string heard() {
        EXPECT_TRUE(QTest::qWaitFor([this] { return !files->isBusy(); }, 30000));
        // Taking the text empties it, so a job that says nothing gives "" and not the answer of
        // the one before.
        return std::exchange(said, {}).toStdString();
    }
    std::string act(const char* row) {
        files->act(row);
        return heard();
    }
    std::string answer(bool isYes) {
        files->answer(isYes);
        return heard();
    }
    std::string saveAs(const char* name) {
        files->saveAs(name);
        return heard();
    }
    /// Two seconds at 48 kHz.
    std::string importSong(int track) {
        const auto file = cachePath() / "Backing.wav";
        // The two sides differ, so a swapped or mixed channel shows. 96100 frames are just over
        // two seconds, which the project list gives as 0:02.
        EXPECT_TRUE(writeWav(file, {48000, {std::vector(96100, 0.5f), std::vector(96100, 0.1f)}}));
        files->importSong(track, QVariant::fromValue(MusicItem::read(file)));
        return heard();
    }
    static float sampleOf(int track, int channel) {
        std::array<float, 1> sample;
        // Reads one sample at frame 5000 straight from the file of the working project, without
        // volume, fader or pan.
        SampleFile(filePathOfTrack(workingProjectPath(), track, channel), SampleFile::Mode::Read)
            .read(byteOfFrame(5000), sample);
        return sample[0];
    }

    // Declared before tracks because the controller works on its model; so it is also destroyed
    // after it.
    ToolBench main;
    std::optional<RecorderController> tracks;
    RecorderFiles* files = nullptr;
    QString said;
};

}  // namespace

TEST_F(TracksInTheApp, aCopyComesBackAtItsOwnLevel) {
    Pasteboard::general().clear();
    files->copyTrack(0);
    EXPECT_EQ(heard(), "Failed|Empty Track. Abort Copy!");
    files->pasteTrack(1);
    EXPECT_EQ(heard(), "Failed|There is nothing to paste. Copy a sound first.");

    EXPECT_EQ(importSong(0), "Done");
    // Neither this volume nor the pan may show in the pasted track: its sides must still be 0.5
    // and 0.1.
    main.volume.setOutputVolumeToValue(0.5f);
    tracks->strip(0).setPan(0.75);
    files->copyTrack(0);
    EXPECT_EQ(heard(), "Done");
    files->pasteTrack(1);
    EXPECT_EQ(heard(), "Done");
    EXPECT_NEAR(sampleOf(1, 0), 0.5f, 2e-3f);  // a track is copied without its pan
    EXPECT_NEAR(sampleOf(1, 1), 0.1f, 2e-3f);
    EXPECT_EQ(tracks->strip(0).title(), "Backing");
    EXPECT_EQ(tracks->strip(1).title(), "Track2");

    // Unlike copyTrack, this copies the mix of all tracks, with their pans.
    EXPECT_EQ(act("AudioCopy"), "Done");
    const int index = AudioClipExchange::currentPasteIndex();
    EXPECT_EQ(AudioClipExchange::pasteInfoForIndex(index)["copyname"], "8-Track");
    files->pasteTrack(1);
    EXPECT_EQ(heard(), "Replace \"Track2\"?");
    EXPECT_EQ(answer(true), "Done");
    // Track 0 gives 0.25 on the left, since its pan to the right halves that side, and track 1
    // gives 0.5. The output volume of 0.5 plays no part.
    EXPECT_NEAR(sampleOf(1, 0), 0.75f, 2e-3f);

    main.volume.setOutputVolumeToValue(1.0f);
    tracks->strip(1).toggleMute();
    tracks->strip(0).setPan(0.5);
    // The full fader adds 10 dB, a factor of 3.16, so 0.5 would become 1.58. The mix is lowered to
    // a peak of 0.966, and the right side, a fifth of the left, to 0.193.
    tracks->strip(0).setFader(1.0);
    EXPECT_EQ(act("AudioCopy"), "Done");
    files->pasteTrack(2);
    EXPECT_EQ(heard(), "Done");
    EXPECT_NEAR(sampleOf(2, 0), 0.966f, 2e-3f);
    EXPECT_NEAR(sampleOf(2, 1), 0.193f, 2e-3f) << "what is too loud is turned down, not cut off";

    // Puts a peak far above full scale directly into the file.
    SampleFile(filePathOfTrack(workingProjectPath(), 0, 0), SampleFile::Mode::Update)
        .write(byteOfFrame(5000), std::array{3.0f});
    files->copyTrack(0);
    EXPECT_EQ(heard(), "Done");
    files->pasteTrack(3);
    EXPECT_EQ(heard(), "Done");
    EXPECT_NEAR(sampleOf(3, 0), 3.0f, 2e-3f) << "but a track keeps its peaks";
}

TEST_F(TracksInTheApp, itAsksBeforeSoundIsLost) {
    const std::string leave = "Leave \"Demo\" without saving?";
    importSong(0);
    EXPECT_EQ(act("Save"), "Untitled");
    // As a folder name this would lead out of the place where projects are kept.
    EXPECT_TRUE(saveAs("..").starts_with("Failed"));
    EXPECT_EQ(saveAs("Demo"), "Done");
    EXPECT_EQ(files->projects()->subtitleForName("Demo"), "0:02");
    EXPECT_EQ(saveAs("Demo"), "Project already exists.");
    EXPECT_EQ(answer(false), "Cancelled");

    tracks->play();
    ASSERT_TRUE(tracks->isRunning());
    files->projects()->select("Demo");
    EXPECT_EQ(heard(), "Done");  // all was saved, and the tracks stop by themselves
    // A moved fader alone makes the project unsaved, just as new sound does.
    tracks->strip(3).setFader(0.5);
    EXPECT_EQ(act("New"), leave);
    // No is the answer that stays in the project, so the change is still there to be saved.
    answer(false);
    EXPECT_EQ(act("Save"), "Done");
    EXPECT_EQ(importSong(0), "Replace \"Backing\"?");
    answer(true);
    EXPECT_EQ(act("New"), leave);
    answer(false);
    files->projects()->select("Demo");
    EXPECT_EQ(heard(), leave);
    files->clearTrack(0);
    EXPECT_EQ(heard(), "Clear \"Backing\"?");
    answer(false);
    EXPECT_TRUE(tracks->strip(0).hasSound());

    EXPECT_EQ(act("Save"), "Done");
    // The many digits matter: once saved, this tempo must count as unchanged, or the New that
    // expects no question below would ask again.
    main.practice->metronome.setTempo(97.123456f);
    EXPECT_EQ(act("New"), leave);
    answer(false);
    EXPECT_EQ(act("Save"), "Done");
    main.practice->metronome.setBeatsPerMeasure(3);
    EXPECT_EQ(act("New"), leave);
    answer(false);
    EXPECT_EQ(act("Save"), "Done");
    EXPECT_EQ(act("New"), "");
    main.practice->metronome.setTempo(80.0f);
    EXPECT_EQ(act("New"), "");  // a new project knows no tempo
    EXPECT_FALSE(tracks->strip(0).hasSound());
    EXPECT_EQ(tracks->strip(0).title(), "Track1");
}

TEST_F(TracksInTheApp, aProjectIsOpenedWithWhatItHasAndSaysWhatIsMissing) {
    PlayerNews& news = PlayerNews::sharedInstance();
    while (!news.line().empty()) news.next();
    // Track 2 stays empty, so files missing from it are no loss.
    for (const int track : {0, 1, 3}) importSong(track);
    EXPECT_EQ(saveAs("Demo"), "Done");
    // Leaves the open project, damages the saved "Demo", opens it and returns the news. The damage
    // is not undone, so it adds up from call to call and the order of the calls below matters.
    const auto openWithout = [&](std::initializer_list<std::filesystem::path> files,
                                 std::optional<int> bytesLeft = {}) {
        // New asks only when something is unsaved; then yes lets the project go.
        if (!act("New").empty()) answer(true);
        EXPECT_EQ(news.line(), "") << "that was about the project before";
        for (const auto& name : files) {
            const auto file = recorderPath() / "Demo" / name;
            // With bytesLeft the file is cut short, otherwise removed. The cast to void gives both
            // branches the same type.
            bytesLeft ? resize_file(file, *bytesLeft) : void(remove(file));
        }
        // The parameter hides the member of the same name, hence this.
        this->files->projects()->select("Demo");
        EXPECT_EQ(heard(), "Done");
        return news.line();
    };
    const std::string lost = "The tracks' names and levels are lost, and the speed may be wrong.";
    EXPECT_EQ(openWithout({}), "");
    EXPECT_EQ(openWithout({filePathOfTrack({}, 2, 0)}), "") << "it never had sound";
    EXPECT_EQ(openWithout({filePathOfTrack({}, 2, 1)}), "");
    // Sound that breaks off counts as missing just like an empty file.
    for (const int bytesLeft : {4000, 0}) {
        EXPECT_EQ(openWithout({filePathOfTrack({}, 3, 0), filePathOfTrack({}, 3, 1)}, bytesLeft),
                  "Sound is missing from \"Backing\".");
    }
    // One lost side is enough for track 0 to count. Together with track 3 that makes two, and then
    // the number is told instead of a name.
    EXPECT_EQ(openWithout({filePathOfTrack({}, 0, 1)}), "Sound is missing from 2 tracks.");
    // Which sound is missing is still found without the file of names and levels.
    EXPECT_EQ(openWithout({kParamsFile}), "Sound is missing from 2 tracks. " + lost);
    EXPECT_EQ(files->projects()->subtitleForName("Demo"), "0:02");
    EXPECT_TRUE(tracks->strip(1).hasSound());
    create_directories(recorderPath() / "Something else");
    EXPECT_FALSE(isSavedProject("Something else"));

    remove(filePathOfTrack(workingProjectPath(), 1, 0));
    tracks.reset();
    remove(workingProjectPath() / kParamsFile);
    // The loss of names and levels is told at the first start only, the missing sound at both.
    for (const std::string& also : {" " + lost, std::string()}) {  // it stays missing
        while (!news.line().empty()) news.next();
        const RecorderProject atStart(main.model<RecorderModel>("recorder"));
        EXPECT_EQ(news.line(), "Sound is missing from 2 tracks." + also);
    }
}

TEST_F(TracksInTheApp, atTheStartLostSoundComesBackFromTheSavedProject) {
    PlayerNews& news = PlayerNews::sharedInstance();
    importSong(0);
    EXPECT_EQ(saveAs("Demo"), "Done");
    // The controller is closed before files vanish, so that its next opening meets the damage as a
    // start would.
    tracks.reset();
    const std::filesystem::path folder = workingProjectPath();
    const auto newsOfStart = [&] {
        while (!news.line().empty()) news.next();
        open();
        // Waits until the job that brings sound back has ended; its own text is dropped, as the
        // news is what counts here.
        heard();
        return news.line();
    };
    for (int c = 0; c < kTrackChannels; ++c) remove(filePathOfTrack(folder, 0, c));
    // This part runs only where a small disk can be had.
    if (const SmallDisk disk; disk) {
        ASSERT_TRUE(copyFile(folder / kParamsFile, disk.path / kParamsFile));
        const auto kept = folder.string() + ".kept";
        rename(folder, kept);
        // The working project now lies on the small disk with nothing but its parameters, so the
        // sound in "Demo" is found but doesn't fit.
        create_directory_symlink(disk.path, folder);
        EXPECT_EQ(newsOfStart(),
                  "Sound is missing from \"Backing\". It can't be brought back: No space left on "
                  "device.");
        tracks.reset();
        // Removes the link alone, not what it points to; then the real folder can take its old
        // name back.
        remove(folder);
        rename(std::filesystem::path(kept), folder);
    }
    EXPECT_EQ(newsOfStart(),
              "Sound was missing from \"Backing\". It is back as it was last saved.");
    EXPECT_TRUE(tracks->strip(0).hasSound());
    EXPECT_NEAR(sampleOf(0, 0), 0.5f, 2e-3f);

    tracks.reset();
    for (int c = 0; c < kTrackChannels; ++c) remove(filePathOfTrack(folder, 0, c));
    // Now the left side is gone from both places, and just the right one can be brought back.
    remove(filePathOfTrack(*projectPath("Demo"), 0, 0));
    EXPECT_EQ(newsOfStart(), "Sound is missing from \"Backing\".");
    EXPECT_TRUE(tracks->strip(0).lacksSound());
    EXPECT_NEAR(sampleOf(0, 1), 0.1f, 2e-3f) << "the side that was left";
    act("Save");
    // Saving a track that lacks a side must not shorten what is left: the import had 96100 frames.
    EXPECT_GT(framesOfTrack(*projectPath("Demo"), 0), 80000);

    importSong(0);
    answer(true);
    act("Save");
    tracks.reset();
    for (int c = 0; c < kTrackChannels; ++c) {
        remove(filePathOfTrack(folder, 0, c));
        // "Demo" still has both files, but only their beginnings.
        resize_file(filePathOfTrack(*projectPath("Demo"), 0, c), 4000);
    }
    EXPECT_EQ(newsOfStart(), "Sound is missing from \"Backing\".") << "only its start is back";
    for (int c = 0; c < kTrackChannels; ++c) remove(filePathOfTrack(folder, 0, c));
    files->clearTrack(0);
    EXPECT_EQ(heard(), "Clear \"Backing\"?") << "Save would replace what is left";
    answer(false);
}

TEST_F(TracksInTheApp, aTrackThatLacksSoundShowsItAndTheWordOfItEndsWhenThePlayerHasDealtWithIt) {
    PlayerNews& news = PlayerNews::sharedInstance();
    // Unlike the helper of the test before, this one closes the controller itself and doesn't wait
    // for a job.
    const auto newsOfStart = [&] {
        tracks.reset();
        while (!news.line().empty()) news.next();
        open();
        return news.line();
    };
    const struct {
        const char* name;
        std::function<void()> deal;
        // What the track is expected to show afterwards: clearing or importing ends the lack,
        // while saving only accepts it.
        bool lacksSound;
    } kCases[] = {
        {"Clear", [this] { files->clearTrack(0); }, false},
        {"Import", [this] { importSong(0); }, false},
        {"Save", [this] { saveAs("Without it"); }, true},
    };
    for (const auto& [name, deal, lacksSound] : kCases) {
        SCOPED_TRACE(name);
        importSong(0);
        tracks.reset();
        // Nothing with this sound has been saved, so there is no project it could come back from.
        for (int c = 0; c < kTrackChannels; ++c) {
            remove(filePathOfTrack(workingProjectPath(), 0, c));
        }
        // Until the player does something about it, each start tells it again.
        for (int start = 0; start < 2; ++start) {
            EXPECT_EQ(newsOfStart(), "Sound is missing from \"Backing\".");
            EXPECT_TRUE(tracks->strip(0).lacksSound());
            EXPECT_FALSE(tracks->strip(1).lacksSound()) << "it is empty";
        }
        deal();
        heard();
        // After Clear and Import the word is gone right away. After Save it stands until the next
        // start, which is silent although the track is still marked.
        EXPECT_EQ(news.line().empty(), !lacksSound) << "at once";
        EXPECT_EQ(newsOfStart(), "");
        EXPECT_EQ(tracks->strip(0).lacksSound(), lacksSound);
        // Leaves an empty project for the next case.
        if (!act("New").empty()) answer(true);
    }
}

TEST_F(TracksInTheApp, theMixIsExportedAndMailedUnderTheProjectsName) {
    const StandInPrograms programs;
    programs.add("xdg-mime", "echo mail.desktop");
    // The arguments are written under another name and then moved, so the file the test waits for
    // is complete as soon as it exists.
    programs.add("xdg-email", "echo \"$@\" > part; mv part arguments");
    importSong(0);
    EXPECT_EQ(act("Export.Email"), "Please save before export|");
    saveAs("Demo");
    EXPECT_EQ(act("Export.DocumentFolder"), "Done|Music/Voxari/Demo.m4a");
    const auto exported = file_size(tempHome.path / "Music/Voxari/Demo.m4a");
    EXPECT_EQ(act("Export.DocumentFolder"), "Replace \"Demo.m4a\"?");
    EXPECT_EQ(answer(true), "Done|Music/Voxari/Demo.m4a");
    // With its only sound muted the mix is empty; that export must fail before it touches the file
    // from earlier.
    tracks->strip(0).toggleMute();
    EXPECT_EQ(act("Export.DocumentFolder"), "Failed|Empty Track. Abort Copy!");
    EXPECT_EQ(file_size(tempHome.path / "Music/Voxari/Demo.m4a"), exported);
    tracks->strip(0).toggleMute();
    std::set<std::string> attachments;  // a mail program may read the first one late
    for (int mail = 0; mail < 2; ++mail) {
        act("Export.Email");
        ASSERT_TRUE(QTest::qWaitFor([&] { return exists(programs.folder / "arguments"); }, 30000));
        const std::string arguments = *readWhole(programs.folder / "arguments", 1000);
        EXPECT_NE(arguments.find("--subject Demo"), arguments.npos);
        // 9 is the length of "--attach ", so the path begins right behind it and runs to the end
        // of the line.
        const auto start = arguments.find("--attach ") + 9;
        attachments.insert(arguments.substr(start, arguments.find('\n') - start));
        std::filesystem::remove(programs.folder / "arguments");
    }
    // Two different paths with the same file name: each mail gets its own folder, and the second
    // can't overwrite the first.
    EXPECT_EQ(attachments.size(), 2u);
    for (const std::filesystem::path file : attachments) {
        EXPECT_EQ(file.filename(), "Song.m4a");
        EXPECT_EQ(file_size(file), exported);
    }
    saveAs("Who? Take 2: \"Loud\"");
    // The question mark, the colon and both quotes each become a hyphen in the file name; the
    // spaces stay.
    EXPECT_EQ(act("Export.DocumentFolder"), "Done|Music/Voxari/Who- Take 2- -Loud-.m4a");
}

TEST_F(TracksInTheApp, faderAndPanSayTheirValues) {
    TrackStrip& strip = tracks->strip(3);
    // Pan counts 50 to each side of the middle: 0.75 is (0.75 - 0.5) * 100 = 25 to the right.
    const std::tuple<double, const char*, const char*> kCases[] = {{1.0, "10.00 dB", "50 R"},
                                                                   {0.0, "-99.99 dB", "50 L"},
                                                                   {0.5, "-15.00 dB", "0"},
                                                                   {0.75, "-1.11 dB", "25 R"}};
    for (const auto& [position, faderText, panText] : kCases) {
        strip.setFader(position);
        strip.setPan(position);
        EXPECT_EQ(strip.faderText().toStdString(), faderText);
        EXPECT_EQ(strip.panText().toStdString(), panText);
        // The position must come back from the stored level almost unchanged, also at the silent
        // end.
        EXPECT_NEAR(strip.fader(), position, 1e-4);
    }
    // A hair below unity the level is slightly negative, yet the text must not read "-0.00 dB".
    strip.setFader(strip.unityPosition() - 1e-6);
    EXPECT_EQ(strip.faderText(), "0.00 dB");
}

TEST_F(TracksInTheApp, forwardOutOfARecordingCountsAsPlaying) {
    tracks->forward();
    tracks->toggleArm(2);
    tracks->record();
    tracks->forward();
    tracks->forward();
    auto logged = events();
    // Drops what the start and the screens have logged.
    std::erase_if(logged, [](const std::string& name) { return !name.starts_with("Recorder_"); });
    // Of three calls to forward just one is logged as playing, the one that ends the recording.
    EXPECT_EQ(logged, (std::vector<std::string>{"Recorder_Record", "Recorder_Play"}));
}
