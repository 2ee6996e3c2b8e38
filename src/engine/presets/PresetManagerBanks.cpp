// Banks as a whole; the presets in them are the matter of PresetManager.cpp.

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "engine/presets/PresetManager.h"
#include "engine/presets/bankTabs.h"

namespace fs = std::filesystem;

namespace {

constexpr char kBank[] = ".bank";

}  // namespace

fs::path PresetManager::pathOfBank(const std::string& bank) const {
    const auto name = safeName(bank);
    return name ? presetDir() / (*name + kBank) : fs::path();
}

std::vector<std::string> PresetManager::bankList() const {
    return bankListUnderFolder(presetDir());
}

std::vector<std::string> PresetManager::bankListUnderFolder(const fs::path& folder) const {
    return namesIn(folder, kBank);
}

std::vector<std::string> PresetManager::orderedBankList() const {
    std::vector<std::string> banks = bankList();
    // Counts down and inserts at the front, so tab 0 ends up first. Erasing before each insert
    // keeps a bank single that stands on two tabs: with tabs A, B, none, A and folders A, B, C the
    // list goes A, B, C, then B, A, C, then A, B, C.
    for (int tab = kPresetTabs; tab-- > 0;) {
        const std::string bank = bankOfTab(tab);
        if (bank.empty()) continue;
        std::erase(banks, bank);
        banks.insert(banks.begin(), bank);
    }
    return banks;
}

void PresetManager::reconstructBanklistFromDisk() {
    const std::string first = bankOfTab(0);
    int tab = 1;
    for (const std::string& bank : bankList()) {
        if (bank == factoryBankName() || bank == first) continue;
        setBankOfTab(bank, tab++);
    }
    for (; tab < kPresetTabs; ++tab) setBankOfTab("", tab);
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
    // A bank's own folder would otherwise stand in the way of its new name. The paths are
    // compared, so names that lead to the same folder count as equal.
    if (from == to && isValidExistingBank(bank)) return {};
    return renameIfFree(from, to);
}

void PresetManager::createFactoryBankIfNeeded() {
    copyFactoryPresets(pathOfBank(factoryBankName()));
}

void PresetManager::copyFactoryPresetsIfPresetFolderNotExist() {
    // Must come before the folder is made, as copying stops at once when it exists. Making it
    // afterwards leaves an empty one if the copy failed.
    copyFactoryPresets(presetDir());
    std::error_code ignored;
    fs::create_directory(presetDir(), ignored);
}

void PresetManager::copyFactoryPresets(const fs::path& folder) const {
    std::error_code error;
    if (fs::exists(folder, error)) return;
    // Copied under another path and renamed only when complete, since a half-filled folder under
    // the final name would pass the check above from then on.
    const Draft copy(folder);
    if (copyFolder(factoryDefaultPresetDir(), copy.path())) (void)renameIfFree(copy.path(), folder);
}
