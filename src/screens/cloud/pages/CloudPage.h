#pragma once

#include <QJsonObject>
#include <QSet>
#include <QTimer>

#include "screens/cloud/browser/CloudView.h"

/// A view that is rich text, made from a template.
class CloudPage : public CloudView {
    Q_OBJECT
    QML_ANONYMOUS
    /// Colours and sizes, which the template finds below "look".
    Q_PROPERTY(QVariantMap look MEMBER m_look NOTIFY lookChanged)
    Q_PROPERTY(QString html MEMBER m_html NOTIFY rendered)

public:
    explicit CloudPage(QString templateName, QObject* parent = nullptr);

signals:
    void lookChanged();
    void rendered();

protected:
    virtual QJsonObject context() = 0;
    /// Renders the page again, soon and once for all that changes together.
    void reload();
    /// The source for an image whose side is the entry `sideName` of the look. The page is
    /// rendered again when the picture arrives.
    QString imageOf(const QString& address, const QString& name, const char* sideName);
    QString imageOfUser(const QJsonValue& user, const char* sideName);

private:
    void render();

    QString m_templateName;
    QVariantMap m_look;
    QString m_html;
    QSet<QString> m_pictures;
    QTimer m_soon;
};
