#pragma once

#include <future>
#include <optional>
#include <string>
#include <vector>

#include "audio/devices/AudioDevice.h"

struct FoundDevice {
    DeviceInfo info;
    std::unique_ptr<AudioDevice> device;
    /// Why the devices that would have been better didn't open, a line each.
    std::string refusals;
};

/// Opens the first device that can be opened, on a thread of its own: a server that hangs doesn't
/// hold up the window.
class DeviceSearch {
public:
    explicit DeviceSearch(std::shared_ptr<AudioSystem> system) : m_system(std::move(system)) {}

    /// Tries all candidates in their order, then all again, up to `attempts` times.
    void begin(std::vector<DeviceInfo> candidates, const DeviceFormat& wish, int attempts);
    bool isRunning() const { return m_result.valid(); }
    /// Once, when the search is over.
    std::optional<Result<FoundDevice>> take();
    /// For the end of the program: what a running search still finds is closed.
    void abandon();

private:
    std::shared_ptr<AudioSystem> m_system;  // a search that hangs keeps it
    std::future<Result<FoundDevice>> m_result;
};
