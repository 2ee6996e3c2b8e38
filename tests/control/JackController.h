/*
 * Plays a foot controller as a JACK client. The test pushes messages into sent, and JACK's own
 * thread writes them out in process and puts what arrives into heard. Closing the client removes
 * its ports, as if it were unplugged.
 */
#pragma once

#include <gtest/gtest.h>
#include <jack/jack.h>
#include <jack/midiport.h>

#include <chrono>

#include "control/midi/midiPorts.h"
#include "core/threads/BoundedQueue.h"

/// A foot controller on the server.
struct JackController {
    // The server must be running already, since JACK is told not to start one.
    explicit JackController(const char* name)
        : client(jack_client_open(name, JackNoStartServer, nullptr)) {
        out = jack_port_register(client, "out", JACK_DEFAULT_MIDI_TYPE, JackPortIsOutput, 0);
        in = jack_port_register(client, "in", JACK_DEFAULT_MIDI_TYPE, JackPortIsInput, 0);
        jack_set_process_callback(client, process, this);
        // Comes last, because process may be called from here on and uses both ports.
        jack_activate(client);
    }
    ~JackController() { jack_client_close(client); }

    static int process(jack_nframes_t frames, void* data) {
        auto& self = *static_cast<JackController*>(data);
        void* const out = jack_port_get_buffer(self.out, frames);
        // JACK wants this in every cycle, even when nothing is sent.
        jack_midi_clear_buffer(out);
        if (jack_port_connected(self.out)) {
            // Counted once, so what is pushed meanwhile waits for the next cycle.
            for (std::size_t count = self.sent.size(); count > 0; --count) {
                const MidiBytes bytes = *self.sent.pop();
                self.sentAt[bytes[2]] = std::chrono::steady_clock::now();
                jack_midi_event_write(out, 0, bytes.data(), 3);
            }
        }
        void* const in = jack_port_get_buffer(self.in, frames);
        jack_midi_event_t event;
        for (uint32_t i = 0; i < jack_midi_get_event_count(in); ++i) {
            jack_midi_event_get(&event, in, i);
            (void)self.heard.push({event.buffer[0], event.buffer[1], event.buffer[2]});
        }
        return 0;
    }
    /// As soon as it is wired.
    void send(uint8_t control, uint8_t value) { ASSERT_TRUE(sent.push({0xB0, control, value})); }

    jack_client_t* client;
    jack_port_t *out, *in;
    BoundedQueue<MidiBytes> sent{16}, heard{16};
    std::atomic<std::chrono::steady_clock::time_point> sentAt[128];  // by value
};
