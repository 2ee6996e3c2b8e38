#pragma once

#include <QDateTime>
#include <filesystem>

#include "cloud/http/HttpClient.h"

struct DriveAccount {
    QUrl address;  // from serviceAddress
    QString user;
    QString password;
};

struct DriveReply {
    enum Kind { Done, Refused, NoBackup, Failed };  // Refused: the user name or the password

    Kind kind = Done;
    QString reason = {};  // for the player
    QDateTime date = {};  // of the backup, if it was asked for and the drive tells it
};

/// The backup on a WebDAV server, in the folder "Voxari" below the account's address. Operations
/// call back once, later; when `context` goes first they end, and nobody is called. Main thread:
/// the connection itself runs on a thread of Qt's.
class WebDavDrive {
public:
    using Done = std::function<void(const DriveReply&)>;
    using Progress = std::function<void(double fraction)>;

    /// The client outlives this.
    WebDavDrive(HttpClient& http, DriveAccount account)
        : m_http(http), m_account(std::move(account)) {}

    /// Finds out whether the server takes the account, and makes the folder. The address itself may
    /// end in one that isn't there yet, so that each who shares the drive can have his own.
    void connect(QObject* context, Done done) const;
    void lookForBackup(QObject* context, Done done) const;
    /// The backup that is there stays whole until the new one has arrived.
    void upload(const std::filesystem::path& file, QObject* context, Progress progress,
                Done done) const;
    void download(const std::filesystem::path& file, QObject* context, Progress progress,
                  Done done) const;
    /// Frees the space of an upload that broke off, if the server can be reached.
    void removePartialUpload() const;

private:
    QUrl urlOf(const QString& path) const;
    HttpTransfer request(const QByteArray& verb, const QString& path) const;
    void makeOwnFolder(QObject* context, Done done) const;
    void makeFolder(QObject* context, Done done) const;
    void replaceBackup(QObject* context, Done done) const;

    HttpClient& m_http;
    DriveAccount m_account;
};
