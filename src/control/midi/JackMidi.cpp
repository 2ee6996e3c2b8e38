/*
 * Runs a JACK client with an input and an output for each of two lines. JACK's process callback
 * moves packets from the inputs into the inboxes and from the outboxes to the outputs, while
 * look() and send() work on the caller's thread and reach it through the queues. Another callback
 * notes newly registered ports, which look() uses to forget stale wires before it wires again.
 */
#include "control/midi/JackMidi.h"

#include <jack/midiport.h>

namespace {

bool isBridge(const std::string& port) {
    return port.starts_with("Midi-Bridge:") || port.starts_with("a2j:") ||
           port.starts_with("system:");
}

}  // namespace

std::future<JackClients::Answer> JackMidi::askServer() {
    jack_set_error_function([](const char*) {});  // or five lines a second, while no server runs
    return JackClients::ask(kMidiClient);
}

std::unique_ptr<JackMidi> JackMidi::open(JackClients::Answer answer, MidiInbox& common,
                                         MidiInbox& unit) {
    if (!answer.client) return nullptr;
    // The new object owns the client from here on, so its destructor closes it also when start()
    // fails.
    std::unique_ptr<JackMidi> midi(new JackMidi(answer.client.release(), common, unit));
    return midi->start() ? std::move(midi) : nullptr;
}

bool JackMidi::start() {
    const auto add = [this](jack_port_t*& port, const char* name, unsigned long direction) {
        port = jack_port_register(m_client, name, JACK_DEFAULT_MIDI_TYPE, direction, 0);
        return port != nullptr;
    };
    const auto onProcess = [](jack_nframes_t frames, void* self) {
        process(static_cast<JackMidi*>(self)->m_common, frames);
        process(static_cast<JackMidi*>(self)->m_unit, frames);
        return 0;
    };
    const auto onPort = [](jack_port_id_t id, int hasCome, void* self) {
        auto& midi = *static_cast<JackMidi*>(self);
        // Only arrivals are noted; for a port that leaves, there is nothing to look up.
        const jack_port_t* port = hasCome ? jack_port_by_id(midi.m_client, id) : nullptr;
        const std::lock_guard lock(midi.m_mutex);
        if (port) midi.m_arrivals.insert(jack_port_name(port));
    };
    // Callbacks and ports must be in place before jack_activate(), since processing begins with it
    // and uses all four ports. The chain of && leaves the client inactive if one of them is
    // refused.
    jack_set_process_callback(m_client, onProcess, this);
    jack_set_port_registration_callback(m_client, onPort, this);
    return add(m_common.in, "in", JackPortIsInput) && add(m_common.out, "out", JackPortIsOutput) &&
           add(m_unit.in, "footswitch_in", JackPortIsInput) &&
           add(m_unit.out, "footswitch_out", JackPortIsOutput) && jack_activate(m_client) == 0;
}

void JackMidi::process(Line& line, jack_nframes_t frames) noexcept {
    void* const in = jack_port_get_buffer(line.in, frames);
    for (uint32_t i = 0, count = jack_midi_get_event_count(in); i < count; ++i) {
        jack_midi_event_t event;
        if (jack_midi_event_get(&event, in, i) == 0) line.inbox.push({event.buffer, event.size});
    }
    void* const out = jack_port_get_buffer(line.out, frames);
    // JACK wants an output buffer cleared in every cycle, so this stands before the early return.
    jack_midi_clear_buffer(out);
    // A new wire counts from the next cycle on.
    if (line.outbox.size() == 0 || !jack_port_connected(line.out)) return;
    while (const auto bytes = line.outbox.pop())
        jack_midi_event_write(out, 0, bytes->data(), bytes->size());
}

std::vector<std::string> JackMidi::foreignPorts(unsigned long direction) const {
    std::vector<std::string> found;
    // The list is null when no port matches; otherwise it is ours to free.
    const char** const names = jack_get_ports(m_client, nullptr, JACK_DEFAULT_MIDI_TYPE, direction);
    for (const char** name = names; name && *name; ++name) {
        if (!isNeverWired(*name) && !(m_skipsBridges && isBridge(*name))) found.push_back(*name);
    }
    if (names) jack_free(names);
    return found;
}

/// True when the wire is new. It fails while the other client isn't active, and is tried again.
bool JackMidi::wireOnce(const std::string& foreign, jack_port_t* ours) {
    const auto link = [&](auto* how, jack_port_t* port) {
        // JACK takes the sending port first, so the direction of our port decides the order of the
        // names.
        const char* const name = jack_port_name(port);
        return jack_port_flags(port) & JackPortIsInput ? how(m_client, foreign.c_str(), name)
                                                       : how(m_client, name, foreign.c_str());
    };
    jack_port_t*& wired = m_wired[foreign];
    // A port seen for the first time has a null entry, so a destination that isn't for the lights
    // ends here without a wire.
    if (wired == ours) return false;
    // When the player names another unit, a source moves from one of our inputs to the other; the
    // old wire goes first, or it would feed both.
    if (wired) link(jack_disconnect, wired);
    const int status = ours ? link(jack_connect, ours) : 0;
    // A wire that exists already counts as made. Any other failure leaves null, and so the next
    // look tries again.
    wired = status == 0 || status == EEXIST ? ours : nullptr;
    return wired;
}

void JackMidi::look(const UnitPorts& unit, bool skipsBridges, MidiPorts& ports) {
    m_skipsBridges = skipsBridges;
    {
        const std::lock_guard lock(m_mutex);
        // A port that came back under its old name has lost its wire. Without this, m_wired would
        // still claim it and wireOnce() would do nothing.
        for (const std::string& name : std::exchange(m_arrivals, {})) m_wired.erase(name);
    }
    for (const std::string& name : foreignPorts(JackPortIsOutput)) {
        wireOnce(name, name == unit.source ? m_unit.in : m_common.in);
        ports.sources.push_back(name);
    }
    for (const std::string& name : foreignPorts(JackPortIsInput)) {
        // Only the unit's lights are wired here; the common output gets its wires in send().
        if (wireOnce(name, name == unit.lights ? m_unit.out : nullptr)) ++ports.lightsWirings;
        ports.destinations.push_back(name);
    }
}

void JackMidi::send(MidiLine which, const MidiBytes& bytes) {
    Line& line = which == MidiLine::Unit ? m_unit : m_common;
    if (which == MidiLine::Common) {
        // Repeated for each message, so that destinations which appeared since are reached too;
        // for existing wires JACK merely reports that they exist.
        for (const std::string& name : foreignPorts(JackPortIsInput)) {
            jack_connect(m_client, jack_port_name(line.out), name.c_str());
        }
    }
    // Nothing is queued without a wire, or old messages would wait in the outbox and go out to
    // whatever is connected later.
    if (jack_port_connected(line.out)) (void)line.outbox.push(bytes);
}
