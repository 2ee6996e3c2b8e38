/*
 * Holds one replaced sound and the offer to bring it back. After keep() has taken the sound, the
 * controller's "replaced" signal records the successor, and its "edited" signal ends the offer
 * once the chain differs from that. The sound is also written beside the working chain and comes
 * back through keep().
 */
#include "app/presets/UnsavedSound.h"

#include "app/chain/SoundFlowController.h"
#include "core/events/PlayerNews.h"

namespace {

constexpr char kUnsaved[] = "unsaved";

std::string chainIn(const XmlDocument& preset) {
    const XmlDocument chain("Chain");
    // Only the effects are copied, so that a different name or origin in the root doesn't make
    // equal chains differ.
    chain.root().insertCopy(0, preset.root().child("Fxs"));
    return chain.text();
}

}  // namespace

UnsavedSound::UnsavedSound(SoundFlowController& chain, BringBack bringBack)
    : m_chain(chain), m_bringBack(std::move(bringBack)) {
    connect(&chain, &SoundFlowController::replaced, this, &UnsavedSound::noteSuccessor);
    connect(&chain, &SoundFlowController::edited, this, &UnsavedSound::endAfterChange);
}

void UnsavedSound::keep(XmlDocument sound, SoundOrigins::Origin origin, bool isEdited) {
    // A successor that wasn't chosen and still plays unchanged is merely being tried, so the sound
    // kept before it stays.
    const bool isOnlyTried = !m_isSuccessorChosen && m_chain.isPlaying(m_successor);
    if (m_sound && (isOnlyTried || (m_isEdited && !isEdited))) return;
    m_sound = std::move(sound);
    m_isEdited = isEdited;
    m_origin = std::move(origin);
    m_offer =
        PlayerNews::sharedInstance().offer("Bring back the unsaved sound", [this] { takeBack(); });
}

void UnsavedSound::drop() {
    m_sound.reset();
    m_offer.reset();
}

void UnsavedSound::takeBack() {
    // Taken into a local, since drop() empties the member before the callback needs it.
    const auto sound = std::exchange(m_sound, {});
    drop();  // before the one that plays now may be kept in its place
    if (sound) m_bringBack(*sound, m_origin);
}

void UnsavedSound::noteSuccessor(bool isChosen) {
    m_isSuccessorChosen = isChosen;
    if (m_sound) m_successor = m_chain.currentPreset();
}

void UnsavedSound::endAfterChange() {
    if (m_sound && !m_chain.isPlaying(m_successor)) drop();
}

void UnsavedSound::noteSaved(const XmlDocument& preset) {
    if (m_sound && chainIn(*m_sound) == chainIn(preset)) drop();
}

void UnsavedSound::writeInto(XmlElement root) const {
    if (!m_sound) return;
    // The origin goes into the sound's own root, where readFrom() finds it after parsing the text.
    m_origin->writeInto(m_sound->root());
    root.set(kUnsaved, m_sound->text());
}

void UnsavedSound::readFrom(const XmlElement& root, SoundOrigins& origins) {
    drop();
    auto sound = XmlDocument::parse(root.attribute(kUnsaved).value_or(""));
    if (!sound) return;
    auto origin = origins.add(SoundOrigin::readFrom(sound->root()));
    keep(std::move(*sound), std::move(origin));
    // The chain that plays now counts as chosen, so once it is replaced it may be kept in turn.
    noteSuccessor(true);
}
