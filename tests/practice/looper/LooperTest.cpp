/*
 * Checks the looper from two sides: a Python script judges what the looprun tool does, and the
 * Looper fixture drives a transport and its model directly. In the fixture render() stands for the
 * audio output and pushes packets through the model, while a disk thread works behind it.
 * catchUp() waits for that thread and then lets the transport poll, so a test decides when news
 * from the disk arrives. The guitar is a constant 0.25 unless a test plays something else, so a
 * level tells how many layers are sounding.
 */
#include <gtest/gtest.h>

#include <random>

#include "buildPaths.h"
#include "core/events/PlayerNews.h"
#include "engine/graph/BufferBank.h"
#include "measure/HeapWatch.h"
#include "measure/bestTime.h"
#include "measure/plainBiquad.h"
#include "practice/looper/SamplerTransport.h"
#include "practice/looper/takeFiles.h"
#include "practice/stallDisk.h"
#include "support/SmallDisk.h"
#include "support/TempHome.h"
#include "support/sanitized.h"
#include "support/shell.h"

namespace {

using enum SamplerStatus;

class Looprun : public testing::TestWithParam<const char*> {};

class Looper : public testing::Test {
protected:
    Looper() {
        // Files outlive a fixture, so the take of an earlier test would still be there to play or
        // to go back to.
        for (const auto& file : {takePath(), undoPath(), replacedTakePath()}) removeTake(file);
        // Four beats at this tempo last 4 * 60 / 400 = 0.6 s, so a bar has 26460 frames, or 103.4
        // packets of 256.
        metronome.setTempo(400.0f);
        model.PushFormat({.sampleRate = 44100, .channels = 2}, kAllChanged);
        looper.startMode = SamplerStartMode::Manual;
        for (int c = 0; c < 2; ++c) std::fill_n(in[c].resize(256), 256, 0.25f);
    }
    void render(int packets) {
        const HeapWatch heap;
        while (packets-- > 0) {
            model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
        }
        // Summed over all calls, so that a test can ask once, at its end, whether rendering has
        // touched the heap.
        heapUses += heap.uses();
    }
    void catchUp() {
        // The wait comes first, as poll() can only pass on what has happened by then.
        model.waitForDisk();
        looper.poll();
    }
    static float sampleOfTake(int packet) {
        float sample = 0.0f;
        SampleFile(takePath(), SampleFile::Mode::Read)
            .read(offsetOfFrame(packet * kPacketFrames), {&sample, 1});
        return sample;
    }

    void play(float guitar) {
        for (int c = 0; c < 2; ++c) std::ranges::fill(in[c].span(), guitar);
        render(1);
    }

    BufferBank in, out;
    CMetronomeImpl metronome;
    CSamplerModel model;
    SamplerTransport looper{model, metronome};
    std::vector<std::string> failures;
    // The callback writes to `failures`, so this is declared after it and destroyed before it.
    Registration told = looper.failed.add([this](const auto& text) { failures.push_back(text); });
    int heapUses = 0;
};

}  // namespace

TEST_P(Looprun, agreesWithNumpy) {
    const auto [status, printed] =
        runShell("OMP_NUM_THREADS=1 /usr/bin/python3 " + quoted(VOXARI_SOURCE_DIR) +
                 "/tests/practice/looper/looprunChecks.py " + quoted(VOXARI_BIN_DIR) + "/looprun " +
                 GetParam());
    EXPECT_EQ(status, 0) << printed;
}
// Each name is both the script's argument and the end of the test's name, so it has to be one that
// the script knows, without spaces or hyphens.
INSTANTIATE_TEST_SUITE_P(Checks, Looprun,
                         testing::Values("trims", "foot", "overdubs", "one_layer", "replaced",
                                         "cut_off", "manual_length", "count_in", "click",
                                         "guitar_level", "failures", "files"),
                         [](const auto& check) { return check.param; });

TEST_F(Looper, aLateDiskEndsARecordingAndLeavesALoopInTime) {
    looper.record();
    {
        // Nobody fulfils this promise. Its destruction at the end of the block makes the future
        // ready, and the disk thread goes on.
        const auto stall = stallDisk(model.disk);
        render(1100);
    }
    catchUp();
    EXPECT_EQ(looper.status(), Stopped);
    EXPECT_EQ(failures.size(), 1u);
    // 1100 packets are 281600 frames, or 10.6 bars, and only the whole bars become the loop.
    EXPECT_EQ(Take::of(takePath())->loopFrames, 10 * 26460);

    looper.play();
    catchUp();
    {
        const auto stall = stallDisk(model.disk);
        render(1100);
        EXPECT_EQ(out[1].span()[9], 0.25f);  // the guitar alone
    }
    catchUp();
    render(1);
    EXPECT_EQ(out[1].span().back(), 0.5f);
    // The loop kept counting while it was silent. Ten bars are 264600 / 256 = 1033.6 packets, so
    // after 1101 packets it is in its second pass, at packet 67.
    EXPECT_EQ(model.packetsElapsed(), 1101 - 1034);  // ten bars
    EXPECT_EQ(heapUses, 0);
}

TEST_F(Looper, aDiskThatIsLongLateLosesNoLayerAndNoUndo) {
    looper.record();
    render(104);
    looper.finish();
    looper.overdub();
    catchUp();
    {
        const auto stall = stallDisk(model.disk);
        render(24 * 104);
    }
    looper.finish();
    // The recording and 24 passes of overdub, 0.25 each. The file is read with no catchUp() in
    // between, so finish() must have brought all of it to the disk.
    EXPECT_FLOAT_EQ(sampleOfTake(50), 25 * 0.25f);
    looper.undo();
    catchUp();
    // All 24 passes were one layer, as overdub() was pressed once, so one undo leaves just the
    // recording.
    EXPECT_EQ(sampleOfTake(50), 0.25f);
    EXPECT_EQ(failures, std::vector<std::string>());
}

TEST_F(Looper, aFullDiskCostsNoSoundThatWasThere) {
    const SmallDisk disk(480);
    if (!disk) GTEST_SKIP() << "mounting isn't allowed";
    setenv("XDG_DATA_HOME", disk.path.c_str(), 1);
    looper.record();
    // 310 packets are 79360 frames, 20 short of three bars, and the take counts as three, as the
    // last undo below shows.
    render(310);
    looper.finish();
    looper.overdub();  // no room for a layer that can be undone, and none for another one
    catchUp();
    for (int tap = 0; tap < 2; ++tap) {
        render(40);
        looper.overdub();
    }
    render(50);
    catchUp();
    EXPECT_EQ(looper.status(), Playing);
    EXPECT_EQ(failures.size(), 1u);
    // 40 + 40 + 50 + 200 = 330 packets since the overdub began, and a pass has 310, so this is
    // among the first 40 again. Guitar and loop make 0.5, where a layer left behind would make it
    // 0.75.
    render(200);  // to where the first of them was
    EXPECT_EQ(out[1].span()[9], 0.5f);
    looper.finish();
    EXPECT_EQ(sampleOfTake(50), 0.25f);

    looper.record();
    render(400);
    catchUp();
    render(4);
    catchUp();
    EXPECT_EQ(looper.status(), Stopped);
    EXPECT_EQ(failures.back(), "The recording has ended early: No space left on device");
    EXPECT_EQ(looper.takeBars(), 2);
    EXPECT_EQ(sampleOfTake(150), 0.25f);
    // The sound ran out somewhere after packet 150, but two bars reach to packet 206, so the rest
    // of the loop is silence.
    EXPECT_EQ(sampleOfTake(190), 0.0f);
    looper.undo();
    catchUp();
    // The recording that broke off had replaced the take of three bars, and undo brings that one
    // back even on the full disk.
    EXPECT_EQ(looper.takeBars(), 3);
    EXPECT_EQ(failures.size(), 2u);
    // Later tests need the usual folder again. The checks above are EXPECTs, which go on after a
    // failure, so this line is still reached.
    setenv("XDG_DATA_HOME", tempHome.path.c_str(), 1);
}

TEST_F(Looper, repeatsWithoutATickWhereverARecordingIsStoppedNearItsSetBars) {
    constexpr float kFade = 0.25f / kPacketFrames;  // the loop's level, over a packet
    looper.lengthMode = SamplerLengthMode::Manual;
    for (const float frames :
         {26460.0f, 104.0f * kPacketFrames}) {  // 103.4 packets, and whole ones
        metronome.setTempo(4 * 60 * 44100.0f / frames);
        // From six packets too early to six too late, so the stop falls before, on and after the
        // end of the bar.
        for (int packets = 97; packets < 110; ++packets) {
            SCOPED_TRACE(testing::Message() << packets << " packets of " << frames << " frames");
            looper.setBarsToRecord(1);
            looper.record();
            render(packets);
            looper.stop();
            render(9);
            looper.finish();
            looper.play();
            catchUp();
            float last = 0.25f, widest = 0.0f;
            for (int packet = 0; packet < 3 * 104; ++packet) {
                render(1);
                for (const float sample : out[0].span()) {
                    // The guitar is constant, so each step between neighbouring samples comes from
                    // the loop. `last` outlives the packet, which brings the seams between packets
                    // in as well.
                    widest = std::max(widest, std::abs(sample - std::exchange(last, sample)));
                }
            }
            EXPECT_EQ(looper.takeBars(), 1);
            // That is 0.002, while a loop that was cut without a fade would jump by up to 0.25.
            EXPECT_LT(widest, 2 * kFade);
            looper.finish();
        }
    }
}

TEST_F(Looper, twoTapsOnUndoTakeARecordingBackOnce) {
    for (const int packets : {104, 500}) {
        looper.record();
        render(packets);
        looper.finish();
    }
    // 500 packets are 4.8 bars, which round up to five. The first undo returns to the take of one
    // bar, and the second must neither redo nor remove anything.
    EXPECT_EQ(looper.takeBars(), 5);
    for (int tap = 0; tap < 2; ++tap) {
        looper.undo();
        catchUp();
        EXPECT_EQ(looper.takeBars(), 1);
    }
}

TEST_F(Looper, undoTakesBackTheLastLayerHoweverOftenItWasPressed) {
    constexpr int kPackets = 104, kMiddle = kPacketFrames / 2;
    metronome.setTempo(4 * 60 * 44100.0f / (kPackets * kPacketFrames));  // a bar of whole packets
    looper.record();
    render(kPackets);
    looper.finish();
    std::mt19937 random(1);
    // The middle of each packet, now and before the last layer.
    std::array<float, kPackets> loop, before;
    // `loop` and `before` are a simple model of the looper that lives through all runs, so an undo
    // early in one run may take back a layer of the run before.
    loop.fill(0.25f);
    before = loop;
    for (int run = 0; run < 1000; ++run) {
        SCOPED_TRACE(testing::Message() << "run " << run);
        looper.play();
        catchUp();
        bool overdubs = false, isLayerOpen = false;
        float gain = 0.0f;
        const int end = kPackets + static_cast<int>(random() % kPackets);
        // Nobody plays for the last pass, which may end in the midst of an undo.
        const int heard = random() % 2 ? kPackets : 2;
        for (int packet = 0; packet < end + heard; ++packet) {
            const bool isHeard = packet >= end;
            if (!isHeard && random() % 12 == 0) {
                looper.undo();
                loop = before;
                // The fade-out of a layer goes with it. Were the gain kept, the model would still
                // add half a packet of guitar to the restored loop.
                gain = 0.0f;
                isLayerOpen = false;
            }
            if (isHeard ? overdubs : random() % 12 == 0) {
                looper.overdub();
                overdubs = !overdubs;
            }
            // Copied only as a layer opens, not for each packet. After an undo in the midst of an
            // overdub the next layer opens at once, in this same packet.
            if (!std::exchange(isLayerOpen, overdubs) && overdubs) before = loop;
            const float gainBefore = std::exchange(gain, overdubs ? 1.0f : 0.0f);
            // Multiples of 1/64 add up without rounding, even when a fade halves them, so the
            // checks can demand equality.
            const float guitar = isHeard ? 0.0f : static_cast<float>(random() % 64) / 64.0f - 0.5f;
            const int at = packet % kPackets;
            // The gain moves in a straight line over a packet, so its middle has the mean of both
            // ends: 0.5 where an overdub starts or stops, 1 within it.
            loop[at] += 0.5f * (gainBefore + gain) * guitar;
            play(guitar);
            // The guitar is silent by now, so the output is the loop alone. The first packets of a
            // pass are left out here, but the file is compared in full below.
            const bool isPlain = isHeard && packet > end && at >= kRecordedTailPackets;
            if (isPlain) {
                ASSERT_EQ(out[0].span()[kMiddle], loop[at]) << at;
            }
        }
        looper.finish();
        SampleFile file(takePath(), SampleFile::Mode::Read);
        for (int at = 0; at < kPackets; ++at) {
            Packet sound;
            file.read(offsetOfFrame(at * kPacketFrames), sound);
            ASSERT_EQ(sound[kMiddle], loop[at]) << at;
        }
    }
}

TEST_F(Looper, anOverdubRightAfterTheRecordingIsTakenBackAlone) {
    looper.lengthMode = SamplerLengthMode::Manual;
    for (int recording = 0; recording < 2; ++recording) {
        looper.finish();
        looper.setBarsToRecord(1);
        looper.record();
        // It ends with each turn of this loop, so the next finish() finds a disk that works.
        const auto stall = stallDisk(model.disk);
        render(110);
        looper.overdub();
    }
    catchUp();  // only now it hears that the second recording has replaced the first
    render(10);
    looper.overdub();
    // The tap before has ended the overdub. Undo must take back that layer and leave the
    // recording, which therefore plays on.
    looper.undo();
    render(110);
    catchUp();
    EXPECT_EQ(looper.status(), Playing);
}

TEST_F(Looper, stopsWithoutBlocksAndAtANewRate) {
    looper.record();
    render(110);
    EXPECT_TRUE(metronome.isLocked());
    looper.overdub();
    EXPECT_EQ(looper.status(), Recording);
    EXPECT_EQ(PlayerNews::sharedInstance().line(), "Stop the recording before you overdub.");
    looper.stop();
    // No packet is rendered after stop(), as when the audio output has died, and the recording has
    // to end all the same.
    for (int polls = 0; polls < 20; ++polls) looper.watchBlocks();
    catchUp();
    EXPECT_EQ(looper.status(), Stopped);
    EXPECT_FALSE(metronome.isLocked());

    looper.overdub();
    catchUp();
    render(9);
    // Another block size leaves the overdub running. Only the new rate below ends it.
    model.PushFormat({.sampleRate = 44100, .bufferFrames = 64, .channels = 2}, kAllChanged);
    EXPECT_EQ(model.status(), Overdubbing);
    model.PushFormat({.sampleRate = 32000, .channels = 2}, kAllChanged);
    catchUp();
    EXPECT_EQ(looper.status(), Stopped);
}

TEST_F(Looper, anOverdubCostsLessThanThreeBiquads) {
    if (kSanitized) GTEST_SKIP() << "sanitizers have a price of their own";
    looper.record();
    render(400);
    looper.finish();
    looper.overdub();
    catchUp();
    std::vector<float> block(64);
    float state[4] = {};
    for (int c = 0; c < 2; ++c) in[c].resize(64);
    const double biquad = bestNanoseconds([&] { plainBiquad(block, state); });
    const double packet = bestNanoseconds([&] {
        // Four blocks of 64 frames make one packet, so work that is done once per packet is always
        // in the measurement.
        for (int i = 0; i < 4; ++i)
            model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
    });
    EXPECT_EQ(model.status(), Overdubbing);
    RecordProperty("biquads", std::to_string(packet / 4 / biquad));
    // As a multiple of a biquad over the same 64 frames, the limit hardly depends on the machine's
    // speed.
    EXPECT_LT(packet / 4 / biquad, 3.0);
}

TEST_F(Looper, keepsAWholeTakeWithTheButtonsFlying) {
    using T = SamplerTransport;
    constexpr void (T::*kButtons[])() = {&T::record, &T::play, &T::overdub, &T::overdub,
                                         &T::undo,   &T::stop, &T::finish};
    std::jthread audio([this](const std::stop_token& stop) {
        for (; !stop.stop_requested();
             std::this_thread::sleep_for(std::chrono::microseconds(200))) {
            render(20);
        }
    });
    std::mt19937 random(1);
    // The check at the end needs a take, and random presses alone might never complete one.
    while (looper.takeBars() == 0) {
        looper.record();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    for (int press = 0; press < 600; ++press) {
        looper.lengthMode = random() % 2 ? SamplerLengthMode::Auto : SamplerLengthMode::Manual;
        looper.setBarsToRecord(random() % 2 ? 1 : 11);
        (looper.*kButtons[random() % std::size(kButtons)])();
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 3000));
    }
    looper.finish();
    // Assigning an empty thread asks the old one to stop and joins it, so `heapUses` can be read
    // without a race.
    audio = {};
    EXPECT_EQ(looper.status(), Stopped);
    EXPECT_TRUE(Take::of(takePath()));
    EXPECT_EQ(heapUses, 0);
}
