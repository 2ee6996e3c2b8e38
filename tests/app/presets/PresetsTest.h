#pragma once

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <optional>

#include "app/presets/PresetController.h"
#include "app/presets/presetTabs.h"
#include "cloud/backup/backupArchive.h"
#include "core/events/notifications.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

using Files = std::map<int, std::string>;  // slot to content

inline PresetManager& manager() { return PresetManager::defaultManager(); }

/// Four fresh tabs, of which the second is shown; its bank holds presets named after their slots.
class PresetsTest : public testing::Test {
protected:
    PresetsTest() { startAfresh(); }
    ~PresetsTest() override {
        presets.reset();
        forget();
    }
    void startAfresh() {
        presets.reset();
        forget();
        AppPreference::setIntValue(1, "activeBankIndex");
        presets.emplace(flow);
        for (const int slot : {0, 1, 2, 4, 5, 9, 31}) fill(slot);
        presets->showTab(0);
        presets->showTab(1);
    }
    static void forget() {
        std::filesystem::remove_all(manager().presetDir());
        std::filesystem::create_directory(manager().presetDir());
        for (int tab = 0; tab < kPresetTabs; ++tab) setBankOfTab("", tab);
        AppPreference::removeValueOf("activePresetFilePath");
    }

    /// Each with an effect of its own, so that what is loaded can be told.
    void fill(int slot, const std::string& bank = "Bank 1") {
        model.Clear();
        model.Fxs().Insert(0, model.Manager().FindDescriptor("Plexi")->CreateFx());
        model.Fxs().At(0)->SetParameter(5, static_cast<float>(slot) / 100.0f);
        const auto file = manager().filePathOfPresetNumber({bank, slot});
        ASSERT_TRUE(flow.savePreset(file, "Number " + std::to_string(slot), "words", "Jazz"));
    }
    QList<PresetSlot> at(const QList<int>& places) {
        QList<PresetSlot> all;
        for (const int place : places) all += presets->at(place);
        return all;
    }
    /// Keeps what the preset there says of itself, as the form does.
    void save(int place, const QString& name) {
        const PresetSlot slot = presets->at(place);
        presets->save(slot, name, presets->places()->read(slot).labels);
    }
    using Tabs = std::array<std::string, kPresetTabs>;
    static Tabs tabs() { return {bankOfTab(0), bankOfTab(1), bankOfTab(2), bankOfTab(3)}; }
    static std::filesystem::path replacedBanks() {
        return UnpackedBackup(docPath()).replaced() / "Preset";
    }
    /// In the place of all banks, as a backup is restored, and what it replaced is brought back.
    static void putBanks(const std::filesystem::path& folder, const Tabs& tabs) {
        const UnpackedBackup backup(docPath());
        std::filesystem::create_directory(backup.banks().parent_path());
        std::filesystem::rename(folder, backup.banks());
        ASSERT_TRUE(backup.replace() && backup.discard());
        for (int tab = 0; tab < kPresetTabs; ++tab) setBankOfTab(tabs.at(std::size_t(tab)), tab);
        postNotification({"PresetRestoreCompleteNotification", "", {}});
    }
    int heard() { return qRound(100.0f * model.Fxs().At(0)->GetParameter(5)); }
    static Files filesOf(const std::string& bank) {
        Files files;
        for (const PresetSlot& slot : manager().allPresetsOfBank(bank)) {
            files[slot.index] =
                *readWhole(manager().filePathOfPresetNumber({bank, slot.index}), 1 << 20);
        }
        return files;
    }

    SoundFlowModel model;
    SoundFlowController flow{model};
    std::optional<PresetController> presets;
};
