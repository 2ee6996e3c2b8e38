#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "audio/devices/DeviceRank.h"
#include "audio/devices/routeClass.h"
#include "core/Result.h"

enum class CardKind {
    BuiltIn,    // into the computer; may have a microphone and speakers of its own
    Screen,     // the sound of HDMI or DisplayPort; whether it has speakers isn't known
    Board,      // on the pins of a small computer
    Camera,     // a USB device whose microphone hears the room
    Headset,    // or the player
    UsbAudio,   // an interface, or a guitar cable with a USB plug
    Interface,  // in a slot, or on FireWire
};

/// A way into a sound card, out of it, or both.
struct CardDevice {
    std::string address;  // "USB,0": the card's own name, not the number that it happens to have
    std::string name;     // "Scarlett Solo USB"
    int card;
    CardKind kind;
    bool canRecord;
    bool canPlay;

    GuitarPlace place() const;
    /// Its microphone and speaker, if it has any, hear each other.
    bool isOpenToTheRoom() const { return place() == GuitarPlace::BuiltIn; }
    bool operator==(const CardDevice&) const = default;
};

/// As the kernel tells, which disturbs nobody's sound. `root` has its folders "proc" and "sys".
std::vector<CardDevice> soundCards(const std::filesystem::path& root = "/");

/// Where the guitar goes in, and where the sound comes out: mostly the same device. A guitar cable
/// with a USB plug has no way out; then the built-in card plays.
struct CardPair {
    CardDevice input;
    CardDevice output;

    bool isOneCard() const { return input == output; }
    GuitarPlace place() const { return input.place(); }
    std::string id() const;
    std::string name() const;
};
/// The id of what ALSA is set up to use: mostly one of these cards, but it doesn't say which.
inline constexpr char kAlsaDefault[] = "alsa";

/// The best first: see DeviceRank.
std::vector<CardPair> cardPairs(const std::vector<CardDevice>& cards);

/// The names of those jacks of the card that have something in them, such as "Headphone Jack". What
/// is built in counts as plugged in: "Internal Mic Phantom Jack". Nothing when the card can't tell.
std::vector<std::string> pluggedJacks(int card);
/// Of a built-in card. Only what is known to be one jack for both ways is taken for a headset.
AudioRoute builtInRoute(const std::vector<std::string>& pluggedJacks);
AudioRoute routeOf(const CardPair& cards);
/// Of the best.
AudioRoute likelyRoute(const std::vector<CardDevice>& cards);

/// Fails, and says what helps, when this user lacks the rights to the card's device files.
Result<void> mayOpenCard(int card, const std::filesystem::path& root = "/dev/snd");
