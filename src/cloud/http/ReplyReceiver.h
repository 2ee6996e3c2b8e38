#pragma once

#include <QIODevice>
#include <memory>

class QNetworkReply;

/// Takes the bytes of a reply in pieces, into memory or, on another thread, into a file. While a
/// piece is on its way the server has to wait: neither a reply without end nor a slow disk fills
/// the memory or holds up the main thread. Belongs to the reply.
class ReplyReceiver : public QObject {
    Q_OBJECT

public:
    /// `file` may be null. It gets the body of a 2xx reply only.
    ReplyReceiver(QNetworkReply& reply, std::shared_ptr<QIODevice> file, qint64 mostBytes);

    const QByteArray& body() const { return m_body; }
    bool isTooLarge() const { return m_bytesLeft < 0; }

signals:
    /// Once, after the last piece. It isn't whole if it had too many bytes or couldn't be written.
    void ended(bool isWhole);

private:
    void take();
    void keep(const QByteArray& piece);
    void write(const QByteArray& piece);

    QNetworkReply& m_reply;
    const std::shared_ptr<QIODevice> m_file;
    qint64 m_bytesLeft;
    QByteArray m_body;
    bool m_isWriting = false;
    bool m_isOver = false;  // the reply has finished, but some of it may still wait here
    bool m_hasFailed = false;
};
