/*
 * Plays through how a sound card is handed from program to program by the ReserveDevice1 protocol
 * on the session bus. A thread with a connection of its own acts as the desktop's server,
 * dbus-send as any other program, and CardReservation is our side. The steps build on each other:
 * the desktop gives way, a second reservation takes over from the first, JACK asks and gets the
 * card, and finally the bus hangs. All of it runs in a child process with its own bus, whose exit
 * code carries the result.
 */
#include "audio/devices/alsa/CardReservation.h"

#include <gtest/gtest.h>

#include <fstream>
#include <future>

#include "SoundServers.h"
#include "audio/devices/busMessage.h"
#include "support/TempHome.h"

namespace {

using namespace std::chrono_literals;

const CardDevice kCard{"USB,0", "Guitar Link", 7, CardKind::UsbAudio, true, true};

// Linux lists each thread of the process as one entry in this directory.
std::ptrdiff_t threads() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
}

/// What another program that knows the protocol is told.
bool hears(const std::string& call, const char* answer) {
    const std::string command =
        "dbus-send --session --print-reply --dest=org.freedesktop.ReserveDevice1.Audio7 "
        "/org/freedesktop/ReserveDevice1/Audio7 org.freedesktop." +
        call + " | grep '" + answer + "'";
    // The status of a pipeline is that of its last command, so this is true only if grep finds the
    // answer. A call that fails prints no such answer and counts as false.
    return succeeds(command.c_str());
}

/// A desktop's server that holds the card, until it is asked for it.
void holdCard(const std::atomic<bool>& isDone, std::promise<void>& holds) {
    // libdbus would otherwise hand out one shared connection per process, and both sides would be
    // the same owner on the bus. A private one makes this thread a program of its own.
    DBusConnection* const bus = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
    dbus_bus_request_name(bus, "org.freedesktop.ReserveDevice1.Audio7",
                          DBUS_NAME_FLAG_ALLOW_REPLACEMENT, nullptr);
    // Only now is the name taken. Without this signal our side might ask first and find the card
    // free.
    holds.set_value();
    while (!isDone) {
        // Waits at most 10 ms, so that isDone is noticed even when nobody calls.
        dbus_connection_read_write(bus, 10);
        const BusMessage call(dbus_connection_pop_message(bus));
        if (!call || dbus_message_get_type(call.get()) != DBUS_MESSAGE_TYPE_METHOD_CALL) continue;
        const BusMessage answer(dbus_message_new_method_return(call.get()));
        dbus_int32_t priority = 0;
        const dbus_bool_t isReleased = dbus_message_get_args(call.get(), nullptr, DBUS_TYPE_INT32,
                                                             &priority, DBUS_TYPE_INVALID);
        EXPECT_GT(priority, 0);
        dbus_message_append_args(answer.get(), DBUS_TYPE_BOOLEAN, &isReleased, DBUS_TYPE_INVALID);
        dbus_connection_send(bus, answer.get(), nullptr);
        dbus_connection_flush(bus);
    }
    // A private connection has to be closed by its owner before the last reference is given up.
    dbus_connection_close(bus);
    dbus_connection_unref(bus);
}

[[noreturn]] void passTheCardOn() {
    {
        RunningServer bus(kBus);
        std::atomic<bool> isDone = false;
        std::promise<void> holds;
        std::jthread desktop([&] { holdCard(isDone, holds); });
        holds.get_future().wait();
        auto ours = CardReservation::make({kCard, kCard});
        EXPECT_TRUE(ours) << "the desktop's server gives way";
        isDone = true;

        EXPECT_TRUE(hears("DBus.Properties.GetAll string:org.freedesktop.ReserveDevice1",
                          "\"Guitar Link\""));
        EXPECT_FALSE(CardReservation::make({kCard, kCard})) << "somebody of our own priority";
        const auto asound = tempHome.path / "asound";
        // Both directions of card 7 are shown as closed, so the present owner holds the name
        // without using the card, and the name may be taken from it.
        for (const char* way : {"pcm0c", "pcm0p"}) {
            const auto stream = asound / "card7" / way / "sub0";
            std::filesystem::create_directories(stream);
            std::ofstream(stream / "status") << "closed\n";
        }
        auto next = CardReservation::make({kCard, kCard}, asound);
        EXPECT_TRUE(next) << "who keeps only its name";
        ours = std::move(next);  // the owner ends, and leaves it to us
        // Priority 0 is too low. With 10 the answer depends on recording: while it lasts the
        // request is refused and isWanted() stays false.
        EXPECT_TRUE(hears("ReserveDevice1.RequestRelease int32:0", "boolean false"));
        (*ours)->noteRecording(true);
        EXPECT_TRUE(hears("ReserveDevice1.RequestRelease int32:10", "boolean false"));
        EXPECT_FALSE((*ours)->isWanted());
        (*ours)->noteRecording(false);
        // The call gets its answer only once the card is released, so it has to wait on another
        // thread while this one plays the owner.
        auto jack = std::async(std::launch::async, [] {
            return hears("ReserveDevice1.RequestRelease int32:10", "boolean true");
        });
        while (!(*ours)->isWanted()) std::this_thread::sleep_for(1ms);
        EXPECT_EQ(jack.wait_for(200ms), std::future_status::timeout) << "the card is still open";
        *ours = nullptr;
        EXPECT_TRUE(jack.get());
        EXPECT_FALSE(CardReservation::make({kCard, kCard})) << "JACK is about to open it";

        CardDevice other = kCard;
        other.card = 8;
        bus.hang();
        const auto begin = std::chrono::steady_clock::now();
        // A bus that doesn't answer may neither refuse us the card nor hold up the start for long.
        EXPECT_TRUE(CardReservation::make({other, other})) << "all is as it was without a bus";
        EXPECT_LT(std::chrono::steady_clock::now() - begin, 3s);
        for (int look = 0; look < 10; ++look) CardReservation::wouldBeGiven(other);
        std::this_thread::sleep_for(2s);
        // Ten looks at a hanging bus mustn't leave ten threads waiting for it.
        EXPECT_LE(threads(), 3) << "one waits for the bus, beside ours and the desktop's";
        bus.goOn();
    }
    // std::exit() doesn't destroy local objects, hence the inner block: the bus and the desktop's
    // thread are gone by now. A failed expectation turns into exit code 1, which the parent
    // process sees.
    std::exit(testing::Test::HasFailure());
}

}  // namespace

TEST(CardReservation, passesTheCardToWhoeverComesFirst) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a process that knows no other bus yet
    EXPECT_EXIT(passTheCardOn(), testing::ExitedWithCode(0), "");
}
