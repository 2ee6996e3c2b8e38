/*
 * Merges what the service sends into one shared record per preset id, and tells listeners by
 * signal and by notification. Holders of a record see later updates in place, since an update
 * changes the object and doesn't replace it.
 */
#include "cloud/presets/HarvoCloudBufferingManager.h"

#include "cloud/HarvoApiImpl.h"
#include "core/events/notifications.h"
#include "core/formats/json.h"

void HarvoCloudBufferingManager::updatePreset(const QJsonObject& preset) {
    const QString id = idOf(preset);
    if (id.isEmpty()) return;
    auto& record = m_presetBuffer[id];
    if (!record) record = std::make_shared<LoftwavePreset>(LoftwavePreset{id, {}});
    for (const QString& key : preset.keys()) record->presetData[key] = preset[key];
    emit presetUpdated(id);
    postNotification({"LoftwavePresetUpdated", "", jsonObject({{"id", id.toStdString()}})});
}

void HarvoCloudBufferingManager::updatePresets(const QJsonArray& presets) {
    for (const QJsonValue& preset : presets) updatePreset(preset.toObject());
}

void HarvoCloudBufferingManager::clearAllPresets() {
    // The buffer is emptied first, then the old records are marked for those who still hold them.
    // The same id gets a new record on its next update.
    for (const auto& record : std::exchange(m_presetBuffer, {})) record->valid = false;
    emit cleared();
}

void HarvoCloudBufferingManager::updateUserInfo(const QJsonObject& user) {
    m_userInfo = user;
    emit userInfoChanged();
}
