#include "screens/faces/PictureDownloader.h"

#include <QBuffer>

#include "screens/faces/UIImageCache.h"

PictureDownloader::PictureDownloader() {
    m_worker.setMaxThreadCount(1);  // the other cores belong to the sound
}

void PictureDownloader::fetch(const QUrl& from, std::function<QImage(const QImage&)> prepare,
                              std::function<void(const QImage&)> done) {
    m_web.fetch(from, &m_requests, [=, this](const HttpReply& reply) {
        if (reply.status != 200) return done({});
        m_worker.start([=, this] {
            QBuffer sent;
            sent.setData(reply.body);
            QImage picture = UIImageCache::decode(sent);
            if (!picture.isNull()) picture = prepare(picture);
            QMetaObject::invokeMethod(&m_requests, [done, picture] { done(picture); });
        });
    });
}
