#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "core/events/Observers.h"
#include "core/formats/json.h"

/// Which descriptor each control of an accessory fires. Each scene is a property list in the
/// accessory's folder. No descriptor is "". Main thread.
class AccessoryScene {
public:
    /// `kind` names the folder, and the resource that serves as scene 0 until there is one.
    explicit AccessoryScene(const std::string& kind);
    AccessoryScene(const AccessoryScene&) = delete;
    AccessoryScene& operator=(const AccessoryScene&) = delete;

    int sceneIndex() const { return m_sceneIndex; }
    void setSceneIndex(int index);
    std::filesystem::path scenePathOfIndex(int index) const;

    /// The player's choice: the scene is saved.
    void assignEventDescriptor(const std::string& descriptor, const std::string& control);
    std::string eventDescriptorForControl(const std::string& control) const;
    std::string eventTypeOfCorrespondingControl(const std::string& control) const;
    Json::Value valueForControl(const std::string& control) const;
    void fireEventFromControl(const std::string& control, const Json::Value& param = {}) const;

    /// A scene was loaded or edited, or the state behind a control has changed.
    Observers<> changed;

private:
    struct SceneMapping {
        std::string eventDescriptorName;
        Registration callback;
    };
    void map(const std::string& descriptor, const std::string& control);
    void loadPreset(const Json::Value& scene);
    Json::Value toPreset() const;

    std::filesystem::path m_baseFolder;
    std::filesystem::path m_defaultScene;
    std::map<std::string, SceneMapping> m_mappings;
    int m_sceneIndex = -1;
};
