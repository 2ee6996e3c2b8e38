#pragma once

#include <jack/jack.h>

#include <atomic>
#include <mutex>

/// Our clients of a JACK server. Once one of them has lost it, libjack frees them all as soon as
/// another is opened, behind their owners' backs. So all are lost then, and none is opened until
/// the last is closed. Any thread.
class JackClients {
public:
    /// Waits for the server. Null when none runs.
    static jack_client_t* open(const char* name, jack_status_t* status = nullptr) {
        const std::lock_guard turn(s_turn);  // whoever waited in libjack would not see a loss
        if (s_areLost) return nullptr;
        jack_client_t* const client = jack_client_open(name, JackNoStartServer, status);
        if (!client) return nullptr;
        ++s_count;
        jack_on_shutdown(client, lose, nullptr);
        return client;
    }
    static void close(jack_client_t* client) {
        const std::lock_guard turn(s_turn);
        jack_client_close(client);
        if (--s_count == 0) s_areLost = false;
    }
    static bool areLost() noexcept { return s_areLost; }

private:
    static void lose(void*) noexcept { s_areLost = true; }

    static inline std::mutex s_turn;
    static inline int s_count = 0;
    static inline std::atomic<bool> s_areLost = false;
};
