#include "cloud/http/ConnectionFault.h"

#include <QJsonDocument>

namespace {

/// Of a service that speaks plain HTTP at this address.
ConnectionFault plainFault(const QString& address) {
    const QString fault = "The service speaks HTTP and not HTTPS";
    if (!serviceAddress(address)) {
        return {fault +
                    ", so others could read your password. Whoever runs it must start it with "
                    "a certificate.",
                {}};
    }
    return {fault + ". That is safe on this machine, with the address " + address, address};
}

}  // namespace

/// Asks plainly, and carries nothing secret. A server that does speak HTTPS there answers with an
/// error.
void explain(const HttpReply& reply, const QUrl& service, HttpClient& http, QObject* context,
             std::function<void(const ConnectionFault&)> then) {
    if (!reply.isUntrusted) return then({});
    QUrl plain = service;
    plain.setPort(portOf(service));
    plain.setScheme("http");
    const QNetworkRequest request(
        QUrl::fromEncoded(plain.toEncoded() + "/api/featured_preset_list/"));
    http.send("GET", request, {}, context, [=](const HttpReply& answer) {
        const bool isPlain = answer.status == 200 && QJsonDocument::fromJson(answer.body).isArray();
        then(isPlain ? plainFault(plain.toString())
                     : ConnectionFault{noSecureConnectionTo("the service", reply), {}});
    });
}
