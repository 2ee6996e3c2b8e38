#pragma once

#include <QJsonArray>
#include <QVariantList>

#include "screens/cloud/lists/CloudList.h"

/// The lists of presets that the service features. They are loaded when first shown.
class HarvoCloudFeaturedPresetCategoryTableViewController : public CloudList {
    Q_OBJECT
    QML_ELEMENT
    /// {id, title, picture} of each.
    Q_PROPERTY(QVariantList featuredListArray MEMBER m_lists NOTIFY listsChanged)

public:
    using CloudList::CloudList;

    void loadData() override;
    bool isLoading() const override { return m_isLoading; }
    bool hasFailed() const override { return m_hasFailed; }

signals:
    void listsChanged();

private:
    void appear() override;
    void receive(int status, const QJsonArray& lists);

    QVariantList m_lists;
    bool m_isDataLoaded = false;
    bool m_isLoading = false;
    bool m_hasFailed = false;
};
