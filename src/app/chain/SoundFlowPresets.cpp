#include "app/chain/SoundFlowController.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/debugOutput.h"
#include "core/files.h"
#include "core/folders.h"
#include "engine/presets/PresetManager.h"
#include "engine/presets/SigPathPresetHelper.h"

namespace {

constexpr char kIsRestoring[] = "SoundFlow.IsRestoring";

/// On disk at once: the program may die of what comes next.
void markRestoring(bool isOn) {
    AppPreference::setBoolValue(isOn, kIsRestoring);
    (void)AppPreference::file().flush();
}

}  // namespace

Result<void> SoundFlowController::apply(const XmlDocument& document) {
    SigPathPresetHelper helper(&m_model.Manager(), &m_model);
    auto preset = helper.PreparePreset(document);
    if (!preset) return Failure{preset.error()};
    if (preset->empty()) return Failure{"None of the preset's effects is known here"};
    m_model.FadeOutAndWait();
    helper.ApplyPreset(std::move(*preset));
    m_model.FadeIn();
    emit presetLoaded();
    return {};
}

Result<void> SoundFlowController::loadPreset(const std::filesystem::path& file) {
    const auto document = PresetManager::defaultManager().openAsXmlDocAtPath(file);
    if (!document) return Failure{document.error()};
    if (auto applied = apply(*document); !applied) return applied;
    m_defaults.take(m_model.Fxs());
    emit defaultsChanged();
    if (const auto name = document->root().attribute("name")) {
        Json::Value info;
        info["presetName"] = *name;
        postNotification({"PresetNameChanged", "", info});
    }
    return {};
}

Result<void> SoundFlowController::loadPresetFromDocument(const XmlDocument& document) {
    return apply(document);
}

XmlDocument SoundFlowController::document(const std::string& name, const std::string& description,
                                          const std::string& category) const {
    XmlDocument preset("VoxariPreset");
    preset.root().set("name", name).set("description", description).set("category", category);
    SigPathPresetHelper(&m_model.Manager(), &m_model).WritePreset(preset.root());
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

void SoundFlowController::saveStatus() {
    if (m_model.Fxs().Count() == 0) return;
    if (const auto saved = savePreset(currentStateFileName(), "", "", ""); !saved) {
        debugOutput(__FILE__, __LINE__, "The chain was not saved: %s", saved.error().c_str());
    }
}

void SoundFlowController::restoreStatus() {
    const bool diedOfIt = AppPreference::boolValueOf(kIsRestoring, false);
    const bool isWanted = AppPreference::boolValueOf("Behavior.loadLastSoundFlowState", true);
    markRestoring(true);
    bool isThere = false;
    if (isWanted && !diedOfIt && std::filesystem::exists(currentStateFileName())) {
        const auto loaded = loadPreset(currentStateFileName());
        isThere = static_cast<bool>(loaded);
        if (!loaded)
            emit failed("Your last sound could not be brought back: " +
                        QString::fromStdString(loaded.error()));
    }
    if (isWanted && !isThere) {  // the next save replaces it
        (void)copyFile(currentStateFileName(), currentStateFileName() += ".broken");
    }
    if (!isThere && !loadPreset(appDefaultFileName())) {
        m_model.InsertAllFx();
        emit presetLoaded();
    }
    markRestoring(false);
}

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
