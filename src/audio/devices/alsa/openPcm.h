#pragma once

#include <zita-alsa-pcmi.h>

#include <memory>
#include <string>

#include "audio/devices/AudioDevice.h"

/// Opens one way of a card: that format which is nearest to the wish among all that it can do. Its
/// buffer holds so many periods. `name` is ALSA's, such as "hw:USB,0". Fails at once where another
/// program has the card.
Result<std::unique_ptr<Alsa_pcmi>> openPcm(const std::string& name, snd_pcm_stream_t direction,
                                           const DeviceFormat& wish, unsigned periods);
