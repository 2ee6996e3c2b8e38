#include "app/chain/SoundFlowController.h"
#include "app/chain/WorkingChain.h"
#include "app/chain/damagedPreset.h"
#include "core/AppPreference.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "engine/presets/PresetManager.h"
#include "engine/presets/SigPathPresetHelper.h"

namespace {

std::string nameOf(const XmlDocument& preset) {
    return PresetManager::shownName(preset.root().attribute("name").value_or(""));
}

}  // namespace

Result<void> SoundFlowController::apply(const XmlDocument& document) {
    SigPathPresetHelper helper(&m_model.Manager(), &m_model);
    auto preset = helper.PreparePreset(document);
    if (!preset) return damagedPreset(preset.error());
    if (preset->empty()) return Failure{"None of the preset's effects is known here"};
    m_model.FadeOutAndWait();
    helper.ApplyPreset(std::move(*preset));
    m_model.FadeIn();
    m_missing = MissingEffects(document, m_model.Manager());
    emit presetLoaded();
    if (m_missing.count() > 0) emit effectsMissing(m_missing.count());
    return {};
}

bool SoundFlowController::keepMissingEffectsOf(const std::filesystem::path& file) {
    const auto document = PresetManager::defaultManager().openAsXmlDocAtPath(file);
    if (!document || !readPreset(*document, m_model.Manager())) return false;
    m_missing = MissingEffects(*document, m_model.Manager());
    if (m_missing.count() > 0) emit effectsMissing(m_missing.count());
    return m_missing.count() > 0;
}

Result<void> SoundFlowController::loadPreset(const std::filesystem::path& file) {
    const auto document = PresetManager::defaultManager().openAsXmlDocAtPath(file);
    std::error_code ignored;
    if (!document && !std::filesystem::exists(file, ignored)) return Failure{"The preset is gone."};
    if (!document) return damagedPreset(document.error());
    if (auto applied = apply(*document); !applied) return applied;
    updatePresetDefaultParameters();
    emit loadedFrom(file, nameOf(*document));
    if (const auto name = document->root().attribute("name")) {
        Json::Value info;
        info["presetName"] = PresetManager::shownName(*name);
        postNotification({"PresetNameChanged", "", info});
    }
    return {};
}

Result<void> SoundFlowController::loadPresetFromDocument(const XmlDocument& document) {
    auto applied = apply(document);
    if (applied) emit loadedFrom({}, nameOf(document));
    return applied;
}

void SoundFlowController::updatePresetDefaultParameters() {
    m_defaults.take(m_model.Fxs());
    emit defaultsChanged();
}

XmlDocument SoundFlowController::document(const std::string& name, const std::string& description,
                                          const std::string& category) const {
    XmlDocument preset("VoxariPreset");
    preset.root().set("name", name).set("description", description).set("category", category);
    SigPathPresetHelper(&m_model.Manager(), &m_model).WritePreset(preset.root());
    m_missing.writeInto(preset);
    return preset;
}

Result<void> SoundFlowController::savePreset(const std::filesystem::path& file,
                                             const std::string& name,
                                             const std::string& description,
                                             const std::string& category) {
    return writeWhole(file, document(name, description, category).text());
}

std::string SoundFlowController::currentStatusXMLString() const {
    return document("", "", "").text();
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

std::string SoundFlowController::activePresetFilePath() {
    return AppPreference::stringValueOf("activePresetFilePath", "");
}
int SoundFlowController::activePresetIndex() {
    return AppPreference::intValueOf("activePresetIndex", 0);
}
int SoundFlowController::activeBankIndex() {
    return AppPreference::intValueOf("activeBankIndex", 0);
}
void SoundFlowController::setActivePresetFilePath(const std::string& file) {
    AppPreference::setStringValue(file, "activePresetFilePath");
}
void SoundFlowController::setActivePresetIndex(int slot) {
    AppPreference::setIntValue(slot, "activePresetIndex");
}
void SoundFlowController::setActiveBankIndex(int bank) {
    AppPreference::setIntValue(bank, "activeBankIndex");
}
