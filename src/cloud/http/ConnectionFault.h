#pragma once

#include "cloud/http/HttpClient.h"

/// Why there is no secure connection to a service.
struct ConnectionFault {
    /// For the player. Empty if there is none.
    QString text;
    /// The same address with http://, if that is what the service speaks there and it is safe.
    QString plainAddress;
};

/// Calls `then` with what was wrong with the reply of `service`: at once, unless it was untrusted.
void explain(const HttpReply& reply, const QUrl& service, HttpClient& http, QObject* context,
             std::function<void(const ConnectionFault&)> then);
