#include <alsa/asoundlib.h>

#include <algorithm>

#include "audio/devices/JackDevice.h"
#include "audio/devices/PulseDevice.h"
#include "audio/devices/alsa/AlsaDevice.h"
#include "audio/devices/cardUse.h"

namespace {

/// Whoever asks for a device learns why it doesn't open; the library would print pages of it.
void keepQuiet(const char*, int, const char*, int, const char*, ...) {}

class SystemAudio : public AudioSystem {
public:
    SystemAudio() { snd_lib_error_set_handler(keepQuiet); }

    std::vector<DeviceInfo> list() override {
        std::vector<DeviceInfo> all{{kJack, "JACK", true}};
        std::vector<DeviceInfo> builtIn;
        for (const CardPair& pair : cardPairs(soundCards())) {
            const bool isInterface = pair.input.isInterface();
            (isInterface ? all : builtIn).push_back({pair.id(), pair.name(), false, isInterface});
        }
        // When the desktop holds the interface, the guitar is still there, not in a built-in card.
        const bool hasInterface = all.size() > 1;
        builtIn.insert(hasInterface ? builtIn.begin() : builtIn.end(),
                       {kPulse, "PulseAudio", true});
        all.insert(all.end(), builtIn.begin(), builtIn.end());
        all.push_back({.id = kAlsaDefault, .name = "ALSA", .isAnyCard = true});
        return all;
    }

    Access accessTo(const std::string& id, const std::string& openId) override {
        // The server would find its cards taken, and play into nothing.
        if (id == kPulse && openId.starts_with(kAlsaDefault)) {
            return isPulseRunning() ? Access::HeldByOpen : Access::Taken;
        }
        const auto pairs = cardPairs(soundCards());
        const auto pair = std::ranges::find(pairs, id, &CardPair::id);
        return pair == pairs.end() ? Access::Unknown : ::accessTo(*pair, openId);
    }

    Result<std::unique_ptr<AudioDevice>> open(const std::string& id,
                                              const DeviceFormat& wish) override {
        if (id == kJack) return openJack(wish);
        if (id == kPulse) return openPulse(wish);
        if (id == kAlsaDefault) return openAlsaDefault(wish);
        const auto pairs = cardPairs(soundCards());
        const auto pair = std::ranges::find(pairs, id, &CardPair::id);
        if (pair == pairs.end()) return Failure{"It isn't plugged in."};
        return openCards(*pair, wish);
    }

private:
    static constexpr char kJack[] = "jack";
    static constexpr char kPulse[] = "pulse";
};

}  // namespace

std::shared_ptr<AudioSystem> systemAudio() { return std::make_shared<SystemAudio>(); }
