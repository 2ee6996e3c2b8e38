#pragma once

#include <QVariantMap>

#include "cloud/account/Keyring.h"
#include "cloud/http/HttpClient.h"

class QOAuthHttpServerReplyHandler;

struct OAuthProvider {
    QUrl authorizeUrl;
    QUrl tokenUrl;
    QString clientId;
    QString clientSecret = {};
    QString scope = {};
    /// Where the browser returns; whoever gets that address calls answer(). Empty: a loopback port.
    QString redirect = {};
    /// Where the token is kept: under the address of the service that it is sent to.
    Keyring::Item item;
};

/// Signs in to an outside service in the player's browser: OAuth 2 with authorisation code, "state"
/// and PKCE. The token goes to the keyring; without one it lasts until the program ends. Main
/// thread.
class OAuthSignIn : public QObject {
    Q_OBJECT

public:
    /// The token is empty if the player said no in the browser.
    using Done = std::function<void(const Result<QString>& token)>;

    OAuthSignIn(HttpClient& http, Keyring& keyring);
    ~OAuthSignIn() override;

    /// Gives the token that is kept, or else signs in. Calls `done` once, later, unless cancelled.
    void requestToken(const OAuthProvider& provider, Done done);
    void cancel();
    /// Takes the address that the browser returns to. False if it isn't the one that is awaited.
    bool answer(const QUrl& url);

    /// As far as known: the keyring is read only by requestToken().
    bool hasToken() const { return !m_token.isEmpty(); }
    void dropToken(const Keyring::Item& item);

signals:
    /// The player must see this page.
    void browserNeeded(const QUrl& page);
    /// He has agreed there.
    void browserReturned();

private:
    struct Attempt;

    void authorize();
    Result<QString> listen();
    bool take(const QVariantMap& answer);
    void takeToken(const HttpReply& reply);
    void finish(const Result<QString>& token);

    HttpClient& m_http;
    Keyring& m_keyring;
    QString m_token;
    QString m_tokenAddress;
    /// Outlives the attempt: the browser still waits for its last page.
    QOAuthHttpServerReplyHandler* m_loopback = nullptr;
    std::unique_ptr<Attempt> m_attempt;
};
