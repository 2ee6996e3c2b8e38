#include "screens/cloud/console/UrlLoader.h"

#include "app/desktop/openInBrowser.h"

void UrlLoader::load(const QJsonObject& request, const Done& done) {
    if (request.contains("picture")) return loadPicture(request["picture"].toString(), done);
    const QString url = request["url"].toString();
    if (!url.startsWith(m_api)) return done(0, {});

    QNetworkRequest head(QUrl::fromEncoded(url.toUtf8()));
    if (const QJsonValue user = request["credential"]; user.isObject()) {
        head.setRawHeader("Authorization", basicAuthorization(user["username"].toString(),
                                                              user["password"].toString()));
    }
    const bool writes = request["method"] == "PUT";
    if (writes) head.setRawHeader("Content-Type", "application/x-www-form-urlencoded");
    FormFields fields;
    const QJsonObject form = request["form"].toObject();
    for (const QString& key : form.keys()) fields.append({key, form[key].toVariant().toString()});
    m_http.send(writes ? "PUT" : "GET", head, formEncoded(fields), this,
                [done](const HttpReply& reply) { done(reply.status, reply.body); });
}

void UrlLoader::loadPicture(const QUrl& url, const Done& done) {
    if (!isWebPage(url)) return done(0, {});
    HttpTransfer transfer;
    transfer.request.setUrl(url);
    transfer.mostBytes = 1 << 20;
    m_http.send(std::move(transfer), this, [done](const HttpReply& reply) {
        // The browser tells PNG from JPEG by the bytes.
        done(reply.status, "data:image/jpeg;base64," + reply.body.toBase64());
    });
}
