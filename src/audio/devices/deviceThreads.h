#pragma once

#include <atomic>
#include <chrono>
#include <future>
#include <memory>

#include "audio/devices/AudioDevice.h"

// Opening and closing a device waits for its server, and for ever when that hangs. So both happen
// on threads that nobody has to wait for.

void runDeviceJob(std::packaged_task<void()> job);

/// One that ends with the closing of a device.
void runClosingJob(std::packaged_task<void()> job);

/// Leaves the player alone at once, and closes the device on a thread of its own. Null is ignored.
void closeDevice(std::unique_ptr<AudioDevice> device, std::shared_ptr<AudioSystem> itsSystem);
/// Before a device is opened: it may be one that is still being closed. A second at most, and only
/// while somebody waits.
void awaitClosedDevices(const std::atomic<bool>& isAbandoned);

/// For the end of the program. False when a job is still running `limit` after the last device
/// began to close.
bool awaitDeviceJobs(std::chrono::milliseconds limit);
