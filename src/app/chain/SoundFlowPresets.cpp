/*
 * Turns presets into the chain and the chain into presets. Loading goes from load or
 * loadPresetFromDocument through apply, which reads the document, to put, which exchanges the
 * effects. Saving goes through document, which asks chosen for each effect, so a running trial
 * doesn't count. currentStatus adds the knobs' defaults to that, and put reads them back. Effects
 * that aren't installed wait in m_missing and are written along with the others.
 */
#include "app/chain/SoundFlowController.h"
#include "app/chain/WorkingChain.h"
#include "app/chain/damagedPreset.h"
#include "core/events/PlayerNews.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "engine/presets/SigPathPresetHelper.h"

namespace {

std::string nameOf(const XmlDocument& preset) {
    return PresetManager::shownName(preset.root().attribute("name").value_or(""));
}

}  // namespace

Result<void> SoundFlowController::apply(const XmlDocument& document) {
    // Read completely before anything is announced or changed, so a preset that fails leaves the
    // chain and a running trial alone.
    auto preset = readPlayablePreset(document, m_model.Manager());
    if (!preset) return Failure{preset.error()};
    emit replacing();
    put(std::move(*preset), document);
    return {};
}

// What is missing gets built while the old sound still plays, and only the placing happens in
// silence. The signals come last, when the chain, the missing effects and the defaults all belong
// to the new sound.
void SoundFlowController::put(ReadyPreset preset, const XmlDocument& document) {
    dropAnswer();  // that was about the last sound
    m_trial.reset();
    SigPathPresetHelper helper = presets();
    helper.BuildMissing(preset);
    m_model.FadeOutAndWait();
    CFx* const selected = helper.PlaceEffects(std::move(preset));
    m_model.FadeIn();
    helper.Select(selected);
    m_missing = MissingEffects(document, m_model.Manager());
    m_defaults.take(m_model.Fxs());
    // Needs take just before it: that gives each place its loaded values, and this overwrites
    // those for which the document names another default.
    m_defaults.readFrom(document.root(), m_model.Fxs());
    emit defaultsChanged();
    emit replaced();
    emit presetLoaded();
    if (m_missing.count() > 0) emit effectsMissing(m_missing.count());
}

void SoundFlowController::putArrived() {
    if (!m_missing.hasArrived(m_model.Manager())) return;
    // The status names the missing effects as well, so reading it again brings in those that have
    // arrived. It also holds the defaults, which would otherwise become the present values. A
    // running trial ends with this, and the sound from before it returns.
    const XmlDocument whole = currentStatus();
    if (auto preset = readPreset(whole, m_model.Manager())) put(std::move(*preset), whole);
}

// Leaves the chain untouched and only notes what to wait for. Whatever was waited for until then
// is forgotten, even if this preset misses nothing.
bool SoundFlowController::keepMissingEffectsOf(const XmlDocument& preset) {
    if (!readPreset(preset, m_model.Manager())) return false;
    m_missing = MissingEffects(preset, m_model.Manager());
    if (m_missing.count() > 0) emit effectsMissing(m_missing.count());
    return m_missing.count() > 0;
}

Result<void> SoundFlowController::loadPreset(const PresetSlot& slot) {
    return load(PresetManager::defaultManager().filePathOfPresetNumber(slot), slot);
}

Result<void> SoundFlowController::loadPreset(const std::filesystem::path& file) {
    return load(file, {});
}

Result<void> SoundFlowController::load(const std::filesystem::path& file,
                                       const std::optional<PresetSlot>& slot) {
    const auto document = PresetManager::defaultManager().openAsXmlDocAtPath(file);
    std::error_code ignored;
    // Only chooses the message, once opening has failed. The error code keeps exists from
    // throwing; a path that can't be looked up counts as gone.
    if (!document && !std::filesystem::exists(file, ignored)) return Failure{"The preset is gone."};
    if (!document) return damagedPreset(document.error());
    if (auto applied = apply(*document); !applied) return applied;
    emit loadedFrom(slot, nameOf(*document));
    return {};
}

SigPathPresetHelper SoundFlowController::presets() const {
    // The helper asks for each effect's state through this function, so both WritePreset and
    // IsPlaying see the chain without the trial.
    return {&m_model.Manager(), &m_model, [this](CFx& fx) { return chosen(fx).now; }};
}

bool SoundFlowController::isPlaying(const PresetSlot& slot) const {
    const PresetManager& manager = PresetManager::defaultManager();
    const auto preset = manager.openAsXmlDocAtPath(manager.filePathOfPresetNumber(slot));
    // A slot whose preset can't be read counts as not playing.
    return preset && isPlaying(*preset);
}

bool SoundFlowController::isPlaying(const XmlDocument& preset) const {
    return presets().IsPlaying(preset);
}

Result<void> SoundFlowController::loadPresetFromDocument(const XmlDocument& document) {
    auto applied = apply(document);
    if (applied) emit loadedFrom({}, nameOf(document));
    return applied;
}

void SoundFlowController::updatePresetDefaultParameters() {
    // Takes the live chain, so during a trial these are the values of what is heard.
    m_defaults.take(m_model.Fxs());
    emit defaultsChanged();
}

XmlDocument SoundFlowController::document(const std::string& name, const std::string& description,
                                          const std::string& category) const {
    XmlDocument preset("VoxariPreset");
    preset.root().set("name", name).set("description", description).set("category", category);
    presets().WritePreset(preset.root());
    m_missing.writeInto(preset);
    return preset;
}

Result<void> SoundFlowController::savePreset(const std::filesystem::path& file,
                                             const std::string& name,
                                             const std::string& description,
                                             const std::string& category) {
    return writeWhole(file, document(name, description, category).text());
}

XmlDocument SoundFlowController::currentStatus() const {
    XmlDocument status = currentPreset();
    XmlElement defaults = status.root().add("Defaults");
    // One entry for each effect, in the chain's order, even if it has nothing to tell: readFrom
    // matches them in that order.
    for (CFx& fx : m_model.Fxs()) PresetSnapshot::write(defaults, chosen(fx));
    return status;
}

float SoundFlowController::defaultParameter(CFx& fx, int parameter) const {
    return m_defaults.valueOf(m_model.Fxs(), fx, parameter);
}

std::filesystem::path SoundFlowController::currentStateFileName() {
    return docPath() / "currentSignalFlowState.VoxariTempPreset";
}

std::filesystem::path SoundFlowController::appDefaultFileName() {
    return resourcePath() / "appDefault.Preset";
}

void SoundFlowController::saveStatus() { m_working->saveNow(); }

void SoundFlowController::restoreStatus() { m_working->restore(); }
