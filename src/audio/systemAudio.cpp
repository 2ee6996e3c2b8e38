#include <alsa/asoundlib.h>

#include <algorithm>

#include "audio/JackDevice.h"
#include "audio/RtAudioDevice.h"

namespace {

/// Whoever asks for a device learns why it doesn't open; the library would print pages of it.
void keepQuiet(const char*, int, const char*, int, const char*, ...) {}

class SystemAudio : public AudioSystem {
public:
    SystemAudio() { snd_lib_error_set_handler(keepQuiet); }

    std::vector<DeviceInfo> list() override {
        std::vector<DeviceInfo> usb;
        std::vector<DeviceInfo> builtIn;
        for (const CardDevice& card : soundCards()) {
            if (card.isDuplex) (card.isUsb ? usb : builtIn).push_back({card.id, card.name});
        }
        std::vector<DeviceInfo> all{{kJack, "JACK"}};
        const auto add = [&all](const std::vector<DeviceInfo>& more) {
            all.insert(all.end(), more.begin(), more.end());
        };
        add(usb);
        // When the desktop holds the USB card, the guitar is still there and not in a built-in one.
        const DeviceInfo pulse{kPulse, "PulseAudio"};
        if (!usb.empty()) all.push_back(pulse);
        add(builtIn);
        if (usb.empty()) all.push_back(pulse);
        all.push_back({kAlsaDefault, "ALSA"});
        return all;
    }

    Result<std::unique_ptr<AudioDevice>> open(const std::string& id,
                                              const DeviceFormat& wish) override {
        if (id == kJack) return openJack(wish);
        if (id == kPulse) return openPulse(wish);
        if (id == kAlsaDefault) return openAlsaDefault(wish);
        const auto cards = soundCards();
        const auto card = std::ranges::find(cards, id, &CardDevice::id);
        if (card == cards.end()) return Failure{"It isn't plugged in."};
        return openCard(*card, wish);
    }

private:
    static constexpr char kJack[] = "jack";
    static constexpr char kPulse[] = "pulse";
    static constexpr char kAlsaDefault[] = "alsa";
};

}  // namespace

std::shared_ptr<AudioSystem> systemAudio() { return std::make_shared<SystemAudio>(); }
