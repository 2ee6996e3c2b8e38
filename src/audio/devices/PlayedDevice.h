#pragma once

#include <atomic>
#include <thread>

#include "audio/devices/AudioDevice.h"

/// A device that doesn't call for its sound: a thread of ours waits for a period, plays it, and
/// waits for the next, until the device has gone.
class PlayedDevice : public AudioDevice {
public:
    explicit PlayedDevice(int32_t frames) : m_frames(frames) {
        for (auto* both : {&m_in, &m_out}) {
            both->fill(std::vector<float>(static_cast<std::size_t>(frames)));
        }
    }
    bool isAlive() override { return !m_hasGone; }

protected:
    /// The thread, which must end before all that it uses. `step` returns false when the device has
    /// gone.
    template <class Step>
    std::jthread repeat(Step step) {
        return std::jthread([this, step](const std::stop_token& end) {
            while (!end.stop_requested() && !m_hasGone) m_hasGone = !step();
        });
    }
    /// From `m_in` to `m_out`.
    void playPeriod() noexcept {
        m_player.play(
            {{m_in[0].data(), m_in[1].data()}, {m_out[0].data(), m_out[1].data()}, m_frames});
    }

    const int32_t m_frames;  // of a period
    std::array<std::vector<float>, 2> m_in;
    std::array<std::vector<float>, 2> m_out;

private:
    std::atomic<bool> m_hasGone = false;
};
