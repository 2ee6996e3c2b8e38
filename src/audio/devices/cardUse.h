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

/// Whether a program with a name that begins so has the card open: "jackd".
bool isOpenIn(const std::string& program, const CardDevice& card,
              const std::filesystem::path& asound = "/proc/asound");

/// Which cards a sound server plays for us is its secret. So it is those that are open, and of
/// several the one that may howl; the best when none is.
AudioRoute playedRoute(const std::vector<CardDevice>& cards,
                       const std::filesystem::path& asound = "/proc/asound");
