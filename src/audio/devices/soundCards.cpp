#include "audio/devices/soundCards.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <fstream>
#include <set>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/text/lowerCase.h"

namespace fs = std::filesystem;

namespace {

/// " 1 [USB            ]: USB-Audio - Scarlett Solo USB" has the name at its end.
std::string cardName(const fs::path& root, int card) {
    std::ifstream file(root / "cards");
    for (std::string line; std::getline(file, line);) {
        int number = -1;
        const std::size_t dash = line.find(" - ");
        if (std::sscanf(line.c_str(), "%d [", &number) == 1 && number == card &&
            line.find(" [") != std::string::npos && dash != std::string::npos) {
            return line.substr(dash + 3);
        }
    }
    return "Sound card " + std::to_string(card + 1);
}

std::string firstLine(const fs::path& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

/// Where a symbolic link of the kernel's points: "usb" for the "subsystem" of a USB device.
std::string target(const fs::path& link) {
    std::error_code none;
    return fs::read_symlink(link, none).filename();
}

/// Whether the USB device says that one of its ends is worn on the head or stands on a desk, and is
/// microphone and speaker in one. `descriptors` are its own, as the kernel has them.
bool hasHeadsetTerminal(std::string_view descriptors) {
    const auto byte = [&descriptors](std::size_t at) {
        return static_cast<unsigned char>(descriptors[at]);
    };
    constexpr int kInterface = 0x04, kOfAudio = 0x24, kAudio = 1, kControl = 1;
    constexpr int kInput = 2, kOutput = 3, kBothWays = 0x04;  // the high byte of a terminal's type
    bool isControl = false;
    while (descriptors.size() >= 2 && byte(0) >= 2 && byte(0) <= descriptors.size()) {
        const std::size_t size = byte(0);
        if (byte(1) == kInterface && size >= 9) {
            isControl = byte(5) == kAudio && byte(6) == kControl;
        } else if (isControl && byte(1) == kOfAudio && size >= 6) {
            const bool isTerminal = byte(2) == kInput || byte(2) == kOutput;
            if (isTerminal && byte(5) == kBothWays) return true;
        }
        descriptors.remove_prefix(size);
    }
    return false;
}

constexpr std::uintmax_t kMostDescriptorBytes = 1 << 20;

/// Many headsets call their ends a plain microphone and a plain speaker, as interfaces do: then
/// only the name tells.
bool isHeadset(const fs::path& usbDevice) {
    const std::string name = lowerCase(firstLine(usbDevice / "product"));
    const auto descriptors = readWhole(usbDevice / "descriptors", kMostDescriptorBytes);
    return name.find("headset") != name.npos || (descriptors && hasHeadsetTerminal(*descriptors));
}

bool isCamera(const fs::path& usbDevice) {
    return std::ranges::any_of(namesIn(usbDevice), [&usbDevice](const std::string& name) {
        return firstLine(usbDevice / name / "bInterfaceClass") == "0e";  // video
    });
}

/// `device` is what the card belongs to: one interface of a USB device, whose others lie beside it.
CardKind kindOf(const fs::path& device) {
    const std::string bus = target(device / "subsystem");
    if (bus == "usb") {
        std::error_code none;
        const fs::path whole = fs::canonical(device, none).parent_path();
        if (isCamera(whole)) return CardKind::Camera;
        return isHeadset(whole) ? CardKind::Headset : CardKind::UsbAudio;
    }
    if (bus == "firewire") return CardKind::Interface;
    if (bus != "pci") return CardKind::BuiltIn;
    const std::string driver = target(device / "driver");  // the second one is a virtual machine's
    const bool isOnBoard = driver == "snd_hda_intel" || driver == "snd_intel8x0";
    return isOnBoard ? CardKind::BuiltIn : CardKind::Interface;
}

bool isOfScreen(const std::string& description) {
    const std::string text = lowerCase(description);
    return text.find("hdmi") != text.npos || text.find("displayport") != text.npos;
}

/// The computer itself, not its mouse.
bool runsOnBattery(const fs::path& root) {
    const fs::path supplies = root / "sys/class/power_supply";
    return std::ranges::any_of(namesIn(supplies), [&supplies](const std::string& name) {
        return firstLine(supplies / name / "type") == "Battery" &&
               firstLine(supplies / name / "scope") != "Device";
    });
}

/// To the kernel, a sound card on the pins of a small computer looks like one that is built in. But
/// such a computer has no microphone, so the card is the only one on the board that records.
/// Laptops and tablets with the same chips do have one, and a battery. PCs have no device tree,
/// "of_node", nor have cards that are mere software.
void findCardOnPins(std::vector<CardDevice>& devices, const fs::path& root) {
    const auto recordsOnBoard = [&root](const CardDevice& one) {
        const fs::path card = root / "sys/class/sound" / ("card" + std::to_string(one.card));
        std::error_code none;
        return one.kind == CardKind::BuiltIn && one.canRecord &&
               fs::exists(card / "device/of_node", none);
    };
    std::set<int> cards;
    for (const CardDevice& one : devices) {
        if (recordsOnBoard(one)) cards.insert(one.card);
    }
    if (cards.size() != 1 || runsOnBattery(root)) return;
    for (CardDevice& one : devices) {
        if (recordsOnBoard(one)) one.kind = CardKind::Board;
    }
}

}  // namespace

GuitarPlace CardDevice::place() const {
    switch (kind) {
        case CardKind::BuiltIn:
        case CardKind::Screen:
        case CardKind::Camera: return GuitarPlace::BuiltIn;
        case CardKind::Board: return GuitarPlace::Board;
        case CardKind::Headset: return GuitarPlace::Headset;
        case CardKind::UsbAudio:
        case CardKind::Interface: break;
    }
    return GuitarPlace::Interface;
}

/// "01-00: USB Audio : USB Audio : playback 1 : capture 1"
std::vector<CardDevice> soundCards(const fs::path& root) {
    const fs::path asound = root / "proc/asound";
    std::vector<CardDevice> devices;
    std::ifstream file(asound / "pcm");
    for (std::string line; std::getline(file, line);) {
        int card = 0;
        int device = 0;
        if (std::sscanf(line.c_str(), "%d-%d:", &card, &device) != 2) continue;
        const std::string folder = "card" + std::to_string(card);
        std::string name = cardName(asound, card);
        const bool canRecord = line.find(": capture") != std::string::npos;
        CardKind kind = kindOf(root / "sys/class/sound" / folder / "device");
        if (kind == CardKind::BuiltIn && !canRecord && isOfScreen(name + line)) {
            kind = CardKind::Screen;
        }
        if (device > 0) name.append(" ").append(std::to_string(device + 1));
        devices.push_back({firstLine(asound / folder / "id") + "," + std::to_string(device), name,
                           card, kind, canRecord, line.find(": playback") != std::string::npos});
    }
    findCardOnPins(devices, root);
    return devices;
}

std::string CardPair::id() const {
    return "alsa:" + input.address + (isOneCard() ? "" : " alsa:" + output.address);
}

std::string CardPair::name() const {
    return isOneCard() ? input.name : input.name + ", " + output.name;
}

std::vector<CardPair> cardPairs(const std::vector<CardDevice>& cards) {
    const auto isDuplex = [](const CardDevice& one) { return one.canRecord && one.canPlay; };
    // A screen may have no speakers, so its card is the last choice.
    const auto speaker = std::ranges::min_element(cards, {}, [&isDuplex](const CardDevice& one) {
        return isDuplex(one) ? 0 : !one.canPlay ? 3 : one.kind == CardKind::Screen ? 2 : 1;
    });
    std::vector<CardPair> pairs;
    for (const CardDevice& one : cards) {
        const bool isUsb = one.kind == CardKind::UsbAudio || one.kind == CardKind::Headset;
        const bool isCable = isUsb && !one.canPlay;
        if (isDuplex(one)) pairs.push_back({one, one});
        if (isCable && speaker->canPlay) pairs.push_back({one, *speaker});
    }
    std::ranges::stable_partition(pairs, [](const CardPair& pair) { return pair.isOneCard(); });
    std::ranges::stable_sort(pairs, {}, &CardPair::place);
    return pairs;
}

AudioRoute builtInRoute(const std::vector<std::string>& pluggedJacks) {
    bool headset = false, headphones = false, cable = false;
    bool tellsOfItself = false, microphone = false;
    const bool hasSpeaker = std::ranges::count(pluggedJacks, "Speaker Phantom Jack") > 0;
    for (const std::string& jack : pluggedJacks) {
        const auto is = [&jack](const char* word) { return jack.find(word) != jack.npos; };
        if (is("Phantom")) {  // built in, or it can't tell whether anything is plugged in
            tellsOfItself = true;
            // The kernel leaves out "Internal" where there is no other microphone.
            microphone |= is("Internal Mic") || (hasSpeaker && jack == "Mic Phantom Jack");
            continue;
        }
        headset |= is("Headset");
        headphones |= is("Headphone");
        cable |= is("Mic") || (is("Line") && !is("Line Out"));
    }
    if (headset) return {"MicrophoneWired", "Headphones"};
    const bool hearsTheRoom = !cable && (microphone || !tellsOfItself);
    return {headphones || !hearsTheRoom ? "USBAudio" : "MicrophoneBuiltIn",
            headphones ? "Headphones" : "Speaker"};
}

AudioRoute routeOf(const CardPair& cards) {
    const AudioRoute wired{"USBAudio", "USBAudio"};
    const AudioRoute room =
        cards.output.isOpenToTheRoom() ? builtInRoute(pluggedJacks(cards.output.card)) : wired;
    return {cards.input.isOpenToTheRoom() ? room.input : wired.input, room.output};
}

AudioRoute likelyRoute(const std::vector<CardDevice>& cards) {
    const auto pairs = cardPairs(cards);
    return pairs.empty() ? AudioRoute{"USBAudio", "USBAudio"} : routeOf(pairs.front());
}

Result<void> mayOpenCard(int card, const fs::path& root) {
    const std::string number = std::to_string(card);
    for (const std::string& name : namesIn(root)) {
        if (name != "controlC" + number && !name.starts_with("pcmC" + number + "D")) continue;
        if (access((root / name).c_str(), R_OK | W_OK) == 0 || errno != EACCES) continue;
        return Failure{
            "You have no permission to record and play with it. Add your user to the group "
            "\"audio\", then log in again."};
    }
    return {};
}
