#pragma once

#include "cloud/Cloud.h"

/// The ids of one list of shared presets, a page at a time and one request at a time. Their records
/// are in the cache. It starts again when the account changes or the service is back. Main thread.
class SharedPresetPages : public QObject {
    Q_OBJECT

public:
    enum class Type { None, Latest, Popular, Featured, FeaturedList, Category, Search };

    explicit SharedPresetPages(Cloud& cloud);

    /// `argument` is the featured list's id, the category or the keyword.
    void show(Type type, const QString& argument = {});
    /// The rows stay until the first page has come.
    void loadDataFromPage0();
    void loadNextPageData();
    /// While the list is out of sight it asks for nothing. What it missed, it asks for afterwards.
    void setPaused(bool paused);

    const QStringList& presetArray() const { return m_ids; }
    bool isLoading() const { return m_loading; }
    bool hasMorePresets() const { return m_hasMore; }
    /// The last request brought no page.
    bool hasFailed() const { return m_failed; }

signals:
    /// Comes before changed(). The first page has replaced the rows.
    void reloaded();
    void changed();

private:
    void request();
    void receive(int status, const QJsonArray& presets);

    Cloud& m_cloud;
    Type m_type = Type::None;
    QString m_argument;
    QStringList m_ids;
    int m_pages = 0;
    bool m_hasMore = true;
    bool m_loading = false;
    bool m_failed = false;
    bool m_paused = false;
    bool m_postponed = false;
    std::unique_ptr<QObject> m_request;  // replacing it drops the page that is under way
};
