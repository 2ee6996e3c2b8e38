/*
 * Maps slots and cloud ids to preset files, and lists, reads, writes and moves those files. The
 * path functions return an empty path for a slot or name that can't exist, and
 * presetExistWithIndex builds on that. Edits report failure through their Result. A reorder goes
 * through an extra file in the bank, which recoverReordered picks up at construction and before
 * the next reorder.
 */
#include "engine/presets/PresetManager.h"

#include <utility>

#include "core/events/notifications.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "core/text/formatWide.h"

namespace fs = std::filesystem;

namespace {

constexpr char kCloud[] = "Cloud.";
constexpr char kPreset[] = ".VoxariPreset";

std::string slotFile(int slot) { return "Preset." + std::to_string(slot) + kPreset; }

/// Holds the preset that is being reordered. A crash leaves it there, and the next start finds it.
fs::path reorderedFile(const fs::path& bank) { return bank / "Reordered.VoxariPreset"; }

}  // namespace

PresetManager& PresetManager::defaultManager() {
    // Built on the first call, so that is when the folders are created and interrupted reorders
    // recovered.
    static PresetManager manager;
    return manager;
}

PresetManager::PresetManager() {
    std::error_code ignored;  // whoever saves there learns the reason
    // Creates one level only, so the folder from docPath() must exist already.
    fs::create_directory(presetDir(), ignored);
    fs::create_directory(downloadedPresetDir(), ignored);
    for (const std::string& bank : bankList()) recoverReordered(bank);
}

fs::path PresetManager::presetDir() const { return docPath() / "Preset"; }
fs::path PresetManager::downloadedPresetDir() const { return docPath() / "Downloaded"; }
fs::path PresetManager::factoryDefaultPresetDir() const {
    return resourcePath() / "Factory Default Presets";
}

fs::path PresetManager::filePathOfPresetNumber(const PresetSlot& slot) const {
    const fs::path folder = pathOfBank(slot.bank);
    // An empty folder has to be caught here: joined with a file name, it would give a path
    // relative to the working directory.
    const bool isThere = !folder.empty() && slot.index >= 0 && slot.index < kSlots;
    return isThere ? folder / slotFile(slot.index) : fs::path();
}

fs::path PresetManager::filePathOfPresetNumberNotUnderBank(int slot) const {
    return slot < 0 || slot >= kSlots ? fs::path() : presetDir() / slotFile(slot);
}

fs::path PresetManager::filePathOfCloudPresetID(const std::string& id) const {
    const auto name = safeName(id);
    // downloadedPresetFilePaths recognizes downloads by this prefix, so the two must change
    // together.
    return name ? downloadedPresetDir() / (kCloud + *name + kPreset) : fs::path();
}

std::string PresetManager::numericIndexToString(int slot) {
    // Four letters share a number: slot 0 is 1A, 3 is 1D, 4 is 2A and 6 is 2C. The slot must not
    // be negative.
    return std::to_string(slot / 4 + 1) + static_cast<char>('A' + slot % 4);
}

bool PresetManager::presetExistWithIndex(const PresetSlot& slot) const {
    std::error_code error;
    // False for an empty path and on an error too, so a slot out of range counts as not filled.
    return fs::exists(filePathOfPresetNumber(slot), error);
}

std::string PresetManager::shownName(std::string_view name) {
    constexpr std::size_t kMostCharacters = 200, kLongestCharacter = 4;
    // The first cut, at 800 bytes, keeps a huge name from being converted whole. A UTF-8 character
    // takes at most four bytes, so at least 200 remain, and one split by the cut lies beyond them.
    return toUtf8(
        fromUtf8(name.substr(0, kMostCharacters * kLongestCharacter)).substr(0, kMostCharacters));
}

std::string PresetManager::nameOfPresetFileAtPath(const fs::path& file) const {
    const auto document = openAsXmlDocAtPath(file);
    // A file that is absent or can't be parsed gives the same empty name as a preset without one.
    return document ? shownName(document->root().attribute("name").value_or("")) : "";
}

std::string PresetManager::nameOfPresetNumber(const PresetSlot& slot) const {
    return nameOfPresetFileAtPath(filePathOfPresetNumber(slot));
}

std::vector<std::string> PresetManager::orderedPresetsInBank(const std::string& bank) const {
    std::vector<std::string> names;
    // Empty slots add an empty name, so that the position in the list is the slot number.
    for (int slot = 0; slot < kSlots; ++slot) names.push_back(nameOfPresetNumber({bank, slot}));
    return names;
}

std::vector<PresetSlot> PresetManager::slotsOf(const std::string& bank, bool filled) const {
    std::vector<PresetSlot> slots;
    for (int slot = 0; slot < kSlots; ++slot) {
        if (presetExistWithIndex({bank, slot}) == filled) slots.push_back({bank, slot});
    }
    return slots;
}

std::vector<PresetSlot> PresetManager::allPresetsOfBank(const std::string& bank) const {
    return slotsOf(bank, true);
}

std::vector<PresetSlot> PresetManager::allEmptyOfBank(const std::string& bank) const {
    return slotsOf(bank, false);
}

std::vector<PresetSlot> PresetManager::allPresetsUnderBank() const {
    std::vector<PresetSlot> all;
    for (const std::string& bank : bankList()) {
        for (const PresetSlot& slot : slotsOf(bank, true)) all.push_back(slot);
    }
    return all;
}

std::vector<std::string> PresetManager::downloadedPresetFilePaths() const {
    std::vector<std::string> names = namesIn(downloadedPresetDir(), kPreset);
    // Other presets that somebody put into this folder are left out.
    std::erase_if(names, [](const std::string& name) { return !name.starts_with(kCloud); });
    for (std::string& name : names) name += kPreset;
    return names;
}

Result<void> PresetManager::setName(const std::string& name, const PresetSlot& slot) {
    const fs::path file = filePathOfPresetNumber(slot);
    const auto document = openAsXmlDocAtPath(file);
    // Nothing is written unless the old file was read and parsed, so a failure here leaves it as
    // it was.
    if (!document) return Failure{document.error()};
    document->root().set("name", name);
    return saveAsXmlDoc(*document, file);
}

Result<void> PresetManager::copyPresetNumber(const PresetSlot& from, const PresetSlot& to) {
    return copyFile(filePathOfPresetNumber(from), filePathOfPresetNumber(to));
}

Result<void> PresetManager::transferPresetNumber(const PresetSlot& from, const PresetSlot& to) {
    return moveFile(filePathOfPresetNumber(from), filePathOfPresetNumber(to));
}

Result<void> PresetManager::deletePresetWithIndex(const PresetSlot& slot) {
    std::error_code error;
    // Removing a file that doesn't exist is no error, so deleting an empty slot succeeds.
    fs::remove(filePathOfPresetNumber(slot), error);
    if (error) return Failure{"Can't delete the preset: " + error.message()};
    return {};
}

Result<void> PresetManager::reorderPreset(const PresetSlot& from, int to) {
    const auto file = [&](int slot) { return filePathOfPresetNumber({from.bank, slot}); };
    if (file(from.index).empty() || file(to).empty()) return Failure{"There is no such slot"};
    if (from.index == to) return {};
    // A file left by an interrupted reorder would be in the way of the first rename.
    recoverReordered(from.bank);
    const fs::path aside = reorderedFile(pathOfBank(from.bank));
    const int step = to > from.index ? 1 : -1;
    std::vector<std::pair<fs::path, fs::path>> renames{{file(from.index), aside}};
    // Each rename fills the slot that the one before it vacated, so the order matters. Moving 1 to
    // 3 sets 1 aside, then moves 2 to 1 and 3 to 2, and at last puts the file set aside into 3.
    // Going down, the step is -1 and the presets between shift up.
    for (int slot = from.index; slot != to; slot += step) {
        renames.emplace_back(file(slot + step), file(slot));
    }
    renames.emplace_back(aside, file(to));
    return renameAll(renames);
}

/// Gives a preset that a crash caught between two slots the first empty one.
void PresetManager::recoverReordered(const std::string& bank) {
    const std::vector<PresetSlot> empty = allEmptyOfBank(bank);
    // In a full bank the file stays aside until this runs again with a slot free.
    if (empty.empty()) return;
    (void)renameIfFree(reorderedFile(pathOfBank(bank)), filePathOfPresetNumber(empty.front()));
}

Result<XmlDocument> PresetManager::openAsXmlDocAtPath(const fs::path& file) const {
    const auto text = readWhole(file, kMostPresetBytes);
    return text ? XmlDocument::parse(*text) : Failure{text.error()};
}

Result<void> PresetManager::saveAsXmlDoc(const XmlDocument& document, const fs::path& file) const {
    return writeWhole(file, document.text());
}

Result<void> PresetManager::saveDownloaded(const XmlDocument& document,
                                           const std::string& id) const {
    fs::path file = filePathOfCloudPresetID(id);
    if (file.empty()) return Failure{"No file can have this name."};
    std::error_code error;
    // The same download saved twice keeps one file: equal text ends the search with success.
    // Different text under the same id goes on to id.2, id.3 and so forth, until a name is free. A
    // file that can't be read counts as different and isn't overwritten.
    for (int copy = 2; fs::exists(file, error); ++copy) {
        const auto there = readWhole(file, kMostPresetBytes);
        if (there && *there == document.text()) return {};
        file = filePathOfCloudPresetID(id + "." + std::to_string(copy));
    }
    return saveAsXmlDoc(document, file);
}

void PresetManager::postPresetChangeNotification(const PresetSlot& changed) const {
    // Carries only the bank and index, so whoever needs the name or content reads the slot's file.
    // The edits above, such as setName and reorderPreset, don't post this themselves.
    Json::Value info;
    info["bank"] = changed.bank;
    info["index"] = changed.index;
    postNotification({"PresetChangeNotification", "", info});
}
