#pragma once

#include <QAbstractListModel>

class HarvoCloudBufferingManager;

/// Rows of shared presets. They hold only ids and follow the cache, without ever fetching.
class SharedPresetRows : public QAbstractListModel {
public:
    explicit SharedPresetRows(const HarvoCloudBufferingManager& cache);

    /// The view keeps its place if the rows so far are the first of these.
    void show(const QStringList& ids);
    /// "2 hours ago" doesn't stay true.
    void updateAges();

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    const HarvoCloudBufferingManager& m_cache;
    QStringList m_ids;
};
