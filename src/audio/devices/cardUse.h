#pragma once

#include <filesystem>

#include "audio/devices/AudioDevice.h"
#include "audio/devices/soundCards.h"

/// What stands in the way of opening these cards while those in `open`, an id, are open. As the
/// kernel tells, which disturbs nobody's sound.
Access accessTo(const CardPair& cards, const std::string& open,
                const std::filesystem::path& asound = "/proc/asound",
                const std::filesystem::path& devices = "/dev/snd");

/// Whether this program has it open. One that doesn't answer takes many seconds to close.
bool isOpenHere(const CardDevice& card, const std::filesystem::path& root = "/dev/snd");
