/*
 * Runs the OAuth 2.0 authorization code flow with PKCE on Qt's flow class, but sends its token
 * request through HttpClient. begin() gives the page that the player has to open in a browser. Qt
 * builds the parameters of both stages, and a hook adds the PKCE values. The answer to the token
 * request goes straight to the `redeemed` callback, so the flow object itself never learns of a
 * token.
 */
#include "cloud/sharing/CodeFlow.h"

#include <QCryptographicHash>
#include <QNetworkReply>
#include <QRandomGenerator>
#include <QUrlQuery>

namespace {

// The URL-safe alphabet without "=" is the form that PKCE prescribes for a challenge.
QString base64Url(const QByteArray& bytes) {
    return bytes.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

/// 256 bits from the system's generator, as 43 characters.
QString unguessable() {
    // 43 characters is also the shortest verifier that PKCE allows, so fewer words here would
    // break the flow.
    quint32 words[8];
    QRandomGenerator::system()->fillRange(words);
    return base64Url(QByteArray(reinterpret_cast<const char*>(words), sizeof words));
}

// Gives the flow its redirect address and nothing else. It ignores finished replies, since the
// token answer takes another way.
struct Return : QAbstractOAuthReplyHandler {
    explicit Return(QString redirect) : address(std::move(redirect)) {}
    QString callback() const override { return address; }
    void networkReplyFinished(QNetworkReply*) override {}

    QString address;
};

/// Hands a POST to HttpClient. The flow gets a reply that never ends.
struct Relay : QNetworkAccessManager {
    // It never emits finished, so Qt waits and doesn't try to parse a token. The relay is its
    // parent and deletes it.
    struct Silence : QNetworkReply {
        explicit Silence(QObject* parent) : QNetworkReply(parent) {}
        void abort() override {}
        qint64 readData(char*, qint64) override { return -1; }
    };

    Relay(HttpClient& client, HttpClient::Done answered)
        : http(client), done(std::move(answered)) {}
    QNetworkReply* createRequest(Operation, const QNetworkRequest& given,
                                 QIODevice* body) override {
        QNetworkRequest request = given;
        request.setRawHeader("Accept", "application/json");
        // With the relay as context, destroying it ends the request, and `done` isn't called.
        http.send("POST", request, body->readAll(), this, done);
        return new Silence(this);
    }

    HttpClient& http;
    HttpClient::Done done;
};

}  // namespace

CodeFlow::CodeFlow(const OAuthProvider& provider, HttpClient& http, HttpClient::Done redeemed)
    : m_network(std::make_unique<Relay>(http, std::move(redeemed))),
      m_return(std::make_unique<Return>(provider.redirect)),
      m_flow(provider.clientId, provider.authorizeUrl, provider.tokenUrl, m_network.get()) {
    m_flow.setReplyHandler(m_return.get());
    m_flow.setScope(provider.scope);
    m_flow.setState(unguessable());
    // Qt puts the secret into the form as it stands.
    m_flow.setClientIdentifierSharedKey(QUrl::toPercentEncoding(provider.clientSecret));
    m_flow.setModifyParametersFunction(
        [verifier = unguessable(), given = QUrlQuery(provider.authorizeUrl)](
            QAbstractOAuth::Stage stage, QMultiMap<QString, QVariant>* parameters) {
            if (stage != QAbstractOAuth::Stage::RequestingAuthorization) {
                parameters->insert("code_verifier", verifier);
                return;
            }
            // Only the hash goes through the browser; the verifier itself is sent later, with the
            // code.
            const auto digest =
                QCryptographicHash::hash(verifier.toLatin1(), QCryptographicHash::Sha256);
            parameters->insert("code_challenge", base64Url(digest));
            parameters->insert("code_challenge_method", "S256");
            if (parameters->value("scope").toString().isEmpty()) parameters->remove("scope");
            // Parameters in the provider's own address win over Qt's; replace() keeps a key from
            // appearing twice.
            for (const auto& [key, value] : given.queryItems()) parameters->replace(key, value);
        });
}

QUrl CodeFlow::begin() {
    QUrl page;
    // grant() emits the address before it returns, so a local variable can take it. The connection
    // is cut before `page` goes out of scope, as the lambda refers to it.
    const auto listening = QObject::connect(&m_flow, &QAbstractOAuth::authorizeWithBrowser,
                                            [&page](const QUrl& url) { page = url; });
    m_flow.grant();
    QObject::disconnect(listening);
    return page;
}
