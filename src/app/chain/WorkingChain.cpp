/*
 * Writes the chain to a file while the program runs and loads it at the next start. restore comes
 * first: it loads the last chain or the default one, notes its text and starts the timer. Each
 * look then compares the chain's text with the noted one and has m_saver write what differs. The
 * saver fetches the text through a callback, so m_lock guards m_text.
 */
#include "app/chain/WorkingChain.h"

#include "app/chain/SoundFlowController.h"
#include "app/chain/damagedPreset.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/debugOutput.h"

namespace {

constexpr int kLookMs = 250;  // a look takes 0.1 ms
constexpr int kBetweenWritesMs = 1700;  // with one more look, just below 2 s

/// Counts the starts in a row that began to load the chain and never finished.
constexpr char kIsRestoring[] = "SoundFlow.IsRestoring";
constexpr int kMostDeaths = 2;  // one may have been a power cut

/// On disk at once: the program may die of what comes next.
void markRestoring(int starts) {
    AppPreference::setIntValue(starts, kIsRestoring);
    (void)AppPreference::file().flush();
}

}  // namespace

WorkingChain::WorkingChain(SoundFlowController& chain)
    : m_chain(chain), m_saver(SoundFlowController::currentStateFileName(), [this] {
          const std::lock_guard held(m_lock);
          return m_text;
      }) {
    m_looks.callOnTimeout([this] { look(); });
}

void WorkingChain::restore() {
    const std::filesystem::path file = SoundFlowController::currentStateFileName();
    std::error_code error;
    if (!settingOf<bool>("Behavior.loadLastSoundFlowState") ||
        !std::filesystem::exists(file, error)) {
        loadDefaultChain();
    } else if (const auto loaded = loadLastChain(); !loaded) {
        std::string text = "Your last sound could not be brought back: " + loaded.error();
        if (const auto aside = putAside(file)) text += "\n\nIt is kept in " + aside->string();
        debugOutput(__FILE__, __LINE__, "%s", text.c_str());
        loadDefaultChain();
        emit m_chain.failed(QString::fromStdString(text));
    }
    markRestoring(0);
    // Noted before the timer starts, so that the first look doesn't take the restored chain for an
    // edit.
    setText(wanted());
    m_looks.start(kLookMs);
}

Result<void> WorkingChain::loadLastChain() {
    const int deaths = std::max(AppPreference::intValueOf(kIsRestoring, 0), 0);
    // The first start marks 1, and if it dies, the second marks 2. If that dies too, the third
    // finds 2 and doesn't touch the file. A start that gets through sets 0 again.
    if (deaths >= kMostDeaths) return Failure{"Voxari ended twice while loading it."};
    markRestoring(deaths + 1);
    const auto last = PresetManager::defaultManager().openAsXmlDocAtPath(
        SoundFlowController::currentStateFileName());
    if (!last) return damagedPreset(last.error());
    const auto loaded = m_chain.apply(*last);
    if (loaded) {
        emit m_chain.cameBack(last->root());
        return loaded;
    }
    // A chain of nothing but missing effects isn't broken: they wait beside the default ones.
    loadDefaultChain();
    // Must follow loadDefaultChain, because put sets m_missing anew. If nothing is missing either,
    // the failure goes back to restore, which puts the file aside.
    return m_chain.keepMissingEffectsOf(*last) ? Result<void>() : loaded;
}

void WorkingChain::loadDefaultChain() {
    if (!m_chain.loadPreset(SoundFlowController::appDefaultFileName())) {
        m_chain.model().InsertAllFx();
        // No preset was put here, so the signal that put would send is sent by hand.
        return emit m_chain.presetLoaded();
    }
    // It is the factory's first preset, too, unless the player has put another one there.
    const PresetManager& manager = PresetManager::defaultManager();
    const PresetSlot first{manager.factoryBankName(), 0};
    if (!m_chain.isPlaying(first)) return;
    const XmlDocument origin("VoxariPreset");
    origin.root().set("name", manager.nameOfPresetNumber(first));
    origin.root().set("bank", first.bank).set("slot", "0");
    emit m_chain.cameBack(origin.root());
}

std::string WorkingChain::wanted() const {
    const XmlDocument chain = m_chain.currentStatus();
    // Listeners are asked at each comparison, up to four times a second. They must add the same
    // text for the same state, or the chain counts as edited.
    emit m_chain.keeping(chain.root());
    return chain.text();
}

void WorkingChain::look() {
    // After a write at 0 ms, the looks up to about 1500 ms end here, and the one at 1750 ms
    // compares again.
    if (m_sinceWrite.isValid() && m_sinceWrite.elapsed() < kBetweenWritesMs) return;
    const Result<void> written = m_saver.outcome();
    tellOnce(written);
    // A failed write is tried again even if the chain hasn't changed since.
    if (!written || wanted() != m_text) beginWrite();
}

void WorkingChain::beginWrite() {
    // An empty chain is never written, so the file keeps the last one that had effects.
    if (m_chain.model().Fxs().Count() == 0) return;
    emit m_chain.edited();
    m_sinceWrite.start();
    // Asked again after edited, so that what its listeners changed is included, and set before the
    // saver hears of it.
    setText(wanted());
    m_saver.noteChange();
}

void WorkingChain::setText(std::string text) {
    const std::lock_guard held(m_lock);
    m_text = std::move(text);
}

void WorkingChain::saveNow() {
    beginWrite();
    tellOnce(m_saver.flush());
}

void WorkingChain::tellOnce(const Result<void>& written) {
    // Tells only the first of several failures in a row: of fail, fail, success, fail, the first
    // and the last are told, as success clears the flag.
    if (std::exchange(m_hasTold, !written) || written) return;
    debugOutput(__FILE__, __LINE__, "The chain was not saved: %s", written.error().c_str());
    emit m_chain.failed("It can't be saved just now. Voxari keeps trying.\n\n" +
                        QString::fromStdString(written.error()));
}
