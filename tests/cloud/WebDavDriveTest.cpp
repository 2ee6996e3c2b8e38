/*
 * Links a WebDAV drive, then stores, finds and fetches a backup on it, against rclone and Apache
 * as well as scripted replies. DriveTest turns callbacks into return values: await() runs an event
 * loop until the answer comes, and withDrive() first opens the linked drive, so linkTo() has to
 * succeed before look(), upload() or download(). CuttingProxy stands between client and server to
 * break a transfer halfway.
 */
#include "cloud/backup/DriveLink.h"
#include "cloudSupport.h"
#include "core/files/folders.h"
#include "support/WebDavServer.h"
#include "support/folderContent.h"

namespace fs = std::filesystem;

namespace {

/// Passes everything on, but cuts a connection once the client has sent 1 MB through it.
struct CuttingProxy : QTcpServer {
    explicit CuttingProxy(quint16 port) {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this, port] {
            QTcpSocket* const client = nextPendingConnection();
            auto* const server = new QTcpSocket(client);
            server->connectToHost(QHostAddress::LocalHost, port);
            connect(server, &QTcpSocket::readyRead, this,
                    [=] { client->write(server->readAll()); });
            // The count belongs to one connection, so a repeated try gets 1 MB of its own. Reading
            // at most left bytes lets no more than 1048576 through.
            connect(client, &QTcpSocket::readyRead, this, [=, left = qint64(1 << 20)]() mutable {
                left -= server->write(client->read(left));
                if (left > 0) return;
                // disconnectFromHost() still sends what is buffered, so the server gets its part
                // of the file, whereas abort() drops the client at once.
                server->disconnectFromHost();
                client->abort();
            });
        });
    }
};

struct DriveTest : testing::Test {
    // Runs before the members are destroyed, so keyring and secrets are still there, but after the
    // server of a RealDrive has gone.
    ~DriveTest() override { link.unlink(); }

    template <class Operation>
    DriveReply await(Operation operation) {
        DriveReply reply{DriveReply::Failed, "No answer came."};
        QEventLoop loop;  // polling would hold up each piece of a transfer
        QTimer::singleShot(60'000, &loop, &QEventLoop::quit);
        operation(&loop, [&](const DriveReply& got) {
            reply = got;
            loop.quit();
        });
        // The answer has to come while this loop runs. A quit() before exec() has no effect, so an
        // earlier answer would be returned only after the 60 seconds.
        loop.exec();
        return reply;
    }
    DriveReply linkTo(const QString& address, const QString& password = WebDavServer::kPassword) {
        return await([&](auto* context, auto done) {
            link.link(address, WebDavServer::kUser, password, context, done);
        });
    }
    template <class Action>
    DriveReply withDrive(Action action) {
        return await([&](auto* context, auto done) {
            // Copies action, context and done, since open() may answer after the outer lambda has
            // returned.
            link.open(context, [=](const auto& drive) { action(drive.value(), context, done); });
        });
    }
    DriveReply look() {
        return withDrive(
            [](auto& drive, auto* context, auto done) { drive.lookForBackup(context, done); });
    }
    DriveReply upload(const std::string& bytes) {
        std::ofstream(file) << bytes;
        return withDrive(
            [&](auto& drive, auto* context, auto done) { drive.upload(file, context, {}, done); });
    }
    DriveReply download() {
        fs::remove(file);
        return withDrive([&](auto& drive, auto* context, auto done) {
            drive.download(file, context, {}, done);
        });
    }

    QMap<QString, QString> secrets;
    MemoryKeyring keyring{&secrets};
    DriveLink link{keyring};
    const fs::path file = tmpPath() / "archive";
};

struct RealDrive : DriveTest, testing::WithParamInterface<WebDavServer::Kind> {
    WebDavServer server{GetParam()};
};

INSTANTIATE_TEST_SUITE_P(, RealDrive, testing::Values(WebDavServer::Rclone, WebDavServer::Apache),
                         [](const auto& one) { return one.index ? "apache" : "rclone"; });

TEST_P(RealDrive, isLinkedWrittenAndRead) {
    EXPECT_EQ(linkTo(server.address(), "wrong").kind, DriveReply::Refused);
    // Two levels are missing here, whereas the next test links to a single new folder with
    // success.
    EXPECT_EQ(linkTo(server.address() + "/ty/po").reason,
              "There is no WebDAV folder at this address.");
    const QString withoutScheme = server.address().mid(7);
    EXPECT_TRUE(linkTo(withoutScheme).reason.endsWith("enter " + server.address()));
    EXPECT_FALSE(link.isLinked());
    EXPECT_TRUE(secrets.isEmpty());
    // Linking again must work although the folder is in use by now, and the slash at the end isn't
    // part of the key below.
    for (int times = 0; times < 2; ++times) {
        ASSERT_EQ(linkTo(server.address() + "/").reason, "");
    }
    EXPECT_EQ(secrets.value(server.address() + "BackupDrivePassword"), WebDavServer::kPassword);
    EXPECT_EQ(look().kind, DriveReply::NoBackup);
    EXPECT_EQ(download().kind, DriveReply::NoBackup);

    // fs::remove() throws if a folder isn't empty, so linking must have left nothing in it, and
    // the upload has to make it anew.
    fs::remove(server.backup().parent_path());
    const std::string large(9 << 20, 'x');
    ASSERT_EQ(upload("first").reason, "");
    ASSERT_EQ(upload(large).reason, "");
    // Compares the whole tree, so a leftover part file would fail the test too.
    EXPECT_TRUE(contentOf(server.files()) ==
                FolderContent({{"Voxari/tmp_presetBackup.zip", large}}));
    const QDateTime date = look().date;
    EXPECT_TRUE(date.isValid() && std::abs(date.secsTo(QDateTime::currentDateTime())) < 600);
    ASSERT_EQ(download().reason, "");
    EXPECT_TRUE(bytesOf(file) == large);

    link.unlink();
    EXPECT_TRUE(secrets.isEmpty());
}

TEST_P(RealDrive, keepsABackupForEachWhoTypesAFolderOfHisOwn) {
    for (const char* member : {"ada", "ben"}) {
        ASSERT_EQ(linkTo(server.address() + '/' + member).reason, "");
        EXPECT_EQ(look().kind, DriveReply::NoBackup);
        // The folder vanishes after linking, so the upload has to make both it and Voxari.
        fs::remove_all(server.files() / member);
        ASSERT_EQ(upload(member).reason, "");
    }
    EXPECT_EQ(contentOf(server.files()),
              FolderContent({{"ada/Voxari/tmp_presetBackup.zip", "ada"},
                             {"ben/Voxari/tmp_presetBackup.zip", "ben"}}));
}

TEST_P(RealDrive, keepsTheOldBackupWhenAnUploadIsCut) {
    const CuttingProxy proxy(server.port);
    ASSERT_EQ(linkTo(WebDavServer::addressAt(proxy.serverPort())).reason, "");
    ASSERT_EQ(upload("old").reason, "");
    // Qt sends again after the cut, and may then find the file locked by its own first try.
    const QString reason = upload(std::string(4 << 20, 'x')).reason;
    EXPECT_TRUE(reason.contains("no connection") || reason.contains("in use"))
        << qPrintable(reason);
    EXPECT_EQ(bytesOf(server.backup()).substr(0, 9), "old");
}

TEST_F(DriveTest, takesNoWebPageForASuccessAndKnowsAFullDrive) {
    ScriptedServer server;
    server.reply(200, "<html>Welcome to our hotel</html>");
    EXPECT_EQ(linkTo(server.url()).kind, DriveReply::Failed);
    for (const int status : {404, 405}) server.reply(status, "");
    EXPECT_EQ(linkTo(server.url()).kind, DriveReply::Failed);
    EXPECT_EQ(linkTo("http://drive.example.org").kind, DriveReply::Failed);
    EXPECT_FALSE(link.isLinked());

    // Linking and two uploads use the replies up in this order. The first upload ends with 207, a
    // success status that can carry errors inside, and so counts as failed. 405 is WebDAV's answer
    // to making a folder that exists.
    for (const int status : {/* linked */ 207, 201, /* not moved */ 207, 405, 201, 207,
                             /* not taken */ 207, 405, 507}) {
        server.reply(status, "");
    }
    ASSERT_EQ(linkTo(server.url()).reason, "");
    EXPECT_TRUE(server.requests[1].contains("\r\ndepth: 0\r\n"));
    EXPECT_EQ(upload("x").kind, DriveReply::Failed);
    EXPECT_EQ(upload("x").reason, "The drive is full.");
    // The part file may be deleted after the failure has been reported, so the request is waited
    // for.
    EXPECT_TRUE(eventually([&] {
        return server.requests.last().startsWith("DELETE /Voxari/tmp_presetBackup.zip.part ");
    }));
}

}  // namespace
