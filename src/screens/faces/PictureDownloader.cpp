#include "screens/faces/PictureDownloader.h"

#include <QBuffer>
#include <QtEndian>

#include "screens/faces/UIImageCache.h"

namespace {

/// Qt counts some replies as whole that broke off, and draws the rest of a JPEG grey. From the
/// first scan on, the first FF D9 is the end of the image. The segments before may hold a small
/// picture with an end of its own, and behind the end, phones append a film.
bool isCutOff(const QByteArray& picture) {
    if (!picture.startsWith("\xFF\xD8")) return false;
    qsizetype at = 2;
    while (at + 4 <= picture.size() && picture[at] == '\xFF' && picture[at + 1] != '\xDA') {
        const bool isFill = picture[at + 1] == '\xFF';
        at += isFill ? 1 : 2 + qFromBigEndian<quint16>(picture.constData() + at + 2);
    }
    return picture.indexOf("\xFF\xD9", at) < 0;
}

}  // namespace

PictureDownloader::PictureDownloader() {
    m_worker.setMaxThreadCount(1);  // the other cores belong to the sound
}

void PictureDownloader::fetch(const QUrl& from, std::function<QImage(const QImage&)> prepare,
                              std::function<void(const QImage&)> done) {
    m_web.fetch(from, &m_requests, [=, this](const HttpReply& reply) {
        if (reply.status != 200 || isCutOff(reply.body)) return done({});
        m_worker.start([=, this] {
            QBuffer sent;
            sent.setData(reply.body);
            QImage picture = UIImageCache::decode(sent);
            if (!picture.isNull()) picture = prepare(picture);
            QMetaObject::invokeMethod(&m_requests, [done, picture] { done(picture); });
        });
    });
}
