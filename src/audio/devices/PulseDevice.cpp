#include "audio/devices/PulseDevice.h"

#include <pulse/error.h>
#include <pulse/simple.h>

#include <optional>

#include "audio/devices/PlayerSlot.h"
#include "audio/devices/PlayingThread.h"
#include "audio/devices/soundCards.h"
#include "core/Free.h"

namespace {

using Stream = std::unique_ptr<pa_simple, Free<pa_simple_free>>;

class PulseDevice : public AudioDevice {
public:
    PulseDevice(const DeviceFormat& format, Stream output, Stream input)
        : m_format(format),
          m_output(std::move(output)),
          m_input(std::move(input)),
          m_sound(2 * static_cast<std::size_t>(format.frames)) {
        for (auto* both : {&m_in, &m_out}) {
            both->fill(std::vector<float>(static_cast<std::size_t>(format.frames)));
        }
        m_thread.emplace([this] { return playPeriod(); });
    }

    DeviceFormat format() const override { return m_format; }
    AudioRoute route() override { return likelyRoute(soundCards()); }
    Result<void> start(DevicePlayer& player) override {
        m_player.set(&player);
        return {};
    }
    void stop() override { m_player.set(nullptr); }
    bool isAlive() override { return !m_thread->deviceHasGone(); }
    bool isServer() const override { return false; }
    bool mayReturn() const override { return true; }

private:
    bool playPeriod() noexcept;

    const DeviceFormat m_format;
    const Stream m_output;
    const Stream m_input;
    std::vector<float> m_sound;  // left and right in turn
    std::array<std::vector<float>, 2> m_in;
    std::array<std::vector<float>, 2> m_out;
    PlayerSlot m_player;
    std::optional<PlayingThread> m_thread;  // ends before all that it uses
};

bool PulseDevice::playPeriod() noexcept {
    const std::size_t bytes = m_sound.size() * sizeof(float);
    if (pa_simple_read(m_input.get(), m_sound.data(), bytes, nullptr) < 0) return false;
    for (std::size_t i = 0; i < m_sound.size(); ++i) m_in[i % 2][i / 2] = m_sound[i];
    m_player.play(
        {{m_in[0].data(), m_in[1].data()}, {m_out[0].data(), m_out[1].data()}, m_format.frames});
    for (std::size_t i = 0; i < m_sound.size(); ++i) m_sound[i] = m_out[i % 2][i / 2];
    return pa_simple_write(m_output.get(), m_sound.data(), bytes, nullptr) >= 0;
}

}  // namespace

Result<std::unique_ptr<AudioDevice>> openPulse(const DeviceFormat& wish) {
    const pa_sample_spec sample{PA_SAMPLE_FLOAT32NE, static_cast<uint32_t>(wish.rateHz), 2};
    const auto period =
        static_cast<uint32_t>(2 * sizeof(float)) * static_cast<uint32_t>(wish.frames);
    constexpr auto kServersChoice = static_cast<uint32_t>(-1);
    // After a stall both sides hold no more than this, so that the delay stays short.
    const pa_buffer_attr playing{kServersChoice, 3 * period, kServersChoice, period,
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
