#pragma once

#include <utility>

#include "practice/looper/Take.h"

/// A packet of the loop, and what it held before the last layer that changed it. The layers of a
/// run count from 1; 0 is the last one of earlier runs.
struct LoopSlot {
    Packet sound = {};
    Packet undo = {};
    int layer = 0;

    void hold(const Packet& packet) noexcept {
        sound = undo = packet;
        layer = 0;
    }
    void beginLayer(int number) noexcept {
        if (std::exchange(layer, number) != number) undo = sound;
    }
};

/// What the audio thread tells the disk thread: a packet as a layer has left it.
struct LoopChange {
    static constexpr int kUndo = -1;  // in place of a packet: the last layer is taken back

    int packet;
    int layer;
    Packet sound;
};
