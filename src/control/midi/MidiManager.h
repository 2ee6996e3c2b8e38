#pragma once

#include <memory>
#include <thread>

#include "control/midi/midiPorts.h"
#include "core/events/Observers.h"

/// Posted for each message that passes the channel setting; see MidiParser for what it holds.
/// A program change with another waiting right behind it has that one's number as "next".
inline constexpr char kMidiReceived[] = "MidiManagerReceiveMidi";
inline constexpr char kUnitSourceSetting[] = "Accessory.Stompbox.Source";
inline constexpr char kUnitLightsSetting[] = "Accessory.Stompbox.Lights";

/// Hears every MIDI source of JACK and of the ALSA sequencer. A thread of its own opens both and
/// wires what appears. Main thread.
class MidiManager {
public:
    MidiManager();
    ~MidiManager();

    /// Nothing is heard before this.
    void open();
    /// For good. Returns at once; the destructor waits for what was opened, a second at most.
    void close();
    /// Becomes readable when deliver() has something to do.
    int wakeFd() const;
    void deliver();

    /// By "Midi.channelSetting"; channels count from 0.
    static bool hearsChannel(int channel);
    const MidiPorts& ports() const { return m_ports; }

    void send(MidiLine line, const MidiBytes& bytes, float afterSeconds = 0.0f);
    void sendMIDINoteNumber(uint8_t note, uint8_t velocity, float seconds);

    Observers<> portsChanged;
    /// Controller number and value from the foot-switch unit, on any channel.
    Observers<int, int> unitControlChanged;

private:
    struct Devices;
    void followSettings();

    std::shared_ptr<Devices> m_devices;  // shared with the thread, which a hung server may hold
    std::thread m_thread;
    MidiPorts m_ports;
    Registration m_settings;
};
