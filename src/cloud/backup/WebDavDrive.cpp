/*
 * Turns each drive operation into an HTTP request below the account's address, and the status of
 * the answer into a DriveReply with a text for the player. Linking asks for the address with
 * PROPFIND and makes the folders with MKCOL. An upload goes through the same steps first, then
 * sends the archive under a partial name and moves it over the backup. The steps follow each other
 * through callbacks that hold a copy of the drive, so the object they began on may be gone by
 * then; the HttpClient is only referenced and has to stay.
 */
#include "cloud/backup/WebDavDrive.h"

#include <QFile>
#include <QLocale>
#include <QTimer>
#include <QXmlStreamReader>

#include "cloud/backup/backupArchive.h"

namespace {

const QString kFolder = "Voxari/";
const QString kBackup = kFolder + kBackupFile;
const QString kPartial = kBackup + ".part";

constexpr int kMultiStatus = 207;
/// What doesn't shrink, and the headers of all entries.
constexpr qint64 kMostArchiveBytes = kMostBackupBytes + (32 << 20);

constexpr std::pair<int, const char*> kReasons[] = {
    {0, "There is no connection to the drive."},
    {403, "The drive doesn't allow this."},
    {413, "The drive takes no file of this size."},
    {423, "The backup on the drive is in use. Try again later."},
    {507, "The drive is full."},
};

DriveReply failureOf(const HttpReply& reply) {
    if (reply.status == 401)
        return {DriveReply::Refused, "The user name or the password is wrong."};
    // Has to come before the table: an untrusted reply has status 0 as well, and would read as a
    // missing connection.
    if (reply.isUntrusted) return {DriveReply::Failed, noSecureConnectionTo("the drive", reply)};
    for (const auto& [status, reason] : kReasons) {
        if (reply.status == status) return {DriveReply::Failed, reason};
    }
    return {DriveReply::Failed,
            QString("The drive gave an unexpected answer (status %1).").arg(reply.status)};
}

/// What a player can do on his own machine, where the password is safe without HTTPS.
QString plainHint(QUrl address) {
    // The port is fixed while the scheme is still the old one. An https address without a port
    // thus becomes http with port 443, where the server was asked, and not port 80.
    address.setPort(portOf(address));
    address.setScheme("http");
    if (!serviceAddress(address.toEncoded())) return {};
    return "\n\nIf it speaks HTTP only, enter " + address.toString();
}

DriveReply noBackupOr(const HttpReply& reply) {
    if (reply.status != 404) return failureOf(reply);
    return {DriveReply::NoBackup, "There is no backup at this address."};
}

/// Not 207, with which WebDAV reports a failure in part.
bool isWritten(const HttpReply& reply) {
    return reply.status == 200 || reply.status == 201 || reply.status == 204;
}

/// From a text such as "Sat, 26 Dec 2026 16:10:47 GMT" in the answer to PROPFIND.
QDateTime lastModified(const QByteArray& properties) {
    QXmlStreamReader xml(properties);
    while (!xml.atEnd()) {
        // The name is compared without its namespace prefix, which each server chooses for itself.
        // The first match is enough, since the request has depth 0 and so asks about one file.
        // Without a match, or with a date that can't be read, the result is invalid.
        if (xml.readNext() != xml.StartElement || xml.name() != u"getlastmodified") continue;
        return QDateTime::fromString(xml.readElementText().trimmed().replace("GMT", "+0000"),
                                     Qt::RFC2822Date);
    }
    return {};
}

DriveReply noFolder() { return {DriveReply::Failed, "There is no WebDAV folder at this address."}; }

DriveReply localFailure(const QFile& file) {
    return {DriveReply::Failed, "The archive can't be kept here: " + file.errorString()};
}

}  // namespace

QUrl WebDavDrive::urlOf(const QString& path) const {
    // Relies on an address without a slash at its end, as serviceAddress leaves it: "/dav" and
    // "Voxari/" give "/dav/Voxari/". An empty path gives the address itself as a folder, "/dav/".
    return QUrl::fromEncoded(m_account.address.toEncoded() + '/' + path.toUtf8());
}

HttpTransfer WebDavDrive::request(const QByteArray& verb, const QString& path) const {
    HttpTransfer transfer;
    transfer.verb = verb;
    transfer.request.setUrl(urlOf(path));
    transfer.request.setRawHeader("Authorization",
                                  basicAuthorization(m_account.user, m_account.password));
    if (verb == "PROPFIND") transfer.request.setRawHeader("Depth", "0");
    return transfer;
}

void WebDavDrive::connect(QObject* context, Done done) const {
    m_http.send(request("PROPFIND", ""), context, [=, *this](const HttpReply& reply) {
        // 207 is the one answer that proves both that WebDAV is spoken here and that the account
        // is accepted.
        if (reply.status == kMultiStatus) return makeFolder(context, done);
        if (reply.status == 404) return makeOwnFolder(context, done);
        for (const int ofAWebSite : {200, 405, 501}) {
            if (reply.status == ofAWebSite) return done(noFolder());
        }
        DriveReply failure = failureOf(reply);
        if (reply.isUntrusted) failure.reason += plainHint(m_account.address);
        done(failure);
    });
}

void WebDavDrive::makeOwnFolder(QObject* context, Done done) const {
    // MKCOL makes only the last folder of a path. If the one above it is missing too, the server
    // refuses, and the player hears that there is no folder.
    m_http.send(request("MKCOL", ""), context, [=, *this](const HttpReply& reply) {
        isWritten(reply) ? makeFolder(context, done) : done(noFolder());
    });
}

void WebDavDrive::makeFolder(QObject* context, Done done) const {
    m_http.send(request("MKCOL", kFolder), context, [done](const HttpReply& reply) {
        // MKCOL answers 405 where something exists already, which is the usual case from the
        // second call on.
        const bool isThere = isWritten(reply) || reply.status == 405;
        done(isThere ? DriveReply() : failureOf(reply));
    });
}

void WebDavDrive::lookForBackup(QObject* context, Done done) const {
    m_http.send(request("PROPFIND", kBackup), context, [done](const HttpReply& reply) {
        if (reply.status != kMultiStatus) return done(noBackupOr(reply));
        done({.date = lastModified(reply.body)});
    });
}

void WebDavDrive::upload(const std::filesystem::path& file, QObject* context, Progress progress,
                         Done done) const {
    // The folder may have been deleted since the drive was linked.
    connect(context, [=, *this](const DriveReply& folder) {
        if (folder.kind != DriveReply::Done) return done(folder);
        auto body = std::make_unique<QFile>(file);
        if (!body->open(QIODevice::ReadOnly)) return done(localFailure(*body));
        HttpTransfer put = request("PUT", kPartial);
        put.request.setHeader(QNetworkRequest::ContentTypeHeader, "application/zip");
        put.body = std::move(body);
        put.progress = progress;
        m_http.send(std::move(put), context, [=, *this](const HttpReply& reply) {
            if (isWritten(reply)) return replaceBackup(context, done);
            // Sent before the caller hears of the failure, and not waited for.
            removePartialUpload();
            done(failureOf(reply));
        });
    });
}

void WebDavDrive::replaceBackup(QObject* context, Done done) const {
    HttpTransfer move = request("MOVE", kPartial);
    // WebDAV wants the whole encoded address here, not just a path. The answer is 201 if there was
    // no backup yet and 204 if one was replaced.
    move.request.setRawHeader("Destination", urlOf(kBackup).toEncoded());
    move.request.setRawHeader("Overwrite", "T");
    m_http.send(std::move(move), context, [done](const HttpReply& reply) {
        done(isWritten(reply) ? DriveReply() : failureOf(reply));
    });
}

void WebDavDrive::removePartialUpload() const {
    // The client itself is the context, so the request goes on when the object that wanted the
    // upload is gone.
    m_http.send(request("DELETE", kPartial), &m_http, [](const HttpReply&) {});
}

void WebDavDrive::download(const std::filesystem::path& file, QObject* context, Progress progress,
                           Done done) const {
    const auto copy = std::make_shared<QFile>(file);
    if (!copy->open(QIODevice::WriteOnly | QIODevice::Unbuffered)) {
        // Even this failure is told later, from the event loop, so that no caller is called back
        // while still inside `download`.
        return QTimer::singleShot(0, context, [copy, done] { done(localFailure(*copy)); });
    }
    HttpTransfer get = request("GET", kBackup);
    get.replyFile = copy;
    // Takes the place of the client's general limit: 512 MB of content and 32 MB on top.
    get.mostBytes = kMostArchiveBytes;
    get.progress = std::move(progress);
    m_http.send(std::move(get), context, [copy, done](const HttpReply& reply) {
        // The file's own error goes first, so that a full disk here isn't blamed on the drive.
        if (copy->error() != QFile::NoError) return done(localFailure(*copy));
        if (reply.isTooLarge) return done({DriveReply::Failed, "The backup is too large."});
        done(reply.status == 200 ? DriveReply() : noBackupOr(reply));
    });
}
