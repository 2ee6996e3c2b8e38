#include "screens/packs/PackPictures.h"

#include <gtest/gtest.h>

#include <QBuffer>
#include <QFileInfo>
#include <QImage>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>

#include "cloud/HarvoApiImpl.h"
#include "core/AppPreference.h"
#include "support/TempHome.h"

namespace {

/// A web server that answers everything with the same. It lies on this machine, where only the
/// preset service is asked for pictures.
class Web : public QTcpServer {
public:
    explicit Web(const QByteArray& body, const QByteArray& head = "HTTP/1.1 200 OK") {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this, body, head] {
            QTcpSocket* const visitor = nextPendingConnection();
            connect(visitor, &QTcpSocket::readyRead, visitor, [=] {
                visitor->write(head + "\r\nConnection: close\r\n\r\n" + body);
                visitor->disconnectFromHost();
            });
        });
    }
    QUrl address() const { return QString("http://127.0.0.1:%1/a").arg(serverPort()); }
};

QByteArray picture(QSize size, const char* format = "PNG") {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    image.save(&buffer, format);
    return bytes;
}

}  // namespace

TEST(PackPictures, onlyPicturesOfTheWebArriveAndOnlyIfTheyAreSmall) {
    const QString file = QString::fromStdString(tempHome.path / "background.png");
    const Web good(picture({3000, 100})), text("<svg/>");
    const Web large(picture({8, 8}) + QByteArray(9 << 20, 'x'));
    // Behind its start, a photo may hold a small picture, and behind its end, a film.
    const QByteArray jpeg = picture({300, 300}, "JPEG");
    const QByteArray photo = jpeg.first(2) +
                             QByteArray("\xFF\xE1\0\x0A\xFF\xD8\xFF\xDA\0\0\xFF\xD9", 12) +
                             jpeg.sliced(2);
    const Web cutOff(photo.chopped(500)), film(photo + QByteArray("\0\0ftyp\xFF\xDA\0\0", 10));
    const Web elsewhere("", "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname");
    PackPictures pictures;
    QSignalSpy arrived(&pictures, &PackPictures::arrived);
    const auto fetch = [&](const QUrl& from) {
        AppPreference::setStringValue(from.toString(QUrl::RemovePath).toStdString(),
                                      kCloudServiceHost);
        pictures.fetch(from, file);
    };
    for (const QUrl& bad : {text.address(), large.address(), cutOff.address(), elsewhere.address(),
                            QUrl("file:///etc/hostname"), QUrl("ftp://127.0.0.1/a.png"), QUrl()}) {
        fetch(bad);
        EXPECT_FALSE(arrived.wait(200)) << qPrintable(bad.toString());
    }
    EXPECT_FALSE(QFileInfo::exists(file));
    for (const Web* whole : {&good, &film}) {
        fetch(whole->address());
        ASSERT_TRUE(arrived.wait(5000));
        EXPECT_GT(QImage(file).pixelColor(0, 0).red(), 250);
        QFile::remove(file);
    }
    AppPreference::removeValueOf(kCloudServiceHost);
}
