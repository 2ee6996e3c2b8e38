#include "screens/faces/PictureDownloader.h"

#include <QBuffer>

#include "screens/faces/UIImageCache.h"

namespace {

/// Qt counts some replies as whole that broke off, and draws the rest of a JPEG grey. Behind the
/// start of a scan, the only FF D9 is the end of the image.
bool isCutOff(const QByteArray& picture) {
    const qsizetype scan = picture.lastIndexOf("\xFF\xDA");
    return picture.startsWith("\xFF\xD8") && picture.indexOf("\xFF\xD9", scan) < 0;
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
