/*
 * Moves the body of a reply into memory or a file, with one piece in hand at a time. Both reply
 * signals lead to take(), which reads until nothing is there, a write is under way or something
 * has failed. A piece for the file is written on a pool thread, and its result comes back through
 * the application's event loop and calls take() again. The outcome is emitted once the reply has
 * finished and no write is pending.
 */
#include "cloud/http/ReplyReceiver.h"

#include <QCoreApplication>
#include <QNetworkReply>
#include <QPointer>
#include <QThreadPool>

namespace {

constexpr qint64 kPieceBytes = 256 << 10;

/// A full disk first takes a part; only the next write sets the file's error.
bool writeAll(QIODevice& file, QByteArrayView rest) {
    while (!rest.empty()) {
        const qint64 written = file.write(rest.data(), rest.size());
        if (written <= 0) return false;
        rest = rest.sliced(written);
    }
    return true;
}

}  // namespace

ReplyReceiver::ReplyReceiver(QNetworkReply& reply, std::shared_ptr<QIODevice> file,
                             qint64 mostBytes)
    : QObject(&reply), m_reply(reply), m_file(std::move(file)), m_bytesLeft(mostBytes) {
    // Bounds what Qt holds while a write is running; once it is full, Qt stops reading from the
    // connection.
    reply.setReadBufferSize(kPieceBytes);
    connect(&reply, &QNetworkReply::readyRead, this, &ReplyReceiver::take);
    connect(&reply, &QNetworkReply::finished, this, [this] {
        m_isOver = true;
        take();
    });
}

void ReplyReceiver::take() {
    while (!m_isWriting && !m_hasFailed && m_reply.isOpen()) {
        const QByteArray piece = m_reply.read(kPieceBytes);
        if (piece.isEmpty()) break;
        keep(piece);
    }
    // abort() emits finished, so take() runs again with m_isOver set and reports the failure from
    // there.
    if (m_hasFailed && !m_isOver) return m_reply.abort();  // and so finishes it
    if (m_isOver && !m_isWriting) emit ended(!m_hasFailed);
}

void ReplyReceiver::keep(const QByteArray& piece) {
    m_bytesLeft -= piece.size();
    // A body of exactly the limit leaves 0 and passes; one byte more leaves -1 and fails.
    m_hasFailed = isTooLarge();
    if (m_hasFailed) return;
    const int status = m_reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (!m_file) {
        m_body += piece;
    } else if (status / 100 == 2) {
        // With a file, the body of a 404 is dropped but still counts towards the limit.
        write(piece);
    }
}

void ReplyReceiver::write(const QByteArray& piece) {
    m_isWriting = true;
    // The task shares ownership of the file, so a write can finish after the receiver is gone. The
    // receiver itself is touched only in the callback, after the QPointer check.
    QThreadPool::globalInstance()->start([file = m_file, piece, receiver = QPointer(this)] {
        const bool isWritten = writeAll(*file, piece);
        QMetaObject::invokeMethod(qApp, [receiver, isWritten] {
            if (!receiver) return;
            receiver->m_isWriting = false;
            receiver->m_hasFailed = !isWritten;
            receiver->take();
        });
    });
}
