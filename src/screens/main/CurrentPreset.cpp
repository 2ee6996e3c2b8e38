#include "screens/main/CurrentPreset.h"

#include "engine/PresetManager.h"

CurrentPreset::CurrentPreset(QObject* parent) : QObject(parent) {
    m_observer = observeNotification("PresetNameAndIndexChanged", [this](const Notification& now) {
        const int index = now.info.get("presetIndex", -1).asInt();
        m_slot = index < 0 ? "" : PresetManager::numericIndexToString(index).c_str();
        m_name = now.info["presetName"].asCString();
        emit changed();
    });
}
