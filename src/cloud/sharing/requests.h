#pragma once

#include "cloud/http/HttpClient.h"

// What the clients of the sharing services have in common.

QString textSetting(const char* key);
QString secretSetting(const char* key);

/// A service's path, which begins with a slash.
QUrl below(const QUrl& service, const QByteArray& path);
QNetworkRequest withBearer(const QUrl& url, const QString& token);

/// The file of a form.
struct FormFile {
    QByteArray field;
    QByteArray name;
    QByteArray type;
    std::unique_ptr<QIODevice> content;  // open for reading
};
/// A POST of multipart/form-data.
HttpTransfer formUpload(const QNetworkRequest& request, const FormFields& fields, FormFile file);

/// Why a request ended with status 0.
Failure noReply(const HttpReply& reply);
