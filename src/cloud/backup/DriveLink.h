#pragma once

#include <optional>

#include "cloud/account/Keyring.h"
#include "cloud/backup/WebDavDrive.h"

/// Which drive the player has linked. Address and user name are settings; the password lies in the
/// keyring, and without one in memory until the program ends. Main thread.
class DriveLink : public QObject {
public:
    /// The keyring outlives this. It is opened only when a password is needed or given.
    explicit DriveLink(Keyring& keyring) : m_keyring(keyring) {}

    bool isLinked() const { return !address().isEmpty(); }
    QString address() const;
    QString user() const;
    /// The keyring didn't take the password.
    bool isForThisRunOnly() const { return m_isForThisRunOnly; }

    /// Links only once the server has accepted the account. Calls back as WebDavDrive does.
    void link(const QString& typedAddress, const QString& user, const QString& password,
              QObject* context, WebDavDrive::Done done);
    void unlink();
    /// Calls back with the drive, or with none if the player has to give the password.
    void open(QObject* context, std::function<void(std::optional<WebDavDrive>)> done);

private:
    void keep(const DriveAccount& account);

    Keyring& m_keyring;
    HttpClient m_http;
    std::optional<DriveAccount> m_account;  // once the password is known
    bool m_isForThisRunOnly = false;
};
