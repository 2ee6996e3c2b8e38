/*
 * Decides which bank and which page of four slots are in view, and which slot has the focus.
 * Another tab or bank comes into view through showBank, which reloads m_places, tells the
 * listeners and turns to the page of the focus. setFocus stores the focus in the preferences, and
 * the constructor restores it from there. Indexes count within the shown bank, so indexHere gives
 * -1 for a slot of another one.
 */
#include "app/presets/ShownPresets.h"

#include <algorithm>

#include "app/presets/presetTabs.h"
#include "core/AppPreference.h"
#include "core/events/notifications.h"

namespace {

const PresetManager& stored() { return PresetManager::defaultManager(); }

// The focus, for the next start.
constexpr char kFocusFile[] = "activePresetFilePath";
constexpr char kFocusIndex[] = "activePresetIndex";
constexpr char kFocusTab[] = "activeBankIndex";

}  // namespace

ShownPresets::ShownPresets(IFxDescriptorProvider& effects) : m_places(effects) {
    m_tab = std::clamp(AppPreference::intValueOf(kFocusTab, 0), 0, kPresetTabs - 1);
    // The bank has to be shown before the focus is restored, because that takes its index as one
    // of the shown bank.
    fillTabs();
    restoreFocus();
    connect(this, &ShownPresets::pageChanged, this, &ShownPresets::playableChanged);
    connect(&m_places, &PresetPlaces::dataChanged, this, &ShownPresets::playableChanged);
}

QStringList ShownPresets::tabs() const {
    QStringList names;
    for (int tab = 0; tab < kPresetTabs; ++tab) names += bankOfTab(tab).c_str();
    return names;
}

bool ShownPresets::isFactory() const { return m_places.bank() == stored().factoryBankName(); }

QList<bool> ShownPresets::playable() const {
    QList<bool> all;
    // Page 2, for one, covers the slots 8 to 11.
    for (int slot = 4 * m_page; slot < 4 * m_page + 4; ++slot) all += m_places.isPlayable(slot);
    return all;
}

int ShownPresets::indexHere(const std::optional<PresetSlot>& slot) const {
    return slot && slot->bank == m_places.bank() ? slot->index : -1;
}

// The focus

void ShownPresets::focusOn(const PresetSlot& slot) {
    // The tab comes first, as the steps below look up the tab of the bank and the index in the
    // shown one.
    showTabOf(slot.bank);
    setFocus(slot);
    showFocus();
}

void ShownPresets::setFocus(const std::optional<PresetSlot>& slot) {
    m_focus = slot;
    const PresetSlot kept = slot.value_or(at(-1));
    AppPreference::setIntValue(kept.index, kFocusIndex);
    // A bank on no tab gives -1 and is stored as tab 0; restoreFocus then drops the focus unless
    // the file matches.
    AppPreference::setIntValue(std::max(tabOf(kept.bank), 0), kFocusTab);
    AppPreference::setStringValue(stored().filePathOfPresetNumber(kept), kFocusFile);
    emit focusedChanged();
    postNotification({"AudiobusPresetChangedNotification", "", {}});
}

void ShownPresets::moveFocus(const std::function<PresetSlot(const PresetSlot&)>& moved) {
    if (!m_focus || moved(*m_focus) == m_focus) return;
    setFocus(moved(*m_focus));
    // When the focus is in a bank that isn't shown, the page in view stays.
    if (focused() >= 0) showFocus();
}

void ShownPresets::restoreFocus() {
    const PresetSlot slot = at(AppPreference::intValueOf(kFocusIndex, -1));
    const auto file = stored().filePathOfPresetNumber(slot);
    // The index alone could hit another preset when the tab holds another bank by now, so the file
    // has to match, too.
    if (file.empty() || file != AppPreference::stringValueOf(kFocusFile, "")) return;
    m_focus = slot;
    showFocus();
}

void ShownPresets::showFocus() {
    // Slot 6 is on page 1; no focus in this bank gives page 0.
    m_page = std::max(focused(), 0) / 4;
    emit pageChanged();
}

void ShownPresets::showPage(int page) {
    if (page >= 0 && page < PresetManager::itemCountOfPresetGroup) m_page = page;
    // Sent also for a page out of range, which leaves m_page as it was.
    emit pageChanged();
    Json::Value info;
    info["presetPage"] = m_page;
    postNotification({"PresetPageChanged", "", info});
}

// Banks

void ShownPresets::fillTabs() {
    fillPresetTabs();
    showBank(bankOfTab(m_tab));
}

void ShownPresets::showBank(const std::string& bank) {
    m_places.showBank(bank);
    emit focusedChanged();
    emit banksChanged();
    showFocus();
}

void ShownPresets::showTab(int tab) {
    // tabOf gives -1 for a bank on no tab, and showTabOf relies on that being ignored here.
    if (tab == m_tab || tab < 0 || tab >= kPresetTabs) return;
    m_tab = tab;
    showBank(bankOfTab(tab));
}

int ShownPresets::tabOf(const std::string& bank) const {
    // The shown tab wins when a bank is on several; otherwise it is the last tab that has it.
    if (bank == m_places.bank()) return m_tab;
    int tab = kPresetTabs - 1;
    while (tab >= 0 && bankOfTab(tab) != bank) --tab;
    return tab;
}

bool ShownPresets::showTabOf(const std::string& bank) {
    showTab(tabOf(bank));
    return bank == m_places.bank();
}

QStringList ShownPresets::banks() const {
    QStringList names;
    for (const std::string& bank : stored().orderedBankList()) names += bank.c_str();
    return names;
}

QStringList ShownPresets::placesOf(const QString& bank) const {
    QStringList texts;
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        const QString taken = m_places.titleOf(placeIn(bank, slot));
        texts += taken.isEmpty() ? PresetManager::numericIndexToString(slot).c_str() : taken;
    }
    return texts;
}

void ShownPresets::setBank(const QString& bank, int tab) {
    if (!stored().isValidExistingBank(bank.toStdString())) return;
    setBankOfTab(bank.toStdString(), tab);
    if (tab == m_tab) return showBank(bank.toStdString());
    emit banksChanged();
}

void ShownPresets::openBank(const QString& bank) {
    if (showTabOf(bank.toStdString())) return;
    constexpr int kLast = kPresetTabs - 1;
    // A factory bank in view isn't replaced: the last tab is taken instead, or the one before it
    // if the factory bank is shown on the last.
    const int tab = !isFactory() ? m_tab : m_tab < kLast ? kLast : kLast - 1;
    setBank(bank, tab);
    showTab(tab);
}
