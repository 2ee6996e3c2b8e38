#pragma once

#include <zita-alsa-pcmi.h>

#include <memory>
#include <string>

#include "audio/devices/AudioDevice.h"

/// Of a period at another rate. As many as wished at 44.1 kHz would last less than half as long at
/// 96 kHz: then there are twice as many.
int32_t framesAt(int32_t rateHz, const DeviceFormat& wish);

/// Opens one way of a card: that format which is nearest to the wish among all that it can do. Its
/// buffer holds so many periods. `name` is ALSA's, such as "hw:USB,0". Fails at once where another
/// program has the card.
Result<std::unique_ptr<Alsa_pcmi>> openPcm(const std::string& name, snd_pcm_stream_t direction,
                                           const DeviceFormat& wish, unsigned periods);
