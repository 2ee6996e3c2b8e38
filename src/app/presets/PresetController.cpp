#include "app/presets/PresetController.h"

#include <QRandomGenerator>

#include <algorithm>
#include <cassert>

#include "app/presets/presetEvents.h"
#include "app/presets/presetTabs.h"
#include "engine/presets/PresetManager.h"

namespace {

PresetController* theController = nullptr;

PresetManager& manager() { return PresetManager::defaultManager(); }

}  // namespace

PresetController& presetController() {
    assert(theController);
    return *theController;
}

PresetController::PresetController(SoundFlowController& chain) : m_chain(chain) {
    assert(!theController);
    theController = this;
    m_tab = std::clamp(SoundFlowController::activeBankIndex(), 0, kPresetTabs - 1);
    fillTabs();
    registerPresetEvents(*this);
    m_observers = {
        observeNotification("PresetChangeNotification",
                            [this](const auto& news) { refresh(news); }),
        observeNotification("PresetNameChanged", [this](const auto& news) { tellName(news); }),
        observeNotification("PresetRestoreCompleteNotification", [this](auto&) { fillTabs(); })};

    m_quickSwitch.setInterval(100);
    m_quickSwitch.callOnTimeout(this, [this] { play(QRandomGenerator::global()->bounded(4)); });
    m_quickSwitchSetting = AppBoolSettingObserver(
        [this](bool on) { on ? m_quickSwitch.start() : m_quickSwitch.stop(); },
        "SoundFlow.Preset.QuickSwitchTest", false, true);
}

PresetController::~PresetController() {
    removePresetEvents();
    theController = nullptr;
}

QStringList PresetController::tabs() const {
    QStringList names;
    for (int tab = 0; tab < kPresetTabs; ++tab) names += bankOfTab(tab).c_str();
    return names;
}

// Playing

void PresetController::setFocused(int slot) {
    m_focused = slot;
    emit focusedChanged();
    m_page = std::max(slot, 0) / 4;
    emit pageChanged();
}

void PresetController::play(int slot) {
    setFocused(slot);
    if (slot >= 0) {
        const auto loaded =
            m_chain.loadPreset(manager().filePathOfPresetNumber(slot, m_places.bank()));
        if (!loaded && m_places.exists(slot)) {
            emit failed("This preset can't be played", QString::fromStdString(loaded.error()));
        }
        const QString& name = m_places.nameOf(slot);
        if (!m_places.exists(slot) || !name.isEmpty())
            emit played(m_places.bank(), name.toStdString());
    }
    setActive(shown(slot), m_tab);
    postNotification({"AudiobusPresetChangedNotification", "", {}});
}

/// Remembers, also for the next start, what sounds.
void PresetController::setActive(const PresetSlot& preset, int tab) {
    m_chain.setActivePresetIndex(preset.index);
    m_chain.setActiveBankIndex(tab);
    m_chain.setActivePresetFilePath(manager().filePathOfPresetNumber(preset.index, preset.bank));
}

/// Where the preset that sounds is in the bank that is shown, or -1.
int PresetController::activeSlot() const {
    const std::string active = SoundFlowController::activePresetFilePath();
    const int slot = SoundFlowController::activePresetIndex();
    const auto file = manager().filePathOfPresetNumber(slot, m_places.bank());
    return !active.empty() && file == active ? slot : -1;
}

void PresetController::showPage(int page) {
    if (page >= 0 && page < PresetManager::itemCountOfPresetGroup) m_page = page;
    emit pageChanged();
    Json::Value info;
    info["presetPage"] = m_page;
    postNotification({"PresetPageChanged", "", info});
}

void PresetController::refresh(const Notification& changed) {
    if (stringIn(member(changed.info, "bank")) != m_places.bank()) return;
    const int slot = changed.info["index"].asInt();
    m_places.refresh(slot);
    if (slot == m_focused && m_places.exists(slot)) tellName({});
}

void PresetController::tellName(const Notification& asked) {
    const bool isNamed = asked.info.isMember("presetName");
    const QString name = QString::fromStdString(stringIn(member(asked.info, "presetName")));
    const QString its = m_focused < 0 ? name : m_places.nameOf(m_focused);
    if (m_focused < 0 ? !isNamed : isNamed && name != its) return;
    Json::Value info;
    info["presetName"] = its.toStdString();
    info["presetIndex"] = m_focused;
    postNotification({"PresetNameAndIndexChanged", "", info});
}

// Single presets

void PresetController::save(int slot, const QString& name) {
    if (name.trimmed().isEmpty()) return emit failed("Error", "Please enter preset name");
    const auto file = manager().filePathOfPresetNumber(slot, m_places.bank());
    const auto old = manager().openAsXmlDocAtPath(file);
    const auto kept = [&old](const char* attribute, const char* otherwise) {
        return old ? old->root().attribute(attribute).value_or(otherwise) : otherwise;
    };
    const bool isNew = !m_places.exists(slot);
    const auto saved = m_chain.savePreset(file, name.trimmed().toStdString(),
                                          kept("description", ""), kept("category", "Rock"));
    if (!saved) return emit failed("The preset was not saved", saved.error().c_str());
    setFocused(slot);
    setActive(shown(slot), m_tab);
    manager().postPresetChangeNotification(shown(slot));
    emit this->saved(isNew);
}

void PresetController::rename(int slot, const QString& name) {
    if (name.trimmed().isEmpty()) return emit failed("Error", "Please enter preset name");
    const auto renamed = manager().setName(name.trimmed().toStdString(), slot, m_places.bank());
    if (!renamed) return emit failed("Failed to rename", renamed.error().c_str());
    manager().postPresetChangeNotification(shown(slot));
}

// Many at once

std::vector<PresetSlot> PresetController::shown(const QList<int>& places) const {
    std::vector<PresetSlot> presets;
    for (const int place : places) presets.push_back(shown(place));
    return presets;
}

void PresetController::remove(const QList<int>& places) {
    const auto removed = deletePresets(shown(places));
    if (!removed) emit failed("Not deleted", removed.error().c_str());
}

void PresetController::copy(const QList<int>& places, int toTab) {
    transfer(places, toTab, Transfer::Copy);
}

void PresetController::move(const QList<int>& places, int toTab) {
    transfer(places, toTab, Transfer::Move);
}

void PresetController::transfer(const QList<int>& places, int toTab, Transfer how) {
    const int sounding = m_focused;
    const auto done = transferPresets(shown(places), bankOfTab(toTab), how,
                                      [&](const PresetSlot& from, const PresetSlot& to) {
                                          if (from.index == sounding) setActive(to, toTab);
                                      });
    if (activeSlot() != sounding) setFocused(activeSlot());
    if (!done) emit failed("", done.error().c_str());
}

void PresetController::reorder(int from, int to) {
    const auto done = manager().reorderPreset(m_places.bank(), from, to);
    if (!done) return emit failed("The presets stay where they are", done.error().c_str());
    const int sounding = slotAfterReorder(m_focused, from, to);
    if (sounding == m_focused) return;
    setActive(shown(sounding), m_tab);
    setFocused(sounding);
    tellName({});
}

// Banks

void PresetController::fillTabs() {
    fillPresetTabs();
    showBank(bankOfTab(m_tab));
}

void PresetController::showBank(const std::string& bank) {
    m_places.showBank(bank);
    setFocused(activeSlot());
    emit banksChanged();
}

void PresetController::showTab(int tab) {
    if (tab == m_tab || tab < 0 || tab >= kPresetTabs) return;
    m_tab = tab;
    showBank(bankOfTab(tab));
}

QStringList PresetController::banks() const {
    QStringList names;
    for (const std::string& bank : manager().orderedBankList()) names += bank.c_str();
    return names;
}

QStringList PresetController::placesOf(const QString& bank) const {
    QStringList texts;
    int slot = 0;
    for (const std::string& name : manager().orderedPresetsInBank(bank.toStdString())) {
        const std::string label = PresetManager::numericIndexToString(slot++);
        texts += QString::fromStdString(name.empty() ? label : label + " " + name);
    }
    return texts;
}

void PresetController::setBank(const QString& bank, int tab) {
    if (!manager().isValidExistingBank(bank.toStdString())) return;
    setBankOfTab(bank.toStdString(), tab);
    if (tab == m_tab) return showBank(bank.toStdString());
    emit banksChanged();
}

void PresetController::renameBank(int tab, const QString& name) {
    const std::string from = bankOfTab(tab);
    const std::string to = name.toStdString();
    if (!manager().isValidBankName(to)) {
        return emit failed("\"" + name + "\" is not a valid bank name", "");
    }
    const bool isTaken = from != to && manager().isValidExistingBank(to);
    if (const auto renamed = manager().renameBank(from, to); !renamed) {
        return isTaken ? emit failed(
                             "Can't rename bank " + QString::fromStdString(from) + " to " + name,
                             "Bank " + name + " already exists")
                       : emit failed("Failed to rename", QString::fromStdString(renamed.error()));
    }
    const int active = SoundFlowController::activePresetIndex();
    if (manager().filePathOfPresetNumber(active, from) ==
        SoundFlowController::activePresetFilePath()) {
        setActive({to, active}, SoundFlowController::activeBankIndex());
    }
    for (int other = 0; other < kPresetTabs; ++other) {
        if (bankOfTab(other) == from) setBank(name, other);
    }
}
