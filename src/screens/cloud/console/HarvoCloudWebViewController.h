#pragma once

#include <QtQml/qqmlregistration.h>

#include <QTimer>
#include <QUrl>
#include <QVariant>

#include "core/events/Observers.h"
#include "screens/cloud/console/ConsoleUsage.h"
#include "screens/cloud/console/LoftwaveUtil.h"
#include "screens/cloud/console/UrlLoader.h"

struct Cloud;

/// Cloud as web pages: answers the commands of the page in resources/Loftwave, and watches that it
/// comes up. The web view itself is ConsoleWebView.qml's, which alone imports WebEngine: it is
/// never linked. The page has no network and reads no file; what it asks for over the WebChannel
/// goes by the rules of HttpClient. Needs a service to be set.
class HarvoCloudWebViewController : public QObject {
    Q_OBJECT
    QML_ELEMENT
    /// "ipad", "iphone" or "iphone-widden": the name of the page that is loaded next.
    Q_PROPERTY(QString device MEMBER m_device NOTIFY changed)
    Q_PROPERTY(bool isFocusing READ isFocusing WRITE setFocusing NOTIFY changed)
    Q_PROPERTY(bool isReady READ isReady NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(bool hasGivenUp READ hasGivenUp NOTIFY changed)
    Q_PROPERTY(int patienceMs MEMBER m_patienceMs NOTIFY changed)

public:
    explicit HarvoCloudWebViewController(QObject* parent = nullptr);

    bool isFocusing() const { return m_focusing; }
    void setFocusing(bool focusing);
    bool isReady() const { return m_state == State::Ready; }
    bool isLoading() const { return m_loading; }
    bool hasGivenUp() const { return m_state == State::GivenUp; }

    /// Fetches the first lists ahead and asks for the page; again after it has failed.
    Q_INVOKABLE void start();
    /// The page didn't come up, or its process died: it is loaded four times at most.
    Q_INVOKABLE void monitorLoftwaveConsoleReady();
    /// Only the console's own page may be shown. A web link that was tapped opens in the browser.
    Q_INVOKABLE bool mayNavigate(const QUrl& to, bool isTapped) const;

    /// A message from the document at `from`. The result is its reply as JSON, or undefined.
    Q_INVOKABLE QVariant receive(const QString& json, const QUrl& from);
    /// See UrlLoader. The page gets the outcome as Loftwave.answer(number, status, text).
    Q_INVOKABLE void load(int number, const QString& json, const QUrl& from);
    /// The answer to slotWanted().
    Q_INVOKABLE void presetSelected(int slot, const QString& bank);

signals:
    void changed();
    /// In a new web view.
    void pageWanted(const QUrl& page);
    void statementWanted(const QString& script);
    void slotWanted();
    void stored();
    void alert(const QString& title, const QString& text);

private:
    enum class State { Starting, Ready, GivenUp };

    void followAccount();
    void fetchAhead();
    void setupView();
    void setLoading(bool loading);
    void call(const char* function, const QJsonArray& arguments = {});
    bool isOwnPage(const QUrl& url) const;

    // In consoleCommands.cpp.
    void addCommands();
    QJsonObject init();
    void trace(const QJsonObject& param);
    void preview(const QString& text);
    void setLoggedInCredential(const QJsonObject& param);
    QJsonObject loggedInCredential();
    void loftwaveConsoleReady();

    Cloud& m_cloud;
    ConsoleUsage m_usage;
    LoftwaveUtil m_util;
    std::unique_ptr<UrlLoader> m_loader;  // of the service that was set at start()
    QString m_device = "ipad";
    QUrl m_page;
    State m_state = State::Starting;
    bool m_focusing = false;
    bool m_loading = false;
    int m_patienceMs = 30'000;
    int m_retryStartLoftwave = 0;
    QTimer m_healthMonitor;
    QJsonObject m_fetchedAhead;  // "featured" and "popular"
    QJsonValue m_currentPresetData;
    std::vector<Registration> m_observers;
};
