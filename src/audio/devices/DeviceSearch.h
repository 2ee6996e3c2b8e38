#pragma once

#include <chrono>
#include <future>
#include <optional>
#include <string>
#include <vector>

#include "audio/devices/AudioDevice.h"

struct Refusal {
    std::string id;         // the device's
    std::string text;       // its name and why it isn't to be had
    bool isSilent = false;  // it opens, but never calls for sound
};

struct FoundDevice {
    DeviceInfo info;
    std::unique_ptr<AudioDevice> device;
};

/// Finds the first device that opens and calls for sound, on a thread of its own. Where a server
/// hangs, that thread is left to it, and the search goes on without the device. Main thread.
class DeviceSearch {
public:
    using Clock = std::chrono::steady_clock;

    explicit DeviceSearch(std::shared_ptr<AudioSystem> system) : m_system(std::move(system)) {}

    /// Tries all candidates in their order, then all again, up to `attempts` times, or until the
    /// player has waited long enough for a word. A search that is running is overtaken.
    void begin(std::vector<DeviceInfo> candidates, const DeviceFormat& wish, int attempts);
    bool isRunning() const { return m_result.valid(); }
    /// What the last one asked for.
    const DeviceFormat& wish() const { return m_wish; }
    /// Whether all of these are among the candidates.
    bool tries(const std::vector<DeviceInfo>& devices) const;
    /// Once, when the search is over.
    std::optional<Result<FoundDevice>> take();
    /// When it is over: of those that it tried in vain.
    const std::vector<Refusal>& refusals() const;
    /// What a running search still finds is closed.
    void abandon();

private:
    struct Progress;  // shared with the thread
    static Result<FoundDevice> search(AudioSystem& system, const DeviceFormat& wish, int attempts,
                                      Progress& progress);
    bool hangs(const DeviceInfo& device);

    std::shared_ptr<AudioSystem> m_system;  // a search that hangs keeps it
    std::future<Result<FoundDevice>> m_result;
    std::shared_ptr<Progress> m_progress;
    std::vector<std::shared_ptr<Progress>> m_hanging;
    std::vector<DeviceInfo> m_candidates;
    DeviceFormat m_wish;
    std::size_t m_tried = 0;  // as seen last, and since when
    Clock::time_point m_triedAt{};
};
