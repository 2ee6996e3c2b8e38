#include "app/presets/presetTabs.h"

#include "core/files/files.h"
#include "engine/presets/PresetManager.h"

namespace {

void moveOldPresetsTo(const std::string& bank) {
    const PresetManager& manager = PresetManager::defaultManager();
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        (void)renameIfFree(manager.filePathOfPresetNumberNotUnderBank(slot),
                           manager.filePathOfPresetNumber({bank, slot}));
    }
}

bool isOnAnotherTab(const std::string& bank, int tab) {
    for (int other = 0; other < kPresetTabs; ++other) {
        if (other != tab && bankOfTab(other) == bank) return true;
    }
    return false;
}

/// One that is there, but on no tab: after a kill in a restore, the tabs still name the old banks.
std::string hiddenBank(int tab) {
    const PresetManager& manager = PresetManager::defaultManager();
    for (const std::string& bank : manager.bankList()) {
        if (bank != manager.factoryBankName() && !isOnAnotherTab(bank, tab)) return bank;
    }
    return {};
}

std::string makeBankFor(int tab) {
    PresetManager& manager = PresetManager::defaultManager();
    if (tab == 0) {  // where the copy fails there is no folder, so that the next start copies again
        manager.createFactoryBankIfNeeded();
        return manager.factoryBankName();
    }
    if (std::string bank = hiddenBank(tab); !bank.empty()) return bank;
    std::string bank = "Bank " + std::to_string(tab);
    for (int number = 1; isOnAnotherTab(bank, tab); ++number)
        bank = "Bank " + std::to_string(number);
    std::error_code ignored;  // whoever saves there learns the reason
    std::filesystem::create_directory(manager.pathOfBank(bank), ignored);
    if (tab == 1) moveOldPresetsTo(bank);
    return bank;
}

}  // namespace

void fillPresetTabs() {
    for (int tab = 0; tab < kPresetTabs; ++tab) {
        const std::string bank = bankOfTab(tab);
        if (bank.empty() || !PresetManager::defaultManager().isValidExistingBank(bank)) {
            setBankOfTab(makeBankFor(tab), tab);
        }
    }
}
