#pragma once

#include "app/settings/SettingsCode.h"
#include "core/events/Observers.h"

class AnalyticsService;
class OutputVolume;
class PracticeTools;

/// What the application lends to a tool: all that a looper or a recorder needs of it. Made before
/// the tools, and outlives them.
struct AppParts {
    SettingsCode& settings;
    AnalyticsService& usage;
    OutputVolume& volume;
    PracticeTools& practice;
    /// The program closes, and the last block has been played: what records must end now.
    Observers<>& stopped;
};
