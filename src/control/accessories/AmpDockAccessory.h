#pragma once

#include "control/accessories/Accessory.h"
#include "control/midi/MidiManager.h"

/// The amp dock: pedals, buttons and knobs that send on MIDI channel 2, each named by its
/// controller number. It fires nothing until a dock has been seen.
class AmpDockAccessory : public Accessory {
public:
    static constexpr int kChannel = 1;

    explicit AmpDockAccessory(MidiManager& midi);
    bool isConnected() const override { return m_isConnected; }

private:
    void receiveMidi(const Json::Value& message);
    void followPorts(const MidiPorts& ports);

    bool m_isConnected = false;
    std::vector<Registration> m_observers;
};
