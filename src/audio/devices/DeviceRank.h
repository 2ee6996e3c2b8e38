#pragma once

#include <compare>

/// Why a device comes first or last, whatever card it is.
enum class Claim {
    Chosen,       // by the player, in the settings: "Play on"
    Interrupted,  // it went in the midst of a take, which goes on with it
    None,
};

/// Where the guitar is plugged in, most likely first.
enum class GuitarPlace {
    Interface,  // made for instruments; also a guitar cable with a USB plug
    Board,      // a sound card on the pins of a small computer
    Headset,    // its chip may be that of a cheap guitar cable
    BuiltIn,    // the computer's own card, or a webcam: its microphone hears the room
    Unknown,    // it doesn't say which card it plays, and may be one of the others
};

/// How the sound gets there, with the least delay first.
enum class SoundPath {
    Direct,   // the card itself, or JACK
    Desktop,  // PulseAudio
};

/// What makes a sound card or a server better than another: the first line that differs decides. A
/// server ranks as the card that it plays.
///
/// The sound starts with the best. Of several that are as good, it is the first in the system's
/// list: JACK, which lets other programs play, too; then one card before two; then the lower
/// number. From then on only a better one takes its place, never one that is as good.
struct DeviceRank {
    Claim claim = Claim::None;
    GuitarPlace place = GuitarPlace::BuiltIn;
    SoundPath path = SoundPath::Direct;

    auto operator<=>(const DeviceRank&) const = default;
    constexpr bool isBetterThan(const DeviceRank& other) const { return *this < other; }
};
