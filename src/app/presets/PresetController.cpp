/*
 * Carries out what the player wants done with presets through PresetManager and the chain, then
 * brings the places, the focus and the origin of the sound in line. Loading makes the chain report
 * to current, whose loaded() moves the focus and whose changed() updates what is lit. Once files
 * have changed, the places are read anew; where presets change slots, follow() first takes focus
 * and origins along. Failures end in failed() or bankRefused() or, while playing, in a line of
 * text.
 */
#include "app/presets/PresetController.h"

#include <QRandomGenerator>

#include <cassert>

#include "app/packs/packDeletion.h"
#include "app/presets/presetEvents.h"
#include "core/events/PlayerNews.h"
#include "core/files/safeName.h"
#include "engine/presets/bankTabs.h"

namespace {

// Set by the constructor and cleared by the destructor, so it is null outside the controller's
// life.
PresetController* thePresetController = nullptr;

PresetManager& manager() { return PresetManager::defaultManager(); }

QString reasonOf(const Result<void>& failed) { return QString::fromStdString(failed.error()); }

const XmlDocument& labelled(const XmlDocument& preset, const std::string& name,
                            const PresetLabels& labels) {
    // root() gives a handle, so this changes the caller's document although it is const; save()
    // thereby hands noteSaved() the sound with its new labels.
    preset.root().set("name", name);
    preset.root().set("description", labels.description).set("category", labels.category);
    return preset;
}

/// Where the preset of `slot` is after that of `from` was put to `to` in its bank.
PresetSlot afterReorder(const PresetSlot& slot, const PresetSlot& from, int to) {
    const auto& [bank, index] = slot;
    if (bank != from.bank) return slot;
    // From 2 to 5: 2 becomes 5, 3 to 5 move down to 2 to 4, and 6 stays. From 5 to 2: 5 becomes 2,
    // and 2 to 4 move up to 3 to 5.
    if (index == from.index) return {bank, to};
    if (index > from.index && index <= to) return {bank, index - 1};
    if (index < from.index && index >= to) return {bank, index + 1};
    return slot;
}

std::string countOf(const QList<PresetSlot>& presets) {
    return presets.size() == 1 ? "1 preset" : std::to_string(presets.size()) + " presets";
}

}  // namespace

PresetController& presetController() {
    assert(thePresetController);
    return *thePresetController;
}

PresetController::PresetController(SoundFlowController& chain)
    : ShownPresets(chain.model().Manager()), current(chain), m_chain(chain) {
    assert(!thePresetController);
    thePresetController = this;
    registerPresetEvents(*this);
    // sounding() is an index in the shown bank, so it may change with the bank while the sound
    // stays.
    connect(this, &PresetController::banksChanged, this, &PresetController::soundingChanged);
    connect(&current, &CurrentPreset::changed, this, [this] {
        const auto& slot = current.value().slot;
        if (slot && slot != focus()) setFocus(slot);  // its preset has come back
        emit soundingChanged();
    });
    connect(&current, &CurrentPreset::editedChanged, this, &PresetController::editedChanged);
    connect(&current, &CurrentPreset::loaded, this, [this] {
        const auto& slot = current.value().slot;
        // With a slot, the view goes to its bank and page, whereas the handler above leaves the
        // view alone.
        slot ? focusOn(*slot) : setFocus({});
    });
    connect(&chain, &SoundFlowController::cameBack, this, &PresetController::comeBack);
    connect(&chain, &SoundFlowController::effectsMissing, this, [](int count) {
        answerPlayer("Missing here: " + std::to_string(count) +
                     (count == 1 ? " effect" : " effects"));
    });
    // Whether a preset is playable depends on the effects there are, so the places are read again.
    connect(&chain, &SoundFlowController::offersChanged, places(), &PresetPlaces::readAnew);
    connect(places(), &PresetPlaces::dataChanged, &current.origins, &SoundOrigins::check);
    m_observers = {
        observeNotification("PresetChangeNotification", [this](auto&) { places()->readAnew(); }),
        observeNotification(kPresetsRewritten, [this](auto&) { current.origins.findAgain(); }),
        observeNotification("PresetRestoreCompleteNotification", [this](auto&) { fillTabs(); })};

    // While the setting is on, one of the places 0 to 3 of the shown bank is played at random
    // every 100 ms.
    m_quickSwitch.setInterval(100);
    m_quickSwitch.callOnTimeout(this, [this] { play(QRandomGenerator::global()->bounded(4)); });
    m_quickSwitchSetting = AppBoolSettingObserver(
        [this](bool on) { on ? m_quickSwitch.start() : m_quickSwitch.stop(); },
        "SoundFlow.Preset.QuickSwitchTest", false, true);
}

PresetController::~PresetController() {
    // In the reverse order of the constructor: the events are removed before the pointer becomes
    // null.
    removePresetEvents();
    thePresetController = nullptr;
}

// Playing

bool PresetController::play(int place) {
    if (place >= 0) return play(at(place));
    // The sound plays on; with no focus, showFocus turns to page 0.
    setFocus({});
    showFocus();
    return true;
}

/// What fails is told in a line, as no dialog may stand in the way of the next press.
bool PresetController::play(const PresetSlot& slot) {
    const std::string place = PresetManager::numericIndexToString(slot.index);
    if (!manager().presetExistWithIndex(slot)) {
        answerPlayer(place + " is empty");
        return false;
    }
    if (const auto loaded = m_chain.loadPreset(slot); !loaded) {
        answerPlayer(place + " can't be played. " + loaded.error());
        return false;
    }
    // loadPreset has emitted loadedFrom by now, so current already names the new preset.
    const std::string& name = current.value().name;
    if (!name.empty()) emit played(slot.bank, name);
    return true;
}

bool PresetController::changeTo(int place) {
    // Both indexes are -1 when focus and sound are in other banks; without the first test, -1
    // would then count as there, and the focus would not be cleared.
    const bool isThere = place >= 0 && place == focused() && place == sounding();
    return isThere || play(place);
}

/// In older files the chain stands alone; the focus tells where it came from.
void PresetController::comeBack(XmlElement root) {
    if (const auto& slot = focus(); slot && !root.attribute("bank")) {
        // With the origin written into the root, current reads an older file like any other. The
        // focus is known already, as the base class restored it in its constructor.
        SoundOrigin{slot, manager().nameOfPresetNumber(*slot)}.writeInto(root);
    }
    current.comeBack(root);
}

QString PresetController::look(const PresetSlot& slot) {
    places()->readAnew();
    return places()->titleOf(slot);
}

// Single presets

bool PresetController::save(const PresetSlot& slot, const QString& given,
                            const PresetLabels& labels, const XmlDocument* earlier) {
    const std::string name = PresetManager::shownName(given.trimmed().toStdString());
    if (name.empty()) {
        emit failed("Not saved yet", "Give the preset a name.");
        return false;
    }
    const auto file = manager().filePathOfPresetNumber(slot);
    // This and isHeard are asked before saving, which fills the slot and may make it the current
    // one.
    const bool isNew = !manager().presetExistWithIndex(slot);
    const bool isHeard = slot == current.value().slot;
    const auto saved = earlier
                           ? manager().saveAsXmlDoc(labelled(*earlier, name, labels), file)
                           : m_chain.savePreset(file, name, labels.description, labels.category);
    if (!saved) {
        emit failed("\"" + given.trimmed() + "\" was not saved", reasonOf(saved));
        return false;
    }
    if (!earlier) {
        m_chain.updatePresetDefaultParameters();
        current.follow(slot, name);
    } else {
        current.unsaved.noteSaved(*earlier);
        if (isHeard) play(slot);
    }
    places()->readAnew();
    // this-> is needed because the local result hides the signal of the same name.
    emit this->saved(isNew);
    return true;
}

void PresetController::rename(const PresetSlot& slot, const QString& given) {
    const std::string name = PresetManager::shownName(given.trimmed().toStdString());
    if (name.empty()) return emit failed("Not saved yet", "Give the preset a name.");
    if (places()->read(slot).isDamaged)
        return emit failed("Failed to rename", "This preset is damaged.");
    const auto renamed = manager().setName(name, slot);
    if (!renamed) return emit failed("Failed to rename", reasonOf(renamed));
    // Before the places are read, since that has the origins checked.
    current.origins.rename(slot, name);
    places()->readAnew();
}

// Many at once

void PresetController::remove(const QList<PresetSlot>& presets) {
    Result<void> removed;
    for (const PresetSlot& slot : presets) {
        if (removed) removed = manager().deletePresetWithIndex(slot);
    }
    // Even after a failure, as the presets before it are gone by then.
    places()->readAnew();
    if (!removed) return emit failed("Not deleted", reasonOf(removed));
    tellPlayer(countOf(presets) + " deleted.");
}

/// Into the empty slots, the first into the first. After a failure, the others stay where they are.
void PresetController::transfer(const QList<PresetSlot>& presets, int toTab, bool isMove) {
    const std::string bank = bankOfTab(toTab);
    const auto empty = manager().allEmptyOfBank(bank);
    Result<void> done;
    // Checked for all of them first: three presets for two empty slots move none, and empty[i]
    // below can't run past its end.
    if (std::ssize(empty) < presets.size()) {
        done = Failure{"There is no room for these presets in this bank."};
    }
    for (int i = 0; done && i < presets.size(); ++i) {
        const PresetSlot &from = presets[i], &to = empty[std::size_t(i)];
        const auto way =
            isMove ? &PresetManager::transferPresetNumber : &PresetManager::copyPresetNumber;
        done = (manager().*way)(from, to);
        // At once for each preset, so that focus and origin are right also when a later one fails.
        // A copy leaves them with the original.
        if (done && isMove) follow([&](auto& slot) { return slot == from ? to : slot; });
    }
    places()->readAnew();
    const std::string what = isMove ? "moved" : "copied";
    if (!done) return emit failed(QString::fromStdString("Not " + what), reasonOf(done));
    tellPlayer(countOf(presets) + " " + what + " to " + bank + ".");
}

void PresetController::reorder(const PresetSlot& from, int to) {
    const auto done = manager().reorderPreset(from, to);
    if (!done) return emit failed("The presets stay where they are", reasonOf(done));
    follow([&](auto& slot) { return afterReorder(slot, from, to); });
    places()->readAnew();
}

void PresetController::follow(const SoundOrigins::Moved& moved) {
    // The focus goes first, so that a changed() from the origins finds it at the new slot already.
    moveFocus(moved);
    current.origins.move(moved);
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
    // A bank that is given its own name again isn't reported as taken.
    const bool isTaken = from != to && manager().isValidExistingBank(to);
    if (const auto renamed = manager().renameBank(from, to); !renamed) {
        return isTaken ? refuse("Can't rename bank " + QString::fromStdString(from) + " to " + name,
                                "Bank " + name + " already exists")
                       : refuse("Failed to rename", reasonOf(renamed));
    }
    const auto moved = [&](const PresetSlot& slot) {
        return slot.bank == from ? PresetSlot{to, slot.index} : slot;
    };
    current.origins.move(moved);
    // A bank may be on several tabs, and each of them gets the new name.
    for (int other = 0; other < kPresetTabs; ++other) {
        if (bankOfTab(other) == from) setBank(name, other);
    }
    moveFocus(moved);
}
