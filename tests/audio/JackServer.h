#pragma once

#include <jack/jack.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <thread>

#include "core/threads/deviceThreads.h"

/// A JACK server of our own, without a sound card. It waits for its programs, so that a busy
/// machine loses no sound; those that look for a server find this one.
class JackServer {
public:
    JackServer(int rateHz, int frames)
        : m_rate(std::to_string(rateHz)), m_frames(std::to_string(frames)) {
        const std::string name = "voxari-test-" + std::to_string(getpid());
        setenv("JACK_DEFAULT_SERVER", name.c_str(), 1);
        setenv("JACK_NO_AUDIO_RESERVATION", "1", 1);
        start();
    }
    ~JackServer() { stop(); }
    JackServer(const JackServer&) = delete;
    JackServer& operator=(const JackServer&) = delete;

    /// The machine has room for eight. One that finds none ends at once, and is started again.
    void start() {
        using namespace std::chrono_literals;
        awaitClosedDevices(false);  // libjack would free their clients a second time
        for (const auto end = std::chrono::steady_clock::now() + 60s; !answers();) {
            if (std::chrono::steady_clock::now() > end) throw std::runtime_error("no JACK server");
            if (m_process <= 0 || waitpid(m_process, nullptr, WNOHANG) == m_process) spawn();
            std::this_thread::sleep_for(20ms);
        }
    }
    void hang() { kill(m_process, SIGSTOP); }
    void goOn() { kill(m_process, SIGCONT); }
    /// One that is killed keeps its place among the eight that the machine may have, until it is
    /// started again.
    void stop(int signal = SIGTERM) {
        if (m_process <= 0) return;
        kill(m_process, signal);
        kill(m_process, SIGCONT);  // it may hang
        waitpid(m_process, nullptr, 0);
        m_process = 0;
    }

private:
    void spawn() {
        const char* const arguments[] = {
            "jackd", "--no-realtime",  "--sync", "-t", "5000", "-d", "dummy", "-r", m_rate.c_str(),
            "-p",    m_frames.c_str(), nullptr};
        posix_spawn_file_actions_t quiet;
        posix_spawn_file_actions_init(&quiet);
        for (const int stream : {STDOUT_FILENO, STDERR_FILENO}) {
            posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", 1, 0);
        }
        posix_spawnp(&m_process, "jackd", &quiet, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&quiet);
    }
    static bool answers() {
        jack_set_error_function([](const char*) {});
        jack_client_t* client = jack_client_open("look", JackNoStartServer, nullptr);
        if (client) jack_client_close(client);
        return client;
    }

    const std::string m_rate;
    const std::string m_frames;
    pid_t m_process = 0;
};
