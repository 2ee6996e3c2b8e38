#pragma once

#include <QJsonObject>

#include "cloud/PublicWeb.h"

/// Makes the requests of one console page. The page has no network of its own, because WebEngine
/// knows neither certificates.pem nor the other rules of HttpClient. Deleting it cancels.
class UrlLoader : public QObject {
public:
    using Done = std::function<void(int status, const QString& text)>;

    /// `api` is the service's address with "/api/".
    UrlLoader(HttpClient& http, QString api);

    const QString& api() const { return m_api; }
    /// {"url", "method", "form", "credential"} asks the service, and only it.
    /// {"picture": address} brings a picture from the web as a data URL.
    void load(const QJsonObject& request, const Done& done);

private:
    HttpClient& m_http;
    PublicWeb m_web;
    const QString m_api;
};
