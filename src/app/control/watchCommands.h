#pragma once

#include "control/watch/QKWatchService.h"

class MainController;

/// What the watch can do with metronome, presets, tuner and song player. They have been started.
QKWatchService watchCommands(MainController& controller);
