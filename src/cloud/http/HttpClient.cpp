/*
 * Sends requests through Qt's network manager and hands each answer to a callback as an HttpReply.
 * Its status is 0 unless a whole answer came to the verb that was sent, so callers can treat 0 as
 * having no answer. `send` starts the transfer, leaves its content to a ReplyReceiver and ties
 * both to the caller's context object. The player's own certificates are read again for each
 * request. `serviceAddress` decides which addresses are accepted, and brings them into the form to
 * which others append their paths.
 */
#include "cloud/http/HttpClient.h"

#include <QFile>
#include <QHostAddress>
#include <QLocale>
#include <QNetworkAccessManager>
#include <QNetworkInterface>
#include <QNetworkReply>
#include <QSslConfiguration>

#include "cloud/http/ReplyReceiver.h"
#include "core/files/folders.h"

namespace {

std::filesystem::path certificatesFile() { return configPath() / "certificates.pem"; }

QByteArray ownCertificates() {
    QFile file(certificatesFile());
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

/// A home-made certificate stands for itself: only that nobody known has signed it is excused, and
/// only where it is the server's own. What it has signed is not trusted.
void trust(const QList<QSslCertificate>& own, QNetworkReply* reply) {
    constexpr QSslError::SslError kUnknownSigner[] = {
        QSslError::SelfSignedCertificate, QSslError::SelfSignedCertificateInChain,
        QSslError::UnableToGetIssuerCertificate, QSslError::UnableToGetLocalIssuerCertificate,
        QSslError::UnableToVerifyFirstCertificate};
    QObject::connect(reply, &QNetworkReply::sslErrors, reply, [=](QList<QSslError> errors) {
        // Compares the whole certificate, so another one with the same name doesn't pass.
        if (!own.contains(reply->sslConfiguration().peerCertificate())) return;
        errors.removeIf([&](const QSslError& error) {
            return std::ranges::find(kUnknownSigner, error.error()) == std::end(kUnknownSigner);
        });
        // Excuses just the errors left in the list. If a home-made certificate is also expired or
        // for another host, that error isn't among them, and the connection still fails.
        reply->ignoreSslErrors(errors);
    });
}

/// Of the server's certificate, if that is over.
QDateTime expiryOf(const QNetworkReply& reply) {
    const QDateTime end = reply.sslConfiguration().peerCertificate().expiryDate();
    return end < QDateTime::currentDateTime() ? end : QDateTime();
}

/// What is sent to its own addresses never leaves it.
bool isThisMachine(QString host) {
    // A dot at the end only marks a name as complete, so "localhost." means the same host.
    if (host.endsWith('.')) host.chop(1);
    // A name gives a null address here, which is neither loopback nor one of the machine's own.
    // Names are thus judged by the two comparisons alone, without asking DNS.
    const QHostAddress address(host);
    return host == "localhost" || host == QSysInfo::machineHostName().toLower() ||
           address.isLoopback() || QNetworkInterface::allAddresses().contains(address);
}

/// Qt keeps the status of a reply that broke off; only its error tells.
int statusOf(const QNetworkReply& reply) {
    const int status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    // Qt's codes for what a server refuses begin at ContentAccessDenied; those for a broken
    // connection lie below. A 404 therefore stays 404, while a 200 whose connection closed too
    // early becomes 0.
    const bool isRefusal = status >= 400 && reply.error() >= QNetworkReply::ContentAccessDenied;
    return reply.error() == QNetworkReply::NoError || isRefusal ? status : 0;
}

/// After 301, 302 and 303 Qt asks again with GET, whose 200 says nothing about a write.
bool hasLostItsVerb(const QNetworkReply& reply, const QByteArray& verb) {
    return verb != "GET" && verb != "POST" &&
           reply.operation() == QNetworkAccessManager::GetOperation;
}

void reportProgress(QNetworkReply* reply, const HttpTransfer& transfer, QObject* context) {
    if (!transfer.progress) return;
    const auto signal =
        transfer.replyFile ? &QNetworkReply::downloadProgress : &QNetworkReply::uploadProgress;
    QObject::connect(reply, signal, context, [tell = transfer.progress](qint64 done, qint64 all) {
        // Qt gives -1 when the length isn't known. Then nothing is told, as there is no fraction
        // to tell.
        if (all > 0) tell(std::min(1.0, double(done) / double(all)));
    });
}

}  // namespace

Result<QUrl> serviceAddress(const QString& typed) {
    const QString text = typed.trimmed();
    if (text.isEmpty()) return Failure{"No service is set."};
    // The scheme has to be added before parsing, or the name in "name:8443" would be taken for a
    // scheme.
    const QUrl url(text.contains("://") ? text : "https://" + text, QUrl::StrictMode);
    const bool isPlain = url.scheme() == "http";
    // A query or a fragment would end up in front of the paths that are appended later.
    if (!url.isValid() || url.host().isEmpty() || !url.userInfo().isEmpty() || url.hasQuery() ||
        url.hasFragment() || (!isPlain && url.scheme() != "https")) {
        return Failure{"An address is a name, or a name and a port: presets.example.org:8443"};
    }
    if (isPlain && !isThisMachine(url.host())) {
        return Failure{"With http:// others could read your password. Leave it out to use HTTPS."};
    }
    // StripTrailingSlash turns "/music/" into "/music" but leaves a lone "/" as it is, so that one
    // is removed as a path. Callers can then append a slash and their own path without doubling
    // it.
    return url.adjusted(url.path() == "/" ? QUrl::RemovePath : QUrl::StripTrailingSlash);
}

int portOf(const QUrl& url) { return url.port(url.scheme() == "http" ? 80 : 443); }

QString noSecureConnectionTo(const QString& peer, const HttpReply& reply) {
    // Goes first because it is a definite cause, where the text below can only list the possible
    // ones.
    if (reply.expired.isValid()) {
        return "The certificate of " + peer + " expired on " +
               QLocale::c().toString(reply.expired.toLocalTime(), "d MMMM yyyy") +
               ". Whoever runs it must renew it.";
    }
    return "There is no secure connection to " + peer +
           ": it doesn't speak HTTPS, or its certificate isn't trusted, or is for another name. A "
           "home-made one belongs in " +
           QString::fromStdString(certificatesFile());
}

QByteArray formEncoded(const FormFields& fields) {
    QByteArrayList entries;
    for (const auto& [key, value] : fields) {
        // Spaces are spared here and become "+" at the end. A real plus sign is "%2B" by then, so
        // the two can't be confused: "a+b c" gives "a%2Bb+c".
        entries << QUrl::toPercentEncoding(key, " ") + '=' + QUrl::toPercentEncoding(value, " ");
    }
    return entries.join('&').replace(' ', '+');
}

QByteArray basicAuthorization(const QString& user, const QString& password) {
    return "Basic " + (user + ':' + password).toUtf8().toBase64();
}

void HttpClient::send(const QByteArray& verb, QNetworkRequest request, const QByteArray& body,
                      QObject* context, Done done) {
    HttpTransfer transfer;
    transfer.verb = verb;
    transfer.request = std::move(request);
    transfer.body = body;
    send(std::move(transfer), context, std::move(done));
}

void HttpClient::send(HttpTransfer transfer, QObject* context, Done done) {
    QNetworkReply* const reply = start(transfer);
    const auto* const receiver = new ReplyReceiver(
        *reply, transfer.replyFile, transfer.mostBytes ? transfer.mostBytes : mostBytes);
    reportProgress(reply, transfer, context);
    connect(context, &QObject::destroyed, reply, [reply, receiver, context] {
        // Has to come before `abort`, which ends the reply at once and would otherwise call back
        // into a context that is being destroyed.
        reply->disconnect(context);
        receiver->disconnect(context);
        reply->abort();
        reply->deleteLater();
    });
    // The reply is deleted only when control is back in the event loop, so the callback below can
    // still read from it.
    connect(receiver, &ReplyReceiver::ended, reply, &QObject::deleteLater);
    connect(receiver, &ReplyReceiver::ended, context,
            [reply, receiver, verb = transfer.verb, done = std::move(done)](bool isWhole) {
                const bool isAnswer = isWhole && !hasLostItsVerb(*reply, verb);
                const int status = isAnswer ? statusOf(*reply) : 0;
                const bool isUntrusted = reply->error() == QNetworkReply::SslHandshakeFailedError;
                // The body is passed on only with a status, so the beginning of a broken answer is
                // never taken for a whole one.
                done({status, status ? receiver->body() : QByteArray(), isUntrusted,
                      isUntrusted ? expiryOf(*reply) : QDateTime(), receiver->isTooLarge(),
                      reply->attribute(QNetworkRequest::RedirectionTargetAttribute).toUrl(),
                      reply->sslConfiguration().peerCertificate().isSelfSigned()});
            });
}

QNetworkReply* HttpClient::start(HttpTransfer& transfer) {
    // Qt's cached connections stay open for whom they were opened.
    if (QByteArray certificates = ownCertificates(); !m_network || certificates != m_certificates) {
        m_certificates = std::move(certificates);
        // A former manager remains a child of the client, so replies still running on it can end.
        // A changed certificates file counts from the next request on, without a restart.
        m_network = new QNetworkAccessManager(this);
    }
    QNetworkRequest& request = transfer.request;
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, redirects);
    request.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
    // Over HTTP/2 Qt takes all that comes, however slowly it is read.
    request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
    // Limits the time in which nothing moves and not the whole duration, so a large file may take
    // as long as it needs.
    request.setTransferTimeout(mostSilenceMs);
    QNetworkReply* const reply = open(transfer);
    trust(QSslCertificate::fromData(m_certificates), reply);
    return reply;
}

QNetworkReply* HttpClient::open(HttpTransfer& transfer) {
    if (transfer.verb == "GET") return m_network->get(transfer.request);
    return std::visit(
        [&]<class Body>(Body& body) {
            if constexpr (std::is_same_v<Body, QByteArray>) {
                return m_network->sendCustomRequest(transfer.request, transfer.verb, body);
            } else {
                auto* const reply =
                    m_network->sendCustomRequest(transfer.request, transfer.verb, body.get());
                // Qt reads from the file while it sends but doesn't own it, and `transfer` ends
                // with `send`. As a child of the reply the file lives exactly as long as it is
                // needed.
                body.release()->setParent(reply);
                return reply;
            }
        },
        transfer.body);
}
