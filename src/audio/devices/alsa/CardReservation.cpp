/*
 * Holds sound cards for this program through names on the D-Bus session bus, and gives them up to
 * a program that asks with a higher priority. make starts a device job that runs a Talk on its own
 * connection, and waits a limited time for the verdict. That thread answers messages until the
 * destructor writes to an eventfd; then it releases the names and tells the waiting programs yes.
 * Caller and thread share the Talk, so it lives until both are done. What has to outlast one
 * reservation lies in the notes, behind a lock.
 */
#include "audio/devices/alsa/CardReservation.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <future>
#include <map>
#include <mutex>

#include "audio/devices/busMessage.h"
#include "audio/devices/cardUse.h"
#include "core/threads/deviceThreads.h"

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr char kInterface[] = "org.freedesktop.ReserveDevice1";
constexpr char kObject[] = "/org/freedesktop/ReserveDevice1/Audio";
constexpr char kProperties[] = "org.freedesktop.DBus.Properties";
constexpr int32_t kPriority = 5;     // PulseAudio has 0, WirePlumber -20, and JACK more
constexpr auto kAnswersWithin = 1s;  // with a bus, and with the owner of a card
constexpr auto kOpensWithin = 5s;    // whoever asked for the card

// A private connection has to be closed before its last reference goes. The bus then frees the
// names it had.
void leaveBus(DBusConnection* bus) {
    dbus_connection_close(bus);
    dbus_connection_unref(bus);
}
using Bus = std::unique_ptr<DBusConnection, Free<leaveBus>>;

/// Null without a bus, and while another thread waits for one that hangs.
Bus joinBus() {
    static auto* const turn = new std::timed_mutex;  // outlives the program's statics
    // By the clock of the day, the only one that the thread sanitizer knows here.
    const std::unique_lock waits(*turn, std::chrono::system_clock::now() + kAnswersWithin);
    // The turn is held while connecting, which has no time limit of its own here, so later callers
    // give up after a second instead of queueing behind a bus that hangs.
    if (!waits) return {};
    Bus bus(dbus_bus_get_private(DBUS_BUS_SESSION, nullptr));
    // By default libdbus ends the whole process when a connection to the bus is lost.
    if (bus) dbus_connection_set_exit_on_disconnect(bus.get(), false);
    return bus;
}

std::string nameOf(int card) { return std::string(kInterface) + ".Audio" + std::to_string(card); }

/// To the owner of a card.
BusMessage question(int card, const char* interface, const char* method) {
    BusMessage message(dbus_message_new_method_call(
        nameOf(card).c_str(), (kObject + std::to_string(card)).c_str(), interface, method));
    // Otherwise the bus might start a service for a name that nobody owns, only to ask it for the
    // card.
    dbus_message_set_auto_start(message.get(), false);
    return message;
}

/// True when the owner has closed the card.
bool isGiven(DBusConnection* bus, int card) {
    const BusMessage request = question(card, kInterface, "RequestRelease");
    dbus_message_append_args(request.get(), DBUS_TYPE_INT32, &kPriority, DBUS_TYPE_INVALID);
    const BusMessage answer = askBus(bus, request);
    dbus_bool_t isGiven = false;
    return answer &&
           dbus_message_get_args(answer.get(), nullptr, DBUS_TYPE_BOOLEAN, &isGiven,
                                 DBUS_TYPE_INVALID) &&
           isGiven;
}

bool hasLowerPriority(DBusConnection* bus, int card) {
    const BusMessage request = question(card, kProperties, "Get");
    const char* const words[] = {kInterface, "Priority"};
    dbus_message_append_args(request.get(), DBUS_TYPE_STRING, &words[0], DBUS_TYPE_STRING,
                             &words[1], DBUS_TYPE_INVALID);
    const BusMessage answer = askBus(bus, request);
    DBusMessageIter content, variant;
    if (!answer || !dbus_message_iter_init(answer.get(), &content) ||
        dbus_message_iter_get_arg_type(&content) != DBUS_TYPE_VARIANT) {
        return false;
    }
    dbus_message_iter_recurse(&content, &variant);
    // Our own priority stands in for an answer of another type, which then doesn't count as lower.
    // An owner with 0 gives true, one with 5 gives false.
    dbus_int32_t priority = kPriority;
    if (dbus_message_iter_get_arg_type(&variant) == DBUS_TYPE_INT32)
        dbus_message_iter_get_basic(&variant, &priority);
    return priority < kPriority;
}

/// False when another program keeps the name, and has the card open. A JACK server that has lost
/// its card only keeps the name, also once the card is back. That is ours when the server ends, so
/// that the next one can ask us for the card.
bool takeName(DBusConnection* bus, int card, bool isClosed) {
    const auto ask = [&](unsigned flags) {
        // Lets a later program take the name over, which reaches us as NameLost.
        flags |= DBUS_NAME_FLAG_ALLOW_REPLACEMENT;
        // An error gives -1, which isn't EXISTS either, so a bus that fails doesn't keep us from
        // the card. A place in the queue counts as success too, which only the last attempt below
        // can get.
        return dbus_bus_request_name(bus, nameOf(card).c_str(), flags, nullptr) !=
               DBUS_REQUEST_NAME_REPLY_EXISTS;
    };
    constexpr unsigned kNow = DBUS_NAME_FLAG_DO_NOT_QUEUE;
    // First the name may be free. If not, the owner is asked to close the card, and its name is
    // replaced. Failing that, if the cards were closed beforehand, we queue behind the owner.
    return ask(kNow) || (isGiven(bus, card) && ask(kNow | DBUS_NAME_FLAG_REPLACE_EXISTING)) ||
           (isClosed && ask(0));
}

// Only queues the answer; it leaves with the flush in serve or at the end of run.
void answerRequest(DBusConnection* bus, const BusMessage& request, dbus_bool_t isGiven) {
    const BusMessage answer(dbus_message_new_method_return(request.get()));
    dbus_message_append_args(answer.get(), DBUS_TYPE_BOOLEAN, &isGiven, DBUS_TYPE_INVALID);
    dbus_connection_send(bus, answer.get(), nullptr);
}

struct Property {
    const char* name;
    const char* type;
    DBusBasicValue value;
};

void appendValue(DBusMessageIter& message, const Property& property) {
    DBusMessageIter variant;
    dbus_message_iter_open_container(&message, DBUS_TYPE_VARIANT, property.type, &variant);
    dbus_message_iter_append_basic(&variant, property.type[0], &property.value);
    dbus_message_iter_close_container(&message, &variant);
}

/// Of a card that is called so: one property by its name, or all. Null when there is no such.
BusMessage propertiesFor(DBusMessage* question, std::string card) {
    // The union takes a char pointer that isn't const, hence this array and the card's name by
    // value. Both have to live until the message has its copies.
    char program[] = "Voxari";
    const Property properties[] = {{"Priority", "i", {.i32 = kPriority}},
                                   {"ApplicationName", "s", {.str = program}},
                                   {"ApplicationDeviceName", "s", {.str = card.data()}}};
    BusMessage answer(dbus_message_new_method_return(question));
    DBusMessageIter content, list, entry;
    dbus_message_iter_init_append(answer.get(), &content);
    if (dbus_message_is_method_call(question, kProperties, "GetAll")) {
        dbus_message_iter_open_container(&content, DBUS_TYPE_ARRAY, "{sv}", &list);
        for (const Property& one : properties) {
            dbus_message_iter_open_container(&list, DBUS_TYPE_DICT_ENTRY, nullptr, &entry);
            dbus_message_iter_append_basic(&entry, DBUS_TYPE_STRING, &one.name);
            appendValue(entry, one);
            dbus_message_iter_close_container(&list, &entry);
        }
        dbus_message_iter_close_container(&content, &list);
        return answer;
    }
    const char* interface = nullptr;
    const char* name = "";
    dbus_message_get_args(question, nullptr, DBUS_TYPE_STRING, &interface, DBUS_TYPE_STRING, &name,
                          DBUS_TYPE_INVALID);
    const auto asked = std::ranges::find(properties, std::string_view(name), &Property::name);
    if (asked == std::end(properties)) return nullptr;
    appendValue(content, *asked);
    return answer;
}

/// What is known of the cards, by their numbers. Outlives the program's statics, as the threads do.
struct Notes {
    std::mutex lock;
    std::map<int, Clock::time_point> wanted;  // by another, at that time
    // Written by the job of wouldBeGiven and read by its next call.
    std::map<int, bool> hasLowerPriority;     // the owner
};
Notes& notes() {
    static auto* const all = new Notes;
    return *all;
}

}  // namespace

// One conversation with the bus. run, serve, receive and giveWay belong to the job's thread; apart
// from the constant members, the reservation itself touches just the atomics and the promises.
struct CardReservation::Talk {
    Talk(const CardPair& pair, bool areClosed)
        : cards{{pair.input.card, pair.input.name}, {pair.output.card, pair.output.name}},
          areClosed(areClosed) {}
    ~Talk() { close(closed); }

    void run();
    void serve(DBusConnection* bus);
    void receive(DBusConnection* bus, BusMessage message);
    void giveWay();

    const std::map<int, std::string> cards;
    const bool areClosed;                        // before we open them
    // Nobody reads from it, so once written it stays readable, and serve notices it even if that
    // happened before its loop began.
    const int closed = eventfd(0, EFD_CLOEXEC);  // readable when the cards are
    std::atomic<bool> isWanted = false;
    std::atomic<bool> isRecording = false;
    std::vector<BusMessage> waiting;  // requests, until then
    std::promise<bool> areOurs;
    std::promise<void> hasEnded;
};

void CardReservation::Talk::run() {
    const Bus bus = joinBus();
    // Stops at the first card that isn't to be had. Leaving run then closes the connection, which
    // also gives back the names already taken.
    const bool areTaken = !bus || std::ranges::all_of(cards, [&](const auto& card) {
        return takeName(bus.get(), card.first, areClosed);
    });
    areOurs.set_value(areTaken);
    if (!bus || !areTaken) return;
    serve(bus.get());
    // The names go before the answers, because whoever hears yes may claim the name at once.
    for (const auto& [card, name] : cards)
        dbus_bus_release_name(bus.get(), nameOf(card).c_str(), nullptr);
    for (const BusMessage& request : waiting) answerRequest(bus.get(), request, true);
    dbus_connection_flush(bus.get());
}

/// Until the cards are closed, or the bus has gone.
void CardReservation::Talk::serve(DBusConnection* bus) {
    int socket = -1;
    dbus_connection_get_unix_fd(bus, &socket);
    for (pollfd news[] = {{closed, POLLIN, 0}, {socket, POLLIN, 0}}; news[0].revents == 0;) {
        // Messages that arrived during the blocking calls of takeName already lie in libdbus's own
        // queue, where poll can't see them. So the queue is emptied before each wait.
        while (BusMessage message{dbus_connection_pop_message(bus)})
            receive(bus, std::move(message));
        dbus_connection_flush(bus);
        poll(news, std::size(news), -1);
        if (!dbus_connection_read_write(bus, 0)) return;
    }
}

void CardReservation::Talk::receive(DBusConnection* bus, BusMessage message) {
    DBusMessage* const plain = message.get();
    // The name is gone already, so there is nothing to refuse, even during a recording.
    if (dbus_message_is_signal(plain, DBUS_INTERFACE_DBUS, "NameLost")) return giveWay();
    if (dbus_message_get_type(plain) != DBUS_MESSAGE_TYPE_METHOD_CALL) return;
    if (dbus_message_is_method_call(plain, kInterface, "RequestRelease")) {
        dbus_int32_t priority = kPriority;
        dbus_message_get_args(plain, nullptr, DBUS_TYPE_INT32, &priority, DBUS_TYPE_INVALID);
        // Equal priorities don't displace each other: 5 is refused, and so is a request without a
        // number; 6 is accepted unless a tool records.
        if (priority <= kPriority || isRecording) return answerRequest(bus, message, false);
        // The yes is held back until the cards are closed, when run sends it.
        waiting.push_back(std::move(message));
        return giveWay();
    }
    BusMessage answer;
    for (const auto& [card, name] : cards) {
        if (dbus_message_has_interface(plain, kProperties) &&
            dbus_message_has_path(plain, (kObject + std::to_string(card)).c_str())) {
            answer = propertiesFor(plain, name);
        }
    }
    if (!answer) answer.reset(dbus_message_new_error(plain, DBUS_ERROR_UNKNOWN_METHOD, nullptr));
    dbus_connection_send(bus, answer.get(), nullptr);
}

// Notes all cards of the pair, whichever was asked for, since the reservation ends as a whole. It
// closes nothing itself: whoever opened the cards has to look at isWanted.
void CardReservation::Talk::giveWay() {
    const std::lock_guard held(notes().lock);
    for (const auto& [card, name] : cards) notes().wanted[card] = Clock::now();
    isWanted = true;
}

Result<std::shared_ptr<CardReservation>> CardReservation::make(
    const CardPair& cards, const std::filesystem::path& asound) {
    const bool areClosed = accessTo(cards, "", asound) == Access::Free;
    const auto talk = std::make_shared<Talk>(cards, areClosed);
    {
        const std::lock_guard held(notes().lock);
        for (const auto& [card, name] : talk->cards) {
            const auto wanted = notes().wanted.find(card);
            // A request noted at 10 s keeps make away until 15 s, so that reopening doesn't get
            // ahead of the program that was let in.
            if (wanted != notes().wanted.end() && Clock::now() < wanted->second + kOpensWithin)
                return Failure{"Another program has asked for it."};
        }
    }
    auto areOurs = talk->areOurs.get_future();
    runDeviceJob(std::packaged_task<void()>([talk] {
        talk->run();
        // Comes after each way out of run, with the connection closed, so the destructor needn't
        // sit out its limit.
        talk->hasEnded.set_value();
    }));
    std::shared_ptr<CardReservation> reservation(new CardReservation(talk));
    // Without an answer in time the cards count as ours, and the thread goes on with its share of
    // the Talk.
    const bool isAnswered = areOurs.wait_for(kAnswersWithin) == std::future_status::ready;
    if (isAnswered && !areOurs.get()) return Failure{"Another program is using it."};
    return reservation;
}

CardReservation::~CardReservation() {
    // Wakes serve. The cards must be closed before this, since the programs that wait are then
    // told to take them.
    eventfd_write(m_talk->closed, 1);
    m_talk->hasEnded.get_future().wait_for(kAnswersWithin);
}

bool CardReservation::isWanted() const noexcept { return m_talk->isWanted; }

void CardReservation::noteRecording(bool isRecording) noexcept {
    m_talk->isRecording = isRecording;
}

// Starts a job for a fresh answer and returns the one from before, so the first call for a card
// normally gives false.
bool CardReservation::wouldBeGiven(const CardDevice& card) {
    runDeviceJob(std::packaged_task<void()>([number = card.card] {
        const Bus bus = joinBus();
        const bool isLower = bus && hasLowerPriority(bus.get(), number);
        // Locked only once the bus has answered, because the caller needs the same lock and
        // shouldn't wait for the bus.
        const std::lock_guard held(notes().lock);
        notes().hasLowerPriority[number] = isLower;
    }));
    const std::lock_guard held(notes().lock);
    return notes().hasLowerPriority[card.card];
}
