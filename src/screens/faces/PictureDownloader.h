#pragma once

#include <QImage>
#include <QThreadPool>

#include "cloud/http/HttpClient.h"

/// Fetches pictures from the web, with the limits of every request and without any credential, and
/// decodes them in the background. Main thread.
class PictureDownloader {
public:
    PictureDownloader();

    /// Only http and https are asked: nobody can have a file of this machine read.
    /// `prepare` gets the picture on a worker thread, and `done` its result on the main thread:
    /// null if no picture came. Once the downloader has gone, nobody is called.
    void fetch(const QUrl& from, std::function<QImage(const QImage&)> prepare,
               std::function<void(const QImage&)> done);

private:
    HttpClient m_web;
    QObject m_requests;
    QThreadPool m_worker;  // last: it finishes its work before the rest goes
};
