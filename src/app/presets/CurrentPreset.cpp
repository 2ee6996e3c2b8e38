#include "app/presets/CurrentPreset.h"

#include "core/events/notifications.h"
#include "core/formats/json.h"

void CurrentPreset::set(SoundingPreset value) {
    m_value = std::move(value);
    emit changed();
    const std::string name = nameText().toStdString();
    postNotification({"PresetNameChanged", "", jsonObject({{"presetName", name}})});
    postNotification({"PresetNameAndIndexChanged", "",
                      jsonObject({{"presetName", name},
                                  {"presetIndex", m_value.slot ? m_value.slot->index : -1}})});
}

QString CurrentPreset::slotText() const {
    return m_value.slot ? PresetManager::numericIndexToString(m_value.slot->index).c_str() : "";
}

QString CurrentPreset::nameText() const {
    return m_value.name.empty() ? "Untitled" : QString::fromStdString(m_value.name);
}
