// Real PulseAudio and PipeWire servers, without a sound card, are killed and stopped.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <thread>

#include "audio/io/QKAudioIO.h"
#include "support/TempHome.h"
#include "support/sanitized.h"

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

struct Server {
    const char* name;
    std::vector<const char*> programs;
    const char* makeCard;  // succeeds once the server answers
};
void PrintTo(const Server& server, std::ostream* out) { *out << server.name; }

const Server kServers[] = {
    {"PulseAudio",
     {"exec pulseaudio -n --exit-idle-time=-1 --use-pid-file=no --realtime=no "
      "-L 'module-null-sink norewinds=1' -L module-native-protocol-unix"},
     "pactl info"},
    {"PipeWire",
     {"exec dbus-daemon --session --address=$DBUS_SESSION_BUS_ADDRESS", "exec pipewire",
      "until pw-cli info 0; do sleep 0.05; done; exec wireplumber",
      "until pw-cli info 0; do sleep 0.05; done; exec pipewire-pulse"},
     "pactl load-module module-null-sink"},
};

pid_t spawn(const char* command) {
    const char* const arguments[] = {"sh", "-c", command, nullptr};
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    for (const int stream : {STDOUT_FILENO, STDERR_FILENO}) {
        posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", O_WRONLY, 0);
    }
    pid_t process = 0;
    posix_spawnp(&process, "sh", &quiet, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&quiet);
    return process;
}

bool succeeds(const char* command) {
    int status = 1;
    waitpid(spawn(command), &status, 0);
    return status == 0;
}

class SoundServerTest : public testing::TestWithParam<Server> {
protected:
    void SetUp() override {
        if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
        const std::filesystem::path folder = tempHome.path / GetParam().name;
        std::filesystem::create_directory(folder);
        setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
        setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + (folder / "bus").string()).c_str(), 1);
        setenv("PULSE_SERVER", ("unix:" + (folder / "pulse/native").string()).c_str(), 1);
        startServer();
        io.emplace();
        io->preferDevice("pulse");
        io->fadeIn();
        ASSERT_TRUE(until([this] { return io->isPlaying(); })) << io->trouble();
        ASSERT_EQ(io->getStr("device"), "pulse");
    }
    void TearDown() override {
        killServer();
        io.reset();
    }

    void startServer() {
        for (const char* program : GetParam().programs) m_processes.push_back(spawn(program));
        for (int i = 0; i < 200 && !succeeds(GetParam().makeCard); ++i) {
            std::this_thread::sleep_for(50ms);
        }
    }
    void signalServer(int signal) {
        for (const pid_t process : m_processes) kill(process, signal);
    }
    void killServer() {
        signalServer(SIGKILL);
        for (const pid_t process : std::exchange(m_processes, {})) waitpid(process, nullptr, 0);
    }
    template <class Condition>
    bool until(const Condition& isSo) {
        for (const auto end = Clock::now() + 20s; !isSo() && Clock::now() < end;) {
            const auto before = Clock::now();
            io->poll();
            EXPECT_LT(Clock::now() - before, 1s) << "the window would stand still";
            std::this_thread::sleep_for(5ms);
        }
        return isSo();
    }

    std::optional<QKAudioIO> io;

private:
    std::vector<pid_t> m_processes;
};

TEST_P(SoundServerTest, theSoundReturnsWithTheServerAndOneThatHangsHoldsNothingUp) {
    const auto playedEnough = Clock::now() + 3s;
    until([&] { return Clock::now() > playedEnough; });
    killServer();
    ASSERT_TRUE(until([this] { return !io->isPlaying(); }));
    EXPECT_NE(io->trouble(), "");
    startServer();
    ASSERT_TRUE(until([this] { return io->isPlaying(); })) << io->trouble();
    EXPECT_EQ(io->getStr("device"), "pulse");

    signalServer(SIGSTOP);
    EXPECT_TRUE(until([this] { return !io->isPlaying(); }));
    EXPECT_NE(io->trouble(), "");
    const auto before = Clock::now();
    io.reset();
    EXPECT_LT(Clock::now() - before, 3s);
}

INSTANTIATE_TEST_SUITE_P(SoundServer, SoundServerTest, testing::ValuesIn(kServers));

}  // namespace
