/*
 * Finds a token in memory, in the keyring or by way of the browser, in that order. requestToken()
 * starts an Attempt, and authorize() shows the page if no token is kept. The browser's answer
 * reaches take() from the loopback server or through answer(), and the reply to the code goes to
 * takeToken(). Each outcome ends in finish(); cancel() alone ends an attempt without calling
 * `done`.
 */
#include "cloud/sharing/OAuthSignIn.h"

#include <QJsonDocument>
#include <QOAuthHttpServerReplyHandler>
#include <QTimer>
#include <QUrlQuery>

#include "cloud/sharing/CodeFlow.h"
#include "cloud/sharing/requests.h"

/// The context of all that is under way: deleting it cancels.
struct OAuthSignIn::Attempt : QObject {
    OAuthProvider provider;
    Done done;
    std::unique_ptr<CodeFlow> flow;
    // True from the showing of the page until the first answer with the right state; a repeated
    // answer is turned away.
    bool isAwaited = false;
};

OAuthSignIn::OAuthSignIn(HttpClient& http, Keyring& keyring) : m_http(http), m_keyring(keyring) {}

OAuthSignIn::~OAuthSignIn() = default;

void OAuthSignIn::requestToken(const OAuthProvider& provider, Done done) {
    cancel();
    m_attempt = std::make_unique<Attempt>();
    m_attempt->provider = provider;
    m_attempt->done = std::move(done);
    const auto use = [this](const QString& kept) {
        m_token = kept;
        m_tokenAddress = m_attempt->provider.item.address;
        kept.isEmpty() ? authorize() : finish(kept);
    };
    // The address tells whose token m_token is, even if that is empty: once the keyring was found
    // to hold none, it isn't asked again for the same address.
    if (m_tokenAddress != provider.item.address) {
        m_keyring.read(provider.item, m_attempt.get(), use);
    } else {
        QTimer::singleShot(0, m_attempt.get(), [this, use] { use(m_token); });
    }
}

void OAuthSignIn::cancel() {
    if (m_loopback) m_loopback->close();
    m_attempt.reset();
}

void OAuthSignIn::dropToken(const Keyring::Item& item) {
    m_token.clear();
    m_tokenAddress = item.address;  // a keyring that can't remove it isn't asked again
    m_keyring.remove(item, this, [](bool) {});
}

void OAuthSignIn::authorize() {
    // A copy, since the loopback address is known only after listen(); the attempt's own redirect
    // stays empty.
    OAuthProvider provider = m_attempt->provider;
    if (provider.redirect.isEmpty()) {
        const auto address = listen();
        if (!address) return finish(Failure{address.error()});
        provider.redirect = *address;
    }
    m_attempt->flow = std::make_unique<CodeFlow>(
        provider, m_http, [this](const HttpReply& reply) { takeToken(reply); });
    // Set before the signal, so that an answer which comes while it is being handled is accepted.
    m_attempt->isAwaited = true;
    emit browserNeeded(m_attempt->flow->begin());
}

Result<QString> OAuthSignIn::listen() {
    if (!m_loopback) {
        // Port 0 lets the system choose a free one. The constructor already listens; listen()
        // below is for later attempts, after cancel() has closed the server, and may get another
        // port.
        m_loopback = new QOAuthHttpServerReplyHandler(QHostAddress::LocalHost, 0, this);
        m_loopback->setCallbackText("You can close this page and go back to Voxari.");
        connect(m_loopback, &QAbstractOAuthReplyHandler::callbackReceived, this,
                &OAuthSignIn::take);
    }
    if (m_loopback->isListening() || m_loopback->listen(QHostAddress::LocalHost)) {
        return QString("http://127.0.0.1:%1/").arg(m_loopback->port());
    }
    return Failure{"No port is free for the browser's answer."};
}

bool OAuthSignIn::answer(const QUrl& url) {
    if (!m_attempt) return false;
    const QUrl awaited(m_attempt->provider.redirect);
    if (url.scheme() != awaited.scheme() || url.host() != awaited.host()) return false;
    QVariantMap values;
    for (const auto& [key, value] : QUrlQuery(url).queryItems()) values[key] = value;
    return take(values);
}

/// "state" comes first: a stranger's page must not even end the wait.
bool OAuthSignIn::take(const QVariantMap& answer) {
    if (!m_attempt || !m_attempt->isAwaited) return false;
    if (answer["state"].toString() != m_attempt->flow->state()) return false;
    m_attempt->isAwaited = false;
    if (answer["error"] == "access_denied") {
        finish(QString());
    } else if (answer.contains("error") || answer["code"].toString().isEmpty()) {
        finish(Failure{"The service refused the log-in."});
    } else {
        m_attempt->flow->redeem(answer);
        emit browserReturned();
    }
    return true;
}

void OAuthSignIn::takeToken(const HttpReply& reply) {
    const QString token = QJsonDocument::fromJson(reply.body)["access_token"].toString();
    if (reply.status == 0) return finish(noReply(reply));
    if (reply.status != 200 || token.isEmpty()) {
        return finish(Failure{"The service refused the log-in."});
    }
    m_token = token;
    // The context is this object, not the attempt, which finish() deletes next. If the write
    // fails, m_token still serves until the program ends.
    m_keyring.write(m_attempt->provider.item, token, this, [](bool) {});
    finish(token);
}

void OAuthSignIn::finish(const Result<QString>& token) {
    // `done` is moved out and the attempt deleted before the call, so that `done` may start a new
    // request, which would replace the attempt.
    const Done done = std::move(m_attempt->done);
    cancel();
    done(token);
}
