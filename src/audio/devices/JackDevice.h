#pragma once

#include "audio/devices/AudioDevice.h"

class KeptWires;

/// The ports of this program at a JACK server that is running, PipeWire's too: the sound card's,
/// and those for other programs. The default server, or the one that JACK_DEFAULT_SERVER names.
/// What others had wired to them at the device before is wired again.
Result<std::unique_ptr<AudioDevice>> openJack(const DeviceFormat& wish,
                                              std::shared_ptr<KeptWires> kept);
/// Why a server that runs doesn't let us play; "" if it may, or if none runs.
std::string whyNoJack();
