#include "screens/packs/PackPictures.h"

#include <QBuffer>
#include <QNetworkReply>
#include <QTimer>

#include "core/debugOutput.h"
#include "core/files.h"
#include "screens/faces/UIImageCache.h"

namespace {
constexpr qint64 kMostBytes = 8 << 20;
constexpr int kMostMilliseconds = 30'000;
}  // namespace

void PackPictures::fetch(const QUrl& from, const QString& file) {
    const bool isWeb = from.scheme() == "http" || from.scheme() == "https";
    if (!isWeb || from.host().isEmpty() || m_asked.contains(from)) return;
    m_asked.insert(from);
    QNetworkReply* const reply = m_web.get(QNetworkRequest(from));
    QTimer::singleShot(kMostMilliseconds, reply, &QNetworkReply::abort);
    reply->setReadBufferSize(kMostBytes);
    connect(reply, &QNetworkReply::finished, this, [this, reply, file] {
        reply->deleteLater();
        const bool isWhole = reply->bytesAvailable() < kMostBytes;
        if (isWhole && !reply->error()) return keep(reply->readAll(), file);
        debugOutput(__FILE__, __LINE__, "No picture for %s: %s", qPrintable(file),
                    qPrintable(isWhole ? reply->errorString() : "it is too large"));
    });
}

/// Written anew, whatever was sent: what lies in the pack is a picture.
void PackPictures::keep(const QByteArray& data, const QString& file) {
    m_worker.start([this, data, file] {
        QBuffer sent;
        sent.setData(data);
        QByteArray png;
        QBuffer written(&png);
        written.open(QIODevice::WriteOnly);
        if (!UIImageCache::decode(sent).save(&written, "PNG")) return;
        if (!writeWhole(file.toStdString(), {png.constData(), std::size_t(png.size())})) return;
        QMetaObject::invokeMethod(this, [this, file] {
            UIImageCache::sharedInstance().forget(file);
            emit arrived(file);
        });
    });
}
