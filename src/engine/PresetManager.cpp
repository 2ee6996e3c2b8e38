#include "engine/PresetManager.h"

#include <string.h>

#include <algorithm>
#include <cctype>
#include <utility>

#include "core/AppPreference.h"
#include "core/files.h"
#include "core/folders.h"
#include "core/safeName.h"

namespace fs = std::filesystem;

namespace {

constexpr std::uintmax_t kMostBytes = 4 << 20;
constexpr char kBank[] = ".bank";
constexpr int kTabs = 4;

std::string tabSetting(int tab) {
    return "SoundFlow.Preset.Tab." + std::to_string(tab) + ".BankName";
}

std::string slotFile(int slot) { return "Preset." + std::to_string(slot) + ".VoxariPreset"; }

/// Holds the preset that is being reordered. A crash leaves it there, and the next start finds it.
fs::path reorderedFile(const fs::path& bank) { return bank / "Reordered.VoxariPreset"; }

/// Where all presets wait while others take their place.
fs::path replacedDir() { return docPath() / "Preset.before"; }

bool comesBefore(std::string a, std::string b) {
    for (std::string* name : {&a, &b}) {
        for (char& c : *name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    return strverscmp(a.c_str(), b.c_str()) < 0;
}

std::vector<std::string> namesIn(const fs::path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; entry != end; entry.increment(error)) {
        names.push_back(entry->path().filename().string());
    }
    return names;
}

/// Renames that are all done, or all undone.
class Renames {
public:
    Result<void> add(const fs::path& from, const fs::path& to) {
        std::error_code error;
        if (fs::symlink_status(from, error).type() == fs::file_type::not_found) return {};
        auto renamed = renameIfFree(from, to);
        if (renamed) m_done.emplace_back(from, to);
        return renamed;
    }
    void undo() {
        for (; !m_done.empty(); m_done.pop_back()) {
            (void)renameIfFree(m_done.back().second, m_done.back().first);
        }
    }

private:
    std::vector<std::pair<fs::path, fs::path>> m_done;
};

}  // namespace

PresetManager& PresetManager::defaultManager() {
    static PresetManager manager;
    return manager;
}

PresetManager::PresetManager() {
    (void)renameIfFree(replacedDir(), presetDir());  // a crash came between
    std::error_code ignored;                         // whoever saves there learns the reason
    fs::create_directory(presetDir(), ignored);
    fs::create_directory(downloadedPresetDir(), ignored);
    for (const std::string& bank : bankList()) recoverReordered(bank);
}

fs::path PresetManager::presetDir() const { return docPath() / "Preset"; }
fs::path PresetManager::downloadedPresetDir() const { return docPath() / "Downloaded"; }
fs::path PresetManager::factoryDefaultPresetDir() const {
    return resourcePath() / "Factory Default Presets";
}

fs::path PresetManager::pathOfBank(const std::string& bank) const {
    const auto name = safeName(bank);
    return name ? presetDir() / (*name + kBank) : fs::path();
}

fs::path PresetManager::filePathOfPresetNumber(int slot, const std::string& bank) const {
    const fs::path folder = pathOfBank(bank);
    return folder.empty() || slot < 0 || slot >= kSlots ? fs::path() : folder / slotFile(slot);
}

fs::path PresetManager::filePathOfPresetNumberNotUnderBank(int slot) const {
    return slot < 0 || slot >= kSlots ? fs::path() : presetDir() / slotFile(slot);
}

fs::path PresetManager::filePathOfCloudPresetID(const std::string& id) const {
    const auto name = safeName(id);
    return name ? downloadedPresetDir() / ("Cloud." + *name + ".VoxariPreset") : fs::path();
}

std::string PresetManager::numericIndexToString(int slot) {
    return std::to_string(slot / 4 + 1) + static_cast<char>('A' + slot % 4);
}

std::vector<std::string> PresetManager::bankList() const {
    return bankListUnderFolder(presetDir());
}

std::vector<std::string> PresetManager::bankListUnderFolder(const fs::path& folder) const {
    std::vector<std::string> banks;
    for (const std::string& name : namesIn(folder)) {
        if (name.ends_with(kBank)) banks.push_back(name.substr(0, name.size() - strlen(kBank)));
    }
    std::ranges::sort(banks, comesBefore);
    return banks;
}

std::vector<std::string> PresetManager::orderedBankList() const {
    std::vector<std::string> banks = bankList();
    for (int tab = kTabs; tab-- > 0;) {
        const std::string bank = AppPreference::stringValueOf(tabSetting(tab), "");
        if (bank.empty()) continue;
        std::erase(banks, bank);
        banks.insert(banks.begin(), bank);
    }
    return banks;
}

void PresetManager::reconstructBanklistFromDisk() {
    int tab = 1;
    for (const std::string& bank : bankList()) {
        if (bank != factoryBankName()) AppPreference::setStringValue(bank, tabSetting(tab++));
    }
}

bool PresetManager::isValidBankName(const std::string& name) const {
    return safeName(name).has_value();
}

bool PresetManager::isValidExistingBank(const std::string& bank) const {
    std::error_code error;
    return fs::exists(pathOfBank(bank), error);
}

Result<void> PresetManager::renameBank(const std::string& bank, const std::string& newName) {
    const fs::path from = pathOfBank(bank);
    const fs::path to = pathOfBank(newName);
    if (to.empty()) return Failure{"A bank can't be called \"" + newName + "\""};
    if (from == to && isValidExistingBank(bank)) return {};
    return renameIfFree(from, to);
}

void PresetManager::createFactoryBankIfNeeded() {
    const fs::path bank = pathOfBank(factoryBankName());
    if (isValidExistingBank(factoryBankName())) return;
    // Copied beside it first, so that there is never a part of a bank.
    const fs::path copy = presetDir() / "Factory.copy";
    std::error_code error;
    fs::remove_all(copy, error);
    fs::copy(factoryDefaultPresetDir(), copy, fs::copy_options::recursive, error);
    if (!error) (void)renameIfFree(copy, bank);
}

Result<void> PresetManager::replacePresetFolder(const fs::path& folder) {
    std::error_code error;
    if (!fs::is_directory(folder, error)) return Failure{"There is nothing to put in their place"};
    fs::remove_all(replacedDir(), error);
    Renames renames;
    auto done = renames.add(presetDir(), replacedDir());
    if (done) done = renames.add(folder, presetDir());
    if (!done) renames.undo();
    if (done) fs::remove_all(replacedDir(), error);
    return done;
}

bool PresetManager::presetExistWithIndex(int slot, const std::string& bank) const {
    std::error_code error;
    return fs::exists(filePathOfPresetNumber(slot, bank), error);
}

std::string PresetManager::nameOfPresetFileAtPath(const fs::path& file) const {
    const auto document = openAsXmlDocAtPath(file);
    return document ? document->root().attribute("name").value_or("") : "";
}

std::string PresetManager::nameOfPresetNumber(int slot, const std::string& bank) const {
    return nameOfPresetFileAtPath(filePathOfPresetNumber(slot, bank));
}

std::vector<std::string> PresetManager::orderedPresetsInBank(const std::string& bank) const {
    std::vector<std::string> names;
    for (int slot = 0; slot < kSlots; ++slot) names.push_back(nameOfPresetNumber(slot, bank));
    return names;
}

std::vector<PresetSlot> PresetManager::slotsOf(const std::string& bank, bool filled) const {
    std::vector<PresetSlot> slots;
    for (int slot = 0; slot < kSlots; ++slot) {
        if (presetExistWithIndex(slot, bank) == filled) slots.push_back({bank, slot});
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
    std::vector<std::string> names = namesIn(downloadedPresetDir());
    std::erase_if(names, [](const std::string& name) {
        return !name.starts_with("Cloud.") || !name.ends_with(".VoxariPreset") ||
               name.size() < strlen("Cloud..VoxariPreset");
    });
    std::ranges::sort(names);
    return names;
}

Result<void> PresetManager::setName(const std::string& name, int slot, const std::string& bank) {
    const fs::path file = filePathOfPresetNumber(slot, bank);
    const auto document = openAsXmlDocAtPath(file);
    if (!document) return Failure{document.error()};
    document->root().set("name", name);
    return saveAsXmlDoc(*document, file);
}

Result<void> PresetManager::copyPresetNumber(int slot, const std::string& bank, int toSlot,
                                             const std::string& toBank) {
    return copyFile(filePathOfPresetNumber(slot, bank), filePathOfPresetNumber(toSlot, toBank));
}

Result<void> PresetManager::transferPresetNumber(int slot, const std::string& bank, int toSlot,
                                                 const std::string& toBank) {
    return moveFile(filePathOfPresetNumber(slot, bank), filePathOfPresetNumber(toSlot, toBank));
}

Result<void> PresetManager::deletePresetWithIndex(int slot, const std::string& bank) {
    std::error_code error;
    fs::remove(filePathOfPresetNumber(slot, bank), error);
    if (error) return Failure{"Can't delete the preset: " + error.message()};
    return {};
}

Result<void> PresetManager::reorderPreset(const std::string& bank, int from, int to) {
    const auto file = [&](int slot) { return filePathOfPresetNumber(slot, bank); };
    if (file(from).empty() || file(to).empty()) return Failure{"There is no such slot"};
    if (from == to) return {};
    recoverReordered(bank);
    const fs::path aside = reorderedFile(pathOfBank(bank));
    const int step = to > from ? 1 : -1;
    Renames renames;
    auto done = renames.add(file(from), aside);
    for (int slot = from; done && slot != to; slot += step) {
        done = renames.add(file(slot + step), file(slot));
    }
    if (done) done = renames.add(aside, file(to));
    if (!done) {
        renames.undo();
        return done;
    }
    for (int slot = from; slot != to; slot += step) postPresetChangeNotification({bank, slot});
    postPresetChangeNotification({bank, to});
    return done;
}

/// Gives a preset that a crash caught between two slots the first empty one.
void PresetManager::recoverReordered(const std::string& bank) {
    const std::vector<PresetSlot> empty = allEmptyOfBank(bank);
    if (empty.empty()) return;
    (void)renameIfFree(reorderedFile(pathOfBank(bank)),
                       filePathOfPresetNumber(empty.front().index, bank));
}

Result<XmlDocument> PresetManager::openAsXmlDocAtPath(const fs::path& file) const {
    const auto text = readWhole(file, kMostBytes);
    return text ? XmlDocument::parse(*text) : Failure{text.error()};
}

Result<void> PresetManager::saveAsXmlDoc(const XmlDocument& document, const fs::path& file) const {
    return writeWhole(file, document.text());
}

void PresetManager::postPresetChangeNotification(const PresetSlot& changed) const {
    Json::Value info;
    info["bank"] = changed.bank;
    info["index"] = changed.index;
    postNotification({"PresetChangeNotification", "", info});
}
