#include "app/presets/PresetController.h"

#include <QRandomGenerator>

#include <algorithm>
#include <cassert>

#include "app/presets/presetEvents.h"
#include "app/presets/presetTabs.h"
#include "core/debugOutput.h"
#include "core/files/failureReason.h"
#include "engine/presets/PresetManager.h"

namespace {

PresetController* theController = nullptr;

PresetManager& manager() { return PresetManager::defaultManager(); }

/// For the player; the path goes to the log.
QString reasonOf(const Result<void>& failed) {
    debugOutput(__FILE__, __LINE__, "%s", failed.error().c_str());
    return QString::fromStdString(failureReason(failed.error()));
}

void tellOfFocus() { postNotification({"AudiobusPresetChangedNotification", "", {}}); }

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
    connect(&chain, &SoundFlowController::loadedFrom, this, &PresetController::followChain);
    m_observers = {
        observeNotification("PresetChangeNotification",
                            [this](const auto& news) { refresh(news); }),
        observeNotification("PresetNameChanged", [this](const auto& news) { tellName(news); }),
        observeNotification("PresetRestoreCompleteNotification", [this](auto&) {
            // The slot may hold another sound now, so it is no longer the active one. Steps still
            // go on from it.
            const auto [bank, slot] = shown(m_focused);
            SoundFlowController::setActivePresetFilePath("");
            fillTabs();
            if (m_places.bank() == bank) setFocused(slot);
            setSounding(m_sounding.checked());
        })};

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
    tellOfFocus();
}

/// Remembers the focus, also for the next start.
void PresetController::setActive(const PresetSlot& preset, int tab) {
    m_chain.setActivePresetIndex(preset.index);
    m_chain.setActiveBankIndex(tab);
    m_chain.setActivePresetFilePath(manager().filePathOfPresetNumber(preset.index, preset.bank));
}

/// Where the focus is in the bank that is shown, or -1.
int PresetController::activeSlot() const {
    const std::string active = SoundFlowController::activePresetFilePath();
    const int slot = SoundFlowController::activePresetIndex();
    const auto file = manager().filePathOfPresetNumber(slot, m_places.bank());
    return !active.empty() && file == active ? slot : -1;
}

int PresetController::sounding() const {
    return m_sounding.slot && m_sounding.slot->bank == m_places.bank() ? m_sounding.slot->index
                                                                       : -1;
}

void PresetController::setSounding(const SoundingPreset& preset) {
    m_sounding = preset;
    m_sounding.store();
    emit soundingChanged();
    tellName({});
}

void PresetController::followChain(const std::filesystem::path& file, const std::string& name) {
    if (file == SoundFlowController::currentStateFileName()) return tellName({});
    const SoundingPreset loaded = SoundingPreset::from(file, name);
    if (!loaded.slot) {  // the page stays, as foot switches choose within it
        SoundFlowController::setActivePresetFilePath("");
        m_focused = -1;
        emit focusedChanged();
    }
    if (file == SoundFlowController::appDefaultFileName()) setFocused(-1);
    setSounding(loaded);
}

void PresetController::showPage(int page) {
    if (page >= 0 && page < PresetManager::itemCountOfPresetGroup) m_page = page;
    emit pageChanged();
    Json::Value info;
    info["presetPage"] = m_page;
    postNotification({"PresetPageChanged", "", info});
}

void PresetController::refresh(const Notification& changed) {
    const PresetSlot slot{stringIn(member(changed.info, "bank")), changed.info["index"].asInt()};
    if (slot.bank == m_places.bank()) m_places.refresh(slot.index);
    if (slot == m_sounding.slot) setSounding(m_sounding.checked());
}

void PresetController::tellName(const Notification& asked) {
    const std::string name = stringIn(member(asked.info, "presetName"));
    const bool isOther = !name.empty() && name != m_sounding.name;
    if (isOther && m_focused >= 0) return;
    Json::Value info;
    info["presetName"] = isOther ? name : m_sounding.shownName();
    info["presetIndex"] = m_sounding.slot && !isOther ? m_sounding.slot->index : -1;
    postNotification({"PresetNameAndIndexChanged", "", info});
}

// Single presets

PresetLabels PresetController::labelsOf(int slot) const {
    const auto preset =
        manager().openAsXmlDocAtPath(manager().filePathOfPresetNumber(slot, m_places.bank()));
    const auto label = [&preset](const char* attribute, const char* otherwise) {
        return preset ? preset->root().attribute(attribute).value_or(otherwise) : otherwise;
    };
    return {label("description", ""), label("category", "Rock")};
}

bool PresetController::save(int slot, const QString& name, const PresetLabels& labels) {
    if (name.trimmed().isEmpty()) {
        emit failed("Error", "Please enter preset name");
        return false;
    }
    const auto file = manager().filePathOfPresetNumber(slot, m_places.bank());
    const bool isNew = !m_places.exists(slot);
    const auto saved =
        m_chain.savePreset(file, name.trimmed().toStdString(), labels.description, labels.category);
    if (!saved) {
        emit failed("\"" + name.trimmed() + "\" was not saved", reasonOf(saved));
        return false;
    }
    m_chain.updatePresetDefaultParameters();
    setSounding(SoundingPreset::in(shown(slot)));
    setFocused(slot);
    setActive(shown(slot), m_tab);
    manager().postPresetChangeNotification(shown(slot));
    emit this->saved(isNew);
    return true;
}

void PresetController::rename(int slot, const QString& name) {
    if (name.trimmed().isEmpty()) return emit failed("Error", "Please enter preset name");
    if (m_places.isDamaged(slot)) return emit failed("Failed to rename", "This preset is damaged.");
    const auto renamed = manager().setName(name.trimmed().toStdString(), slot, m_places.bank());
    if (!renamed) return emit failed("Failed to rename", reasonOf(renamed));
    if (slot == sounding()) setSounding(SoundingPreset::in(shown(slot)));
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
    if (!removed) emit failed("Not deleted", reasonOf(removed));
}

void PresetController::copy(const QList<int>& places, int toTab) {
    transfer(places, toTab, Transfer::Copy);
}

void PresetController::move(const QList<int>& places, int toTab) {
    transfer(places, toTab, Transfer::Move);
}

void PresetController::transfer(const QList<int>& places, int toTab, Transfer how) {
    const int focus = m_focused, heard = sounding();
    const auto done = transferPresets(shown(places), bankOfTab(toTab), how,
                                      [&](const PresetSlot& from, const PresetSlot& to) {
                                          if (from.index == focus) setActive(to, toTab);
                                          if (from.index == heard)
                                              setSounding(SoundingPreset::in(to));
                                      });
    if (activeSlot() != focus) setFocused(activeSlot());
    if (!done) emit failed("", reasonOf(done));
}

void PresetController::reorder(int from, int to) {
    const int heard = slotAfterReorder(sounding(), from, to);
    const auto done = manager().reorderPreset(m_places.bank(), from, to);
    if (!done) return emit failed("The presets stay where they are", reasonOf(done));
    if (heard >= 0) setSounding(SoundingPreset::in(shown(heard)));
    const int focus = slotAfterReorder(m_focused, from, to);
    if (focus == m_focused) return;
    setActive(shown(focus), m_tab);
    setFocused(focus);
}

// Banks

void PresetController::fillTabs() {
    fillPresetTabs();
    showBank(bankOfTab(m_tab));
}

void PresetController::showBank(const std::string& bank) {
    m_places.showBank(bank);
    setFocused(activeSlot());
    emit soundingChanged();
    emit banksChanged();
    tellOfFocus();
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

void PresetController::renameBank(int tab, const QString& given) {
    const QString name = given.trimmed();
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
                       : emit failed("Failed to rename", reasonOf(renamed));
    }
    if (m_sounding.slot && m_sounding.slot->bank == from) {
        setSounding(SoundingPreset::in({to, m_sounding.slot->index}));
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
