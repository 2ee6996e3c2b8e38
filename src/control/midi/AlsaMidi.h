#pragma once

#include <RtMidi.h>

#include <map>
#include <memory>
#include <mutex>

#include "control/midi/AlsaDepartures.h"
#include "control/midi/MidiInbox.h"
#include "control/midi/midiPorts.h"

/// MIDI through the ALSA sequencer. RtMidi takes one wire for each of its objects, so every source
/// gets its own. Used by one thread, not the main one.
class AlsaMidi {
public:
    /// Null where there is no sequencer.
    static std::unique_ptr<AlsaMidi> open(MidiInbox& common, MidiInbox& unit);

    /// Wires what has appeared, and adds all that is there to `ports`.
    void look(const UnitPorts& unit, MidiPorts& ports);
    void send(MidiLine line, const MidiBytes& bytes);

private:
    struct Line {
        MidiInbox& inbox;
        std::mutex turn = {};  // among the threads of the sources
    };

    AlsaMidi(MidiInbox& common, MidiInbox& unit);
    static std::unique_ptr<RtMidiIn> inputTo(Line& line);
    void forgetDeparted();

    Line m_common, m_unit;
    AlsaDepartures m_departures{kMidiClient};
    std::unique_ptr<RtMidiIn> m_in;  // for those who wire themselves to us
    RtMidiOut m_out{RtMidi::LINUX_ALSA, kMidiClient};
    RtMidiOut m_lights{RtMidi::LINUX_ALSA, kMidiClient};
    std::string m_lightsPort;
    std::map<std::pair<std::string, bool>, std::unique_ptr<RtMidiIn>> m_sources;  // true: the unit
};
