#pragma once

#include <array>

#include "control/accessories/AirTurnAccessory.h"
#include "control/accessories/AmpDockAccessory.h"
#include "control/accessories/LiveViewAccessory.h"
#include "control/accessories/StompboxAccessory.h"
#include "control/midi/MidiAccessory.h"

/// All that can fire events. Made after the tools have registered theirs.
struct AccessoryManager {
    explicit AccessoryManager(MidiManager& manager) : stompbox(manager), ampDock(manager) {}

    /// Those with a screen of their own, in the order in which the top bar offers them.
    std::array<Accessory*, 3> configurable() { return {&airTurn, &stompbox, &ampDock}; }
    /// Of those that are connected; or null.
    Accessory* firstAccessoryHasConfigureView() {
        for (Accessory* one : configurable()) {
            if (one->isConnected()) return one;
        }
        return nullptr;
    }

    LiveViewAccessory liveView;
    AirTurnAccessory airTurn;
    MidiAccessory midi;
    StompboxAccessory stompbox;
    AmpDockAccessory ampDock;
};
