#include "cloud/http/HttpClient.h"

#include <QFile>
#include <QHostAddress>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QSslConfiguration>

#include "core/folders.h"

namespace {

QByteArray ownCertificates() {
    QFile file(configPath() / "certificates.pem");
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void trust(const QByteArray& certificates, QNetworkRequest& request) {
    if (request.url().scheme() != "https" || certificates.isEmpty()) return;
    QSslConfiguration tls = QSslConfiguration::defaultConfiguration();
    tls.setCaCertificates(QSslConfiguration::systemCaCertificates() +
                          QSslCertificate::fromData(certificates));
    request.setSslConfiguration(tls);
}

/// Qt keeps the status of a reply that broke off; only its error tells.
int statusOf(const QNetworkReply& reply) {
    const int status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    const bool isRefusal = status >= 400 && reply.error() >= QNetworkReply::ContentAccessDenied;
    return reply.error() == QNetworkReply::NoError || isRefusal ? status : 0;
}

}  // namespace

Result<QUrl> serviceAddress(const QString& typed) {
    const QString text = typed.trimmed();
    if (text.isEmpty()) return Failure{"No service is set."};
    const QUrl url(text.contains("://") ? text : "https://" + text, QUrl::StrictMode);
    const bool isPlain = url.scheme() == "http";
    if (!url.isValid() || url.host().isEmpty() || !url.userInfo().isEmpty() || url.hasQuery() ||
        url.hasFragment() || (!isPlain && url.scheme() != "https")) {
        return Failure{"An address is a name, or a name and a port: presets.example.org:8443"};
    }
    if (isPlain && !QHostAddress(url.host()).isLoopback()) {
        return Failure{"With http:// others could read your password. Leave it out to use HTTPS."};
    }
    return url.adjusted(url.path() == "/" ? QUrl::RemovePath : QUrl::StripTrailingSlash);
}

QByteArray formEncoded(const FormFields& fields) {
    QByteArrayList entries;
    for (const auto& [key, value] : fields) {
        entries << QUrl::toPercentEncoding(key, " ") + '=' + QUrl::toPercentEncoding(value, " ");
    }
    return entries.join('&').replace(' ', '+');
}

QByteArray basicAuthorization(const QString& user, const QString& password) {
    return "Basic " + (user + ':' + password).toUtf8().toBase64();
}

void HttpClient::send(const QByteArray& verb, QNetworkRequest request, const QByteArray& body,
                      QObject* context, Done done) {
    // Qt's cached connections keep the certificates that they began with.
    if (QByteArray certificates = ownCertificates(); !m_network || certificates != m_certificates) {
        m_certificates = std::move(certificates);
        m_network = new QNetworkAccessManager(this);
    }
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute,
                         QNetworkRequest::SameOriginRedirectPolicy);
    request.setAttribute(QNetworkRequest::CookieSaveControlAttribute, QNetworkRequest::Manual);
    request.setTransferTimeout(mostSilenceMs);
    trust(m_certificates, request);
    collect(
        verb == "GET" ? m_network->get(request) : m_network->sendCustomRequest(request, verb, body),
        context, std::move(done));
}

void HttpClient::collect(QNetworkReply* reply, QObject* context, Done done) const {
    connect(reply, &QNetworkReply::readyRead, reply, [reply, most = mostBytes] {
        if (reply->bytesAvailable() > most) reply->abort();
    });
    connect(context, &QObject::destroyed, reply, [reply, context] {
        reply->disconnect(context);
        reply->abort();
    });
    connect(reply, &QNetworkReply::finished, reply, &QObject::deleteLater);
    connect(reply, &QNetworkReply::finished, context,
            [reply, most = mostBytes, done = std::move(done)] {
                const int status = reply->bytesAvailable() > most ? 0 : statusOf(*reply);
                done({status, status ? reply->readAll() : QByteArray()});
            });
}
