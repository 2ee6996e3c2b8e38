/*
 * Holds what the save form edits, checks it, and saves and shares the preset. open() comes first:
 * it sets the slot, its labels and the origin that the others rely on. If another preset is loaded
 * meanwhile, keepReplaced() copies the chain that is about to go, and from then on that copy is
 * searched for packs and saved.
 */
#include "screens/presets/PresetShareForm.h"

#include "app/MainController.h"
#include "app/cloud/AccountController.h"
#include "app/presets/PresetController.h"
#include "cloud/HarvoApiImpl.h"
#include "cloud/presets/categories.h"
#include "engine/presets/PresetManager.h"

QStringList PresetShareForm::categories() {
    return {kPresetCategories.begin(), kPresetCategories.end()};
}

void PresetShareForm::open(const PresetSlot& slot) {
    m_slot = slot;
    m_labels = presetController().places()->read(slot).labels;
    m_hasService = bool(HarvoApiImpl::address());
    m_isShared = false;
    m_replaced.reset();
    m_origin = presetController().current.origin();
    // A form opened twice without a replacement in between would otherwise be connected twice.
    connect(&soundFlowController(), &SoundFlowController::replacing, this,
            &PresetShareForm::keepReplaced, Qt::UniqueConnection);
    m_description = QString::fromStdString(m_labels.description);
    m_category = int(categories().indexOf(QString::fromStdString(m_labels.category)));
    if (m_hasService) lookForPacks();
    // Both signals are needed, as some properties notify by opened() and the others by changed().
    emit opened();
    emit changed();
}

/// The first that goes is the one that the form was opened for.
void PresetShareForm::keepReplaced() {
    // Disconnecting keeps a second replacement from overwriting the copy. The next open() connects
    // again.
    disconnect(&soundFlowController(), nullptr, this, nullptr);
    m_replaced = soundFlowController().currentPreset();
    emit opened();
}

/// In the text that would be saved, which also holds the effects that are missing here.
void PresetShareForm::lookForPacks() {
    m_hasAmpPack = m_hasPedalPack = false;
    // This has to be a named variable, because the reference below points to it when no copy was
    // kept.
    const XmlDocument now = soundFlowController().currentPreset();
    const XmlDocument& preset = m_replaced ? *m_replaced : now;
    for (const XmlElement& fx : preset.root().child("Fxs").children()) {
        m_hasAmpPack |= fx.attribute("descriptor") == "OlvexAmp";
        m_hasPedalPack |= fx.attribute("descriptor") == "OlvexDistortion";
    }
    emit opened();
}

// An unshared preset needs only a name. For sharing, description and category are asked for in
// turn, one fault at a time; text of spaces alone counts as empty.
QString PresetShareForm::fault(const QString& name) const {
    if (name.trimmed().isEmpty()) return "Give the preset a name.";
    if (!m_isShared) return {};
    if (m_description.trimmed().isEmpty()) return "Describe the preset to those you share it with.";
    return m_category < 0 ? "Choose a category, so that others find the preset." : "";
}

void PresetShareForm::save(const QString& name) {
    // Starting from the slot's labels keeps its category when the preset isn't shared, even one
    // that isn't in the list.
    PresetLabels labels = m_labels;
    labels.description = m_description.toStdString();
    if (m_isShared) labels.category = categories().value(m_category).toStdString();
    // Null means that no preset was replaced since the form opened.
    const XmlDocument* earlier = m_replaced ? &*m_replaced : nullptr;
    // Sharing sends the file of the slot, so it must wait until saving has succeeded.
    if (!presetController().save(m_slot, name, labels, earlier) || !m_isShared) return;
    lookForPacks();  // a foot switch may have changed the chain since the form opened
    AccountController& account = *mainController().account;
    // An amp pack stops only the sharing; the preset is saved by now. A pedal pack doesn't stop
    // it.
    if (!m_hasAmpPack) {
        return account.share(PresetManager::defaultManager().filePathOfPresetNumber(m_slot));
    }
    emit account.alert("Share Preset", "A preset with an amp of your own can't be shared.");
}
