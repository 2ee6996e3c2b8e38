/*
 * Remembers in the settings which preset the heard chain came from, as a name, a bank and an
 * index. What is read back passes through checked(), since the slot may have been emptied or
 * refilled in the meantime.
 */
#include "app/presets/SoundingPreset.h"

#include "core/AppPreference.h"

namespace {

constexpr char kName[] = "SoundFlow.Sounding.Name";
constexpr char kBank[] = "SoundFlow.Sounding.Bank";
constexpr char kIndex[] = "SoundFlow.Sounding.Index";

PresetManager& manager() { return PresetManager::defaultManager(); }

}  // namespace

SoundingPreset SoundingPreset::stored() {
    const PresetSlot slot{AppPreference::stringValueOf(kBank, ""),
                          AppPreference::intValueOf(kIndex, -1)};
    // The slot is set here even when store() wrote an empty bank and -1 for none, so it is
    // checked() that decides whether it stays.
    return SoundingPreset{AppPreference::stringValueOf(kName, ""), slot}.checked();
}

SoundingPreset SoundingPreset::in(const PresetSlot& slot) {
    return {manager().nameOfPresetNumber(slot.index, slot.bank), slot};
}

SoundingPreset SoundingPreset::from(const std::filesystem::path& file, const std::string& name) {
    for (const std::string& bank : manager().bankList()) {
        // Comparing folders first means that slot paths are only built for the bank the file lies
        // in.
        if (manager().pathOfBank(bank) != file.parent_path()) continue;
        for (int index = 0; index < PresetManager::kSlots; ++index) {
            if (manager().filePathOfPresetNumber(index, bank) == file) return in({bank, index});
        }
    }
    // The given name counts only here; a file in a slot gets the name that the manager has for it.
    return {name, {}};
}

void SoundingPreset::store() const {
    AppPreference::setStringValue(name, kName);
    AppPreference::setStringValue(slot ? slot->bank : "", kBank);
    AppPreference::setIntValue(slot ? slot->index : -1, kIndex);
}

SoundingPreset SoundingPreset::checked() const {
    // The order matters, as the slot may only be read once it is known to be set. Another preset
    // of the same name passes as this one.
    const bool isThere =
        slot && manager().presetExistWithIndex(slot->index, slot->bank) && in(*slot).name == name;
    return {name, isThere ? slot : std::nullopt};
}
