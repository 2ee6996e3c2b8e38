/*
 * Runs the MIDI connections on a thread of their own and hands what they hear to the main thread.
 * The device thread looks for servers and ports at intervals and sends queued messages when they
 * are due; received packets go through four inboxes that share one wake descriptor. The main
 * thread answers that descriptor with deliver(), which posts notifications and calls observers. A
 * mutex guards the port lists, the wanted unit and the outgoing queue, which both sides use.
 */
#include "control/midi/MidiManager.h"

#include <unistd.h>

#include <condition_variable>

#include "control/midi/AlsaMidi.h"
#include "control/midi/JackMidi.h"
#include "core/AppPreference.h"
#include "core/debugOutput.h"
#include "core/threads/deviceThreads.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

struct MidiManager::Devices {
    ~Devices() { ::close(wakeFd); }
    void run();
    void look(const UnitPorts& wanted, bool isThorough);

    // Has to stay above the inboxes: members are initialised in the order of declaration, and each
    // inbox copies this descriptor.
    const int wakeFd = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    MidiInbox jackCommon{wakeFd}, jackUnit{wakeFd}, alsaCommon{wakeFd}, alsaUnit{wakeFd};

    // The thread's own.
    std::future<JackClients::Answer> answer;  // of a server, while `jack` is null
    std::unique_ptr<JackMidi> jack;
    std::unique_ptr<AlsaMidi> alsa;
    MidiPorts alsaPorts;
    unsigned jackWirings = 0;

    std::mutex mutex;  // for all below; never held during a call to a server
    std::condition_variable news;
    UnitPorts unit;
    MidiPorts ports;
    // Sorted by due time. Messages with equal times keep the order in which they were inserted.
    std::multimap<Clock::time_point, std::pair<MidiLine, MidiBytes>> outgoing;
    bool isEnding = false;
};

void MidiManager::Devices::run() {
    alsa = AlsaMidi::open(alsaCommon, alsaUnit);
    std::unique_lock lock(mutex);
    // Starts at the clock's epoch, so the first look happens at once.
    Clock::time_point nextLook;
    for (unsigned looks = 0; !isEnding;) {
        const auto nextSend = outgoing.empty() ? Clock::time_point::max() : outgoing.begin()->first;
        if (Clock::now() >= nextLook) {
            const UnitPorts wanted = unit;
            lock.unlock();
            // Looks are at least 250 ms apart and every fourth is thorough, beginning with the
            // first: about one a second.
            look(wanted, looks++ % 4 == 0);
            nextLook = Clock::now() + 250ms;
            lock.lock();
        } else if (Clock::now() >= nextSend) {
            // Taken out of the queue before the lock is released, since send() may insert others
            // during the call to a server.
            const auto [line, bytes] = outgoing.extract(outgoing.begin()).mapped();
            lock.unlock();
            if (jack && !JackClients::areLost()) jack->send(line, bytes);
            if (alsa) alsa->send(line, bytes);
            lock.lock();
        } else {
            // Sleeps until the nearer of the two times. send() and close() wake it early, and the
            // loop then works out both times anew.
            news.wait_until(lock, std::min(nextLook, nextSend));
        }
    }
    lock.unlock();
    answer = {};
    jack.reset();
    alsa.reset();
}

/// A thorough look also asks the sequencer, and tries to find a JACK server.
void MidiManager::Devices::look(const UnitPorts& wanted, bool isThorough) {
    // One step at each look: drop a lost client, ask for a server, or open what the answer
    // brought. The answer is polled with no wait, so a slow server doesn't hold up ALSA. get()
    // empties the future, so if no client comes of it, a later thorough look asks again.
    if (jack && JackClients::areLost()) {
        jack.reset();
    } else if (!jack && !answer.valid() && isThorough) {
        answer = JackMidi::askServer();
    } else if (answer.valid() && answer.wait_for(0s) == std::future_status::ready) {
        jack = JackMidi::open(answer.get(), jackCommon, jackUnit);
    }
    if (alsa && isThorough) {
        // Only the lists are emptied. The count of wirings has to go on growing, and the quick
        // looks in between reuse the lists as they are.
        alsaPorts.sources.clear();
        alsaPorts.destinations.clear();
        alsa->look(wanted, alsaPorts);
    }
    MidiPorts found = alsaPorts;
    // JACK's share of the count is kept apart, because alsaPorts holds only the other one. With 2
    // from ALSA and 1 from JACK the look starts at 3; if it ends at 4, JACK's share is 2. The
    // share outlives a lost client, so the sum doesn't fall.
    found.lightsWirings += jackWirings;
    if (jack) jack->look(wanted, alsa != nullptr, found);
    jackWirings = found.lightsWirings - alsaPorts.lightsWirings;
    found.hasUnit = std::ranges::count(found.sources, wanted.source) > 0;

    const std::lock_guard lock(mutex);
    if (std::exchange(ports, found) != found) eventfd_write(wakeFd, 1);
}

MidiManager::MidiManager()
    : m_devices(std::make_shared<Devices>()),
      m_settings(AppPreference::addObserver([this](const std::string& key) {
          if (!key.starts_with("Accessory.")) return;
          followSettings();
          portsChanged.call();  // another of them may be the dock now
      })) {}

MidiManager::~MidiManager() {
    close();
    awaitDeviceJobs();
}

void MidiManager::open() {
    followSettings();
    // The thread holds its own reference to the devices, so they stay alive until it has ended,
    // whatever becomes of this object.
    if (!m_thread.joinable()) m_thread = std::thread([devices = m_devices] { devices->run(); });
}

void MidiManager::close() {
    if (!m_thread.joinable()) return;
    {
        // Set under the lock, or the thread could miss the wake-up between its test of the flag
        // and its wait.
        const std::lock_guard lock(m_devices->mutex);
        m_devices->isEnding = true;
    }
    m_devices->news.notify_all();
    // The join moves to a closing job, so that the caller doesn't wait. m_thread is left empty,
    // and a second close() returns at the top.
    runClosingJob(
        std::packaged_task<void()>([thread = std::move(m_thread)]() mutable { thread.join(); }));
}

void MidiManager::followSettings() {
    UnitPorts unit{settingOf<std::string>(kUnitSourceSetting),
                   settingOf<std::string>(kUnitLightsSetting)};
    // Nobody is notified: the thread picks the new unit up at its next look.
    const std::lock_guard lock(m_devices->mutex);
    m_devices->unit = std::move(unit);
}

int MidiManager::wakeFd() const { return m_devices->wakeFd; }

bool MidiManager::hearsChannel(int channel) {
    const int setting = settingOf<int>("Midi.channelSetting");
    // A setting of 16 lets all channels through.
    return setting == 16 || setting == channel;
}

void MidiManager::deliver() {
    Devices& devices = *m_devices;
    eventfd_t ignored;
    // Cleared before the queues are read, so that a packet which arrives during delivery makes the
    // descriptor readable again.
    eventfd_read(devices.wakeFd, &ignored);
    std::unique_lock lock(devices.mutex);
    const bool isNew = std::exchange(m_ports, devices.ports) != devices.ports;
    lock.unlock();
    // Called without the lock, so an observer may use send(), which takes it.
    if (isNew) portsChanged.call();

    // A program change waits for the message behind it, if that is here already.
    Json::Value program;
    const auto postProgram = [&program] {
        if (!program.isNull()) postNotification({kMidiReceived, "", std::exchange(program, {})});
    };
    const MidiParser::Receiver common = [&](const Json::Value& message) {
        if (message["type"] != "SE" && !hearsChannel(message["channel"].asInt())) return;
        // Programs 3 and 4 followed by a control change: 4 makes 3 go out with "next" 4, then the
        // control change makes 4 go out without "next", ahead of itself. The order is kept
        // throughout.
        const bool isProgram = message["type"] == "PC";
        if (isProgram && !program.isNull()) program["next"] = message["value"];
        postProgram();
        if (isProgram) program = message;
        if (!isProgram) postNotification({kMidiReceived, "", message});
    };
    const MidiParser::Receiver unit = [&](const Json::Value& message) {
        if (message["type"] != "CC") return;
        postProgram();
        unitControlChanged.call(message["control"].asInt(), message["value"].asInt());
    };
    // Twice: what is pressed while a preset loads is heard with it, before the window paints it.
    for (int turn = 0; turn < 2; ++turn) {
        const auto end = Clock::now() + 8ms;  // a flood leaves the window its turns
        // Added up rather than joined with ||, which would stop at the first inbox that had
        // something and starve the others. Each gives one piece per round.
        while (devices.jackCommon.takeOne(common) + devices.alsaCommon.takeOne(common) +
                   devices.jackUnit.takeOne(unit) + devices.alsaUnit.takeOne(unit) >
               0) {
            if (Clock::now() < end) continue;
            // The descriptor was cleared above, so what is left in the queues has to raise it
            // again.
            eventfd_write(devices.wakeFd, 1);
            break;
        }
        postProgram();
    }
    // Read and reset in one step, so that a loss counted meanwhile by a MIDI thread isn't wiped
    // out.
    const unsigned lost = devices.jackCommon.lost.exchange(0) +
                          devices.alsaCommon.lost.exchange(0) + devices.jackUnit.lost.exchange(0) +
                          devices.alsaUnit.lost.exchange(0);
    if (lost > 0) debugOutput(__FILE__, __LINE__, "MIDI overflow: %u messages lost", lost);
}

void MidiManager::send(MidiLine line, const MidiBytes& bytes, float afterSeconds) {
    const auto delay =
        std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(afterSeconds));
    const std::lock_guard lock(m_devices->mutex);
    m_devices->outgoing.insert({Clock::now() + delay, {line, bytes}});
    m_devices->news.notify_all();
}

void MidiManager::sendMIDINoteNumber(uint8_t note, uint8_t velocity, float seconds) {
    send(MidiLine::Common, {0x90, note, velocity});
    // Due after the note-on, or at the same time and then behind it in the queue, as long as
    // `seconds` isn't negative.
    send(MidiLine::Common, {0x80, note, 0}, seconds);
}
