#pragma once

#include "audio/devices/AudioDevice.h"

/// What the player chose in the desktop's own sound settings.
Result<std::unique_ptr<AudioDevice>> openPulse(const DeviceFormat& wish);
/// As its socket tells, at once.
bool isPulseRunning();
