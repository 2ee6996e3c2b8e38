#pragma once

#include <functional>

#include "control/midi/MidiManager.h"

/// Delivers what comes until it is done, for ten seconds at most.
inline bool await(MidiManager& midi, const std::function<bool()>& isDone) {
    for (int i = 0; i < 2000 && !isDone(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        midi.deliver();
    }
    return isDone();
}
