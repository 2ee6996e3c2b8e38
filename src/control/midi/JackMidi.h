#pragma once

#include <jack/jack.h>

#include <map>
#include <memory>
#include <mutex>
#include <set>

#include "control/midi/MidiInbox.h"
#include "control/midi/midiPorts.h"
#include "core/JackClients.h"

/// Our MIDI client of a JACK server, for as long as that lives. Used by one thread, not the main
/// one: every call may wait for the server.
class JackMidi {
public:
    /// Returns at once.
    static std::future<JackClients::Answer> askServer();
    /// Null when there is none, or it doesn't let us play.
    static std::unique_ptr<JackMidi> open(JackClients::Answer answer, MidiInbox& common,
                                          MidiInbox& unit);
    ~JackMidi() { JackClients::close(m_client); }

    /// Wires what has appeared, and adds all that is there to `ports`. With `skipsBridges`, what
    /// the ALSA sequencer delivers already is left alone.
    void look(const UnitPorts& unit, bool skipsBridges, MidiPorts& ports);
    void send(MidiLine line, const MidiBytes& bytes);

private:
    struct Line {
        MidiInbox& inbox;
        jack_port_t* in = nullptr;
        jack_port_t* out = nullptr;
        BoundedQueue<MidiBytes> outbox{256};
    };

    JackMidi(jack_client_t* client, MidiInbox& common, MidiInbox& unit)
        : m_client(client), m_common{common}, m_unit{unit} {}
    bool start();
    static void process(Line& line, jack_nframes_t frames) noexcept;
    std::vector<std::string> foreignPorts(unsigned long direction) const;
    bool wireOnce(const std::string& foreign, jack_port_t* ours);

    jack_client_t* const m_client;
    Line m_common, m_unit;
    bool m_skipsBridges = false;
    /// Where we wired each port. It isn't done again: the player may have pulled that wire.
    std::map<std::string, jack_port_t*> m_wired;
    std::mutex m_mutex;
    std::set<std::string> m_arrivals;  // may have come back between two looks
};
