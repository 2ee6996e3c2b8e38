// A guitarist with a MIDI board, as a JACK client. A line of the standard input tells him what to
// do: "play" the test guitar over and over, "rest", or "send BYTE..." (in decimal). Without a word
// he is an empty client. A cable into his "ear" lets him wait for another client, as Voxari does.

#include <jack/jack.h>
#include <jack/midiport.h>

#include <array>
#include <atomic>
#include <iostream>
#include <sstream>

#include "core/threads/BoundedQueue.h"
#include "measure/arguments.h"
#include "measure/guitar.h"

namespace {

struct Message {
    std::array<jack_midi_data_t, 3> bytes{};
    std::size_t size = 0;
};

struct Guitarist {
    void process(jack_nframes_t frames) noexcept {
        auto* const sound = static_cast<float*>(jack_port_get_buffer(guitar, frames));
        const bool isHeard = isPlaying;
        for (jack_nframes_t i = 0; i < frames; ++i) {
            sound[i] = isHeard ? piece[position++ % piece.size()] : 0.0f;
        }
        void* const events = jack_port_get_buffer(board, frames);
        jack_midi_clear_buffer(events);
        while (const auto message = toSend.pop()) {
            jack_midi_event_write(events, 0, message->bytes.data(), message->size);
        }
    }

    void obey(const std::string& line) {
        std::istringstream words(line);
        std::string order;
        words >> order;
        if (order != "send") return isPlaying.store(order == "play");
        Message message;
        for (int byte; message.size < message.bytes.size() && words >> byte;) {
            message.bytes[message.size++] = static_cast<jack_midi_data_t>(byte);
        }
        if (!toSend.push(message)) std::cerr << "too much MIDI at once\n";
    }

    jack_port_t* const guitar;
    jack_port_t* const board;
    const std::vector<float> piece;
    std::size_t position = 0;
    std::atomic<bool> isPlaying = false;
    BoundedQueue<Message> toSend{256};
};

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, "guitarist CLIENT_NAME");
    const std::string name = arguments.next("a name");
    jack_client_t* const client = jack_client_open(name.c_str(), JackNoStartServer, nullptr);
    if (!client) arguments.fail("no JACK server is running");
    jack_port_register(client, "ear", JACK_DEFAULT_AUDIO_TYPE, JackPortIsInput, 0);
    Guitarist guitarist{
        jack_port_register(client, "guitar", JACK_DEFAULT_AUDIO_TYPE, JackPortIsOutput, 0),
        jack_port_register(client, "board", JACK_DEFAULT_MIDI_TYPE, JackPortIsOutput, 0),
        testGuitar(static_cast<float>(jack_get_sample_rate(client)))};
    const auto process = [](jack_nframes_t frames, void* self) {
        static_cast<Guitarist*>(self)->process(frames);
        return 0;
    };
    jack_set_process_callback(client, process, &guitarist);
    jack_activate(client);
    for (std::string line; std::getline(std::cin, line);) guitarist.obey(line);
    jack_client_close(client);
}
