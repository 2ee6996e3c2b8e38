// The whole way through a real JACK server: another program plays into ours and records.

#include <gtest/gtest.h>

#include <future>

#include "JackServer.h"
#include "audio/AudioEngine.h"
#include "audio/SoundChoice.h"
#include "buildPaths.h"
#include "core/JackClients.h"
#include "jackloop/JackLoop.h"
#include "support/TempHome.h"
#include "tone.h"

/// JACK and D-Bus hand sound and messages from program to program behind the back of the thread
/// sanitizer. It matters here only, where two of them live in one process.
extern "C" const char* __tsan_default_suppressions() {
    // Each line of the string is one suppression: a kind of report, a colon, and a pattern that is
    // looked for in the stacks of that report.
    return "race:JackLoop::onProcess\nrace:libdbus\ndeadlock:libdbus";
}

namespace {

using namespace std::chrono_literals;

// A test calls start() itself, because rate and period differ from test to test. A JackLoop is a
// local of the test body, so it is gone before the engine and the server are torn down.
class JackTest : public testing::Test {
protected:
    /// Its chain is empty, and makes nothing louder or softer.
    void start(int rateHz, int frames) {
        // The server's constructor sets JACK_DEFAULT_SERVER, so it has to come before the engine
        // that looks for a server.
        server = std::make_unique<JackServer>(rateHz, frames);
        engine = std::make_unique<AudioEngine>();
        ASSERT_TRUE(engine->start(VOXARI_SOURCE_DIR "/resources/AudioGraph.xml"));
        engine->setVolume(1.0f);
        ASSERT_TRUE(until([this] { return engine->audioIO().isPlaying(); }));
    }
    // Polls the engine on the test's own thread, every 5 ms, for at most 20 s. The condition is
    // asked once more at the end, so it must bear being asked again after it has come true.
    template <class Condition>
    bool until(const Condition& isSo) {
        const auto end = std::chrono::steady_clock::now() + 20s;
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            engine->poll();
            std::this_thread::sleep_for(5ms);
        }
        return isSo();
    }
    /// How much of what comes back isn't the tone that went in, once the fade is over.
    double restDb(JackLoop& loop, const char* into, const char* outOf) {
        // Wires left from an earlier measurement would mix their sound into this one.
        loop.unwire();
        // 0 dB means that the rest is as loud as the tone, so a failed wiring can't pass a check
        // for less than -70 dB.
        if (!loop.wire(into, outOf)) return 0.0;
        // The tone is made at the server's rate, because it enters and leaves on the server's
        // side, whatever rate the chain has.
        const std::vector<float> heard = loop.play(tone(1000.0, loop.rateHz(), 2.0));
        return findTone(heard, 1000.0, loop.rateHz()).restDb;
    }

    // Members are destroyed in reverse order: the engine goes first, while its server still
    // answers.
    std::unique_ptr<JackServer> server;
    std::unique_ptr<AudioEngine> engine;
};

// The pair holds the server's rate in Hz and its period in frames.
class JackFormats : public JackTest, public testing::WithParamInterface<std::pair<int, int>> {};

TEST_P(JackFormats, keepThePitchAndAddLittleDelay) {
    const auto [rateHz, frames] = GetParam();
    start(rateHz, frames);
    // What the engine itself says of its delay, read before anything is wired to it, and compared
    // below with what is measured.
    const double told = engine->audioIO().delaySeconds();
    JackLoop loop;
    EXPECT_LT(restDb(loop, "Voxari:input", "Voxari:output"), -70.0);
    const double delay = loop.delayFrames("Voxari:input", "Voxari:output");
    // The block is counted at the 44100 Hz of the chain, not at the server's rate.
    const double block = engine->audioIO().getInt(QKAudioIO::kBlockFrames) / 44100.0;
    EXPECT_GE(delay, 0.0);
    // At equal rates the way through may add nothing at all. Otherwise one block and a millisecond
    // are allowed: with a block of 128 frames, 2.9 ms + 1 ms = 3.9 ms.
    EXPECT_LE(delay / rateHz, rateHz == 44100 ? 0.0 : block + 0.001);
    const double card = 2.0 * frames / rateHz;  // the server's, without hardware: a period each way
    // The engine's figure covers the card too, while the loop measures just the way from port to
    // port. For 256 frames at 48000 Hz the card's share is 10.7 ms. The tolerance of 0.3 ms is
    // about 14 frames.
    EXPECT_NEAR(told, card + delay / rateHz, 0.0003);
}

// One rate equals that of the chain and one needs conversion, both with a short and a longer
// period.
INSTANTIATE_TEST_SUITE_P(Jack, JackFormats,
                         testing::Values(std::pair(44100, 64), std::pair(44100, 256),
                                         std::pair(48000, 64), std::pair(48000, 256)));

TEST_F(JackTest, fadesInALineOfOneSecond) {
    start(48000, 64);
    JackLoop loop;
    ASSERT_TRUE(loop.wire("Voxari:input", "Voxari:output"));
    // 60000 frames last 1.25 s at 48000 Hz, longer than the fade of one second.
    loop.play(std::vector<float>(60000));  // the first fade-in
    const std::vector<float> steady(4 * 48000, 0.5f);
    // play() returns when the recording is complete, so it runs on a thread of its own while this
    // one sets off the fade.
    auto recording = std::async(std::launch::async, [&] { return loop.play(steady); });
    std::this_thread::sleep_for(200ms);
    engine->mainModel().FadeOutAndIn();
    const std::vector<float> heard = recording.get();

    // From the last silence on, each tenth of a second brings a tenth of the way.
    const auto lastSilence = std::find(heard.rbegin(), heard.rend(), 0.0f);
    // Without a sample of exactly zero there was no silence, and no point to count from.
    ASSERT_NE(lastSilence, heard.rend());
    // The distance from a reverse iterator to rend() is the index just behind its element: a last
    // zero at 99 gives 100, the first sample that rises.
    const auto begin = static_cast<std::size_t>(heard.rend() - lastSilence);
    // The whole second of the fade must lie within the recording, or the reads below would leave
    // it.
    ASSERT_LT(begin + 48000, heard.size());
    for (std::size_t i = 1; i <= 9; ++i) {
        // 4800 samples are a tenth of a second, and the input is 0.5: for i = 3 the gain is 0.3
        // and the sample 0.15. The tolerance of 0.002 is what the line climbs in 4 ms.
        EXPECT_NEAR(heard[begin + i * 4800], 0.05 * static_cast<double>(i), 0.002) << i;
    }
}

TEST_F(JackTest, theSoundComesBackWhenTheServerDoes) {
    start(48000, 128);
    // SIGKILL gives the server no chance to take leave of its clients, so the engine has to notice
    // the loss by itself.
    server->stop(SIGKILL);
    EXPECT_TRUE(until([this] { return !engine->audioIO().isPlaying(); }));
    EXPECT_FALSE(engine->audioIO().trouble().empty());
    server->start();
    EXPECT_TRUE(until([this] { return engine->audioIO().isPlaying(); }));
    JackLoop loop;
    // The ports must be back under the same names and carry sound, beyond isPlaying() being true.
    EXPECT_LT(restDb(loop, "Voxari:input", "Voxari:output"), -70.0);
}

TEST(JackClientsTest, outliveAServerThatHangsAndDies) {
    JackServer server(48000, 256);
    jack_client_t* const midi = JackClients::open("midi");
    jack_client_t* const sound = JackClients::open("sound");
    ASSERT_TRUE(midi && sound);
    // The process is stopped, not ended: its sockets stay open, but nobody answers on them.
    server.hang();
    // Closing may wait for the server, so it mustn't hold up the thread that is going to kill it.
    auto closing = std::async(std::launch::async, [sound] { JackClients::close(sound); });
    std::this_thread::sleep_for(100ms);
    // The pause before this gives the closing time to begin, so that both calls are under way when
    // the server dies.
    auto opening = std::async(std::launch::async, [] { return JackClients::open("sound"); });
    std::this_thread::sleep_for(100ms);
    server.stop(SIGKILL);
    closing.get();
    // The death of the server has to end the wait in open() as well, with no client as the result.
    EXPECT_FALSE(opening.get());
    JackClients::close(midi);  // libjack must not have freed it already

    // The same process must be able to go on with a new server after its old clients were lost.
    server.start();
    jack_client_t* const next = JackClients::open("sound");
    ASSERT_TRUE(next);
    JackClients::close(next);
}

TEST(JackClientsTest, areClosedOnceWhenAServerWithoutItsCardHasRefusedAnother) {
    // An optional, so that a second server with another rate can take the place of this one
    // further down.
    std::optional<JackServer> server(std::in_place, 400, 64);
    jack_client_t* const midi = JackClients::open("midi");
    ASSERT_TRUE(midi);
    // At 400 Hz a period of 8192 frames lasts 20.48 s.
    jack_set_buffer_size(midi, 8192);  // the next comes in 20 s: as good as none
    // Longer than an old period of 64 frames, which takes 0.16 s at 400 Hz.
    std::this_thread::sleep_for(200ms);
    for (int attempt = 0; attempt < 2; ++attempt) EXPECT_FALSE(JackClients::open("sound"));
    // After the refusals the client that is still open counts as lost too, though nobody has
    // closed it.
    EXPECT_TRUE(JackClients::areLost());
    server->stop(SIGKILL);
    JackClients::close(midi);  // libjack must not have freed it already

    // emplace() destroys the old server object first. Its process is reaped already, so its stop()
    // returns at once.
    server.emplace(48000, 256);
    jack_client_t* const next = JackClients::open("sound");
    ASSERT_TRUE(next);
    JackClients::close(next);
}

TEST_F(JackTest, saysWhenNobodyCanHearIt) {
    start(44100, 256);
    EXPECT_EQ(engine->audioIO().trouble(), "");
    JackLoop loop;
    // One cut for each side; the left port bears the plain name and the right one a suffix.
    loop.cut("Voxari:output", "system:playback_1");
    loop.cut("Voxari:output_Right", "system:playback_2");
    EXPECT_TRUE(until([this] { return !engine->audioIO().trouble().empty(); }));
    // Being unheard is trouble, but no reason to stop.
    EXPECT_TRUE(engine->audioIO().isPlaying());
    // Another program that takes the output counts as a listener, without any card.
    ASSERT_TRUE(loop.wire("Voxari:input", "Voxari:output"));
    EXPECT_TRUE(until([this] { return engine->audioIO().trouble().empty(); }));
}

TEST_F(JackTest, saysWhenNothingComesIn) {
    start(44100, 256);
    JackLoop loop;
    loop.cut("system:capture_1", "Voxari:input");
    loop.cut("system:capture_2", "Voxari:input_Right");
    EXPECT_TRUE(until([this] { return engine->audioIO().complaint().sign == "No input"; }));
    // The main input stays cut. Sound that another program plays into the effect port is enough to
    // end the complaint.
    ASSERT_TRUE(loop.wire("Voxari:DedevEzi_Effect", "Voxari:output"));
    EXPECT_TRUE(until([this] { return engine->audioIO().complaint().sign.empty(); }));
}

TEST_F(JackTest, followsTheServersPeriod) {
    start(48000, 512);
    JackLoop loop;
    ASSERT_TRUE(loop.wire("Voxari:input", "Voxari:output"));
    loop.play(std::vector<float>(60000));  // the first fade-in
    int breaks = 0, block = 0;
    // Each further try takes a period that the server doesn't have yet, so that there is a change
    // to follow every time.
    for (const int frames : {256, 128, 64}) {
        // Tells afterwards whether the machine was busy: a recording of 3 s that is done within
        // 3.3 s wasn't held up, and its result stands.
        const auto start = std::chrono::steady_clock::now();
        auto recording = std::async(std::launch::async,
                                    [&] { return loop.play(std::vector<float>(3 * 48000, 0.5f)); });
        std::this_thread::sleep_for(200ms);
        loop.setFrames(frames);
        // 256 frames at 48000 Hz are about 235 at 44100 Hz, and the block expected for them is
        // 128.
        block = frames / 2;
        EXPECT_TRUE(
            until([&] { return engine->audioIO().getInt(QKAudioIO::kBlockFrames) == block; }));
        const std::vector<float> heard = recording.get();
        // Counted anew, so that the check after the loop judges the last try alone.
        breaks = 0;
        for (std::size_t i = 4800; i < heard.size(); ++i) {
            // A line of one second up to 0.5 moves by about 0.00001 a sample, so a step of 0.05 is
            // a break. A period left out makes two: down and up again.
            breaks += std::abs(heard[i] - heard[i - 1]) > 0.05f;
        }
        // Only on a busy machine, where the server is late, may the end of a fade be lost.
        if (breaks <= 2 || std::chrono::steady_clock::now() - start < 3300ms) break;
    }
    EXPECT_LE(breaks, 2);  // the server itself leaves out a period

    EXPECT_LT(restDb(loop, "Voxari:input", "Voxari:output"), -70.0);
    // For a block of 128 frames the limit is 139 + 48 = 187 frames of the server.
    EXPECT_LE(loop.delayFrames("Voxari:input", "Voxari:output"), 48000 * (block / 44100.0 + 0.001));
}

/// As PipeWire does for a moment when its card changes.
TEST_F(JackTest, aTakeOfAnotherProgramGoesOnThroughLongerPeriods) {
    start(48000, 64);
    JackLoop loop;
    ASSERT_TRUE(loop.wire("Voxari:input", "Voxari:output"));
    loop.play(std::vector<float>(60000));  // the first fade-in
    const std::vector<float> steady(3 * 48000, 0.5f);
    auto taking = std::async(std::launch::async, [&] { return loop.play(steady); });
    const auto blockIs = [this](int frames) {
        return engine->audioIO().getInt(QKAudioIO::kBlockFrames) == frames;
    };
    std::this_thread::sleep_for(500ms);
    loop.setFrames(256);
    // The answer isn't needed: this keeps the engine polled while the take runs, and get() waits
    // for whatever is left.
    until([&] { return taking.wait_for(0s) == std::future_status::ready; });
    std::vector<float> heard = taking.get();
    heard.erase(heard.begin(), heard.begin() + 4800);
    // 512 frames, 10.7 ms at 48000 Hz.
    EXPECT_LE(longestHole(heard), 2 * 256) << "the server itself leaves out a period";
    // The block still suits the old period of 64. Changing it would interrupt the take, so it
    // waits until the other program's wires are gone.
    EXPECT_TRUE(blockIs(32));
    loop.unwire();
    EXPECT_TRUE(until([&] { return blockIs(128); }));
}

TEST_F(JackTest, thePitchStaysWhenTheQualityChanges) {
    start(44100, 64);
    AppPreference::setBoolValue(false, kHighSoundQuality);
    // The value is stored first, so that whoever hears the announcement reads the new one.
    AppPreference::announce(kHighSoundQuality);
    ASSERT_TRUE(until([this] { return engine->audioIO().isPlaying(); }));
    // The server stays at 44100 Hz, so from now on the sound is converted on its way in and out.
    EXPECT_EQ(engine->chain().format.sampleRate, 32000);
    JackLoop loop;
    EXPECT_LT(restDb(loop, "Voxari:input", "Voxari:output"), -70.0);
    // Settings outlive this test, and the next one should find the default.
    AppPreference::removeValueOf(kHighSoundQuality);
}

TEST_F(JackTest, theWiresOfOtherProgramsStay) {
    start(48000, 256);
    JackLoop loop;
    ASSERT_TRUE(loop.wire("Voxari:input", "Voxari:output"));
    for (const char* chosen : {"jack", ""}) {
        SoundChoice{chosen, true, false}.putIntoSettings();
        EXPECT_TRUE(loop.isWired()) << "the same server goes on";
    }
    const auto end = std::chrono::steady_clock::now() + 5s;  // within which the wires are noticed
    // Does nothing but poll for 5 s, well within the 20 s of until().
    until([&] { return std::chrono::steady_clock::now() > end; });
    server->hang();
    ASSERT_TRUE(until([this] { return !engine->audioIO().isPlaying(); }));
    server->goOn();
    // Seeing the wires gone first proves that the client was replaced. Without this step the next
    // line could be content with the old wires.
    ASSERT_TRUE(until([&] { return !loop.isWired(); })) << "our client is new";
    // The test doesn't wire again, so the wires must have been restored for it.
    EXPECT_TRUE(until([&] { return loop.isWired() && engine->audioIO().isPlaying(); }));
}

TEST_F(JackTest, aCardOnlyStandsInForAProgramThatComesAfterTheServer) {
    start(48000, 256);
    // An optional, so that the other program can end and come again in the middle of the test.
    std::optional<JackLoop> loop(std::in_place);
    // The left output now goes to the other program and no longer to the card. This is the state
    // to be restored.
    loop->cut("Voxari:output", "system:playback_1");
    ASSERT_TRUE(loop->wire("Voxari:input", "Voxari:output"));
    const auto end = std::chrono::steady_clock::now() + 5s;  // within which the wires are noticed
    until([&] { return std::chrono::steady_clock::now() > end; });
    loop.reset();  // at once before the server: the device doesn't see it go
    server->stop();
    ASSERT_TRUE(until([this] { return !engine->audioIO().isPlaying(); }));
    server->start();
    EXPECT_TRUE(until([this] { return engine->audioIO().isPlaying(); }));
    loop.emplace();
    // While the program was away the card took its place, although that wire had been cut.
    EXPECT_TRUE(loop->areWired("Voxari:output", "system:playback_1"));
    EXPECT_TRUE(until([&] { return !loop->areWired("Voxari:output", "system:playback_1"); }));
    // The new loop hasn't wired anything itself: its wires are made for it when its ports appear.
    EXPECT_TRUE(loop->isWired());
}

TEST_F(JackTest, otherProgramsPlayThroughTheChain) {
    start(44100, 128);
    EXPECT_FALSE(engine->audiobus().getBool(QKAudiobus::kConnected));
    JackLoop loop;
    const std::pair<const char*, const char*> kWays[] = {
        {"Voxari:DedevEzi_Output", "Voxari:DedevEzi_Input"},
        {"Voxari:DedevEzi_Effect", "Voxari:DedevEzi_Effect_Return"},
    };
    for (const auto& [into, outOf] : kWays) {
        ASSERT_TRUE(loop.wire(into, outOf));
        EXPECT_TRUE(until([this] { return engine->audiobus().getBool(QKAudiobus::kConnected); }))
            << into;
        // One program must be listed once and with both directions, not as two that do half of it
        // each.
        EXPECT_TRUE(until([this] {
            const auto others = engine->audioIO().otherPrograms();
            return others.size() == 1 && others[0].takesSound && others[0].sendsSound;
        })) << into;
        EXPECT_LT(restDb(loop, into, outOf), -70.0) << into;
        // The first way must be off the bus again before the second is tried, or its connection
        // would answer for the other.
        loop.unwire();
        EXPECT_TRUE(until([this] { return !engine->audiobus().getBool(QKAudiobus::kConnected); }))
            << into;
    }
}

}  // namespace
