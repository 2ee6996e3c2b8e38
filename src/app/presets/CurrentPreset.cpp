/*
 * Follows where the sound in the chain came from and whether it still equals that preset. The
 * chain's signals drive it: keepUnsaved puts a changed sound aside before another replaces it,
 * follow notes the new origin, and compare checks again after edits. A new origin passes through
 * set and tell, which inform QML and the observers of notifications. writeInto and comeBack carry
 * all this through the working chain's file.
 */
#include "app/presets/CurrentPreset.h"

#include "app/chain/SoundFlowController.h"
#include "core/events/PlayerNews.h"
#include "core/events/notifications.h"
#include "core/formats/json.h"

namespace {

/// Of a sound without a slot: what it was loaded from is in no file that could tell.
constexpr char kIsEdited[] = "edited";

}  // namespace

// m_origin is made by origins, so origins has to stay declared before it.
CurrentPreset::CurrentPreset(SoundFlowController& chain)
    : unsaved(chain, [this](const XmlDocument& sound,
                            auto origin) { bringBack(sound, std::move(origin)); }),
      m_chain(chain),
      m_origin(origins.add({})) {
    connect(&origins, &SoundOrigins::changed, this, &CurrentPreset::tell);
    connect(&chain, &SoundFlowController::edited, this, &CurrentPreset::compare);
    connect(&chain, &SoundFlowController::replacing, this, &CurrentPreset::keepUnsaved);
    connect(&chain, &SoundFlowController::keeping, this, &CurrentPreset::writeInto);
    connect(&chain, &SoundFlowController::loadedFrom, this, &CurrentPreset::follow);
}

void CurrentPreset::set(SoundOrigins::Origin origin) {
    m_origin = std::move(origin);
    // Before changed(), so that PresetController has moved the focus by the time its handler for
    // changed() compares the two.
    emit loaded();
    tell();
}

void CurrentPreset::tell() {
    compare();
    emit changed();
    const std::string name = nameText().toStdString();
    postNotification({"PresetNameChanged", "", jsonObject({{"presetName", name}})});
    postNotification({"PresetNameAndIndexChanged", "",
                      jsonObject({{"presetName", name},
                                  {"presetIndex", value().slot ? value().slot->index : -1}})});
}

bool CurrentPreset::differs() const {
    // Without a known preset there is nothing to compare with, and the sound counts as edited.
    return !value().preset || !m_chain.isPlaying(*value().preset);
}

void CurrentPreset::compare() {
    const bool isEdited = differs();
    // Two edits in a row emit once: the first turns false into true, the second finds true
    // already.
    if (std::exchange(m_isEdited, isEdited) != isEdited) emit editedChanged();
}

void CurrentPreset::follow(const std::optional<PresetSlot>& slot, const std::string& name) {
    set(origins.add({slot, name, m_chain.currentStatus()}));
}

void CurrentPreset::keepUnsaved() {
    if (m_chain.model().Fxs().Count() == 0) return;
    const bool isEdited = differs();
    // A sound whose preset is gone is kept even unedited, as it can't be loaded from there again.
    if (isEdited || value().isGone()) unsaved.keep(m_chain.currentStatus(), m_origin, isEdited);
}

void CurrentPreset::bringBack(const XmlDocument& sound, SoundOrigins::Origin origin) {
    const auto loaded = m_chain.loadPresetFromDocument(sound);
    loaded ? set(std::move(origin)) : answerPlayer(loaded.error());
}

void CurrentPreset::writeInto(XmlElement root) const {
    value().writeInto(root);
    if (!value().slot) root.set(kIsEdited, m_isEdited ? "true" : "false");
    unsaved.writeInto(root);
}

void CurrentPreset::comeBack(const XmlElement& root) {
    SoundOrigin origin = SoundOrigin::readFrom(root);
    // The chain as it came back serves as the preset to compare with, so it has to be loaded
    // before this.
    if (root.attribute(kIsEdited) == "false") origin.preset = m_chain.currentStatus();
    set(origins.add(std::move(origin)));
    unsaved.readFrom(root, origins);
}

QString CurrentPreset::slotText() const {
    return value().slot ? PresetManager::numericIndexToString(value().slot->index).c_str() : "";
}

QString CurrentPreset::nameText() const {
    return value().name.empty() ? "Untitled" : QString::fromStdString(value().name);
}
