#pragma once

#include "core/events/Observers.h"

class SoundFlowController;

/// Loads the presets that other parts of the program ask for by the notification "LoadPreset":
/// "presetPath" names a file, "presetData" is the text of one. For as long as the result is kept.
[[nodiscard]] Registration followPresetRequests(SoundFlowController& chain);
