#pragma once

#include <functional>
#include <map>
#include <vector>

#include "control/midi/SwitchPresses.h"
#include "core/events/notifications.h"

struct MidiAssignment {
    int ccNum = 0;
    std::string descriptorName;
};

/// Fires what the MIDI descriptor table holds for program and control changes, while
/// "Midi.Enabled" is on. Main thread.
class MidiAccessory {
public:
    MidiAccessory();
    MidiAccessory(const MidiAccessory&) = delete;
    MidiAccessory& operator=(const MidiAccessory&) = delete;

    /// By controller number.
    std::vector<MidiAssignment> assignments() const;
    /// Replaces the table, and saves it. What a control has twice is kept once.
    void setAssignments(const std::vector<MidiAssignment>& assignments);

    /// Fires nothing meanwhile, nor what the same press sends after that: the switch that is
    /// pressed to be learned may have a job already.
    bool isLearning = false;

    /// A program change loads nothing when one to a slot with a preset waits right behind it: each
    /// load costs a fade, and a spun program knob would silence the guitar for seconds.
    std::function<bool(int slot)> hasPreset = [](int) { return false; };

private:
    void receiveMidi(const Json::Value& message);
    bool isOfLearnedPress(int control, int value, SwitchPresses::Clock::time_point now);

    Json::Value m_table;
    std::map<int, SwitchPresses> m_switches;  // by controller number
    int m_learned = -1;                       // the control that was heard last while learning
    SwitchPresses::Clock::time_point m_learnedAt;
    Registration m_midi;
};
