#pragma once

#include <QHash>
#include <QObject>
#include <memory>

#include "cloud/presets/LoftwavePreset.h"

/// One record for each preset that the service has named, so that a like shows on every screen; and
/// what the service says about the player. Main thread.
class HarvoCloudBufferingManager : public QObject {
    Q_OBJECT

public:
    /// Fields that `preset` lacks stay as they are. One without an id is skipped.
    void updatePreset(const QJsonObject& preset);
    void updatePresets(const QJsonArray& presets);
    std::shared_ptr<const LoftwavePreset> presetOfId(const QString& id) const {
        return m_presetBuffer.value(id);
    }
    void clearAllPresets();

    /// Empty for a guest.
    const QJsonObject& currentUserInfo() const { return m_userInfo; }
    void updateUserInfo(const QJsonObject& user);
    void clearUserInfo() { updateUserInfo({}); }

signals:
    void presetUpdated(const QString& id);
    void cleared();
    /// The player has shared a preset, which the lists lack so far.
    void presetShared();
    void userInfoChanged();

private:
    QHash<QString, std::shared_ptr<LoftwavePreset>> m_presetBuffer;
    QJsonObject m_userInfo;
};
