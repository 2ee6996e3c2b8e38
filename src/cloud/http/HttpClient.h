#pragma once

#include <QNetworkRequest>
#include <QObject>
#include <functional>

#include "core/Result.h"

class QNetworkAccessManager;
class QNetworkReply;

/// The URL of an address that a player typed. "name" and "name:port" mean HTTPS; plain HTTP is for
/// this machine only. The result doesn't end in a slash.
Result<QUrl> serviceAddress(const QString& typed);

using FormFields = QList<std::pair<QString, QString>>;
/// As application/x-www-form-urlencoded, for queries and bodies.
QByteArray formEncoded(const FormFields& fields);
/// The value of the header "Authorization".
QByteArray basicAuthorization(const QString& user, const QString& password);

struct HttpReply {
    /// 0 when no whole reply came: no connection, a certificate that isn't trusted, a cut, silence,
    /// too many bytes, or a redirect to another origin.
    int status = 0;
    QByteArray body;
};

/// The rules of every request. Certificates are checked against the system's and those in
/// certificates.pem in the settings folder, and only same-origin redirects are followed, since Qt
/// would send "Authorization" on to any host. Main thread.
class HttpClient : public QObject {
public:
    using Done = std::function<void(const HttpReply&)>;

    int mostSilenceMs = 30'000;
    qint64 mostBytes = 8 << 20;

    /// Calls `done` once, later. When `context` goes first, the request ends and nobody is called.
    void send(const QByteArray& verb, QNetworkRequest request, const QByteArray& body,
              QObject* context, Done done);

private:
    void collect(QNetworkReply* reply, QObject* context, Done done) const;

    QNetworkAccessManager* m_network = nullptr;  // made for the first request
    QByteArray m_certificates;
};
