/*
 * Plays the guitar through the default input and output of a PulseAudio server, with one stream
 * for each. The library talks to the server on its own thread, whose callbacks only wake those who
 * wait under the lock of ServerThread. After open() has connected everything, a second thread goes
 * round in playNext: it waits for a recorded period and room to play it, lets the player work
 * without the lock, and writes the result. On the way, catchUp leaves out sound that has piled up,
 * and givePeriod keeps an estimate of the delay.
 */
#include "audio/devices/PulseDevice.h"

#include <pulse/pulseaudio.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <mutex>
#include <optional>

#include "audio/devices/PlayedDevice.h"
#include "audio/devices/cardUse.h"
#include "core/Free.h"

namespace {

// With periods of 128 frames, the server is asked to hold 384 for playing, and catching up leaves
// 256 on the way.
constexpr int32_t kWaitingPeriods = 3;  // to be played
constexpr int32_t kReserve = 2;         // periods, of those
constexpr int32_t kFrameBytes = 2 * sizeof(float);

/// The thread on which the library talks to the server. It waits while this is locked.
class ServerThread {
public:
    ServerThread() { pa_threaded_mainloop_start(m_loop.get()); }
    // Must be called unlocked: it waits for the thread to end, which needs the lock for that.
    ~ServerThread() { pa_threaded_mainloop_stop(m_loop.get()); }
    ServerThread(const ServerThread&) = delete;
    ServerThread& operator=(const ServerThread&) = delete;

    pa_mainloop_api* api() { return pa_threaded_mainloop_get_api(m_loop.get()); }
    void lock() { pa_threaded_mainloop_lock(m_loop.get()); }
    void unlock() { pa_threaded_mainloop_unlock(m_loop.get()); }
    /// Unlocked, until there is news.
    void wait() { pa_threaded_mainloop_wait(m_loop.get()); }
    void tell() { pa_threaded_mainloop_signal(m_loop.get(), 0); }

private:
    const std::unique_ptr<pa_threaded_mainloop, Free<pa_threaded_mainloop_free>> m_loop{
        pa_threaded_mainloop_new()};
};

void leaveServer(pa_context* context) {
    pa_context_disconnect(context);
    pa_context_unref(context);
}

using Context = std::unique_ptr<pa_context, Free<leaveServer>>;
using Stream = std::unique_ptr<pa_stream, Free<pa_stream_unref>>;
using Sound = std::vector<float>;  // left and right in turn

/// The size of one of its buffers. It becomes another when the server moves the stream to another
/// card.
int32_t framesOf(const Stream& stream, uint32_t pa_buffer_attr::*buffer) noexcept {
    return static_cast<int32_t>(pa_stream_get_buffer_attr(stream.get())->*buffer) / kFrameBytes;
}

/// What the server has recorded. It comes in pieces of any size.
class Recorded {
public:
    explicit Recorded(pa_stream* stream) : m_stream(stream) {}

    /// Frames.
    int32_t waiting() const noexcept {
        // The first piece stays in the library's count until it is dropped, so what was taken of
        // it is subtracted: of 1600 bytes with 1024 taken, 576 are left, or 72 frames.
        return static_cast<int32_t>((pa_stream_readable_size(m_stream) - m_taken) / kFrameBytes);
    }
    /// As many as fit into `sound`, and no more than are waiting.
    void take(Sound& sound) noexcept {
        for (std::size_t done = 0; done < sound.size();) {
            const void* piece = nullptr;
            std::size_t bytes = 0;
            // The same piece comes back until it is dropped. No bytes means that nothing is there;
            // bytes without a piece are a hole in the recording, which becomes silence.
            if (pa_stream_peek(m_stream, &piece, &bytes) < 0 || bytes == 0) return;
            const std::size_t at = m_taken / sizeof(float);
            const std::size_t count = std::min(bytes / sizeof(float) - at, sound.size() - done);
            const auto to = sound.begin() + static_cast<std::ptrdiff_t>(done);
            piece ? std::copy_n(static_cast<const float*>(piece) + at, count, to)
                  : std::fill_n(to, count, 0.0f);
            done += count;
            m_taken += count * sizeof(float);
            // A piece that reaches beyond this period is kept, and the next call goes on at
            // m_taken.
            if (m_taken < bytes) continue;
            pa_stream_drop(m_stream);
            m_taken = 0;
        }
    }

private:
    pa_stream* const m_stream;
    std::size_t m_taken = 0;  // bytes of the first piece
};

// Once the thread runs, the context, the streams and m_isEnding are touched only under the lock of
// m_server. The sounds and the counters of frames belong to the playing thread.
class PulseDevice : public PlayedDevice {
public:
    explicit PulseDevice(const DeviceFormat& format)
        : PlayedDevice(format.frames),
          m_format(format),
          m_sound(2 * static_cast<std::size_t>(format.frames)),
          m_later(m_sound.size()) {}
    ~PulseDevice() override;

    /// Waits for the server.
    Result<void> open();

    DeviceFormat format() const override { return m_format; }
    int32_t delayFrames() const override { return m_delayFrames; }
    AudioRoute route() override { return playedRoute(soundCards()); }

private:
    Stream makeStream();
    bool isGood() const noexcept;
    bool isReady() const noexcept;
    bool playNext() noexcept;
    bool takePeriod() noexcept;
    void catchUp() noexcept;
    void givePeriod() noexcept;

    const DeviceFormat m_format;
    // Declared before the context and the streams, so that it outlives them.
    ServerThread m_server;
    Context m_context;
    Stream m_output;
    Stream m_input;
    std::optional<Recorded> m_recorded;
    bool m_isEnding = false;
    Sound m_sound;
    Sound m_later;
    // Frames.
    int32_t m_untilLook = 0;            // at what is on the way
    int32_t m_fewestWaiting = INT_MAX;  // since the last look
    int32_t m_fewestOnTheWay = INT_MAX;
    int32_t m_surplus = 0;
    double m_delay = 0.0;

    std::atomic<int32_t> m_delayFrames = 0;
    std::jthread m_thread;
};

// The flag and the signal wake a thread that waits in takePeriod; a stop request alone wouldn't.
// The lock is given back before joining, because that thread needs it to leave its wait. After a
// failed open there is no thread to join.
PulseDevice::~PulseDevice() {
    {
        const std::lock_guard held(m_server);
        m_isEnding = true;
        m_server.tell();
    }
    if (m_thread.joinable()) m_thread.join();
    // The library's thread still runs, so the streams and the context are given up under its lock.
    const std::lock_guard held(m_server);
    m_input.reset();
    m_output.reset();
    m_context.reset();
}

Stream PulseDevice::makeStream() {
    const pa_sample_spec sample{PA_SAMPLE_FLOAT32NE, static_cast<uint32_t>(m_format.rateHz), 2};
    Stream stream(pa_stream_new(m_context.get(), "Guitar", &sample, nullptr));
    // Runs on the library's thread with the lock held, so it does no more than wake whoever waits.
    const auto onState = [](pa_stream*, void* server) {
        static_cast<ServerThread*>(server)->tell();
    };
    const auto onSound = [](pa_stream*, std::size_t, void* server) {
        static_cast<ServerThread*>(server)->tell();
    };
    pa_stream_set_state_callback(stream.get(), onState, &m_server);
    pa_stream_set_read_callback(stream.get(), onSound, &m_server);
    pa_stream_set_write_callback(stream.get(), onSound, &m_server);
    return stream;
}

// Until m_input exists, only the context counts; from then on both streams must be good, too.
bool PulseDevice::isGood() const noexcept {
    return PA_CONTEXT_IS_GOOD(pa_context_get_state(m_context.get())) &&
           (!m_input || (PA_STREAM_IS_GOOD(pa_stream_get_state(m_input.get())) &&
                         PA_STREAM_IS_GOOD(pa_stream_get_state(m_output.get()))));
}

bool PulseDevice::isReady() const noexcept {
    return m_input ? pa_stream_get_state(m_input.get()) == PA_STREAM_READY &&
                         pa_stream_get_state(m_output.get()) == PA_STREAM_READY
                   : pa_context_get_state(m_context.get()) == PA_CONTEXT_READY;
}

Result<void> PulseDevice::open() {
    const std::lock_guard held(m_server);
    // Only for use after connecting: what is unconnected counts as not good and would end the wait
    // at once. The lock is held from the look to the wait, so no signal is lost in between. There
    // is no time limit.
    const auto isReached = [this] {
        while (isGood() && !isReady()) m_server.wait();
        return isGood();
    };
    const auto refusal = [this] {
        const int error = pa_context_errno(m_context.get());
        return Failure{error == PA_ERR_CONNECTIONREFUSED
                           ? "No PulseAudio server is running."
                           : std::string("The server says: ") + pa_strerror(error) + "."};
    };
    m_context.reset(pa_context_new(m_server.api(), "Voxari"));
    const auto onState = [](pa_context*, void* server) {
        static_cast<ServerThread*>(server)->tell();
    };
    pa_context_set_state_callback(m_context.get(), onState, &m_server);
    pa_context_connect(m_context.get(), nullptr, PA_CONTEXT_NOFLAGS, nullptr);
    if (!isReached()) return refusal();

    const auto period = static_cast<uint32_t>(kFrameBytes * m_frames);
    constexpr auto kServersChoice = static_cast<uint32_t>(-1);
    // In bytes: a period of 128 frames has 1024, so 3072 are to wait for playing.
    const pa_buffer_attr playing{kServersChoice, kWaitingPeriods * period, kServersChoice, period,
                                 kServersChoice};
    const pa_buffer_attr recording{kServersChoice, kServersChoice, kServersChoice, kServersChoice,
                                   period};
    // The timing flags keep the library's knowledge of the delay fresh, so givePeriod can ask for
    // it without waiting for the server.
    constexpr auto kFlags = static_cast<pa_stream_flags_t>(
        PA_STREAM_ADJUST_LATENCY | PA_STREAM_AUTO_TIMING_UPDATE | PA_STREAM_INTERPOLATE_TIMING);
    m_output = makeStream();
    m_input = makeStream();
    pa_stream_connect_playback(m_output.get(), nullptr, &playing, kFlags, nullptr, nullptr);
    pa_stream_connect_record(m_input.get(), nullptr, &recording, kFlags);
    if (!isReached()) return refusal();
    m_recorded.emplace(m_input.get());
    // Started last, when all that it uses is there. It can't get past the lock in takePeriod
    // before this method returns.
    m_thread = repeat([this] { return playNext(); });
    return {};
}

// The lock is free while the player works, so the library can go on talking to the server. Left
// and right alternate: sample 5 is the right one of frame 2.
bool PulseDevice::playNext() noexcept {
    if (!takePeriod()) return false;
    for (std::size_t i = 0; i < m_sound.size(); ++i) m_in[i % 2][i / 2] = m_sound[i];
    playPeriod();
    for (std::size_t i = 0; i < m_sound.size(); ++i) m_sound[i] = m_out[i % 2][i / 2];
    givePeriod();
    return true;
}

/// Once one was recorded and there is room to play it.
bool PulseDevice::takePeriod() noexcept {
    const std::lock_guard held(m_server);
    const std::size_t bytes = m_sound.size() * sizeof(float);
    while (!m_isEnding && isGood() &&
           (m_recorded->waiting() < m_frames || pa_stream_writable_size(m_output.get()) < bytes)) {
        m_server.wait();
    }
    if (m_isEnding || !isGood()) return false;
    m_recorded->take(m_sound);
    catchUp();
    return true;
}

/// Sound that is left over all the time, from one piece to the next, came while this thread or the
/// output stood still. It would make the guitar late for good, so it is left out, without a click.
void PulseDevice::catchUp() noexcept {
    const int32_t waiting = m_recorded->waiting();
    const auto room = static_cast<int32_t>(pa_stream_writable_size(m_output.get())) / kFrameBytes;
    m_fewestWaiting = std::min(m_fewestWaiting, waiting);
    const int32_t mostToPlay = framesOf(m_output, &pa_buffer_attr::tlength);
    // On the way is what was recorded and not yet taken, plus what the output still holds: with
    // 300 waiting and room for 128 of 384, 300 + 384 - 128 = 556. The lowest value counts, since a
    // piece that has just come is no surplus.
    m_fewestOnTheWay = std::min(m_fewestOnTheWay, waiting + mostToPlay - room);
    m_untilLook -= m_frames;
    // The first period gets here at once, so sound that piled up before the start is left out
    // right away.
    if (m_untilLook <= 0) {
        // If less than a period was left at some time, there is nothing to spare. Otherwise all
        // beyond the reserve is surplus: 556 - 2 * 128 = 300. It is negative when the output has
        // run low, and then nothing is skipped.
        m_surplus = m_fewestWaiting < m_frames ? 0 : m_fewestOnTheWay - kReserve * m_frames;
        m_fewestWaiting = m_fewestOnTheWay = INT_MAX;
        // Long enough to meet the recording at its lowest, just before a new piece: at 48000 Hz
        // with pieces of 512 frames, 12000 + 1024 = 13024 frames.
        m_untilLook = m_format.rateHz / 4 + 2 * framesOf(m_input, &pa_buffer_attr::fragsize);
    }
    // Whole periods only, and only what has been recorded: 300 frames of surplus with 300 waiting
    // make 2 periods, and 44 frames stay.
    const int32_t periods = std::min(m_surplus, waiting) / m_frames;
    if (periods <= 0) return;
    m_surplus -= periods * m_frames;
    // Each period overwrites the one before, so m_later ends up with the last. Fading over to it
    // lets the sound start where the previous period ended and end where the next one begins.
    for (int32_t i = 0; i < periods; ++i) m_recorded->take(m_later);
    const float step = 1.0f / static_cast<float>(m_sound.size());
    for (std::size_t i = 0; i < m_sound.size(); ++i) {
        m_sound[i] += step * static_cast<float>(i) * (m_later[i] - m_sound[i]);
    }
}

void PulseDevice::givePeriod() noexcept {
    const std::lock_guard held(m_server);
    // Given no function to free the sound, the library copies it, so m_sound can be used again at
    // once. takePeriod has waited for the room.
    pa_stream_write(m_output.get(), m_sound.data(), m_sound.size() * sizeof(float), nullptr, 0,
                    PA_SEEK_RELATIVE);
    const auto delay = [](const Stream& stream) {
        pa_usec_t microseconds = 0;
        int isNegative = 0;  // what is heard before it is played, by a monitor
        pa_stream_get_latency(stream.get(), &microseconds, &isNegative);
        return (isNegative ? -1e-6 : 1e-6) * static_cast<double>(microseconds);
    };
    const double now = (delay(m_input) + delay(m_output)) * m_format.rateHz;
    // Until the server has told a delay, both parts are 0, and so is m_delay. The first one known
    // is taken whole, later ones by a hundredth: from 1000 frames towards 1200, it goes to 1002.
    m_delay += (m_delay == 0.0 ? 1.0 : 0.01) * (now - m_delay);  // the server tells it roughly
    m_delayFrames = static_cast<int32_t>(m_delay);
}

}  // namespace

bool isPulseRunning() {
    const char* const runtime = std::getenv("XDG_RUNTIME_DIR");
    const std::string path = std::string(runtime ? runtime : "") + "/pulse/native";
    sockaddr_un address{AF_UNIX, {}};
    // One byte less than fits, so the zero at the end stays.
    path.copy(address.sun_path, sizeof(address.sun_path) - 1);
    // Non-blocking, so the question never waits. A yes means that something listens there, not
    // that it will answer. Without a socket, connect fails and the answer is no.
    const int server = socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const bool answers =
        connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
    close(server);
    return answers;
}

// Blocks until the server has accepted or refused, so it belongs on a thread that can be spared.
Result<std::unique_ptr<AudioDevice>> openPulse(const DeviceFormat& wish) {
    auto device = std::make_unique<PulseDevice>(wish);
    if (auto opened = device->open(); !opened) return Failure{opened.error()};
    return {std::move(device)};
}
