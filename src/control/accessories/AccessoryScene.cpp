/*
 * Keeps a table from controls to event descriptors, moves it between memory and numbered property
 * lists, and hands presses on to the shared EventManager. A control's name is the key throughout:
 * queries look up its descriptor first and then ask the manager about that. Loading and assigning
 * both go through map(), which also subscribes to the descriptor, so a change of state behind a
 * control reaches the observers of `changed`.
 */
#include "control/accessories/AccessoryScene.h"

#include "control/controlFiles.h"
#include "core/events/EventManager.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/formats/plist.h"
#include "core/keptFile.h"

namespace {

Result<Json::Value> parseScene(std::string_view bytes) { return parsePlist(bytes); }
EventManager& events() { return EventManager::sharedInstance(); }

}  // namespace

AccessoryScene::AccessoryScene(const std::string& kind)
    : m_baseFolder(docPath() / "Accessory" / kind / "Scene"),
      m_defaultScene(resourcePath() / (kind + ".default.scene")) {}

std::filesystem::path AccessoryScene::scenePathOfIndex(int index) const {
    return m_baseFolder / (std::to_string(index) + ".scene");
}

void AccessoryScene::setSceneIndex(int index) {
    // The index starts at -1, so a first call with 0 does load; choosing the current scene again
    // doesn't reread its file.
    if (index == m_sceneIndex) return;
    m_sceneIndex = index;
    const std::filesystem::path file = scenePathOfIndex(index);
    Json::Value scene = readKept(file, parseScene);
    std::error_code ignored;
    // Only scene 0 falls back on the resource; any other index without a file gets no default.
    if (index == 0 && !exists(file, ignored)) {
        create_directories(m_baseFolder, ignored);
        (void)copyFile(m_defaultScene, file);
        // Read from the resource, not from the copy, so the scene is filled even if copying
        // failed.
        scene = readDictionary(m_defaultScene, parseScene);
    }
    loadPreset(scene);
}

void AccessoryScene::assignEventDescriptor(const std::string& descriptor,
                                           const std::string& control) {
    // Must come before the write, because toPreset() builds the file from m_mappings.
    map(descriptor, control);
    writeControlFile(scenePathOfIndex(m_sceneIndex), formatPlist(toPreset()));
    changed.call();
}

std::string AccessoryScene::eventDescriptorForControl(const std::string& control) const {
    const auto found = m_mappings.find(control);
    return found == m_mappings.end() ? "" : found->second.eventDescriptorName;
}

std::string AccessoryScene::eventTypeOfCorrespondingControl(const std::string& control) const {
    return events().detailOfEventDescriptor(eventDescriptorForControl(control)).type();
}

Json::Value AccessoryScene::valueForControl(const std::string& control) const {
    return events().valueForEventDescriptor(eventDescriptorForControl(control));
}

void AccessoryScene::fireEventFromControl(const std::string& control,
                                          const Json::Value& param) const {
    events().fireEventDescriptor(eventDescriptorForControl(control), param);
}

void AccessoryScene::map(const std::string& descriptor, const std::string& control) {
    // The old entry goes first, together with its registration, so an empty descriptor leaves the
    // control unassigned.
    m_mappings.erase(control);
    if (descriptor.empty()) return;
    const auto tell = [this](const Json::Value&) { changed.call(); };
    m_mappings[control] = {descriptor, events().registerCallbackHandler(tell, descriptor)};
}

void AccessoryScene::loadPreset(const Json::Value& scene) {
    m_mappings.clear();
    for (const std::string& control : scene.getMemberNames()) {
        if (scene[control].isString()) map(scene[control].asString(), control);
    }
    changed.call();
}

Json::Value AccessoryScene::toPreset() const {
    Json::Value scene(Json::objectValue);
    for (const auto& [control, mapping] : m_mappings) scene[control] = mapping.eventDescriptorName;
    return scene;
}
