#pragma once

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <csignal>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "buildPaths.h"
#include "support/TempHome.h"

/// A program that is started by a shell, and whose output nobody reads.
inline pid_t spawnQuietly(const char* command) {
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

inline bool succeeds(const std::string& command) {
    int status = 1;
    waitpid(spawnQuietly(command.c_str()), &status, 0);
    return status == 0;
}

/// Begins a command that calls what tests/support/unpack-servers has unpacked.
#define AMONG_SERVERS ". '" VOXARI_SERVERS "/environment'; exec "

/// A real server of the desktop, without a sound card, in a runtime folder of its own.
struct SoundServer {
    const char* name;
    std::vector<const char*> programs;
    std::string makeCard;  // succeeds once the server answers
};

/// A command that gives PipeWire a card without a device. Since 1.0 a null sink counts as none, and
/// before that the other module was missing. Cards of one description would be numbered anew
/// whenever they come.
inline std::string makeCard(const std::string& name) {
    const std::string names = " sink_name=" + name + " sink_properties=device.description=" + name;
    return "pactl info && { pactl load-module module-alsa-sink device=null rate=48000" + names +
           " || pactl load-module module-null-sink" + names + "; }";
}

inline std::string pullOut(const std::string& card) {
    return "pactl unload-module $(pactl list short modules | grep name=" + card + " | cut -f 1)";
}

inline const SoundServer kPulseAudio{
    "PulseAudio",
    {AMONG_SERVERS "pulseaudio -n --exit-idle-time=-1 --use-pid-file=no --realtime=no "
                   "-L 'module-null-sink norewinds=1' -L module-native-protocol-unix"},
    "pactl info"};
inline const SoundServer kPipeWire{
    "PipeWire",
    {"exec dbus-daemon --session --address=$DBUS_SESSION_BUS_ADDRESS", "exec pipewire",
     "until pw-cli info 0; do sleep 0.05; done; " AMONG_SERVERS "wireplumber",
     "until pw-cli info 0; do sleep 0.05; done; " AMONG_SERVERS "pipewire -c '" VOXARI_SERVERS
     "/usr/share/pipewire/pipewire-pulse.conf'"},
    makeCard("null-sink")};

/// Only the bus on which they find each other.
inline const SoundServer kBus{"Bus",
                              {"exec dbus-daemon --session --address=$DBUS_SESSION_BUS_ADDRESS"},
                              "dbus-send --print-reply --dest=org.freedesktop.DBus / "
                              "org.freedesktop.DBus.GetId"};

/// One of them that runs. Programs that look for a server find this one.
class RunningServer {
public:
    explicit RunningServer(const SoundServer& server) : m_server(server) {
        const std::filesystem::path folder = tempHome.path / server.name;
        std::filesystem::create_directory(folder);
        setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
        setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + (folder / "bus").string()).c_str(), 1);
        setenv("PULSE_SERVER", ("unix:" + (folder / "pulse/native").string()).c_str(), 1);
        start();
    }
    ~RunningServer() { stop(); }
    RunningServer(const RunningServer&) = delete;
    RunningServer& operator=(const RunningServer&) = delete;

    void start() {
        for (const char* program : m_server.programs) m_processes.push_back(spawnQuietly(program));
        for (int i = 0; i < 200 && !succeeds(m_server.makeCard); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    }
    void hang() { signal(SIGSTOP); }
    void goOn() { signal(SIGCONT); }
    void stop() {
        signal(SIGKILL);
        for (const pid_t process : std::exchange(m_processes, {})) waitpid(process, nullptr, 0);
    }

private:
    void signal(int number) {
        for (const pid_t process : m_processes) kill(process, number);
    }

    const SoundServer& m_server;
    std::vector<pid_t> m_processes;
};
