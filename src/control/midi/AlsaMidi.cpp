/*
 * Gives each foreign source an RtMidi object of its own and brings its packets into one of two
 * inboxes, the common one or the unit's. look() is made to be repeated: it drops the wires of
 * departed ports, keeps those still in place, opens new ones and lists the ports. send() uses the
 * lasting lights connection for the unit, and a brief connection to each destination for the
 * common line.
 */
#include "control/midi/AlsaMidi.h"

#include <unistd.h>

namespace {

/// "client:port", without the numbers behind it: they are others after every plugging.
std::string lastingName(const std::string& port) { return port.substr(0, port.rfind(' ')); }
// A name that ends in " 20:0" gives "20:0", the form in which AlsaDepartures reports a port.
std::string numbersOf(const std::string& port) { return port.substr(port.rfind(' ') + 1); }

/// A port may go at any time, and RtMidi throws then.
template <class Work>
bool attempt(const Work& work) {
    try {
        work();
        return true;
    } catch (const RtMidiError&) {
        return false;
    }
}

}  // namespace

std::unique_ptr<AlsaMidi> AlsaMidi::open(MidiInbox& common, MidiInbox& unit) {
    std::unique_ptr<AlsaMidi> midi;
    if (access("/dev/snd/seq", R_OK | W_OK) == 0)
        attempt([&] { midi.reset(new AlsaMidi(common, unit)); });
    return midi;
}

// RtMidi is given the address of m_common, so the lines must be declared before the inputs and so
// outlive them.
AlsaMidi::AlsaMidi(MidiInbox& common, MidiInbox& unit)
    : m_common{common}, m_unit{unit}, m_in(inputTo(m_common)) {
    m_in->openVirtualPort("in");
    m_out.openVirtualPort("out");
}

std::unique_ptr<RtMidiIn> AlsaMidi::inputTo(Line& line) {
    auto in = std::make_unique<RtMidiIn>(RtMidi::LINUX_ALSA, kMidiClient);
    // System exclusive messages are let through; timing and active sensing are dropped.
    in->ignoreTypes(false, true, true);
    const auto onPacket = [](double, std::vector<unsigned char>* packet, void* to) {
        const std::lock_guard lock(static_cast<Line*>(to)->turn);
        static_cast<Line*>(to)->inbox.push(*packet);
    };
    in->setCallback(onPacket, &line);
    return in;
}

void AlsaMidi::forgetDeparted() {
    const auto gone = m_departures.take();
    std::erase_if(m_sources,
                  [&](const auto& source) { return gone.contains(numbersOf(source.first.first)); });
    if (gone.contains(numbersOf(m_lightsPort))) m_lightsPort.clear();
}

void AlsaMidi::look(const UnitPorts& unit, MidiPorts& ports) {
    // This has to come first: a port that left and came back with the same name and numbers would
    // otherwise match its dead wire and stay silent.
    forgetDeparted();
    decltype(m_sources) there;
    for (unsigned i = 0; i < m_in->getPortCount(); ++i) {
        const std::string port = m_in->getPortName(i);
        if (port.empty() || isNeverWired(port)) continue;
        const bool isUnit = lastingName(port) == unit.source;
        // The key includes the role, so a port that becomes the unit, or ceases to be it, finds no
        // wire here and is wired anew to the other inbox.
        auto in = std::move(m_sources[{port, isUnit}]);
        const auto wire = [&] {
            in = inputTo(isUnit ? m_unit : m_common);
            in->openPort(i, isUnit ? "footswitch_in" : "in");
        };
        // A port that can't be opened is left out of the lists and tried again at the next look.
        if (!in && !attempt(wire)) continue;
        there[{port, isUnit}] = std::move(in);
        ports.sources.push_back(lastingName(port));
    }
    // Wires not moved over belong to ports that are gone or have changed roles; they close here.
    m_sources = std::move(there);

    std::string lights;
    for (unsigned i = 0; i < m_out.getPortCount(); ++i) {
        const std::string port = m_out.getPortName(i);
        if (port.empty() || isNeverWired(port)) continue;
        ports.destinations.push_back(lastingName(port));
        // The first port of that name that opens gets the lights; further ones are only listed.
        if (lastingName(port) != unit.lights || !lights.empty()) continue;
        if (port != m_lightsPort) {
            m_lights.closePort();
            if (!attempt([&] { m_lights.openPort(i, "footswitch_out"); })) continue;
            ++ports.lightsWirings;
        }
        lights = port;
    }
    if (lights.empty()) m_lights.closePort();
    m_lightsPort = lights;
}

void AlsaMidi::send(MidiLine line, const MidiBytes& bytes) {
    if (line == MidiLine::Unit) {
        if (m_lights.isPortOpen())
            attempt([&] { m_lights.sendMessage(bytes.data(), bytes.size()); });
        return;
    }
    for (unsigned i = 0; i < m_out.getPortCount(); ++i) {
        if (isNeverWired(m_out.getPortName(i))) continue;
        attempt([&] {
            // An RtMidiOut holds one connection, so each destination gets its own, and one that
            // fails doesn't keep the message from the rest.
            RtMidiOut out(RtMidi::LINUX_ALSA, kMidiClient);
            out.openPort(i, "out");
            out.sendMessage(bytes.data(), bytes.size());
        });
    }
}
