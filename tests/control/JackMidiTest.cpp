#include <gtest/gtest.h>
#include <jack/midiport.h>

#include "audio/JackServer.h"
#include "control/accessories/StompboxAccessory.h"
#include "core/AppPreference.h"
#include "core/BoundedQueue.h"
#include "support/TempHome.h"

// The server orders the clients that share a port's buffer, where the sanitizer can't see it.
extern "C" const char* __tsan_default_suppressions() { return "race:jack_midi_event_write"; }

namespace {

/// A foot controller on the server.
struct Controller {
    explicit Controller(const char* name)
        : client(jack_client_open(name, JackNoStartServer, nullptr)) {
        out = jack_port_register(client, "out", JACK_DEFAULT_MIDI_TYPE, JackPortIsOutput, 0);
        in = jack_port_register(client, "in", JACK_DEFAULT_MIDI_TYPE, JackPortIsInput, 0);
        jack_set_process_callback(client, process, this);
        jack_activate(client);
    }
    ~Controller() { jack_client_close(client); }

    static int process(jack_nframes_t frames, void* data) {
        auto& self = *static_cast<Controller*>(data);
        void* const out = jack_port_get_buffer(self.out, frames);
        jack_midi_clear_buffer(out);
        if (jack_port_connected(self.out)) {
            while (const auto one = self.sent.pop()) jack_midi_event_write(out, 0, one->data(), 3);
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
};

bool await(MidiManager& midi, const std::function<bool()>& isDone) {
    for (int i = 0; i < 2000 && !isDone(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        midi.deliver();
    }
    return isDone();
}

}  // namespace

TEST(JackMidi, eachPressArrivesOnceWhateverComesAndGoes) {
    JackServer server(48000, 256);
    MidiManager midi;
    std::vector<int> values;
    const auto hearing = observeNotification(
        kMidiReceived, [&](const auto& news) { values.push_back(news.info["value"].asInt()); });
    const auto press = [&](Controller&& controller, uint8_t value) {
        controller.send(7, value);
        EXPECT_TRUE(await(midi, [&] { return values.size() >= value; }));
    };
    {
        Controller early("early");
        midi.open();
        press(std::move(early), 1);
        press(Controller("late"), 2);
        press(Controller("late"), 3);
        press(std::move(early), 4);
        server.stop();
        EXPECT_TRUE(await(midi, [&] { return midi.ports().sources.empty(); }));
    }
    server.start();
    press(Controller("early"), 5);
    EXPECT_EQ(values, (std::vector{1, 2, 3, 4, 5}));
}

TEST(JackMidi, theUnitGetsItsLightsAndIsReleasedWhenItLeaves) {
    JackServer server(48000, 256);
    AppPreference::setStringValue("unit:out", kUnitSourceSetting);
    AppPreference::setStringValue("unit:in", kUnitLightsSetting);
    MidiManager midi;
    StompboxAccessory box(midi);
    box.scene.assignEventDescriptor("Preset.NextPreset", "Btn.1");
    const auto hearing = observeNotification(kMidiReceived, [](const auto&) { ADD_FAILURE(); });
    {
        Controller unit("unit");
        midi.open();
        ASSERT_TRUE(await(midi, [&] { return unit.heard.size() == 4; }));
        for (uint8_t led = 80; led < 84; ++led)
            EXPECT_EQ(unit.heard.pop(), (MidiBytes{0xB0, led, 0}));
        unit.send(81, 64);
        ASSERT_TRUE(await(midi, [&] { return unit.heard.size() == 1; }));
        EXPECT_EQ(unit.heard.pop(), (MidiBytes{0xB0, 81, 127}));
    }
    EXPECT_TRUE(await(midi, [&] { return !box.isConnected(); }));
    EXPECT_FALSE(box.isDown("Btn.1"));
}
