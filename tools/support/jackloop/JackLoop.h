#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include <jack/jack.h>

/// Plays a sound into another program through JACK, and records what comes out of it meanwhile.
class JackLoop {
public:
    /// At the default server. Throws std::runtime_error without one.
    JackLoop();

    int rateHz() const { return static_cast<int>(jack_get_sample_rate(m_client.get())); }

    /// For all programs at the server.
    void setFrames(int frames) {
        jack_set_buffer_size(m_client.get(), static_cast<jack_nframes_t>(frames));
    }

    /// False when there is no such port, such as "Voxari:input".
    bool wire(const std::string& into, const std::string& outOf);
    void unwire();
    bool isWired() const { return jack_port_connected(m_in) && jack_port_connected(m_out); }
    // Between other programs.
    void cut(const char* outOf, const char* into) { jack_disconnect(m_client.get(), outOf, into); }
    bool areWired(const char* outOf, const char* into) const {
        return jack_port_connected_to(jack_port_by_name(m_client.get(), outOf), into);
    }
    /// As long as the sound. Comes back a period late, also over a bare wire.
    std::vector<float> play(const std::vector<float>& sound);

    /// Where the other has the sound later than a wire would, in frames; -1 when nothing comes.
    int delayFrames(const std::string& into, const std::string& outOf);

private:
    struct Close {
        void operator()(jack_client_t* client) const { jack_client_close(client); }
    };
    static int onProcess(jack_nframes_t frames, void* loop);
    int clickDelay();

    std::unique_ptr<jack_client_t, Close> m_client;
    jack_port_t* m_out = nullptr;
    jack_port_t* m_in = nullptr;
    const std::vector<float>* m_sound = nullptr;
    std::vector<float> m_recorded;
    std::atomic<std::size_t> m_done = 0;
    std::atomic<bool> m_playing = false;
};
