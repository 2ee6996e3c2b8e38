/*
 * Checks which card ports get wired, how the sound fades while wires change, and who holds a sound
 * card. The wiring tests hand lists of ports and cards to choosePorts and compare the names that
 * come back. The fade test plays blocks on its own thread while another thread waits in begin().
 * The CardUse tests write stream status files into a temporary directory and pass it as the root,
 * and there the steps build on one another: a file stays as last written, so moving a line changes
 * what later expectations see.
 */
#include "audio/devices/CardWires.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>
#include <future>

#include "audio/devices/cardUse.h"
#include "support/TempHome.h"

namespace {

// The number after the name is the card's number, which must match the paths below: kCable is 2,
// hence card2 and pcmC2D0c.
const CardDevice kBuiltIn{"PCH,0", "Built in", 0, CardKind::BuiltIn, true, true};
const CardDevice kInterface{"Link,0", "Interface", 1, CardKind::UsbAudio, true, true};
const CardDevice kCable{"Cable,0", "Guitar cable", 2, CardKind::UsbAudio, true, false};

// A path may tell the card by its number, as the capture ports do here, or by its id, as the
// playback ports do. Both forms must lead to the same CardDevice.
const std::vector<CardPort> kBuiltInCapture{{"Built-in:capture_FL", "alsa:pcm:0:front:capture"},
                                            {"Built-in:capture_FR", "alsa:pcm:0:front:capture"}};
const std::vector<CardPort> kBuiltInPlayback{{"Built-in:playback_FL", "alsa:acp:PCH:0:playback"},
                                             {"Built-in:playback_FR", "alsa:acp:PCH:0:playback"}};
const std::vector<CardPort> kLinkCapture{{"Link:capture_MONO", "alsa:pcm:1:hw:1:capture"}};
const std::vector<CardPort> kLinkPlayback{{"Link:playback_1", "alsa_pcm:hw:Link,0:in1"},
                                          {"Link:playback_2", "alsa_pcm:hw:Link,0:in2"},
                                          {"Link:playback_3", "alsa_pcm:hw:Link,0:in3"}};
const std::vector<CardPort> kCableCapture{{"Cable:capture_MONO", "alsa:pcm:2:hw:2:capture"}};
const std::vector<CardPort> kBluetooth{{"Buds:playback_FL", ""}, {"Buds:playback_FR", ""}};

std::vector<CardPort> operator+(std::vector<CardPort> all, const std::vector<CardPort>& more) {
    all.insert(all.end(), more.begin(), more.end());
    return all;
}

TEST(CardWires, leadToTheInterfaceElseToWhatTheDesktopChose) {
    struct Case {
        const char* plugged;
        std::vector<CardPort> captures, playbacks;
        std::vector<CardDevice> cards;
        std::vector<std::string> in, out;
    };
    // An interface that lacks its playback ports is passed over in both directions, though its
    // capture port is there. The guitar cable, whose last flag is false, gets the capture side
    // alone and the sound still goes to the built-in ports. Of the interface's three playback
    // ports, the first two are taken.
    const Case kCases[] = {
        {"nothing", {}, {}, {}, {}, {}},
        {"a laptop",
         kBuiltInCapture,
         kBluetooth + kBuiltInPlayback,
         {kBuiltIn},
         {"Built-in:capture_FL", "Built-in:capture_FR"},
         {"Buds:playback_FL", "Buds:playback_FR"}},
        {"an interface",
         kBuiltInCapture + kLinkCapture,
         kBuiltInPlayback + kLinkPlayback,
         {kBuiltIn, kInterface},
         {"Link:capture_MONO"},
         {"Link:playback_1", "Link:playback_2"}},
        {"an interface whose ports aren't all there yet",
         kBuiltInCapture + kLinkCapture,
         kBuiltInPlayback,
         {kBuiltIn, kInterface},
         {"Built-in:capture_FL", "Built-in:capture_FR"},
         {"Built-in:playback_FL", "Built-in:playback_FR"}},
        {"a guitar cable",
         kBuiltInCapture + kCableCapture,
         kBuiltInPlayback,
         {kBuiltIn, kCable},
         {"Cable:capture_MONO"},
         {"Built-in:playback_FL", "Built-in:playback_FR"}},
    };
    for (const auto& [plugged, captures, playbacks, cards, in, out] : kCases) {
        const CardPorts chosen = choosePorts(captures, playbacks, cards);
        EXPECT_EQ(chosen.captures, in) << plugged;
        EXPECT_EQ(chosen.playbacks, out) << plugged;
    }
}

TEST(CardWires, stayAtAnInterfaceWhenAnotherComes) {
    const CardDevice other{"Other,0", "Another interface", 0, CardKind::UsbAudio, true, true};
    const std::vector<CardPort> captures{{"Other:in", "alsa:hw:Other"},
                                         {"Link:in", "alsa:hw:Link"}};
    const std::vector<CardPort> playbacks{{"Other:out", "alsa:hw:Other"},
                                          {"Link:out", "alsa:hw:Link"}};
    const CardPorts link{{"Link:in"}, {"Link:out"}};
    // Without a present choice the result differs from link, which proves that the next line stays
    // there because of the fourth argument and not because of the order of the lists.
    EXPECT_NE(choosePorts(captures, playbacks, {other, kInterface}), link);
    EXPECT_EQ(choosePorts(captures, playbacks, {other, kInterface}, link), link);
}

TEST(CardWires, knowACardWhosePortsAreNamedAnew) {
    const std::vector<CardPort> captures{{"Link:in-91", "alsa:hw:Link"}};
    const std::vector<CardPort> playbacks{{"Link:out-92", "alsa:hw:Link"}};
    const CardPorts before = choosePorts(kLinkCapture, kLinkPlayback, {kInterface});
    // Both the port names and the form of the path differ from those in before, so neither can be
    // compared as plain text to know the card.
    EXPECT_TRUE(choosePorts(captures, playbacks, {kInterface}).isSameCard(before));
    const CardPorts builtIn = choosePorts(kBuiltInCapture, kBuiltInPlayback, {kBuiltIn});
    EXPECT_FALSE(builtIn.isSameCard(before));
    EXPECT_FALSE(before.isSameCard(builtIn));
}

TEST(CardWires, areChangedInSilenceWithoutAClick) {
    WireFade fade;
    // Keeps the last sample from one block to the next, so that a jump at the seam between two
    // blocks counts too.
    float before = 1.0f;
    const auto play = [&fade, &before] {  // 1 ms; how far the sound has jumped at most
        // The input is a constant 1, so what comes out is the gain itself.
        std::array<std::vector<float>, 2> sides{std::vector(48, 1.0f), std::vector(48, 1.0f)};
        if (!fade.isOver()) fade.process({sides[0].data(), sides[1].data()}, 48, 48000);
        float jump = 0.0f;
        for (const float one : sides[1])
            jump = std::max(jump, std::abs(one - std::exchange(before, one)));
        return jump;
    };
    EXPECT_EQ(play(), 0.0f);
    // begin() runs on a thread of its own because the fade moves on as blocks are processed here.
    // It may return once the sound is silent, which the check of before after the loop proves.
    const auto change = std::async(std::launch::async, [&fade] { fade.begin(); });
    while (change.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
        EXPECT_LT(play(), 0.003f);
    EXPECT_EQ(before, 0.0f);
    fade.end();
    // Steps below 0.003 need at least 334 samples from 0 to 1, about 7 ms at 48 kHz. The sound has
    // 1010 ms to be back in full.
    for (int ms = 0; ms < 1010; ++ms) EXPECT_LT(play(), 0.003f);
    EXPECT_EQ(before, 1.0f);
}

/// As the kernel lists them; its files are read, and no card is touched.
TEST(CardUse, tellsWhoHoldsACard) {
    const std::filesystem::path root = tempHome.path / "use";
    // Opening the file anew empties it, and the temporary stream closes at the end of the
    // statement, so the text is on disk before the next check reads it.
    const auto set = [&root](const char* stream, const char* state) {
        std::filesystem::create_directories(root / stream);
        std::ofstream(root / stream / "status") << state;
    };
    const CardPair builtIn{kBuiltIn, kBuiltIn}, cable{kCable, kBuiltIn};
    set("card0/pcm0p/sub0", "closed\n");
    set("card0/pcm0c/sub0", "closed\n");
    EXPECT_EQ(accessTo(builtIn, "", root), Access::Free);
    // Card 2 has no status file yet, and that must not pass for a free card.
    EXPECT_EQ(accessTo(cable, "", root), Access::Unknown);
    EXPECT_EQ(accessTo(builtIn, "alsa:PCH,1", root), Access::HeldByOpen) << "a card is one";
    set("card2/pcm0c/sub0", "closed\n");
    set("card0/pcm0p/sub0", "state: RUNNING\nowner_pid   : 77\n");
    EXPECT_EQ(accessTo(builtIn, "jack", root), Access::Taken);
    // Card 2 is closed, but card 0 is running for process 77: one held card of the pair is enough.
    EXPECT_EQ(accessTo(cable, "jack", root), Access::Taken);
    // The running stream is pcm0p, device 0 of card 0, so an open "PCH,0" accounts for it. An open
    // "PCH,1" doesn't, as the next check shows.
    EXPECT_EQ(accessTo(cable, "alsa:PCH,0", root), Access::HeldByOpen);
    EXPECT_EQ(accessTo(builtIn, "alsa:PCH,1", root), Access::Taken) << "by another program";
    set("card2/pcm0c/sub0", "state: RUNNING\n");
    // Now card 2 runs too, and an open device on card 0 can't explain that.
    EXPECT_EQ(accessTo(cable, "alsa:PCH,0", root), Access::Taken);

    set("card2/pcm0c/sub0", ("state: RUNNING\nowner_pid   : " + std::to_string(getpid())).c_str());
    EXPECT_TRUE(isOpenIn("test_audio", kCable, root));
    EXPECT_FALSE(isOpenIn("jackd", kCable, root));

    EXPECT_FALSE(isOpenHere(kCable, root));
    // Must stay open until the test ends, as isOpenHere goes by the files that this process has
    // open. The status file named this process before, and that alone wasn't enough.
    const std::ofstream ours(root / "pcmC2D0c");
    EXPECT_TRUE(isOpenHere(kCable, root));
    EXPECT_FALSE(isOpenHere(kBuiltIn, root));

    // What ALSA is set up to use doesn't name its card.
    EXPECT_EQ(accessTo(cable, kAlsaDefault, root, root), Access::Taken);
    // With this file open, card 0 counts as held by ourselves, though its status still names
    // process 77.
    const std::ofstream speakers(root / "pcmC0D0p");
    EXPECT_EQ(accessTo(cable, kAlsaDefault, root, root), Access::HeldByOpen);
}

/// Also where an interface is plugged in that the server doesn't use.
TEST(CardUse, aServerThatPlaysALaptopsMicrophoneWouldHowl) {
    const std::filesystem::path root = tempHome.path / "playing cards";
    // The numbers 98 and 99 must agree with the directory names written below.
    const CardDevice laptop{"PCH,0", "Built in", 98, CardKind::BuiltIn, true, true};
    const CardDevice usb{"USB,0", "Interface", 99, CardKind::UsbAudio, true, true};
    EXPECT_FALSE(isBuiltInMicrophoneOnSpeaker(playedRoute({laptop, usb}, root)));
    for (const char* stream : {"card98/pcm0c/sub0", "card98/pcm0p/sub0"}) {
        std::filesystem::create_directories(root / stream);
        std::ofstream(root / stream / "status") << "state: RUNNING\n";
    }
    EXPECT_TRUE(isBuiltInMicrophoneOnSpeaker(playedRoute({laptop, usb}, root)));
}

}  // namespace
