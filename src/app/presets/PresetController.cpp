#include "app/presets/PresetController.h"

#include <QRandomGenerator>
#include <QScopedValueRollback>

#include <algorithm>
#include <cassert>

#include "app/presets/presetEvents.h"
#include "app/presets/presetTabs.h"
#include "core/debugOutput.h"
#include "core/events/PlayerNews.h"
#include "core/files/failureReason.h"
#include "core/files/safeName.h"
#include "core/text/numbers.h"
#include "engine/presets/PresetManager.h"

namespace {

PresetController* thePresetController = nullptr;

PresetManager& manager() { return PresetManager::defaultManager(); }

/// For the player; the path goes to the log.
QString reasonOf(const Result<void>& failed) {
    debugOutput(__FILE__, __LINE__, "%s", failed.error().c_str());
    return QString::fromStdString(failureReason(failed.error()));
}

bool holds(const PresetSlot& slot, const std::string& name) {
    return manager().presetExistWithIndex(slot.index, slot.bank) &&
           manager().nameOfPresetNumber(slot.index, slot.bank) == name;
}

std::filesystem::file_time_type writtenAt(const PresetSlot& slot) {
    std::error_code ignored;  // of a file that has gone
    return std::filesystem::last_write_time(manager().filePathOfPresetNumber(slot.index, slot.bank),
                                            ignored);
}

const XmlDocument& labelled(const XmlDocument& preset, const std::string& name,
                            const PresetLabels& labels) {
    preset.root().set("name", name);
    preset.root().set("description", labels.description).set("category", labels.category);
    return preset;
}

std::string countOf(const QList<PresetSlot>& presets) {
    return presets.size() == 1 ? "1 preset" : std::to_string(presets.size()) + " presets";
}

// The focus, for the next start.
constexpr char kFocusFile[] = "activePresetFilePath";
constexpr char kFocusIndex[] = "activePresetIndex";
constexpr char kFocusTab[] = "activeBankIndex";

}  // namespace

PresetController& presetController() {
    assert(thePresetController);
    return *thePresetController;
}

PresetController::PresetController(SoundFlowController& chain)
    : m_chain(chain), m_places(chain.model().Manager()) {
    assert(!thePresetController);
    thePresetController = this;
    m_tab = std::clamp(AppPreference::intValueOf(kFocusTab, 0), 0, kPresetTabs - 1);
    fillTabs();
    restoreFocus();
    registerPresetEvents(*this);
    connect(&current, &CurrentPreset::changed, this, &PresetController::soundingChanged);
    connect(this, &PresetController::pageChanged, this, &PresetController::playableChanged);
    connect(&m_places, &PresetPlaces::dataChanged, this, &PresetController::playableChanged);
    connect(&current, &CurrentPreset::changed, this, &PresetController::compareWithStored);
    connect(&chain, &SoundFlowController::edited, this, &PresetController::compareWithStored);
    connect(&chain, &SoundFlowController::replacing, this, &PresetController::keepUnsaved);
    connect(&chain, &SoundFlowController::loadedFrom, this, &PresetController::followChain);
    connect(&chain, &SoundFlowController::keeping, this, [this](XmlElement root) {
        writeOrigin(root);
        m_unsaved.writeInto(root);
    });
    connect(&chain, &SoundFlowController::cameBack, this, [this](const XmlElement& root) {
        readOrigin(root);
        m_unsaved.readFrom(root);
    });
    connect(&chain, &SoundFlowController::effectsMissing, this, [](int count) {
        answerPlayer("Missing here: " + std::to_string(count) +
                     (count == 1 ? " effect" : " effects"));
    });
    connect(&chain, &SoundFlowController::offersChanged, this,
            [this] { m_places.showBank(m_places.bank()); });
    m_observers = {
        observeNotification(
            "PresetChangeNotification",
            [this](const Notification& news) {
                refresh({stringIn(member(news.info, "bank")), news.info["index"].asInt()});
            }),
        observeNotification("PresetRestoreCompleteNotification", [this](auto&) {
            fillTabs();
            checkSlot();
        })};

    m_quickSwitch.setInterval(100);
    m_quickSwitch.callOnTimeout(this, [this] { play(QRandomGenerator::global()->bounded(4)); });
    m_quickSwitchSetting = AppBoolSettingObserver(
        [this](bool on) { on ? m_quickSwitch.start() : m_quickSwitch.stop(); },
        "SoundFlow.Preset.QuickSwitchTest", false, true);
}

PresetController::~PresetController() {
    removePresetEvents();
    thePresetController = nullptr;
}

QStringList PresetController::tabs() const {
    QStringList names;
    for (int tab = 0; tab < kPresetTabs; ++tab) names += bankOfTab(tab).c_str();
    return names;
}

bool PresetController::isFactory() const { return m_places.bank() == manager().factoryBankName(); }

// Playing

bool PresetController::play(int place) {
    if (place >= 0) return play(at(place));
    setFocus({});
    showFocus();
    return true;
}

bool PresetController::play(const PresetSlot& slot) {
    if (!load(slot)) return false;
    showTabOf(slot.bank);
    setFocus(slot);
    showFocus();
    return true;
}

/// What fails is told in a line, as no dialog may stand in the way of the next press.
bool PresetController::load(const PresetSlot& slot) {
    const std::string place = PresetManager::numericIndexToString(slot.index);
    if (!manager().presetExistWithIndex(slot.index, slot.bank)) {
        answerPlayer(place + " is empty");
        return false;
    }
    const auto loaded = m_chain.loadPreset(slot);
    if (!loaded) {
        answerPlayer(place + " can't be played. " + loaded.error());
        return false;
    }
    const std::string& name = current.value().name;
    if (!name.empty()) emit played(slot.bank, name);
    return true;
}

bool PresetController::changeTo(int place) {
    if (place < 0 || place != sounding() || !m_chain.isPlaying(at(place))) return play(place);
    setFocus(at(place));
    showFocus();
    return true;
}

int PresetController::indexHere(const std::optional<PresetSlot>& slot) const {
    return slot && slot->bank == m_places.bank() ? slot->index : -1;
}

/// The page stays, as foot switches choose within it.
void PresetController::setFocus(const std::optional<PresetSlot>& slot) {
    m_focus = slot;
    const PresetSlot stored = slot.value_or(at(-1));
    const auto file = manager().filePathOfPresetNumber(stored.index, stored.bank);
    AppPreference::setIntValue(stored.index, kFocusIndex);
    AppPreference::setIntValue(std::max(tabOf(stored.bank), 0), kFocusTab);
    AppPreference::setStringValue(file, kFocusFile);
    emit focusedChanged();
    postNotification({"AudiobusPresetChangedNotification", "", {}});
}

void PresetController::restoreFocus() {
    const int slot = AppPreference::intValueOf(kFocusIndex, -1);
    const auto file = manager().filePathOfPresetNumber(slot, m_places.bank());
    if (file.empty() || file != AppPreference::stringValueOf(kFocusFile, "")) return;
    m_focus = at(slot);
    showFocus();
}

QList<bool> PresetController::playable() const {
    QList<bool> all;
    for (int slot = 4 * m_page; slot < 4 * m_page + 4; ++slot) all += m_places.isPlayable(slot);
    return all;
}

void PresetController::showFocus() {
    m_page = std::max(focused(), 0) / 4;
    emit pageChanged();
}

void PresetController::followChain(const std::optional<PresetSlot>& slot, const std::string& name) {
    if (!slot) setFocus({});
    noteStored(m_chain.currentStatus(), slot);
    current.set({slot, name});
}

void PresetController::writeOrigin(XmlElement root) const {
    const auto& [slot, name] = current.value();
    root.set("name", name);
    root.set("bank", slot ? slot->bank : "").set("slot", slot ? std::to_string(slot->index) : "");
}

void PresetController::readOrigin(const XmlElement& root) {
    const auto bank = root.attribute("bank");
    const int index = parseInteger(root.attribute("slot").value_or("")).value_or(-1);
    // In older files the chain stands alone; the focus tells where it came from.
    const auto slot = bank ? std::optional(PresetSlot{*bank, index}) : m_focus;
    const std::string name = bank || !slot ? root.attribute("name").value_or("")
                                           : manager().nameOfPresetNumber(slot->index, slot->bank);
    setSounding({slot, name});
    if (!current.value().slot) return;
    showTabOf(slot->bank);
    setFocus(slot);
    showFocus();
}

void PresetController::setSounding(const SoundingPreset& preset) {
    current.set(preset);
    checkSlot();
}

/// The slot that sounds may be empty now, or hold another preset.
void PresetController::checkSlot() {
    const auto [slot, name] = current.value();
    m_stored.reset();
    if (slot && !holds(*slot, name)) return current.set({{}, name});
    if (slot) {
        auto preset =
            manager().openAsXmlDocAtPath(manager().filePathOfPresetNumber(slot->index, slot->bank));
        if (preset) noteStored(std::move(*preset), slot);
    }
    compareWithStored();
}

void PresetController::noteStored(XmlDocument preset, const std::optional<PresetSlot>& slot) {
    m_stored = std::move(preset);
    if (slot) m_storedAt = writtenAt(*slot);
}

/// Also true for one whose preset was deleted.
bool PresetController::isUnsaved() const {
    const bool isThere = m_chain.model().Fxs().Count() > 0;
    return isThere && !(m_stored && m_chain.isPlaying(*m_stored));
}

void PresetController::keepUnsaved() {
    if (!isUnsaved()) return;
    const XmlDocument sound = m_chain.currentStatus();
    writeOrigin(sound.root());
    m_unsaved.keep(sound.text());
}

void PresetController::bringBack(const XmlDocument& unsaved) {
    const auto loaded = m_chain.loadPresetFromDocument(unsaved);
    loaded ? readOrigin(unsaved.root()) : answerPlayer(loaded.error());
}

void PresetController::compareWithStored() {
    const bool isEdited = current.value().slot && m_stored && !m_chain.isPlaying(*m_stored);
    if (std::exchange(m_isEdited, isEdited) != isEdited) emit editedChanged();
}

void PresetController::showPage(int page) {
    if (page >= 0 && page < PresetManager::itemCountOfPresetGroup) m_page = page;
    emit pageChanged();
    Json::Value info;
    info["presetPage"] = m_page;
    postNotification({"PresetPageChanged", "", info});
}

void PresetController::refresh(const PresetSlot& changed) {
    if (m_isSaving) return;  // and knows what was written
    if (changed.bank == m_places.bank()) m_places.refresh(changed.index);
    if (changed == current.value().slot) checkSlot();
}

QString PresetController::look(const PresetSlot& slot) {
    if (slot == current.value().slot && writtenAt(slot) != m_storedAt) {
        m_stored.reset();  // another program has replaced it, maybe under the same name
        current.set({{}, current.value().name});
    }
    refresh(slot);
    return m_places.titleOf(slot);
}

// Single presets

bool PresetController::save(const PresetSlot& slot, const QString& given,
                            const PresetLabels& labels, const XmlDocument* earlier) {
    const std::string name = PresetManager::shownName(given.trimmed().toStdString());
    if (name.empty()) {
        emit failed("Not saved yet", "Give the preset a name.");
        return false;
    }
    const auto file = manager().filePathOfPresetNumber(slot.index, slot.bank);
    const bool isNew = !manager().presetExistWithIndex(slot.index, slot.bank);
    const bool isHeard = slot == current.value().slot;
    const auto saved = earlier
                           ? manager().saveAsXmlDoc(labelled(*earlier, name, labels), file)
                           : m_chain.savePreset(file, name, labels.description, labels.category);
    if (!saved) {
        emit failed("\"" + given.trimmed() + "\" was not saved", reasonOf(saved));
        return false;
    }
    earlier ? m_unsaved.noteSaved(*earlier) : followSaved(slot, name, labels);
    // Before the news: what goes is as it was stored until now, and so not unsaved.
    if (earlier && isHeard) play(slot);
    const QScopedValueRollback saving(m_isSaving, !earlier);
    manager().postPresetChangeNotification(slot);
    emit this->saved(isNew);
    return true;
}

void PresetController::followSaved(const PresetSlot& slot, const std::string& name,
                                   const PresetLabels& labels) {
    m_chain.updatePresetDefaultParameters();
    if (showTabOf(slot.bank)) m_places.noteSaved(slot.index, name, labels);
    noteStored(m_chain.currentStatus(), slot);
    current.set({slot, name});
    setFocus(slot);
    showFocus();
}

void PresetController::rename(const PresetSlot& slot, const QString& given) {
    const std::string name = PresetManager::shownName(given.trimmed().toStdString());
    if (name.empty()) return emit failed("Not saved yet", "Give the preset a name.");
    if (m_places.read(slot).isDamaged)
        return emit failed("Failed to rename", "This preset is damaged.");
    const auto renamed = manager().setName(name, slot.index, slot.bank);
    if (!renamed) return emit failed("Failed to rename", reasonOf(renamed));
    if (slot == current.value().slot) current.set({slot, name});
    manager().postPresetChangeNotification(slot);
}

// Many at once

void PresetController::remove(const QList<PresetSlot>& presets) {
    const auto removed = deletePresets(presets);
    if (!removed) return emit failed("Not deleted", reasonOf(removed));
    tellPlayer(countOf(presets) + " deleted.");
}

void PresetController::copy(const QList<PresetSlot>& presets, int toTab) {
    transfer(presets, toTab, Transfer::Copy);
}

void PresetController::move(const QList<PresetSlot>& presets, int toTab) {
    transfer(presets, toTab, Transfer::Move);
}

void PresetController::transfer(const QList<PresetSlot>& presets, int toTab, Transfer how) {
    const auto focus = m_focus;
    const SoundingPreset heard = current.value();
    const auto done = transferPresets(presets, bankOfTab(toTab), how,
                                      [&](const PresetSlot& from, const PresetSlot& to) {
                                          if (from == focus) setFocus(to);
                                          if (from == heard.slot) setSounding({to, heard.name});
                                      });
    if (m_focus != focus) showFocus();
    const std::string what = how == Transfer::Move ? "moved" : "copied";
    if (!done) return emit failed(QString::fromStdString("Not " + what), reasonOf(done));
    tellPlayer(countOf(presets) + " " + what + " to " + bankOfTab(toTab) + ".");
}

void PresetController::reorder(const PresetSlot& from, int to) {
    const SoundingPreset heard = current.value();
    const auto done = manager().reorderPreset(from.bank, from.index, to);
    if (!done) return emit failed("The presets stay where they are", reasonOf(done));
    if (heard.slot && heard.slot->bank == from.bank) {
        setSounding({slotAfterReorder(*heard.slot, from, to), heard.name});
    }
    if (!m_focus || slotAfterReorder(*m_focus, from, to) == m_focus) return;
    setFocus(slotAfterReorder(*m_focus, from, to));
    showFocus();
}

// Banks

void PresetController::fillTabs() {
    fillPresetTabs();
    showBank(bankOfTab(m_tab));
}

void PresetController::showBank(const std::string& bank) {
    m_places.showBank(bank);
    emit focusedChanged();
    emit soundingChanged();
    emit banksChanged();
    showFocus();
}

void PresetController::showTab(int tab) {
    if (tab == m_tab || tab < 0 || tab >= kPresetTabs) return;
    m_tab = tab;
    showBank(bankOfTab(tab));
}

int PresetController::tabOf(const std::string& bank) const {
    if (bank == m_places.bank()) return m_tab;
    int tab = kPresetTabs - 1;
    while (tab >= 0 && bankOfTab(tab) != bank) --tab;
    return tab;
}

bool PresetController::showTabOf(const std::string& bank) {
    showTab(tabOf(bank));
    return bank == m_places.bank();
}

QStringList PresetController::banks() const {
    QStringList names;
    for (const std::string& bank : manager().orderedBankList()) names += bank.c_str();
    return names;
}

QStringList PresetController::placesOf(const QString& bank) const {
    QStringList texts;
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        const QString taken = m_places.titleOf(placeIn(bank, slot));
        texts += taken.isEmpty() ? PresetManager::numericIndexToString(slot).c_str() : taken;
    }
    return texts;
}

void PresetController::setBank(const QString& bank, int tab) {
    if (!manager().isValidExistingBank(bank.toStdString())) return;
    setBankOfTab(bank.toStdString(), tab);
    if (tab == m_tab) return showBank(bank.toStdString());
    emit banksChanged();
}

void PresetController::openBank(const QString& bank) {
    if (showTabOf(bank.toStdString())) return;
    constexpr int kLast = kPresetTabs - 1;
    const int tab = !isFactory() ? m_tab : m_tab < kLast ? kLast : kLast - 1;
    setBank(bank, tab);
    showTab(tab);
}

void PresetController::renameBank(int tab, const QString& given) {
    const QString name = given.trimmed();
    const std::string from = bankOfTab(tab);
    const std::string to = name.toStdString();
    const auto refuse = [&](const QString& title, const QString& text) {
        emit bankRefused(tab, name, title, text);
    };
    if (!manager().isValidBankName(to)) {
        return refuse("\"" + name + "\" is not a valid bank name", kNameAdvice);
    }
    const bool isTaken = from != to && manager().isValidExistingBank(to);
    if (const auto renamed = manager().renameBank(from, to); !renamed) {
        return isTaken ? refuse("Can't rename bank " + QString::fromStdString(from) + " to " + name,
                                "Bank " + name + " already exists")
                       : refuse("Failed to rename", reasonOf(renamed));
    }
    const auto [heard, heardName] = current.value();
    const auto focus = m_focus;
    for (int other = 0; other < kPresetTabs; ++other) {
        if (bankOfTab(other) == from) setBank(name, other);
    }
    if (heard && heard->bank == from) current.set({PresetSlot{to, heard->index}, heardName});
    if (!focus || focus->bank != from) return;
    setFocus(PresetSlot{to, focus->index});
    if (tab == m_tab) showFocus();
}
