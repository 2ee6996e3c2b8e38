#pragma once

#include <QDateTime>

#include "cloud/Cloud.h"
#include "screens/cloud/browser/CloudView.h"

/// A list from the service, which a pull loads anew.
class CloudList : public CloudView {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    /// The last request brought nothing, not even an empty list.
    Q_PROPERTY(bool hasFailed READ hasFailed NOTIFY changed)
    /// Why, if it is the connection.
    Q_PROPERTY(QString connectionFault READ connectionFault NOTIFY changed)
    /// Whether the service can be used with http://.
    Q_PROPERTY(bool offersPlain READ offersPlain NOTIFY changed)
    Q_PROPERTY(QDateTime lastUpdatedDate MEMBER m_lastUpdatedDate NOTIFY changed)

public:
    using CloudView::CloudView;

    virtual bool isLoading() const = 0;
    virtual bool hasFailed() const = 0;
    QString connectionFault() const { return m_cloud.api.connectionFault().text; }
    bool offersPlain() const { return !m_cloud.api.connectionFault().plainAddress.isEmpty(); }
    /// The rows stay until the new ones have come.
    Q_INVOKABLE virtual void loadData() = 0;

signals:
    void changed();

protected:
    QDateTime m_lastUpdatedDate = QDateTime::currentDateTime();
};
