#pragma once

#include "audio/devices/AudioDevice.h"
#include "audio/devices/soundCards.h"

/// The sound cards themselves, for nobody else as long as they are open.
Result<std::unique_ptr<AudioDevice>> openCards(const CardPair& cards, const DeviceFormat& wish);
/// Whatever ALSA is set up to use.
Result<std::unique_ptr<AudioDevice>> openAlsaDefault(const DeviceFormat& wish);
