#include "audio/devices/PulseDevice.h"

#include <pulse/error.h>
#include <pulse/simple.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdlib>

#include "audio/devices/PlayedDevice.h"
#include "audio/devices/soundCards.h"
#include "core/Free.h"

namespace {

constexpr int32_t kWaitingPeriods = 3;  // to be played

using Stream = std::unique_ptr<pa_simple, Free<pa_simple_free>>;

class PulseDevice : public PlayedDevice {
public:
    PulseDevice(const DeviceFormat& format, Stream output, Stream input)
        : PlayedDevice(format.frames),
          m_format(format),
          m_output(std::move(output)),
          m_input(std::move(input)),
          m_sound(2 * static_cast<std::size_t>(format.frames)),
          m_thread(repeat([this] { return playNext(); })) {}

    DeviceFormat format() const override { return m_format; }
    /// As asked of the server, which may add some for its card.
    int32_t delayFrames() const override { return (kWaitingPeriods + 1) * m_frames; }
    AudioRoute route() override { return likelyRoute(soundCards()); }

private:
    bool playNext() noexcept;

    const DeviceFormat m_format;
    const Stream m_output;
    const Stream m_input;
    std::vector<float> m_sound;  // left and right in turn
    const std::jthread m_thread;
};

bool PulseDevice::playNext() noexcept {
    const std::size_t bytes = m_sound.size() * sizeof(float);
    if (pa_simple_read(m_input.get(), m_sound.data(), bytes, nullptr) < 0) return false;
    for (std::size_t i = 0; i < m_sound.size(); ++i) m_in[i % 2][i / 2] = m_sound[i];
    playPeriod();
    for (std::size_t i = 0; i < m_sound.size(); ++i) m_sound[i] = m_out[i % 2][i / 2];
    return pa_simple_write(m_output.get(), m_sound.data(), bytes, nullptr) >= 0;
}

}  // namespace

bool isPulseRunning() {
    const char* const runtime = std::getenv("XDG_RUNTIME_DIR");
    const std::string path = std::string(runtime ? runtime : "") + "/pulse/native";
    sockaddr_un address{AF_UNIX, {}};
    path.copy(address.sun_path, sizeof(address.sun_path) - 1);
    const int server = socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const bool answers =
        connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
    close(server);
    return answers;
}

Result<std::unique_ptr<AudioDevice>> openPulse(const DeviceFormat& wish) {
    const pa_sample_spec sample{PA_SAMPLE_FLOAT32NE, static_cast<uint32_t>(wish.rateHz), 2};
    const auto period =
        static_cast<uint32_t>(2 * sizeof(float)) * static_cast<uint32_t>(wish.frames);
    constexpr auto kServersChoice = static_cast<uint32_t>(-1);
    // After a stall both sides hold no more than this, so that the delay stays short.
    const pa_buffer_attr playing{kServersChoice, kWaitingPeriods * period, kServersChoice, period,
                                 kServersChoice};
    const pa_buffer_attr recording{4 * period, kServersChoice, kServersChoice, kServersChoice,
                                   period};
    int error = 0;
    const auto open = [&](pa_stream_direction_t direction, const pa_buffer_attr& buffer) {
        return Stream(pa_simple_new(nullptr, "Voxari", direction, nullptr, "Guitar", &sample,
                                    nullptr, &buffer, &error));
    };
    Stream output = open(PA_STREAM_PLAYBACK, playing);
    Stream input = output ? open(PA_STREAM_RECORD, recording) : nullptr;
    if (error == PA_ERR_CONNECTIONREFUSED) return Failure{"No PulseAudio server is running."};
    if (!input) return Failure{std::string("The server says: ") + pa_strerror(error) + "."};
    return std::unique_ptr<AudioDevice>(
        std::make_unique<PulseDevice>(wish, std::move(output), std::move(input)));
}
