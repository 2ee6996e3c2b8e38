/*
 * Remembers the linked WebDAV drive: its address and user in the settings, its password in the
 * keyring under that address. link() stores an account only after a connection with it has
 * succeeded; open() later rebuilds it from both places and holds it in memory, so that further
 * calls need no keyring.
 */
#include "cloud/backup/DriveLink.h"

#include <QTimer>

#include "core/AppPreference.h"

namespace {

constexpr char kUrl[] = "Backup.Drive.Url";
constexpr char kUser[] = "Backup.Drive.User";

Keyring::Item passwordOf(const QString& address) { return {address, "BackupDrivePassword"}; }

/// Unlike a service's, a drive's address has folders, and their names may hold spaces.
Result<QUrl> driveAddress(const QString& typed) {
    // A folder typed as "My Files" is checked as "My%20Files".
    auto address = serviceAddress(typed.trimmed().replace(' ', "%20"));
    if (address || typed.trimmed().startsWith("http://")) return address;
    return Failure{"An address looks like this: https://drive.example.org/dav"};
}

}  // namespace

QString DriveLink::address() const {
    return QString::fromStdString(AppPreference::stringValueOf(kUrl, ""));
}

QString DriveLink::user() const {
    return QString::fromStdString(AppPreference::stringValueOf(kUser, ""));
}

void DriveLink::link(const QString& typedAddress, const QString& user, const QString& password,
                     QObject* context, WebDavDrive::Done done) {
    const auto address = driveAddress(typedAddress);
    if (!address) {
        const DriveReply refusal{DriveReply::Failed, QString::fromStdString(address.error())};
        return QTimer::singleShot(0, context, [refusal, done] { done(refusal); });
    }
    const DriveAccount account{*address, user.trimmed(), password};
    WebDavDrive(m_http, account).connect(context, [this, account, done](const DriveReply& reply) {
        if (reply.kind == DriveReply::Done) keep(account);
        done(reply);
    });
}

void DriveLink::keep(const DriveAccount& account) {
    const QString linked = account.address.toString();
    // Must come before the new address is stored: unlink() takes the address whose password it
    // removes from the settings.
    if (linked != address()) unlink();
    m_account = account;
    AppPreference::setStringValue(linked.toStdString(), kUrl);
    AppPreference::setStringValue(account.user.toStdString(), kUser);
    m_keyring.write(passwordOf(linked), account.password, this, [this](bool isKept) {
        m_isForThisRunOnly = !isKept;
        // Announced again, as the keyring answers after the first announcement and may have
        // changed m_isForThisRunOnly.
        AppPreference::announce(kUrl);
    });
    AppPreference::announce(kUrl);
}

void DriveLink::unlink() {
    if (!isLinked()) return;
    m_keyring.remove(passwordOf(address()), this, [](bool) {});
    m_account.reset();
    m_isForThisRunOnly = false;
    AppPreference::removeValueOf(kUrl);
    AppPreference::removeValueOf(kUser);
    AppPreference::announce(kUrl);
}

void DriveLink::open(QObject* context, std::function<void(std::optional<WebDavDrive>)> done) {
    if (m_account) return done(WebDavDrive(m_http, *m_account));
    // The settings are a file that anyone can edit: the rules for an address hold here too.
    const auto url = driveAddress(address());
    if (!url) return done({});
    m_keyring.read(passwordOf(address()), context, [this, url, done](const QString& password) {
        // A missing password and a locked keyring look alike here, so the link stays in the
        // settings and a later open() can try again.
        if (password.isEmpty()) return done({});
        m_account = {*url, user(), password};
        done(WebDavDrive(m_http, *m_account));
    });
}
