#pragma once

#include <QImage>
#include <QThreadPool>

#include "cloud/PublicWeb.h"

/// Fetches pictures from the web and decodes them in the background. Main thread.
class PictureDownloader {
public:
    PictureDownloader();

    /// `prepare` gets the picture on a worker thread, and `done` its result on the main thread:
    /// null if no picture came. Once the downloader has gone, nobody is called.
    void fetch(const QUrl& from, std::function<QImage(const QImage&)> prepare,
               std::function<void(const QImage&)> done);

private:
    PublicWeb m_web;
    QObject m_requests;
    QThreadPool m_worker;  // last: it finishes its work before the rest goes
};
