#pragma once

#include <jack/jack.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <future>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "core/Free.h"
#include "core/threads/deviceThreads.h"

/// Our clients of a JACK server. As soon as libjack takes the server for dead, it frees them all
/// when another is opened, behind their owners' backs. So all are lost then, and none is opened
/// until the last is closed. Any thread.
class JackClients {
public:
    static constexpr std::chrono::seconds kPatience{2};  // one that is well answers at once

    enum class Server {
        Unknown,  // none runs, or it is well
        Mute,     // it runs, but answers nobody
        WithoutCard,
    };
    /// As whoever asked last has found out. The MIDI does so every second while it has no client.
    static Server server() noexcept { return s_server; }
    static void noteLostCard() noexcept { s_server = Server::WithoutCard; }

    static void close(jack_client_t* client) {
        const std::lock_guard turn(s_turn);
        jack_client_close(client);
        --s_count;
    }

    struct Answer {
        jack_status_t status{};
        std::unique_ptr<jack_client_t, Free<close>> client;
    };
    /// Returns at once. A client that nobody waits for any more is closed.
    static std::future<Answer> ask(const char* name) {
        std::packaged_task<Answer()> opening([name] {
            Answer answer;
            answer.client.reset(open(name, &answer.status));
            return answer;
        });
        auto answer = opening.get_future();
        runDeviceJob(std::packaged_task<void()>(std::move(opening)));
        return answer;
    }
    /// Waits for the server. Null when none runs, or when it has lost its sound card: its answer is
    /// JackServerError then, after five seconds. Others don't wait for that.
    static jack_client_t* open(const char* name, jack_status_t* status = nullptr) {
        // By the clock of the day, the only one that the thread sanitizer knows here. Who waits in
        // libjack doesn't see a loss.
        const std::unique_lock turn(s_turn, std::chrono::system_clock::now() + kPatience);
        if (turn && s_count == 0) s_areLost = false;
        // Whoever had the turn may have ended with the server. That is told a moment later.
        if (turn && s_count > 0) std::this_thread::sleep_for(std::chrono::milliseconds(50));
        if (!turn || s_areLost) {
            if (status) *status = JackServerError;
            return nullptr;
        }
        jack_status_t answer{};
        jack_client_t* const client = jack_client_open(name, JackNoStartServer, &answer);
        if (status) *status = answer;
        if (!(answer & JackServerError)) {
            s_server = Server::Unknown;
        } else if (s_server == Server::Unknown) {
            s_server = Server::Mute;
        }
        if (!client) {
            // The refused client was told that the server has gone, and libjack believes it.
            if (answer & JackServerError) s_areLost = true;
            return nullptr;
        }
        ++s_count;
        jack_on_shutdown(client, lose, nullptr);
        return client;
    }
    static bool areLost() noexcept { return s_areLost; }

private:
    static void lose(void*) noexcept { s_areLost = true; }

    /// PipeWire gives ports their aliases, which tell the sound card, only for clients with this
    /// property. Properties that the player has set stay, and win.
    static bool askForAliases() {
        const char* const set = std::getenv("PIPEWIRE_PROPS");
        std::string properties = set ? set : "";
        const std::size_t start = properties.find_first_not_of(" \t\n");
        const bool isObject = start != properties.npos && properties[start] == '{';
        properties.insert(isObject ? start + 1 : 0, " jack.fill-aliases=true ");
        return setenv("PIPEWIRE_PROPS", properties.c_str(), true) == 0;
    }
    /// Before main(): later, another thread might be reading the environment.
    static inline const bool s_asksForAliases = askForAliases();

    static inline std::timed_mutex s_turn;
    static inline int s_count = 0;
    static inline std::atomic<bool> s_areLost = false;
    static inline std::atomic<Server> s_server = Server::Unknown;
};
