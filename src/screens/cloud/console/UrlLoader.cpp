/*
 * Sends a request in one of two ways: pictures through m_web, which gets a limit of its own, and
 * the rest through m_http, if the address begins with the service's.
 */
#include "screens/cloud/console/UrlLoader.h"

UrlLoader::UrlLoader(HttpClient& http, QString api) : m_http(http), m_api(std::move(api)) {
    m_web.http.mostBytes = 1 << 20;
}

void UrlLoader::load(const QJsonObject& request, const Done& done) {
    if (const QJsonValue picture = request["picture"]; picture.isString()) {
        // The browser tells PNG from JPEG by the bytes.
        return m_web.fetch(picture.toString(), this, [done](const HttpReply& reply) {
            // The prefix is put before a failed reply too, so only the status tells whether there
            // is a picture.
            done(reply.status, "data:image/jpeg;base64," + reply.body.toBase64());
        });
    }
    const QString url = request["url"].toString();
    // m_api ends in a slash, so "/api/presets" can match but "/apiary" can't. Status 0 is reported
    // at once, before load() returns.
    if (!url.startsWith(m_api)) return done(0, {});

    QNetworkRequest head(QUrl::fromEncoded(url.toUtf8()));
    if (const QJsonValue user = request["credential"]; user.isObject()) {
        head.setRawHeader("Authorization", basicAuthorization(user["username"].toString(),
                                                              user["password"].toString()));
    }
    // Any other method is sent as GET.
    const bool writes = request["method"] == "PUT";
    if (writes) head.setRawHeader("Content-Type", "application/x-www-form-urlencoded");
    FormFields fields;
    const QJsonObject form = request["form"].toObject();
    // Numbers and booleans become text: 3 gives "3", true gives "true".
    for (const QString& key : form.keys()) fields.append({key, form[key].toVariant().toString()});
    m_http.send(writes ? "PUT" : "GET", head, formEncoded(fields), this,
                [done](const HttpReply& reply) { done(reply.status, reply.body); });
}
