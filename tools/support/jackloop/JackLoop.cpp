/*
 * Sends a sound out of one JACK port while it records from another, period by period. play hands
 * the sound to onProcess, which JACK calls on a thread of its own, and sleeps until m_playing
 * falls or m_done stands still too long. Both threads use m_sound, m_recorded and m_done, with
 * m_playing as the switch between them. delayFrames plays a click over a bare wire, then through
 * the other program, and subtracts.
 */
#include "jackloop/JackLoop.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <thread>
#include <utility>

using namespace std::chrono_literals;

JackLoop::JackLoop() : m_client(jack_client_open("loop", JackNoStartServer, nullptr)) {
    if (!m_client) throw std::runtime_error("No JACK server is running.");
    const auto makePort = [this](const char* name, unsigned long direction) {
        return jack_port_register(m_client.get(), name, JACK_DEFAULT_AUDIO_TYPE, direction, 0);
    };
    m_out = makePort("out", JackPortIsOutput);
    m_in = makePort("in", JackPortIsInput);
    jack_set_process_callback(m_client.get(), onProcess, this);
    // onProcess can run as soon as the client is active, so the ports and the callback must be set
    // before.
    jack_activate(m_client.get());
}

bool JackLoop::wire(const std::string& into, const std::string& outOf) {
    const auto connect = [this](const char* from, const char* to) {
        const int failure = jack_connect(m_client.get(), from, to);
        // EEXIST means that the two are connected already, which is just as good.
        return failure == 0 || failure == EEXIST;
    };
    return connect(jack_port_name(m_out), into.c_str()) &&
           connect(outOf.c_str(), jack_port_name(m_in));
}

void JackLoop::unwire() {
    jack_port_disconnect(m_client.get(), m_out);
    jack_port_disconnect(m_client.get(), m_in);
}

std::vector<float> JackLoop::play(const std::vector<float>& sound) {
    m_sound = &sound;
    m_recorded.assign(sound.size(), 0.0f);
    m_done = 0;
    // Set last, as from here on onProcess works with the three fields above.
    m_playing = true;
    // On a busy machine the server can be slower than the sound.
    std::size_t done = 0;
    // Five seconds without progress end the wait, not five in all: a long sound may take longer.
    for (auto last = std::chrono::steady_clock::now();
         m_playing && std::chrono::steady_clock::now() - last < 5s;) {
        std::this_thread::sleep_for(5ms);
        if (std::exchange(done, m_done) != done) last = std::chrono::steady_clock::now();
    }
    if (m_playing.exchange(false)) throw std::runtime_error("The JACK server has stopped.");
    return std::move(m_recorded);
}

int JackLoop::onProcess(jack_nframes_t frames, void* it) {
    auto& self = *static_cast<JackLoop*>(it);
    auto* out = static_cast<float*>(jack_port_get_buffer(self.m_out, frames));
    const auto* in = static_cast<const float*>(jack_port_get_buffer(self.m_in, frames));
    std::fill_n(out, frames, 0.0f);
    if (!self.m_playing) return 0;
    // In the last period this can be less than frames; the rest of out keeps the zeros from above.
    const std::size_t count = std::min<std::size_t>(frames, self.m_sound->size() - self.m_done);
    const auto at = static_cast<std::ptrdiff_t>(self.m_done);
    std::copy_n(self.m_sound->begin() + at, count, out);
    std::copy_n(in, count, self.m_recorded.begin() + at);
    self.m_done += count;
    if (self.m_done == self.m_sound->size()) self.m_playing = false;
    return 0;
}

int JackLoop::clickDelay() {
    constexpr std::size_t kClickAt = 1000;
    play(std::vector<float>(10000));  // what was on its way before
    std::vector<float> click(static_cast<std::size_t>(rateHz()) / 2);
    click[kClickAt] = 0.5f;
    const std::vector<float> heard = play(click);
    const auto loudest =
        std::ranges::max_element(heard, {}, [](float sample) { return std::abs(sample); });
    if (std::abs(*loudest) < 1e-4f) return -1;
    // A click sent at 1000 and loudest at 1256 gives 256.
    return static_cast<int>(loudest - heard.begin()) - static_cast<int>(kClickAt);
}

int JackLoop::delayFrames(const std::string& into, const std::string& outOf) {
    unwire();
    if (!wire(jack_port_name(m_in), jack_port_name(m_out))) return -1;
    const int bare = clickDelay();
    unwire();
    if (!wire(into, outOf)) return -1;
    const int through = clickDelay();
    // With 256 frames over the bare wire and 768 through the program, the answer is 512.
    return through < 0 ? -1 : through - bare;
}
