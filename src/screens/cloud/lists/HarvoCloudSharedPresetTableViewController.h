#pragma once

#include "cloud/presets/SharedPresetPages.h"
#include "screens/cloud/lists/CloudList.h"
#include "screens/cloud/lists/SharedPresetRows.h"

/// A list of shared presets, which grows by a page whenever its end comes into sight.
class HarvoCloudSharedPresetTableViewController : public CloudList {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* rows READ rows CONSTANT)

public:
    explicit HarvoCloudSharedPresetTableViewController(QObject* parent = nullptr);

    /// The type is "Latest", "Popular", "Featured", "FeaturedList", "Category" or "Search"; any
    /// other loads nothing. The argument is the featured list's id, the category or the keyword.
    Q_INVOKABLE void show(const QString& loadDataType, const QString& loadDataArgument);
    Q_INVOKABLE void loadNextPageData() { m_pages.loadNextPageData(); }
    Q_INVOKABLE void like(const QString& presetId);

    void loadData() override;
    bool isLoading() const override { return m_pages.isLoading(); }
    bool hasFailed() const override { return m_pages.hasFailed(); }
    QAbstractItemModel* rows() { return &m_rows; }

private:
    void appear() override;

    SharedPresetPages m_pages{m_cloud};
    SharedPresetRows m_rows{m_cloud.cache};
};
