#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/presets/PresetManager.h"

/// Where the chain that is heard came from. It is kept in the settings, since the working chain is
/// saved without a name.
struct SoundingPreset {
    static SoundingPreset stored();
    static SoundingPreset in(const PresetSlot& slot);
    /// With its slot, if the file is that of one.
    static SoundingPreset from(const std::filesystem::path& file, const std::string& name);

    void store() const;
    /// Without its slot, if that is empty now or holds another preset.
    SoundingPreset checked() const;
    /// Never empty.
    std::string shownName() const { return name.empty() ? "Untitled" : name; }

    std::string name;
    std::optional<PresetSlot> slot;
};
