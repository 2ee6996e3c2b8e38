/*
 * Tests HttpClient's transfers of whole files: upload and form with progress, download into a
 * device with a size limit, and a slow disk behind a fast connection. The fixture's send() fills
 * in verb, address and progress, then waits for the reply, so most tests read as one call. The
 * slow disk needs a server that doesn't stop sending and builds its own.
 */
#include <QBuffer>
#include <QSemaphore>

#include "cloudSupport.h"

namespace {

struct Transfer : testing::Test {
    HttpReply send(const QByteArray& verb, HttpTransfer transfer) {
        transfer.verb = verb;
        transfer.request.setUrl(server.url() + "/file");
        transfer.progress = [this](double part) { progress = part; };
        progress = 0;
        // The callback writes to locals of this function. `context` goes away on return, so a late
        // reply can't reach them.
        std::optional<HttpReply> reply;
        QObject context;
        http.send(std::move(transfer), &context, [&](const HttpReply& got) { reply = got; });
        EXPECT_TRUE(eventually([&] { return reply.has_value(); }));
        return reply.value_or(HttpReply());
    }
    static std::unique_ptr<QBuffer> fileOf(const QByteArray& bytes) {
        auto file = std::make_unique<QBuffer>();
        // The data must be set before open(), as QBuffer ignores setData() while open. Opened both
        // ways, the buffer serves as a body to send and as a file to fill.
        file->setData(bytes);
        file->open(QIODevice::ReadWrite);
        return file;
    }

    ScriptedServer server;
    HttpClient http;
    double progress = 0;
    const QByteArray bytes = QByteArray("0123456789").repeated(30'000);
};

TEST_F(Transfer, sendsAFileAndAFormWithProgress) {
    server.reply(201, "");
    HttpTransfer put;
    put.body = fileOf(bytes);
    EXPECT_EQ(send("PUT", std::move(put)).status, 201);
    EXPECT_TRUE(server.requests.last().endsWith("\r\n\r\n" + bytes));
    EXPECT_EQ(progress, 1.0);

    server.reply(200, "thanks");
    // A QHttpPart doesn't own its device, so the buffer has to outlive the transfer. It does,
    // because send() waits for the reply.
    const auto file = fileOf(bytes);
    QHttpPart part;
    part.setBodyDevice(file.get());
    auto form = std::make_unique<QHttpMultiPart>(QHttpMultiPart::FormDataType);
    form->append(part);
    HttpTransfer post;
    post.body = std::move(form);
    EXPECT_EQ(send("POST", std::move(post)).body, "thanks");
    EXPECT_TRUE(server.requests.last().contains("multipart/form-data; boundary="));
    EXPECT_TRUE(server.requests.last().contains(bytes));
    EXPECT_EQ(progress, 1.0);
}

TEST_F(Transfer, writesOnlyAGoodReplyWithinItsLimitToTheFile) {
    // Status sent, limit and status seen. A reply of exactly the limit is fine and one byte more
    // counts as failed. The 404 keeps its status even with a limit of 0, but its body must not
    // reach the file.
    const std::tuple<int, qint64, int> cases[] = {
        {200, bytes.size(), 200}, {404, 0, 404}, {200, bytes.size() - 1, 0}};
    for (const auto& [sent, limit, seen] : cases) {
        server.reply(sent, bytes);
        const std::shared_ptr<QBuffer> file = fileOf({});
        HttpTransfer get;
        get.replyFile = file;
        get.mostBytes = limit;
        EXPECT_EQ(send("GET", std::move(get)).status, seen);
        EXPECT_EQ(file->data() == bytes, seen == 200);
    }
}

/// Takes nothing until it is told to.
struct StuckDisk : QIODevice {
    StuckDisk() { open(WriteOnly); }
    qint64 readData(char*, qint64) override { return -1; }
    qint64 writeData(const char*, qint64 size) override {
        // Each write waits up to 5 seconds for one permit, and fails without it.
        return isFree.tryAcquire(1, 5000) ? size : -1;
    }
    QSemaphore isFree;
};

TEST_F(Transfer, anEndlessReplyWaitsForTheDiskAndHoldsUpNothing) {
    qint64 sent = 0;
    QTcpServer endless;
    endless.listen(QHostAddress::LocalHost);
    QObject::connect(&endless, &QTcpServer::newConnection, &endless, [&] {
        QTcpSocket* const peer = endless.nextPendingConnection();
        // Without a Content-Length the reply lasts until the connection closes, so the client
        // can't know its size.
        peer->write("HTTP/1.1 200 OK\r\n\r\n");
        QObject::connect(peer, &QTcpSocket::bytesWritten, peer, [&sent, peer](qint64 bytes) {
            sent += bytes;
            // Refills as soon as the last piece is out, so the client alone limits how much is
            // sent.
            if (peer->bytesToWrite() == 0) peer->write(QByteArray(1 << 20, 'x'));
        });
    });
    const auto disk = std::make_shared<StuckDisk>();
    auto context = std::make_unique<QObject>();
    HttpTransfer get;
    get.request.setUrl("http://127.0.0.1:" + QString::number(endless.serverPort()));
    get.replyFile = disk;
    // 1 TiB, so that the size limit plays no part here.
    get.mostBytes = qint64(1) << 40;
    bool isOver = false;
    http.send(std::move(get), context.get(), [&](const HttpReply&) { isOver = true; });
    QElapsedTimer time;
    time.start();
    QTest::qWait(500);
    // A write on this thread would have blocked it for 5 seconds, so staying below 3 shows that
    // the disk is waited for elsewhere.
    EXPECT_LT(time.elapsed(), 3000);
    EXPECT_GT(sent, 0);
    EXPECT_LT(sent, 64 << 20) << "what the system holds of a connection, and little more";
    // Deleting the context cancels the transfer. The permits come after it, to free the write that
    // is still blocked, and the callback must stay silent even then.
    context.reset();
    disk->isFree.release(1000);
    QTest::qWait(20);
    EXPECT_FALSE(isOver);
}

TEST_F(Transfer, countsAWriteThatARedirectTurnedIntoAReadAsFailed) {
    // After a 302 the PUT goes on as a GET. The 200 for the log-in page would look as if the file
    // had been stored.
    server.reply(302, "", "Location: /log-in\r\n");
    server.reply(200, "<html>Please log in</html>");
    EXPECT_EQ(send("PUT", {}).status, 0);
}

}  // namespace
