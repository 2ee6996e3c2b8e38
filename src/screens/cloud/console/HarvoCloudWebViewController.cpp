/*
 * Brings up the console page and carries messages between it and the program. start() makes a
 * UrlLoader for the current service, begins to fetch two lists and calls setupView(), which names
 * the page and starts the timer; the page's command loftwaveConsoleReady stops it. Messages enter
 * by receive() and load(), which take them only from m_page, and calls to the page leave as
 * statementWanted. A changed service is noticed by comparing apiAddress() with the address kept in
 * m_loader.
 */
#include "screens/cloud/console/HarvoCloudWebViewController.h"

#include <QJsonDocument>

#include "app/MainController.h"
#include "app/desktop/openInBrowser.h"
#include "cloud/Cloud.h"
#include "core/files/folders.h"

namespace {

QString apiAddress() {
    const auto address = HarvoApiImpl::address();
    return address ? QString(address->toEncoded() + "/api/") : QString();
}

}  // namespace

HarvoCloudWebViewController::HarvoCloudWebViewController(QObject* parent)
    : QObject(parent), m_cloud(*mainController().cloud), m_usage(mainController().usage) {
    m_healthMonitor.setSingleShot(true);
    m_healthMonitor.callOnTimeout(this, &HarvoCloudWebViewController::monitorLoftwaveConsoleReady);
    addCommands();
    followAccount();
}

void HarvoCloudWebViewController::followAccount() {
    const auto showPicture = [this](const Notification&) {
        const QJsonValue url = m_cloud.cache.currentUserInfo()["userprofile"]["profile_thumb_url"];
        if (url.isString()) call("updateUserImage", {url});
    };
    // These calls carry no credential; the command loggedInCredential is what hands it over.
    m_observers = {
        observeNotification("POST_CLEAR_CREDENTIAL", [this](auto&) { call("clearCredential"); }),
        observeNotification("POST_LOGGED_IN_CREDENTIAL",
                            [this](auto&) { call("loggedInCredential"); }),
        observeNotification("didReloadUserInfo", showPicture)};
    connect(&m_cloud.account, &HarvoRegistrationManager::keyringAnswered, this, [this] {
        if (m_cloud.account.loggedInCredential()) call("loggedInCredential");
    });
}

/// Another service gets a new page, which knows no password of the one before.
void HarvoCloudWebViewController::setFocusing(bool focusing) {
    // setShown() starts or ends a timer, so a repeated value must not reach it.
    if (focusing == m_focusing) return;
    m_focusing = focusing;
    m_usage.setShown(focusing);
    emit changed();
    // Without a loader start() has not run yet, and the first start is left to the caller. If the
    // service is the same, the page stays as it is.
    if (focusing && m_loader && m_loader->api() != apiAddress()) start();
}

void HarvoCloudWebViewController::start() {
    // Replacing the loader cancels the requests of the old page. It comes first because
    // fetchAhead() ties its callbacks to the new one.
    m_loader = std::make_unique<UrlLoader>(m_cloud.api.http, apiAddress());
    m_retryStartLoftwave = 0;
    fetchAhead();
    setupView();
}

/// Once the keyring has answered, so that the lists know the player's likes.
void HarvoCloudWebViewController::fetchAhead() {
    // The old lists may be another service's. A list that fails or is late is missing from the
    // reply of init().
    m_fetchedAhead = {};
    const auto keepAs = [this](const char* key) -> CloudCallback {
        return {m_loader.get(), [this, key](int status, const QJsonValue& result) {
                    if (status == 200) m_fetchedAhead[key] = result;
                }};
    };
    m_cloud.account.whenKnown(m_loader.get(), [=, this] {
        m_cloud.api.featuredPresetLists(keepAs("featured"));
        m_cloud.api.popularPresetsOfPage(1, 10, keepAs("popular"));
    });
}

void HarvoCloudWebViewController::setupView() {
    const auto file = resourcePath() / "Loftwave" / (m_device.toStdString() + ".html");
    // Set before pageWanted is emitted, since messages are checked against it.
    m_page = QUrl::fromLocalFile(QString::fromStdString(file.lexically_normal()));
    m_state = State::Starting;
    m_healthMonitor.start(m_patienceMs);
    setLoading(true);
    emit pageWanted(m_page);
}

void HarvoCloudWebViewController::monitorLoftwaveConsoleReady() {
    // start() sets the count to 0, so the first three failures see 0, 1 and 2 and load again; the
    // fourth sees 3 and gives up. Becoming ready doesn't reset the count.
    if (m_retryStartLoftwave++ <= 2) return setupView();
    m_healthMonitor.stop();
    m_state = State::GivenUp;
    setLoading(false);
}

void HarvoCloudWebViewController::setLoading(bool loading) {
    m_loading = loading;
    emit changed();
}

bool HarvoCloudWebViewController::isOwnPage(const QUrl& url) const {
    // A changed fragment is still the same page. Before the first setupView() no address matches.
    return !m_page.isEmpty() && url.matches(m_page, QUrl::RemoveFragment);
}

bool HarvoCloudWebViewController::mayNavigate(const QUrl& to, bool isTapped) const {
    if (isOwnPage(to)) return true;
    if (isTapped) openInBrowser(to);
    return false;
}

QVariant HarvoCloudWebViewController::receive(const QString& json, const QUrl& from) {
    // A page of the former service gets an empty object, and its command isn't run.
    if (!isOwnPage(from) || m_loader->api() != apiAddress()) return "{}";
    const auto reply = m_util.webViewReceiveFromJavascript(json);
    // No reply becomes an invalid QVariant, which is undefined in JavaScript, while an empty
    // object is sent as {}.
    return reply ? QString(QJsonDocument(*reply).toJson(QJsonDocument::Compact)) : QVariant();
}

void HarvoCloudWebViewController::load(int number, const QString& json, const QUrl& from) {
    if (!isOwnPage(from)) return;
    const QJsonObject request = QJsonDocument::fromJson(json.toUtf8()).object();
    // Answers may come in another order than the requests, so the number goes back with each.
    m_loader->load(request, [=, this](int status, const QString& text) {
        const QJsonValue user = request["credential"];
        if (status == 401) {
            // Names the credential that was sent, because the player may have logged in with
            // another since.
            m_cloud.account.dropRefused(
                {user["username"].toString(), user["password"].toString(), {}});
        }
        call("answer", {number, status, text});
    });
}

void HarvoCloudWebViewController::call(const char* function, const QJsonArray& arguments) {
    emit statementWanted(LoftwaveUtil::statement(function, arguments));
}
