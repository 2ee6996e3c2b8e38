#include "screens/main/CurrentPreset.h"

#include "core/formats/json.h"
#include "engine/presets/PresetManager.h"

namespace {
QString nameIn(const Notification& news) {
    return QString::fromStdString(stringIn(member(news.info, "presetName")));
}
}  // namespace

CurrentPreset::CurrentPreset(QObject* parent) : QObject(parent) {
    m_observers = {
        observeNotification("PresetNameAndIndexChanged",
                            [this](const Notification& news) {
                                show(nameIn(news), news.info.get("presetIndex", -1).asInt());
                            }),
        observeNotification("PresetNameChanged",
                            [this](const Notification& news) {
                                // The presets may have answered already, with the slot.
                                const QString name = nameIn(news);
                                if (!name.isEmpty() && name != m_name) show(name, -1);
                            }),
    };
    postNotification({"PresetNameChanged", "", {}});  // asks for what was loaded before
}

void CurrentPreset::show(const QString& name, int index) {
    m_slot = index < 0 ? "" : PresetManager::numericIndexToString(index).c_str();
    m_name = name;
    emit changed();
}
