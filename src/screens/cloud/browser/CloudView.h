#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <memory>

struct Cloud;

/// What stands behind one view of Cloud. Out of sight, it asks the service for nothing.
///
/// Each tab of CloudBrowser.qml is a stack of pages. Lists hold ids and read the cache; only
/// opening a preset's page changes the sound. Pages are Mustache templates (resources/cloud) shown
/// as rich text, in which links are numbers and images come from CloudTileProvider, so that no
/// address from the service reaches the view.
class CloudView : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool shown READ isShown WRITE setShown NOTIFY shownChanged)

public:
    explicit CloudView(QObject* parent = nullptr);

    bool isShown() const { return m_shown; }
    void setShown(bool shown);

signals:
    void shownChanged();

protected:
    /// It comes into sight, or the service is back while it is in sight.
    virtual void appear() {}
    /// The context for a request. The request ends with the next one, and when the view goes.
    QObject* newRequest();
    bool isReachable() const;

    Cloud& m_cloud;

private:
    bool m_shown = false;
    std::unique_ptr<QObject> m_request;
};
