/*
 * Reads settings and builds the requests that the sharing clients send through HttpClient. The
 * functions keep no state of their own.
 */
#include "cloud/sharing/requests.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"

QString textSetting(const char* key) {
    return QString::fromStdString(AppPreference::stringValueOf(key, "")).trimmed();
}

// Unlike textSetting(), this reads the separate store of secrets and leaves spaces at the ends as
// they are.
QString secretSetting(const char* key) {
    return QString::fromStdString(stringIn(secretSettings().value(key)));
}

// Joins encoded text, so the service's own path stays in front: "/v1" and "/me?fields=id" give
// "/v1/me?fields=id". The caller must encode what needs it.
QUrl below(const QUrl& service, const QByteArray& path) {
    return QUrl::fromEncoded(service.toEncoded() + path);
}

QNetworkRequest withBearer(const QUrl& url, const QString& token) {
    QNetworkRequest request(url);
    // simplified() turns line breaks into spaces, so a token can't start another header line.
    request.setRawHeader("Authorization", "Bearer " + token.toUtf8().simplified());
    return request;
}

HttpTransfer formUpload(const QNetworkRequest& request, const FormFields& fields, FormFile file) {
    auto form = std::make_unique<QHttpMultiPart>(QHttpMultiPart::FormDataType);
    for (const auto& [key, value] : fields) {
        QHttpPart part;
        part.setRawHeader("Content-Disposition", "form-data; name=\"" + key.toUtf8() + '"');
        part.setBody(value.toUtf8());
        form->append(part);
    }
    QHttpPart part;
    part.setRawHeader("Content-Disposition",
                      "form-data; name=\"" + file.field + "\"; filename=\"" + file.name + '"');
    part.setRawHeader("Content-Type", file.type);
    part.setBodyDevice(file.content.get());
    // setBodyDevice() takes no ownership, and the device is read only during sending; as a child
    // of the form it lives as long as the form does.
    file.content.release()->setParent(form.get());
    form->append(part);

    HttpTransfer transfer;
    transfer.verb = "POST";
    transfer.request = request;
    transfer.body = std::move(form);
    return transfer;
}

Failure noReply(const HttpReply& reply) {
    if (reply.isUntrusted) return {noSecureConnectionTo("the service", reply).toStdString()};
    return {"The service doesn't answer. Please check your network connection."};
}
