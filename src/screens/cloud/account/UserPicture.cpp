/*
 * Turns a file or a photo into a small square JPEG and hands it to the account for upload. Both
 * ways meet in upload(), which gets a function for reading, so that decoding, scaling and encoding
 * happen within the job. An empty result stands for any failure on the way and ends in an alert.
 */
#include "screens/cloud/account/UserPicture.h"

#include <QBuffer>
#include <QDir>
#include <QPainter>
#include <QStandardPaths>

#include "app/MainController.h"
#include "app/cloud/AccountController.h"
#include "screens/faces/UIImageCache.h"
#include "screens/theme/palette.h"

QByteArray portraitJpeg(const QImage& picture) {
    if (picture.isNull()) return {};
    const int side = std::min(picture.width(), picture.height());
    const QImage square =
        picture.copy((picture.width() - side) / 2, (picture.height() - side) / 2, side, side);
    // A picture of 1600 by 1200 is cut 200 in from the left to 1200 square, then scaled to 512.
    // One of 300 stays at 300, as nothing is enlarged.
    QImage portrait(QSize(side, side).boundedTo({512, 512}), QImage::Format_RGB32);
    portrait.fill(QColor(palette::riser));  // JPEG has no transparency
    // The painter is a temporary, so it has finished with the image before it is saved.
    QPainter(&portrait).drawImage(
        0, 0, square.scaled(portrait.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    QBuffer jpeg;
    jpeg.open(QIODevice::WriteOnly);
    portrait.save(&jpeg, "JPEG", 100);
    return jpeg.data();
}

QUrl UserPicture::folder() {
    const QDir pictures(QStandardPaths::writableLocation(QStandardPaths::PicturesLocation));
    return QUrl::fromLocalFile(pictures.exists() ? pictures.path() : QDir::homePath());
}

bool UserPicture::mayHaveCamera() {
    // Device nodes are no regular files; QDir lists them only with the System filter.
    return !QDir("/dev").entryList({"video*"}, QDir::System).isEmpty();
}

void UserPicture::useFile(const QUrl& file) {
    upload([path = file.toLocalFile()] {
        QFile from(path);
        // A folder or a missing file gives a null image, which becomes the empty result.
        return QFileInfo(path).isFile() ? UIImageCache::decode(from) : QImage();
    });
}

void UserPicture::usePhoto(const QImage& photo) {
    upload([photo] { return photo; });
}

void UserPicture::upload(std::function<QImage()> read) {
    m_job.start([read](const auto&) { return portraitJpeg(read()); },
                [](const QByteArray& jpeg) {
                    AccountController& account = *mainController().account;
                    if (!jpeg.isEmpty()) return account.uploadPicture(jpeg);
                    emit account.alert("User Image",
                                       "This is no PNG or JPEG picture, or it is too large.");
                });
}
