#pragma once

#include <atomic>
#include <thread>

/// The thread of a device that is played by ourselves: it waits for a period, plays it, and waits
/// for the next, until the device has gone or this object ends.
class PlayingThread {
public:
    /// `playPeriod` returns false when the device has gone.
    template <class PlayPeriod>
    explicit PlayingThread(PlayPeriod playPeriod)
        : m_thread([this, playPeriod](const std::stop_token& end) {
              while (!end.stop_requested()) {
                  if (playPeriod()) continue;
                  m_deviceHasGone = true;
                  return;
              }
          }) {}

    bool deviceHasGone() const { return m_deviceHasGone; }

private:
    std::atomic<bool> m_deviceHasGone = false;
    std::jthread m_thread;
};
