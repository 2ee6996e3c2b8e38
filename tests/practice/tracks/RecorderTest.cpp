/*
 * Checks the multitrack recorder: a Python script judges what the trackrun tool does, and the
 * Recorder fixture drives project, transport and model directly. process() stands for the audio
 * output, while the model's reader and writer threads move sound between its rings and the track
 * files. Jobs such as saving or opening have two steps, work() and then finish(), which run()
 * takes in order and some tests take apart. Many tests remove, shorten or lock track files, then
 * ask whether a project still knows what it lacks and refuses to overwrite a saved take.
 */
#include <gtest/gtest.h>
#include <sys/fsuid.h>

#include <numeric>
#include <random>

#include "buildPaths.h"
#include "core/files/folders.h"
#include "engine/graph/BufferBank.h"
#include "measure/HeapWatch.h"
#include "measure/bestTime.h"
#include "measure/plainBiquad.h"
#include "practice/stallDisk.h"
#include "practice/tracks/RecorderTransport.h"
#include "practice/tracks/lostSound.h"
#include "practice/tracks/projectJobs.h"
#include "support/TempHome.h"
#include "support/shell.h"

namespace {

using enum RecorderState;
using std::filesystem::perms;

class Trackrun : public testing::TestWithParam<const char*> {};

class Recorder : public testing::Test {
protected:
    Recorder() {
        model.PushFormat(format, kAllChanged);
        run(newProjectJob(project));
        setBlock(256);
    }
    void setBlock(int frames, float level = 0.25f) {
        for (int c = 0; c < 2; ++c) std::fill_n(in[c].resize(frames), frames, level);
    }
    void run(const ProjectJob& job) {
        // A job whose work() fails is never finished. The ASSERT leaves only this function, so the
        // test itself goes on.
        ASSERT_TRUE(job.work({}));
        job.finish();
        model.waitForDisk();
    }
    /// Each sample of the left channel is its position, and the right channel is silent.
    void putRamp(int track, int frames) {
        std::vector<float> ramp(frames);
        std::iota(ramp.begin(), ramp.end(), 0.0f);
        SampleFile(filePathOfTrack(project.folder(), track, 0), SampleFile::Mode::Create)
            .write(0, ramp);
        // The project has to look at its folder again to find the new file, and the wait lets the
        // model read its start.
        project.reload(project.params());
        model.waitForDisk();
    }
    void process() { model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()}); }
    void render(int blocks) {
        const HeapWatch heap;
        while (blocks-- > 0) process();
        heapUses += heap.uses();
    }
    void record(int track) {
        // This is a toggle: it arms the track only if the track wasn't armed before, so the last
        // take has to be over.
        transport.toggleArm(track);
        transport.record();
    }
    void take(int track, int blocks, float level) {
        // The level stays for whatever is rendered later.
        setBlock(256, level);
        record(track);
        render(blocks);
        transport.finish();
    }
    /// Root may read everything, a player may not.
    void asPlayer(const std::function<void()>& act) {
        for (const auto& folder : {tempHome.path, libPath(), recorderPath(), project.folder()}) {
            // Whoever acts below must be able to create and delete files in folders that belong to
            // root.
            permissions(folder, perms::all);
        }
        // It holds for the calling thread alone, so the disk threads keep their rights. The call
        // returns the previous id, which is put back below.
        const int user = setfsuid(65534);
        act();
        setfsuid(static_cast<uid_t>(user));
    }

    // A member, so that a test can change one field and push the rest as it was.
    SystemParam format{.sampleRate = 44100, .channels = 2};
    BufferBank in, out;
    CMetronomeImpl metronome;
    RecorderModel model;
    RecorderProject project{model};
    RecorderTransport transport{project, metronome};
    std::vector<std::string> failures;
    Registration told =
        transport.failed.add([this](const auto& text) { failures.push_back(text); });
    int heapUses = 0;
};

}  // namespace

TEST_P(Trackrun, agreesWithNumpy) {
    // The script's exit status decides, and what it printed becomes the message of a failure.
    const auto [status, printed] =
        runShell("OMP_NUM_THREADS=1 /usr/bin/python3 " + quoted(VOXARI_SOURCE_DIR) +
                 "/tests/practice/tracks/trackrunChecks.py " + quoted(VOXARI_BIN_DIR) +
                 "/trackrun " + GetParam());
    EXPECT_EQ(status, 0) << printed;
}
INSTANTIATE_TEST_SUITE_P(Checks, Trackrun,
                         testing::Values("takes", "mixer", "no_clicks", "count_in", "click",
                                         "projects", "strange_files", "lost_sound", "half_a_track",
                                         "full_disk", "rates"),
                         [](const auto& check) { return check.param; });

TEST_F(Recorder, aResetEmptiesTheTracksAndKeepsTheMixer) {
    putRamp(0, 1000);
    // Track 7 has sound as well as a title and a mute, so it shows both what a reset takes and
    // what it leaves.
    putRamp(7, 1000);
    project.setTitle(7, "Bass");
    project.toggleMute(7);
    run(resetRecorderJob(project));
    EXPECT_FALSE(project.hasSound());
    EXPECT_EQ(project.params().titles[7], "Bass");
    EXPECT_TRUE(project.channel(7).Mdown);
}

TEST_F(Recorder, aFaderThatMovesWhileAJobRunsStaysThere) {
    // Moves the fader once before work() and once between work() and finish(). A result of 1 means
    // that finish() has left the second move alone.
    const auto faderAfter = [this](const ProjectJob& job) {
        project.setFader(2, 0.5f);
        EXPECT_TRUE(job.work({}));
        project.setFader(2, 0.25f);
        const float moved = project.channel(2).volumechannel;
        job.finish();
        return project.channel(2).volumechannel / moved;
    };
    EXPECT_EQ(faderAfter(saveProjectJob(project, "Faders")), 1.0f);
    EXPECT_EQ(faderAfter(clearTrackJob(project, 2)), 1.0f);
    // The file was saved with the fader at 0.5, before it moved to 0.25.
    EXPECT_TRUE(project.hasUnsavedWork());
    // Opening is the exception: finish() brings in the fader of the opened project, so the move is
    // lost.
    EXPECT_NE(faderAfter(openProjectJob(project, "Faders")), 1.0f);  // the one that was saved
}

TEST_F(Recorder, aLateTrackIsSilentAndStaysInTime) {
    putRamp(0, 200000);
    {
        const auto stall = stallDisk(model.reader);
        transport.back();
        transport.play();
        render(10);
        EXPECT_EQ(model.position(), 0);  // it waits for full rings
    }
    model.waitForDisk();
    {
        const auto stall = stallDisk(model.reader);
        render(224);
        // The ramp's value is its position, so the output tells the time: block 223 starts at
        // frame 57088, plus 0.25 of guitar. 224 blocks are 57344 frames, or 1.3 s.
        EXPECT_EQ(out[0].span()[0], 223 * 256 + 0.25f);  // 1.3 s were ready
        render(176);
        // The rings are empty by now, so only the guitar is left.
        EXPECT_EQ(out[0].span()[0], 0.25f);
    }
    model.waitForDisk();
    render(2);
    // 224 + 176 + 2 = 402 blocks have passed, and the last one starts where the timeline is, not
    // where the track fell silent.
    EXPECT_EQ(out[0].span()[0], 401 * 256 + 0.25f);
    EXPECT_EQ(heapUses, 0);
}

TEST_F(Recorder, aDiskThatIsTenSecondsLateEndsTheTakeAndKeepsIt) {
    record(2);
    {
        const auto stall = stallDisk(model.writer);
        // 1800 blocks are 460800 frames, or 10.4 s, which is more than the ten seconds that can
        // wait for the disk.
        render(1800);
        transport.poll();
    }
    transport.finish();
    EXPECT_EQ(transport.state(), Standing);
    EXPECT_EQ(failures.size(), 1u);
    // The whole blocks within ten seconds: 1722 * 256 = 440832 frames.
    EXPECT_EQ(framesOfTrack(project.folder(), 2), 441000 / 256 * 256);
    EXPECT_EQ(heapUses, 0);
}

TEST_F(Recorder, aFolderThatWasDeletedComesBackWithTheNextTake) {
    ASSERT_TRUE(project.flush());  // or its settings may come while the folder goes
    std::filesystem::remove_all(project.folder());
    record(2);
    render(10);
    transport.finish();
    EXPECT_EQ(failures, std::vector<std::string>());
    EXPECT_EQ(framesOfTrack(project.folder(), 2), 2560);
}

TEST_F(Recorder, onlyANewTakeEndsTheLossOfATrack) {
    record(0);
    render(20);
    transport.finish();
    for (int c = 0; c < 2; ++c) remove(filePathOfTrack(project.folder(), 0, c));
    // Only a reload makes the project compare its settings with the files that are left.
    project.reload(project.params());
    EXPECT_TRUE(project.lacksSound(0));
    transport.mode4Beats = true;
    record(0);
    // Ten blocks last 58 ms, so the take ends long before four beats have been counted and holds
    // no sound.
    render(10);
    transport.finish();
    EXPECT_TRUE(project.lacksSound(0)) << "it was only counted in";
    transport.mode4Beats = false;
    record(0);
    render(10);
    transport.finish();
    EXPECT_FALSE(project.lacksSound(0));
    // The length is that of the new take, ten blocks, and no longer the 5120 frames that were
    // lost.
    EXPECT_EQ(RecorderParams::read(project.folder(), {})->lengths[0], 2560);
}

TEST_F(Recorder, aNewTakeIsWholeUnderAnotherNameAndTheLostOneStaysSaved) {
    // The saved take has 20 blocks. The new one is shorter or longer, and the saved files can be
    // read or not, so neither length nor rights may decide.
    const std::pair<perms, int> kCases[] = {{perms::all, 10}, {perms::none, 10}, {perms::none, 30}};
    for (const auto& [rights, blocks] : kCases) {
        SCOPED_TRACE(testing::Message() << int(rights) << ", " << blocks << " blocks");
        run(newProjectJob(project));
        take(0, 20, 0.25f);
        run(saveProjectJob(project, "Long"));
        for (int c = 0; c < 2; ++c) {
            permissions(filePathOfTrack(*projectPath("Long"), 0, c), rights);
            remove(filePathOfTrack(project.folder(), 0, c));
        }
        const auto save = [&](const char* name) {
            bool isDone = false;
            // Only work() runs here, since the refusal has to come before anything is finished.
            asPlayer([&] { isDone = bool(saveProjectJob(project, name).work({})); });
            return isDone;
        };
        take(0, blocks, 0.5f);
        // Unlike in a project that was never saved, a new take doesn't end the loss here: under
        // this name it would replace the saved 20 blocks.
        EXPECT_TRUE(project.lacksSound(0));
        EXPECT_FALSE(save("Long"));
        run(clearTrackJob(project, 0));
        EXPECT_TRUE(project.lacksSound(0)) << "only the new take was given up";
        EXPECT_FALSE(save("Long"));
        take(0, blocks, 0.5f);
        asPlayer([&] { run(saveProjectJob(project, "Short")); });
        EXPECT_FALSE(project.lacksSound(0));
        // Neither the refused saves nor the one under another name have touched the saved take.
        EXPECT_EQ(framesOfTrack(*projectPath("Long"), 0), 20 * 256);
    }
}

TEST_F(Recorder, whatIsLeftOfANewTakeIsNotMixedWithTheOldOne) {
    take(0, 20, 0.25f);
    run(saveProjectJob(project, "Demo"));
    // As long as the saved take but at another level, so the length can't tell the two apart.
    take(0, 20, 0.5f);
    const auto lost = filePathOfTrack(project.folder(), 0, 0);
    const auto otherSide = filePathOfTrack(*projectPath("Demo"), 0, 1);
    resize_file(lost, 0);
    // The cases build on each other: all saved files are there, then the saved right side can't be
    // read, then it is gone.
    const std::function<void()> kCases[] = {[] {}, [&] { permissions(otherSide, perms::none); },
                                            [&] { remove(otherSide); }};
    for (const auto& change : kCases) {
        change();
        asPlayer([&] { run(restoreTracksJob(project)); });
        // A left side from the saved take, at 0.25, would stand beside a right side at 0.5.
        EXPECT_EQ(file_size(lost), 0u);
    }
}

TEST_F(Recorder, aTrackThatCantBeReadIsMissingAndNoMore) {
    take(0, 20, 0.25f);
    run(saveProjectJob(project, "Bad disk"));
    for (int c = 0; c < 2; ++c) {
        const auto file = filePathOfTrack(project.folder(), 0, c);
        remove(file);
        create_symlink("/proc/self/mem", file);  // its first byte is an input/output error
    }
    RecorderParams params = project.params();
    // Called without a job, to see its message: it has to name the track and return, not throw.
    EXPECT_EQ(restoreTracks(params), "Sound is missing from \"Track1\".");
}

TEST_F(Recorder, aCrashWhileAnotherProjectIsReplacedMixesNothing) {
    take(0, 20, 0.25f);
    run(saveProjectJob(project, "Red"));
    run(newProjectJob(project));
    take(0, 10, 0.5f);
    for (int c = 0; c < 2; ++c) remove(filePathOfTrack(project.folder(), 0, c));
    // Sets up by hand what such a crash leaves: settings that already say "Red" for a take of 10
    // blocks without files, while the saved "Red" holds another one of 20.
    project.edit([](RecorderParams& params) {
        params.name = "Red";
        params.knownLosses = params.lengths;
    });
    run(restoreTracksJob(project));
    EXPECT_FALSE(project.hasSound(0));
    // Saving would put an empty track in the place of the saved sound.
    EXPECT_FALSE(saveProjectJob(project, "Red").work({}));
}

TEST_F(Recorder, aTrackThatMayNotBeReadKeepsNoProjectClosed) {
    for (const int track : {0, 1}) take(track, 10, 0.25f);
    run(saveProjectJob(project, "Demo"));
    EXPECT_FALSE(project.hasUnsavedWork());
    permissions(filePathOfTrack(*projectPath("Demo"), 1, 0), perms::none);
    asPlayer([&] {
        EXPECT_TRUE(project.hasUnsavedWork()) << "the track would be lost";
        run(openProjectJob(project, "Demo"));
        // The loss is known once the project has been opened, so it no longer counts as work that
        // closing would lose.
        EXPECT_FALSE(project.hasUnsavedWork());
    });
    EXPECT_TRUE(project.hasSound(0));
    EXPECT_FALSE(project.lacksSound(0));
    EXPECT_TRUE(project.lacksSound(1));
    EXPECT_FALSE(saveProjectJob(project, "Demo").work({})) << "it would be replaced";
}

TEST_F(Recorder, onlyANewRateStopsIt) {
    record(0);
    render(3);
    model.PushFormat(format, kAllChanged);
    // Neither the same format again nor an empty one ends the take.
    model.PushFormat({}, kAllChanged);
    transport.poll();
    EXPECT_EQ(transport.state(), Recording);
    model.PushFormat({.sampleRate = 32000}, kAllChanged);
    transport.poll();
    model.waitForDisk();
    EXPECT_EQ(transport.state(), Standing);
    EXPECT_EQ(project.armedTrack(), -1);
    EXPECT_EQ(framesOfTrack(project.folder(), 0), 768);
    // The project keeps the rate of its sound, whatever the output runs at.
    EXPECT_EQ(project.rateHz(), 44100);
}

TEST_F(Recorder, aHeadsetHearsTheTracksInMono) {
    putRamp(0, 1000);
    format.routeType = RouteClass::Headset;
    model.PushFormat(format, kRouteChanged);
    transport.play();
    render(1);
    // Frame 100 of the ramp is 100 on the left and 0 on the right, so both sides get the mean, 50,
    // plus 0.25 of guitar.
    EXPECT_EQ(out[0].span()[100], 50.25f);
    EXPECT_EQ(out[1].span()[100], 50.25f);
}

TEST_F(Recorder, buttonsAndFadersFlyWhileItRenders) {
    putRamp(0, 300000);
    metronome.setTempo(400.0f);
    std::jthread audio([this](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            render(20);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    });
    std::mt19937 random(1);
    for (int press = 0; press < 600; ++press) {
        const int track = random() % kTracks;
        switch (random() % 9) {
            case 0: transport.play(); break;
            case 1: transport.back(); break;
            case 2: transport.forward(); break;
            case 3: project.toggleMute(track); break;
            case 4: project.setFader(track, random() % 100 / 100.0f); break;
            case 5: transport.mode4Beats = track == 0; break;
            case 6: model.takePeak(track, 0); break;
            // Two of the nine numbers end up here, so recording is pressed twice as often as any
            // other button.
            default: record(track);
        }
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    audio = {};
    // The audio thread has already ended, so a take that is still running must finish without
    // another block.
    transport.finish();
    EXPECT_FALSE(model.isWriting());
    EXPECT_EQ(heapUses, 0);
}

// A benchmark, run by hand: --gtest_also_run_disabled_tests.
TEST_F(Recorder, DISABLED_cost) {
    constexpr int kSeconds = 60;
    for (int track = 0; track < kTracks; ++track) {
        putRamp(track, kSeconds * 44100);
        const auto file = [&](int c) { return filePathOfTrack(project.folder(), track, c); };
        // putRamp() writes the left side only. With a copy on the right, each track costs what a
        // stereo track does, once the reload below has found it.
        ASSERT_TRUE(copyFile(file(0), file(1)));
    }
    project.reload(project.params());
    model.waitForDisk();
    setBlock(64);
    record(7);
    std::array<float, 4> state = {};
    std::vector<float> block(64);
    const double unit = bestNanoseconds([&] { plainBiquad(block, state); });
    const double cost = bestNanoseconds([&] {
        process();
        // Blocks come far faster here than in real time. Without the wait the rings would run dry,
        // and silent tracks would make the result too good.
        if (model.position() % RecorderFileBuffer::kChunkFrames == 0) model.waitForDisk();
    });
    std::printf("seven tracks play and one records: %.1f biquads\n", cost / unit);
    EXPECT_LT(cost / unit, 15.0);
    transport.finish();
}
