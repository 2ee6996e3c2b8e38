#pragma once

#include <QtQml/qqmlregistration.h>

#include <QImage>
#include <QUrl>

#include "app/BackgroundJob.h"

/// The middle square of a picture, 512 pixels at most, as a JPEG that holds nothing but the pixels:
/// a photo's file often tells where it was taken. Empty for a null picture. From any thread.
QByteArray portraitJpeg(const QImage& picture);

/// Makes a file or a camera's photo the player's picture on the service.
class UserPicture : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QUrl folder READ folder CONSTANT)

public:
    using QObject::QObject;

    /// Where the file dialog begins.
    static QUrl folder();
    /// Without a video device, the slow multimedia module needn't be asked.
    Q_INVOKABLE static bool mayHaveCamera();
    Q_INVOKABLE void useFile(const QUrl& file);
    Q_INVOKABLE void usePhoto(const QImage& photo);

private:
    void upload(std::function<QImage()> read);

    BackgroundJob m_job;
};
