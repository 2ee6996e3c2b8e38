#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "audio/devices/DeviceRank.h"
#include "audio/devices/PlayerSlot.h"
#include "audio/devices/routeClass.h"
#include "core/Result.h"

struct DeviceFormat {
    int32_t rateHz = 44100;
    int32_t frames = 256;  // of one period

    bool operator==(const DeviceFormat&) const = default;
};

/// Why a device that runs is of no use to the player.
struct DeviceComplaint {
    std::string sign;  // in two words; "" if nothing is known to be wrong
    std::string reason;
};

/// A program that is wired to the ports for other programs.
struct OtherProgram {
    std::string name;
    bool takesSound = false;
    bool sendsSound = false;  // which is heard in place of the guitar

    bool operator==(const OtherProgram&) const = default;
};

/// What a server tells beside the sound.
struct ServerNews {
    DeviceComplaint complaint = {};
    std::vector<OtherProgram> otherPrograms = {};
    bool isRecorded = false;  // a program takes the sound where the card does
    /// The one that a take waits for: the server runs on without it, and calls for no sound.
    bool awaitsCard = false;
    /// The name of a better one, on which it would play if nothing recorded; "" without one.
    std::string waitingCard = {};
    /// Whoever started it has chosen the period, for all programs: `adapt` changes nothing.
    bool hasFixedPeriod = false;
};

/// For so long a take waits for its card, which the player may bring back, before another plays.
inline constexpr std::chrono::seconds kIsBrought{10};

/// A sound card, or a server in front of it, that is open. Main thread; no method waits for a
/// server. The destructor may: see deviceThreads.h.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;

    /// What the device really does, whatever it was asked for.
    virtual DeviceFormat format() const = 0;
    /// From its input to its output, while it plays.
    virtual int32_t delayFrames() const = 0;
    /// Asks a device that stays open for another format. What comes of it shows in `format`.
    virtual void adapt(const DeviceFormat& /*wish*/) {}
    virtual AudioRoute route() = 0;
    /// Once, when a server may have led us to another card.
    virtual bool hasNewRoute() { return false; }
    virtual void start(DevicePlayer& player) { m_player.set(&player); }
    /// Returns when the player is left alone. It can be started again.
    virtual void stop() { m_player.set(nullptr); }
    /// False when the card was pulled out or the server ended.
    virtual bool isAlive() = 0;
    /// Now, whether a tool records. Then no other program is given the card.
    virtual void noteRecording(bool /*isRecording*/) {}
    /// A server lets others play at the same time: it may stay open while it is silent, and it sees
    /// to the priority of its threads.
    virtual bool isServer() const { return false; }
    /// As of the last `isAlive`.
    virtual ServerNews news() const { return {}; }
    /// The id of the card that a server has lost; "" otherwise. Such a server runs on, but is
    /// silent until somebody starts it again.
    virtual std::string lostCard() { return {}; }

protected:
    PlayerSlot m_player;  // plays each period, from the device's thread
};

struct DeviceInfo {
    std::string id;    // the same whenever the device is plugged in
    std::string name;  // for the player
    /// A server that lets others use its sound cards. When it has gone, it may be back in a moment.
    bool sharesCards = false;
    DeviceRank rank{};
    /// Why a server that runs can't be played on, if that is known.
    std::string trouble = {};

    /// A card that the player has added to the computer, itself.
    bool isAdded() const { return !sharesCards && rank.place < GuitarPlace::BuiltIn; }
};

/// What is known of a device without touching it, the worst last.
enum class Access {
    Free,
    Unknown,     // only opening it tells, which disturbs nobody
    Given,       // by another program, whose sound stops there as soon as we ask for it
    HeldByOpen,  // it needs a card that the open device holds
    Taken,       // by another program
};

/// All the devices that there are.
class AudioSystem {
public:
    virtual ~AudioSystem() = default;
    /// The best first: see DeviceRank.
    virtual std::vector<DeviceInfo> list() = 0;
    /// While the device `openId` is open.
    virtual Access accessTo(const std::string& /*id*/, const std::string& /*openId*/) {
        return Access::Unknown;
    }
    /// May take long. Not on the main thread, which may ask for the list meanwhile.
    virtual Result<std::unique_ptr<AudioDevice>> open(const std::string& id,
                                                      const DeviceFormat& wish) = 0;
};

/// JACK, the sound cards, PulseAudio, and what ALSA is set up to use.
std::shared_ptr<AudioSystem> systemAudio();
