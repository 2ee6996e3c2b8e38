#pragma once

#include "control/accessories/Accessory.h"
#include "control/midi/MidiManager.h"

/// The foot-switch unit: any MIDI foot controller that the player names. CC 80 to 83 are its
/// switches and, on the way out, its LEDs; CC 11 is its pedal.
class StompboxAccessory : public Accessory {
public:
    explicit StompboxAccessory(MidiManager& midi);
    bool isConnected() const override { return m_isConnected; }

private:
    void receive(int control, int value);
    void followPorts();
    void sendLights();

    MidiManager& m_midi;
    bool m_isConnected = false;
    unsigned m_lightsWirings = 0;
    int m_litScene = -1;  // whose lights the unit shows; below 0 all must be sent
    bool m_lit[4] = {};
    std::vector<Registration> m_observers;
};
