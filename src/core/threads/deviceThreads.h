#pragma once

#include <atomic>
#include <chrono>
#include <future>

// Opening and closing a device waits for its server, and for ever when that hangs. So both happen
// on threads that nobody has to wait for.

void runDeviceJob(std::packaged_task<void()> job);

/// One that ends with the closing of a device.
void runClosingJob(std::packaged_task<void()> job);

/// Before a device is opened: it may be one that is still being closed. A second at most, and only
/// while somebody waits.
void awaitClosedDevices(const std::atomic<bool>& isAbandoned);

/// For the end of the program, where all devices close at the same time. False when a job is still
/// running when the last of them has had that much time.
bool awaitDeviceJobs(std::chrono::milliseconds patience = std::chrono::seconds(1));
