#include "app/chain/presetRequests.h"

#include "app/chain/SoundFlowController.h"
#include "app/chain/damagedPreset.h"
#include "core/events/notifications.h"
#include "core/formats/json.h"
#include "engine/presets/PresetManager.h"

namespace {

Result<void> load(SoundFlowController& chain, const Json::Value& request) {
    const std::string path = stringIn(member(request, "presetPath"));
    if (!path.empty()) return chain.loadPreset(path);
    const std::string text = stringIn(member(request, "presetData"));
    if (text.empty()) return {};
    const auto document = XmlDocument::parse(text);
    if (!document) return damagedPreset(document.error());
    return chain.loadPresetFromDocument(*document);
}

QString nameIn(const Json::Value& request) {
    const std::string path = stringIn(member(request, "presetPath"));
    if (!path.empty()) return PresetManager::defaultManager().nameOfPresetFileAtPath(path).c_str();
    const auto document = XmlDocument::parse(stringIn(member(request, "presetData")));
    if (!document) return {};
    return PresetManager::shownName(document->root().attribute("name").value_or("")).c_str();
}

}  // namespace

Registration followPresetRequests(SoundFlowController& chain) {
    return observeNotification("LoadPreset", [&chain](const Notification& request) {
        if (const auto loaded = load(chain, request.info); !loaded) {
            emit chain.presetFailed(nameIn(request.info), QString::fromStdString(loaded.error()));
        }
    });
}
