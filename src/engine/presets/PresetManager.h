#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "core/Result.h"
#include "core/formats/xml.h"

/// A larger file is no preset.
inline constexpr std::uintmax_t kMostPresetBytes = 4 << 20;

/// A place for a preset. Posted with "PresetChangeNotification" as {"bank": ..., "index": ...}.
struct PresetSlot {
    std::string bank;
    int index = 0;

    bool operator==(const PresetSlot&) const = default;
};

/// Knows where presets are kept: banks are folders of 32 slots, a slot is one file or nothing.
/// Whatever goes wrong, no preset is lost: its file stays where it was. A name that can't be a
/// folder's and a slot outside 0 to 31 have an empty path, no file and no name. Main thread.
class PresetManager {
public:
    static constexpr int kSlots = 32;
    /// Pages of four slots.
    static constexpr int itemCountOfPresetGroup = kSlots / 4;

    static PresetManager& defaultManager();
    PresetManager();

    std::filesystem::path presetDir() const;
    std::filesystem::path downloadedPresetDir() const;
    std::filesystem::path factoryDefaultPresetDir() const;
    std::string factoryBankName() const { return "Factory"; }
    std::filesystem::path pathOfBank(const std::string& bank) const;
    std::filesystem::path filePathOfPresetNumber(const PresetSlot& slot) const;
    /// Where presets were before there were banks.
    std::filesystem::path filePathOfPresetNumberNotUnderBank(int slot) const;
    std::filesystem::path filePathOfCloudPresetID(const std::string& id) const;
    /// "1A" to "8D".
    static std::string numericIndexToString(int slot);

    /// By name.
    std::vector<std::string> bankList() const;
    std::vector<std::string> bankListUnderFolder(const std::filesystem::path& folder) const;
    /// The banks of the four tabs first.
    std::vector<std::string> orderedBankList() const;
    /// Shows the banks that there are on the tabs behind the first, each once. Tabs that are left
    /// over have no bank.
    void reconstructBanklistFromDisk();
    bool isValidBankName(const std::string& name) const;
    bool isValidExistingBank(const std::string& bank) const;
    bool isBankReadOnly(const std::string& /*bank*/) const { return false; }
    /// Never replaces another bank.
    Result<void> renameBank(const std::string& bank, const std::string& newName);
    void createFactoryBankIfNeeded();
    /// Puts the factory presets where they were before there were banks. The manager makes the
    /// folder when it is made; this is for a folder that has gone since.
    void copyFactoryPresetsIfPresetFolderNotExist();

    bool presetExistWithIndex(const PresetSlot& slot) const;
    /// A preset's name as it is shown: its first 200 characters. The file keeps all of it.
    static std::string shownName(std::string_view name);
    std::string nameOfPresetFileAtPath(const std::filesystem::path& file) const;
    std::string nameOfPresetNumber(const PresetSlot& slot) const;
    /// 32 names; empty slots have an empty one.
    std::vector<std::string> orderedPresetsInBank(const std::string& bank) const;
    std::vector<PresetSlot> allPresetsOfBank(const std::string& bank) const;
    std::vector<PresetSlot> allEmptyOfBank(const std::string& bank) const;
    std::vector<PresetSlot> allPresetsUnderBank() const;
    std::vector<std::string> downloadedPresetFilePaths() const;

    Result<void> setName(const std::string& name, const PresetSlot& slot);
    // These two replace what stands in the target's slot.
    Result<void> copyPresetNumber(const PresetSlot& from, const PresetSlot& to);
    Result<void> transferPresetNumber(const PresetSlot& from, const PresetSlot& to);
    /// An empty slot is no failure.
    Result<void> deletePresetWithIndex(const PresetSlot& slot);
    /// Takes a preset out and puts it in again elsewhere; those between move up.
    Result<void> reorderPreset(const PresetSlot& from, int to);

    Result<XmlDocument> openAsXmlDocAtPath(const std::filesystem::path& file) const;
    Result<void> saveAsXmlDoc(const XmlDocument& document, const std::filesystem::path& file) const;
    /// Among the downloaded presets. Every service counts its ids from 1, so one that is there with
    /// this id stays, and this gets a name beside it.
    Result<void> saveDownloaded(const XmlDocument& document, const std::string& id) const;
    void postPresetChangeNotification(const PresetSlot& changed) const;

private:
    std::vector<PresetSlot> slotsOf(const std::string& bank, bool filled) const;
    /// To a folder that doesn't exist yet.
    void copyFactoryPresets(const std::filesystem::path& folder) const;
    void recoverReordered(const std::string& bank);
};
