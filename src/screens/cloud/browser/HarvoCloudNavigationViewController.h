#pragma once

#include <QVariantList>

#include "screens/cloud/browser/CloudView.h"

/// The tabs of the browser, which are others for a guest, and the state of the service.
class HarvoCloudNavigationViewController : public CloudView {
    Q_OBJECT
    QML_ELEMENT
    /// Why there is no service to ask, in a sentence; empty when there is one.
    Q_PROPERTY(QString addressFault READ addressFault NOTIFY changed)
    /// Of the service, as the player typed it.
    Q_PROPERTY(QString host READ host NOTIFY changed)
    Q_PROPERTY(bool isReachable READ isReachable NOTIFY changed)
    Q_PROPERTY(bool isMember READ isMember NOTIFY changed)
    Q_PROPERTY(int selectedViewPage READ selectedViewPage NOTIFY changed)
    /// {id, text, icon} of those that are offered.
    Q_PROPERTY(QVariantList tabs READ tabs NOTIFY accountChanged)
    Q_PROPERTY(bool showsIntro READ showsIntro NOTIFY changed)

public:
    enum Tab { Latest = 0, Featured = 1, Downloaded = 2, Search = 3, Popular = 4 };
    Q_ENUM(Tab)

    explicit HarvoCloudNavigationViewController(QObject* parent = nullptr);
    ~HarvoCloudNavigationViewController() override;

    /// An id that isn't offered changes nothing.
    Q_INVOKABLE void switchToId(int id);
    Q_INVOKABLE void hideIntroView();

    QString addressFault() const;
    QString host() const { return m_host; }
    bool isMember() const { return !m_username.isEmpty(); }
    int selectedViewPage() const { return isMember() ? m_memberTab : m_guestTab; }
    QVariantList tabs() const;
    bool showsIntro() const { return !isMember() && !m_introHidden && isReachable(); }

signals:
    void changed();
    /// Another player or another service: the pages that are open belong to the one before.
    void accountChanged();

private:
    void appear() override;

    QString m_host;
    QString m_username;  // empty for a guest
    bool m_introHidden = false;
    int m_memberTab = Latest;
    int m_guestTab = Featured;
};
