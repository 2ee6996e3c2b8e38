/*
 * Builds small copies of the kernel's /proc and /sys lists in a temporary folder and checks which
 * sound cards are read from them and of what kind they are. Other tests hand cards or jack names
 * straight to the code that pairs inputs with outputs or finds the route, and check whether a
 * built-in microphone would howl. Each made-up machine has a root folder of its own, so that none
 * sees another's cards.
 */
#include "audio/devices/soundCards.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "support/TempHome.h"

namespace fs = std::filesystem;

namespace {

void write(const fs::path& file, const std::string& text) {
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

TEST(SoundCards, oneWithoutRightsNamesTheGroup) {
    const auto root = tempHome.path / "snd";
    // The numbers 1 and 10 begin alike, so a search for card 1 by mere prefix would also meet the
    // locked file of card 10.
    for (const char* name : {"controlC1", "pcmC1D0c", "pcmC10D0c"}) {
        write(root / name, "");
        fs::permissions(root / name, fs::perms::all);
    }
    fs::permissions(root / "pcmC10D0c", fs::perms::none);
    // Without the right to pass through this folder, another user couldn't reach the files in it.
    fs::permissions(tempHome.path, fs::perms::group_exec | fs::perms::others_exec,
                    fs::perm_options::add);
    const bool isRoot = getuid() == 0;  // who may open anything
    // Only the real user ID changes. The effective one stays root, which allows the change back
    // below. access() judges by the real one, open() by the effective one.
    ASSERT_TRUE(!isRoot || setresuid(65534, 0, 0) == 0);
    const Result<void> first = mayOpenCard(1, root), second = mayOpenCard(10, root);
    ASSERT_TRUE(!isRoot || setresuid(0, 0, 0) == 0);
    EXPECT_TRUE(first);
    EXPECT_NE(second.error().find("group \"audio\""), std::string::npos);
}

TEST(SoundCards, aServerOnALaptopWithoutAnInterfaceWouldHowl) {
    // The last two values tell whether the card records and whether it plays.
    const CardDevice builtIn{"PCH,0", "Built in", 98, CardKind::BuiltIn, true, true};
    const CardDevice usb{"USB,0", "Interface", 99, CardKind::UsbAudio, true, true};
    EXPECT_TRUE(isBuiltInMicrophoneOnSpeaker(likelyRoute({builtIn})));
    EXPECT_FALSE(isBuiltInMicrophoneOnSpeaker(likelyRoute({builtIn, usb})));
}

/// The folders and links that the kernel makes for one card.
void plugIn(const fs::path& root, const std::string& number, const char* id, const char* bus,
            const char* driver, std::initializer_list<const char*> interfaceClasses) {
    write(root / "proc/asound" / ("card" + number) / "id", id);
    // `whole` stands for the device and `0` for the part of it that the sound card's link leads
    // to, so files such as `product` lie one folder above that.
    const fs::path whole = root / "sys/devices" / ("of" + number);
    const fs::path device = whole / "0";
    for (const char* one : interfaceClasses) write(whole / one / "bInterfaceClass", one);
    fs::create_directories(device);
    // The targets of these two links aren't made, so only the last part of a link's text tells the
    // bus or the driver. A link that exists already makes this throw, so a card number can be used
    // once per root.
    fs::create_symlink(fs::path("../../../bus") / bus, device / "subsystem");
    fs::create_symlink(fs::path("../../../drivers") / driver, device / "driver");
    fs::create_directories(root / "sys/class/sound" / ("card" + number));
    fs::create_symlink(device, root / "sys/class/sound" / ("card" + number) / "device");
}

TEST(SoundCards, areReadFromTheKernelsLists) {
    const auto root = tempHome.path / "machine";
    // Cards that aren't listed here are named by their number plus one: card 3 becomes "Sound card
    // 4".
    write(root / "proc/asound/cards",
          " 0 [PCH            ]: HDA-Intel - HDA Intel PCH\n"
          "                      HDA Intel PCH at 0xf7e10000 irq 32\n"
          " 2 [USB            ]: USB-Audio - Solo - USB\n"
          "                      Maker Solo USB at usb-0000:00:14.0-3, high speed\n");
    // Each line is one device of a card: 00-03 is device 3 of card 0, and becomes "PCH,3" below.
    write(root / "proc/asound/pcm",
          "00-00: ALC892 Analog : ALC892 Analog : playback 1 : capture 1\n"
          "00-03: HDMI 0 : HDMI 0 : playback 1\n"
          "02-00: USB Audio : USB Audio : playback 1 : capture 1\n"
          "03-00: USB Audio : USB Audio : capture 1\n"
          "04-00: ICE1724 : ICE1724 : playback 1 : capture 1\n"
          "05-00: BeBoB : FireWire : playback 1 : capture 1\n"
          "06-00: SOF : Codec : playback 1 : capture 1\n"
          "07-00: USB Audio : USB Audio : playback 1 : capture 1\n"
          "08-00: USB Audio : USB Audio : playback 1 : capture 1\n"
          "09-00: USB Audio : USB Audio : playback 1 : capture 1\n");
    plugIn(root, "0", "PCH\n", "pci", "snd_hda_intel", {});
    plugIn(root, "2", "USB\n", "usb", "snd-usb-audio", {"01"});
    // In USB, class 01 is audio and 0e is video; a device with both is expected to be a camera.
    plugIn(root, "3", "Webcam\n", "usb", "snd-usb-audio", {"01", "0e"});
    plugIn(root, "4", "M2496\n", "pci", "snd_ice1724", {});
    plugIn(root, "5", "Fire\n", "firewire", "snd-bebob", {});
    plugIn(root, "6", "sofhda\n", "platform", "skl_hda_dsp_generic", {});
    plugIn(root, "7", "Named\n", "usb", "snd-usb-audio", {"01"});
    // The bus, driver and class are those of card 2, so the product's name has to tell that this
    // is a headset.
    write(root / "sys/devices/of7/product", "Gaming Headset 7.1\n");
    plugIn(root, "8", "Worn\n", "usb", "snd-usb-audio", {"01"});
    // The interface that controls sound, and in it an output that is worn on the head
    const char kDescriptors[] =
        "\x09\x04\x00\x00\x00\x01\x01\x00\x00"
        "\x09\x24\x03\x06\x02\x04\x05\x02\x00";
    // The length is given because the bytes contain zeros, at which a C string would end; the
    // literal's own closing zero is left out.
    write(root / "sys/devices/of8/descriptors", {kDescriptors, sizeof(kDescriptors) - 1});

    // It is pulled out while it is looked at: its files are there, but can't be read.
    plugIn(root, "9", "Pulled\n", "usb", "snd-usb-audio", {"01"});
    // Opening this file works, but reading it from the start fails, as nothing is mapped at
    // address 0. The card still has to be listed, as an ordinary USB one.
    fs::create_symlink("/proc/self/mem", root / "sys/devices/of9/descriptors");

    using enum CardKind;
    const std::vector<CardDevice> expected{
        {"PCH,0", "HDA Intel PCH", 0, BuiltIn, true, true},
        {"PCH,3", "HDA Intel PCH 4", 0, Screen, false, true},
        {"USB,0", "Solo - USB", 2, UsbAudio, true, true},
        {"Webcam,0", "Sound card 4", 3, Camera, true, false},
        {"M2496,0", "Sound card 5", 4, Interface, true, true},
        {"Fire,0", "Sound card 6", 5, Interface, true, true},
        {"sofhda,0", "Sound card 7", 6, BuiltIn, true, true},
        {"Named,0", "Sound card 8", 7, Headset, true, true},
        {"Worn,0", "Sound card 9", 8, Headset, true, true},
        {"Pulled,0", "Sound card 10", 9, UsbAudio, true, true},
    };
    EXPECT_EQ(soundCards(root), expected);
    EXPECT_TRUE(soundCards(root / "nowhere").empty());
}

/// To the kernel, a card on the pins of a small computer looks like one that is built in.
TEST(SoundCards, oneOnThePinsIsAnInterfaceWhereNothingBuiltInRecords) {
    struct Case {
        const char* computer;
        const char* secondCard;
        bool hasDeviceTree;
        // A battery of scope "Device" is one in an accessory, such as a mouse; "System" means that
        // it powers the computer.
        const char* scopeOfBattery;
        CardKind kind;
        bool wouldHowl;
    };
    const char* const kHeadphones = "98-00: Headphones : Headphones : playback 8\n";
    // Each row changes one thing against the first. Card 99 is a Board while it is in a device
    // tree, no battery powers the computer and no other card from the tree records.
    const Case kCases[] = {
        {"a board with a wireless mouse", kHeadphones, true, "Device", CardKind::Board, false},
        {"a tablet", kHeadphones, true, "System", CardKind::BuiltIn, true},
        {"a PC", kHeadphones, false, "Device", CardKind::BuiltIn, true},
        {"a board with a microphone", "98-00: Codec : Codec : playback 1 : capture 1\n", true,
         "Device", CardKind::BuiltIn, true},
        {"a board with a card that is software", "98-00: Loopback PCM : playback 8 : capture 8\n",
         true, "Device", CardKind::Board, false},
        {"a board and a card with two inputs", "99-01: Aux : Aux : capture 1\n", true, "Device",
         CardKind::Board, false},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.computer);
        const auto root = tempHome.path / one.computer;
        write(root / "proc/asound/cards", "97 [vc4hdmi0       ]: vc4-hdmi - vc4-hdmi-0\n");
        // In the last row, the middle line is a second device of card 99, and card 98 has no line
        // at all. There are three entries all the same, and the last is 99-00 in every row.
        write(root / "proc/asound/pcm", "97-00: MAI PCM : MAI PCM : playback 1\n" +
                                            std::string(one.secondCard) +
                                            "99-00: HiFi : HiFi : playback 1 : capture 1\n");
        write(root / "sys/class/power_supply/battery/type", "Battery\n");
        write(root / "sys/class/power_supply/battery/scope", one.scopeOfBattery);
        for (const char* number : {"97", "98", "99"}) {
            plugIn(root, number, "Card\n", "platform", "sound-card", {});
            const std::string loopback = std::string(number) + "-00: Loopback";
            // A loopback card is software, so the device tree has no node for it, and its capture
            // line doesn't make card 99 built in.
            if (one.hasDeviceTree && !std::string_view(one.secondCard).starts_with(loopback))
                write(root / ("sys/devices/of" + std::string(number)) / "0/of_node", "");
        }
        const std::vector<CardDevice> cards = soundCards(root);
        ASSERT_EQ(cards.size(), 3u);
        EXPECT_EQ(cards[0].kind, CardKind::Screen);
        EXPECT_EQ(cards[2].kind, one.kind);
        EXPECT_EQ(isBuiltInMicrophoneOnSpeaker(likelyRoute(cards)), one.wouldHowl);
    }
}

TEST(SoundCards, theGuitarGoesIntoAnInterfaceFirst) {
    const CardDevice builtIn{"pch", "Built-in", 0, CardKind::BuiltIn, true, true};
    const CardDevice screen{"hdmi", "Screen", 0, CardKind::Screen, false, true};
    const CardDevice jack{"jack", "Headphones", 5, CardKind::BuiltIn, false, true};
    const CardDevice pins{"pins", "On the pins", 6, CardKind::Board, true, true};
    const CardDevice usb{"usb", "Interface", 1, CardKind::UsbAudio, true, true};
    const CardDevice slot{"slot", "In a slot", 4, CardKind::Interface, true, true};
    const CardDevice cable{"cable", "Guitar cable", 2, CardKind::UsbAudio, true, false};
    const CardDevice headset{"headset", "Headset", 0, CardKind::Headset, true, true};
    // Its kind is a headset, but it can't play, so it is expected to be paired like the cable.
    const CardDevice cheapCable{"cheap", "Calls itself one", 1, CardKind::Headset, true, false};
    const CardDevice webcam{"webcam", "Webcam", 3, CardKind::Camera, true, false};
    // An id names the input and then the output, or a single card that does both. The order
    // counts: a slot card goes before a cable, and both before what is built in. The camera isn't
    // taken as an input, and the screen plays only where no other card can. Without both an input
    // and an output there is no pair.
    const std::pair<std::vector<CardDevice>, std::vector<std::string>> kCases[] = {
        {{builtIn, screen, usb}, {"alsa:usb", "alsa:pch"}},
        {{screen, builtIn, cable}, {"alsa:cable alsa:pch", "alsa:pch"}},
        {{builtIn, cable, slot}, {"alsa:slot", "alsa:cable alsa:pch", "alsa:pch"}},
        {{builtIn, webcam}, {"alsa:pch"}},
        {{headset, builtIn, usb}, {"alsa:usb", "alsa:headset", "alsa:pch"}},
        {{builtIn, cheapCable}, {"alsa:cheap alsa:pch", "alsa:pch"}},
        {{screen, cable}, {"alsa:cable alsa:hdmi"}},
        {{screen, jack, cable}, {"alsa:cable alsa:jack"}},
        {{screen, jack, pins, headset, usb}, {"alsa:usb", "alsa:pins", "alsa:headset"}},
        {{cable}, {}},
        {{screen}, {}},
    };
    for (const auto& [cards, ids] : kCases) {
        std::vector<std::string> found;
        for (const CardPair& pair : cardPairs(cards)) found.push_back(pair.id());
        EXPECT_EQ(found, ids);
    }
}

TEST(SoundCards, onlyABuiltInMicrophoneBesideSpeakersWouldHowl) {
    // The plugged jacks, and the route expected of the built-in card; "USBAudio" thus doesn't mean
    // a USB card here. "Line Out Jack" is an output and leaves the microphone in use, while "Line
    // Jack" is an input and replaces it. A phantom jack can't sense its plug: "Mic Phantom Jack"
    // changes nothing beside a speaker, but counts as the input beside a line out.
    const std::pair<std::vector<std::string>, AudioRoute> kCases[] = {
        {{}, {"MicrophoneBuiltIn", "Speaker"}},
        {{"Line Out Jack"}, {"MicrophoneBuiltIn", "Speaker"}},
        {{"Internal Mic Phantom Jack", "Speaker Phantom Jack"}, {"MicrophoneBuiltIn", "Speaker"}},
        {{"Mic Phantom Jack", "Speaker Phantom Jack"}, {"MicrophoneBuiltIn", "Speaker"}},
        {{"Mic Phantom Jack", "Line Out Phantom Jack"}, {"USBAudio", "Speaker"}},
        {{"Line Phantom Jack", "Line Out Phantom Jack"}, {"USBAudio", "Speaker"}},
        {{"Line Out Jack", "Line Jack"}, {"USBAudio", "Speaker"}},
        {{"Headphone Jack"}, {"USBAudio", "Headphones"}},
        {{"Headphone Jack", "Mic Jack"}, {"USBAudio", "Headphones"}},
        {{"Line Jack"}, {"USBAudio", "Speaker"}},
        {{"Headphone Jack", "Headset Mic Jack"}, {"MicrophoneWired", "Headphones"}},
    };
    for (const auto& [plugged, route] : kCases) {
        // back() of an empty vector is undefined, so that case is named separately.
        EXPECT_EQ(builtInRoute(plugged), route) << (plugged.empty() ? "nothing" : plugged.back());
    }
}

}  // namespace
