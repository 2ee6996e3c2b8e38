#include "app/settings/QKSettingsModel.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"

QKSettingsModel& QKSettingsModel::sharedInstance() {
    static QKSettingsModel model;
    return model;
}

QKSettingsModel::QKSettingsModel() {
    m_edits = observeNotification(kAppSettingChanged, [this](const Notification& edit) {
        if (!edit.info.isObject()) return;
        for (const std::string& key : edit.info.getMemberNames()) {
            triggerPropertyChange(key, {{"newValue", edit.info[key]}});
        }
    });
}

QKValue QKSettingsModel::get(const std::string& key) const {
    return AppPreference::file().value(key);
}

void QKSettingsModel::innerSet(const std::string& key, const QKValue&, const QKValue& to) {
    AppPreference::file().set(key, to.plain());
}
