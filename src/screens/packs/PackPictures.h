#pragma once

#include <QNetworkAccessManager>
#include <QObject>
#include <QSet>
#include <QThreadPool>
#include <QUrl>

/// Brings the pictures that packs name by an address, in the background, and keeps them as files.
class PackPictures : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    /// Each address is asked once. Only the web is: a pack can't have a file of this machine read.
    void fetch(const QUrl& from, const QString& file);

signals:
    /// The file is there.
    void arrived(const QString& file);

private:
    void keep(const QByteArray& data, const QString& file);

    QNetworkAccessManager m_web;
    QSet<QUrl> m_asked;
    QThreadPool m_worker;  // last: it finishes its work before the rest goes
};
