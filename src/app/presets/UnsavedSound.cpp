#include "app/presets/UnsavedSound.h"

#include "app/chain/SoundFlowController.h"
#include "core/events/PlayerNews.h"

namespace {

constexpr char kUnsaved[] = "unsaved";

std::string chainIn(const XmlDocument& preset) {
    const XmlDocument chain("Chain");
    chain.root().insertCopy(0, preset.root().child("Fxs"));
    return chain.text();
}

}  // namespace

UnsavedSound::UnsavedSound(SoundFlowController& chain,
                           std::function<void(const XmlDocument&)> bringBack)
    : m_chain(chain), m_bringBack(std::move(bringBack)) {
    connect(&chain, &SoundFlowController::presetLoaded, this, &UnsavedSound::noteSuccessor);
    connect(&chain, &SoundFlowController::edited, this, &UnsavedSound::endAfterChange);
}

void UnsavedSound::keep(std::string preset) {
    m_preset = std::move(preset);
    m_offer.reset();
    if (m_preset.empty()) return;
    m_offer =
        PlayerNews::sharedInstance().offer("Bring back the unsaved sound", [this] { takeBack(); });
}

void UnsavedSound::takeBack() {
    const auto preset = XmlDocument::parse(m_preset);
    keep("");  // before the one that plays now may be kept in its place
    if (preset) m_bringBack(*preset);
}

void UnsavedSound::noteSuccessor() {
    if (m_offer) m_successor = m_chain.currentPreset();
}

void UnsavedSound::endAfterChange() {
    if (m_offer && !m_chain.isPlaying(m_successor)) keep("");
}

void UnsavedSound::noteSaved(const XmlDocument& preset) {
    const auto kept = XmlDocument::parse(m_preset);
    if (kept && chainIn(*kept) == chainIn(preset)) keep("");
}

void UnsavedSound::writeInto(XmlElement root) const {
    if (!m_preset.empty()) root.set(kUnsaved, m_preset);
}

void UnsavedSound::readFrom(const XmlElement& root) {
    keep(root.attribute(kUnsaved).value_or(""));
    noteSuccessor();
}
