#pragma once

#include <QHostAddress>

#include "cloud/http/HttpClient.h"

/// Whether an address belongs to the internet, and not to this machine or its own network.
bool isPublic(const QHostAddress& address);

/// Fetches what a stranger names by its address, such as the picture of a preset or pack. Whoever
/// shares one could otherwise have every viewer's program ask that player's own machine or router.
/// So only public hosts are asked, wherever a name or a redirect leads, and the preset service that
/// is set. Sends no credential. Main thread.
class PublicWeb {
public:
    PublicWeb() { http.redirects = QNetworkRequest::ManualRedirectPolicy; }

    /// As HttpClient::send. A host that isn't asked counts as one that doesn't answer.
    void fetch(const QUrl& from, QObject* context, const HttpClient::Done& done);

    HttpClient http;

private:
    struct Errand;
    void ask(const Errand& errand);
    void askOneOf(QList<QHostAddress> hosts, const Errand& errand);
    void send(const QNetworkRequest& request, const Errand& errand);
};
