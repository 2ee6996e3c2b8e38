#include <alsa/asoundlib.h>

#include <algorithm>
#include <optional>

#include "audio/devices/CardWires.h"
#include "audio/devices/JackDevice.h"
#include "audio/devices/PulseDevice.h"
#include "audio/devices/alsa/AlsaDevice.h"
#include "audio/devices/alsa/CardReservation.h"
#include "audio/devices/cardUse.h"

namespace {

/// Whoever asks for a device learns why it doesn't open; the library would print pages of it.
void keepQuiet(const char*, int, const char*, int, const char*, ...) {}

/// With the rank of the card that the server has open. PipeWire plays any of them. Who starts a
/// server with a card that the kernel doesn't know of, on FireWire or another computer, knows what
/// it is for.
DeviceInfo describeJack(const std::string& id, const std::vector<CardDevice>& cards) {
    std::optional<GuitarPlace> best;
    for (const CardDevice& one : cards) {
        if (isOpenIn("jackd", one)) best = std::min(best.value_or(one.place()), one.place());
    }
    const DeviceRank rank{.place = best.value_or(GuitarPlace::Interface)};
    return {id, "JACK", true, rank, whyNoJack()};
}

class SystemAudio : public AudioSystem {
public:
    SystemAudio() { snd_lib_error_set_handler(keepQuiet); }

    std::vector<DeviceInfo> list() override {
        const std::vector<CardDevice> cards = soundCards();
        const std::vector<CardPair> pairs = cardPairs(cards);
        const auto best = pairs.empty() ? GuitarPlace::BuiltIn : pairs.front().place();
        std::vector<DeviceInfo> all{describeJack(kJack, cards)};
        for (const CardPair& pair : pairs) {
            all.push_back({pair.id(), pair.name(), false, {.place = pair.place()}});
        }
        // When the desktop holds the interface, the guitar is still there, not in a built-in card.
        const DeviceRank desktop{.place = best, .path = SoundPath::Desktop};
        all.push_back({kPulse, "PulseAudio", true, desktop});
        all.push_back({kAlsaDefault, "ALSA", false, {.place = GuitarPlace::Unknown}});
        std::ranges::stable_sort(all, {}, &DeviceInfo::rank);
        return all;
    }

    Access accessTo(const std::string& id, const std::string& openId) override {
        // The server would find its cards taken, and play into nothing.
        if (id == kPulse && openId.starts_with(kAlsaDefault)) {
            return isPulseRunning() ? Access::HeldByOpen : Access::Taken;
        }
        const auto pairs = cardPairs(soundCards());
        const auto pair = std::ranges::find(pairs, id, &CardPair::id);
        if (pair == pairs.end()) return Access::Unknown;
        const Access access = ::accessTo(*pair, openId);
        const bool isInterface = pair->output.place() <= GuitarPlace::Board;
        return access == Access::Taken && isInterface && CardReservation::wouldBeGiven(pair->input)
                   ? Access::Given
                   : access;
    }

    Result<std::unique_ptr<AudioDevice>> open(const std::string& id,
                                              const DeviceFormat& wish) override {
        if (id == kJack) return openJack(wish, m_kept);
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
    const std::shared_ptr<KeptWires> m_kept = std::make_shared<KeptWires>();
};

}  // namespace

std::shared_ptr<AudioSystem> systemAudio() { return std::make_shared<SystemAudio>(); }
