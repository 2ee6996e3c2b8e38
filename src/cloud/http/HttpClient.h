#pragma once

#include <QDateTime>
#include <QHttpMultiPart>
#include <QIODevice>
#include <QNetworkRequest>
#include <QObject>
#include <functional>
#include <memory>
#include <variant>

#include "core/Result.h"

class QNetworkAccessManager;
class QNetworkReply;

/// The URL of an address that a player typed. "name" and "name:port" mean HTTPS; plain HTTP is for
/// this machine only. The result doesn't end in a slash.
Result<QUrl> serviceAddress(const QString& typed);
int portOf(const QUrl& url);

using FormFields = QList<std::pair<QString, QString>>;
/// As application/x-www-form-urlencoded, for queries and bodies.
QByteArray formEncoded(const FormFields& fields);
/// The value of the header "Authorization".
QByteArray basicAuthorization(const QString& user, const QString& password);

struct HttpReply {
    /// 0 when no whole reply came: no connection, a certificate that isn't trusted, a cut, silence,
    /// too many bytes, a redirect to another origin, or one that turned a write into a GET.
    int status = 0;
    QByteArray body;
    bool isUntrusted = false;  // the status is 0 because the TLS handshake failed
    QDateTime expired = {};    // when the certificate did, if the server is untrusted for that
    bool isTooLarge = false;   // the status is 0 because it had more bytes than allowed
    QUrl redirect = {};        // where the client leaves it to the caller to follow
    bool isHomeMade = false;   // the server's certificate, which no browser knows
};

/// What the player is told of a reply that is untrusted.
QString noSecureConnectionTo(const QString& peer, const HttpReply& reply);

/// A request whose body or reply may be too large to hold in memory.
struct HttpTransfer {
    QByteArray verb = "GET";
    QNetworkRequest request;
    /// A file (open for reading) and the files of a form are streamed from disk.
    std::variant<QByteArray, std::unique_ptr<QIODevice>, std::unique_ptr<QHttpMultiPart>> body;
    /// If set, the body of a 2xx reply is written here as it comes, on another thread; a failed
    /// write is status 0.
    std::shared_ptr<QIODevice> replyFile;
    /// The limit for the reply; 0 means the client's.
    qint64 mostBytes = 0;
    /// From 0 to 1: of the reply if it goes to a file, else of the body.
    std::function<void(double)> progress;
};

/// The rules of every request. A server's certificate is signed by an authority of the system, or
/// is itself one of those in certificates.pem in the settings folder. Only same-origin redirects
/// are followed, since Qt would send "Authorization" on to any host. Main thread.
class HttpClient : public QObject {
public:
    using Done = std::function<void(const HttpReply&)>;

    int mostSilenceMs = 30'000;
    qint64 mostBytes = 8 << 20;
    /// Only a client whose requests carry no secret may follow redirects to other hosts.
    QNetworkRequest::RedirectPolicy redirects = QNetworkRequest::SameOriginRedirectPolicy;

    /// Calls `done` once, later. When `context` goes first, the request ends and nobody is called.
    void send(const QByteArray& verb, QNetworkRequest request, const QByteArray& body,
              QObject* context, Done done);
    void send(HttpTransfer transfer, QObject* context, Done done);

private:
    QNetworkReply* start(HttpTransfer& transfer);
    QNetworkReply* open(HttpTransfer& transfer);

    QNetworkAccessManager* m_network = nullptr;  // made for the first request
    QByteArray m_certificates;
};
