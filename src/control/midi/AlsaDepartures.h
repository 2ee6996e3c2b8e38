#pragma once

#include <alsa/asoundlib.h>

#include <set>
#include <string>

/// Hears which ports leave the ALSA sequencer. A controller on a loose cable is back within a
/// second, with its old name and numbers but without our wire, and RtMidi can't tell.
class AlsaDepartures {
public:
    explicit AlsaDepartures(const char* clientName) {
        if (snd_seq_open(&m_seq, "default", SND_SEQ_OPEN_INPUT, SND_SEQ_NONBLOCK) < 0) return;
        snd_seq_set_client_name(m_seq, clientName);
        const int port = snd_seq_create_simple_port(
            m_seq, "announcements", SND_SEQ_PORT_CAP_WRITE | SND_SEQ_PORT_CAP_NO_EXPORT,
            SND_SEQ_PORT_TYPE_APPLICATION);
        snd_seq_connect_from(m_seq, port, SND_SEQ_CLIENT_SYSTEM, SND_SEQ_PORT_SYSTEM_ANNOUNCE);
    }
    ~AlsaDepartures() {
        if (m_seq) snd_seq_close(m_seq);
    }
    AlsaDepartures(const AlsaDepartures&) = delete;
    AlsaDepartures& operator=(const AlsaDepartures&) = delete;

    /// Those since the last call, by their numbers: "20:0".
    std::set<std::string> take() {
        std::set<std::string> gone;
        for (snd_seq_event_t* event; m_seq && snd_seq_event_input(m_seq, &event) >= 0;) {
            if (event->type != SND_SEQ_EVENT_PORT_EXIT) continue;
            const snd_seq_addr_t& port = event->data.addr;
            gone.insert(std::to_string(port.client) + ":" + std::to_string(port.port));
        }
        return gone;
    }

private:
    snd_seq_t* m_seq = nullptr;
};
