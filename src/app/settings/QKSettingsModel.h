#pragma once

#include "core/events/notifications.h"
#include "model/QKModel.h"

/// The settings as the properties of a model, for those who follow models: an edit in any pane is a
/// change of the property. Setting a property stores it and tells nobody. Main thread.
class QKSettingsModel : public QKModel {
public:
    static QKSettingsModel& sharedInstance();

    /// The key is no path.
    QKValue get(const std::string& key) const override;

protected:
    void innerSet(const std::string& key, const QKValue& from, const QKValue& to) override;

private:
    QKSettingsModel();

    Registration m_edits;
};
