#pragma once

#include "screens/cloud/pages/CloudPage.h"

/// The page of one player. It begins with what a preset or comment told of him, and a member's
/// gets the rest from the service.
class HarvoCloudUserProfileViewController : public CloudPage {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title READ title NOTIFY rendered)

public:
    explicit HarvoCloudUserProfileViewController(QObject* parent = nullptr)
        : CloudPage("HarvoCloudUserProfileView", parent) {}

    Q_INVOKABLE void open(const QJsonObject& user);
    QString title() const;

private:
    void appear() override;
    QJsonObject context() override;

    QJsonObject m_user;
};
