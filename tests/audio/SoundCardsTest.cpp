#include "audio/devices/soundCards.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "support/TempHome.h"

namespace {

void write(const std::filesystem::path& file, const std::string& text) {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

TEST(SoundCards, oneWithoutRightsNamesTheGroup) {
    namespace fs = std::filesystem;
    const auto root = tempHome.path / "snd";
    for (const char* name : {"controlC1", "pcmC1D0c", "pcmC10D0c"}) {
        write(root / name, "");
        fs::permissions(root / name, fs::perms::all);
    }
    fs::permissions(root / "pcmC10D0c", fs::perms::none);
    fs::permissions(tempHome.path, fs::perms::group_exec | fs::perms::others_exec,
                    fs::perm_options::add);
    const bool isRoot = getuid() == 0;  // who may open anything
    ASSERT_TRUE(!isRoot || setresuid(65534, 0, 0) == 0);
    const Result<void> first = mayOpenCard(1, root), second = mayOpenCard(10, root);
    ASSERT_TRUE(!isRoot || setresuid(0, 0, 0) == 0);
    EXPECT_TRUE(first);
    EXPECT_NE(second.error().find("group \"audio\""), std::string::npos);
}

TEST(SoundCards, aServerOnALaptopWithoutAnInterfaceWouldHowl) {
    const CardDevice builtIn{"alsa:PCH,0", "Built in", 98, 0, false, true, true};
    const CardDevice usb{"alsa:USB,0", "Interface", 99, 1, true, true, true};
    EXPECT_TRUE(isBuiltInMicrophoneOnSpeaker(likelyRoute({builtIn})));
    EXPECT_FALSE(isBuiltInMicrophoneOnSpeaker(likelyRoute({builtIn, usb})));
}

TEST(SoundCards, areReadFromTheKernelsList) {
    const auto root = tempHome.path / "asound";
    write(root / "cards",
          " 0 [PCH            ]: HDA-Intel - HDA Intel PCH\n"
          "                      HDA Intel PCH at 0xf7e10000 irq 32\n"
          " 2 [USB            ]: USB-Audio - Solo - USB\n"
          "                      Maker Solo USB at usb-0000:00:14.0-3, high speed\n");
    write(root / "pcm",
          "00-00: ALC892 Analog : ALC892 Analog : playback 1 : capture 1\n"
          "00-03: HDMI 0 : HDMI 0 : playback 1\n"
          "02-00: USB Audio : USB Audio : playback 1 : capture 1\n");
    write(root / "card0/id", "PCH\n");
    write(root / "card2/id", "USB\n");
    write(root / "card2/usbid", "1235:8210\n");

    const auto cards = soundCards(root);
    ASSERT_EQ(cards.size(), 3u);
    EXPECT_EQ(cards[0].id, "alsa:PCH,0");
    EXPECT_EQ(cards[0].name, "HDA Intel PCH");
    EXPECT_TRUE(cards[0].canRecord && cards[0].canPlay && !cards[0].isUsb);
    EXPECT_FALSE(cards[1].canRecord);
    EXPECT_EQ(cards[2].name, "Solo - USB");
    EXPECT_TRUE(cards[2].isUsb && cards[2].index == 2 && cards[2].card == 2);
    EXPECT_TRUE(soundCards(root / "nowhere").empty());
}

TEST(SoundCards, theGuitarGoesIntoUsbFirst) {
    const CardDevice builtIn{"pch", "Built-in", 0, 0, false, true, true};
    const CardDevice screen{"hdmi", "Screen", 0, 1, false, false, true};
    const CardDevice usb{"usb", "Interface", 1, 2, true, true, true};
    const CardDevice cable{"cable", "Guitar cable", 2, 3, true, true, false};
    const std::pair<std::vector<CardDevice>, std::vector<std::string>> kCases[] = {
        {{builtIn, screen, usb}, {"usb", "pch"}},
        {{screen, builtIn, cable}, {"cable pch", "pch"}},
        {{screen, cable}, {"cable hdmi"}},
        {{cable}, {}},
        {{screen}, {}},
    };
    for (const auto& [cards, ids] : kCases) {
        std::vector<std::string> found;
        for (const CardPair& pair : cardPairs(cards)) found.push_back(pair.id());
        EXPECT_EQ(found, ids);
    }
}

TEST(SoundCards, onlyAKnownHeadsetJackCountsAsOne) {
    const std::pair<std::vector<std::string>, AudioRoute> kCases[] = {
        {{}, {"MicrophoneBuiltIn", "Speaker"}},
        {{"Line Out Jack"}, {"MicrophoneBuiltIn", "Speaker"}},
        {{"Headphone Jack"}, {"USBAudio", "Headphones"}},
        {{"Headphone Jack", "Mic Jack"}, {"USBAudio", "Headphones"}},
        {{"Line Jack"}, {"USBAudio", "Speaker"}},
        {{"Headphone Jack", "Headset Mic Jack"}, {"MicrophoneWired", "Headphones"}},
    };
    for (const auto& [plugged, route] : kCases) {
        EXPECT_EQ(builtInRoute(plugged), route) << (plugged.empty() ? "nothing" : plugged.back());
    }
}

}  // namespace
