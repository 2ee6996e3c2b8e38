#pragma once

class PresetController;

/// What foot switches, MIDI and other programs can do with presets.
void registerPresetEvents(PresetController& presets);
void removePresetEvents();
