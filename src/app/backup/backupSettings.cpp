#include "app/backup/backupSettings.h"

#include "app/backup/DropboxManager.h"

namespace {

std::string describe(const DriveLink& link) {
    if (!link.isLinked()) return "Any WebDAV server: at home, on a network disk or at a provider";
    QString text = link.user().isEmpty() ? link.address() : link.user() + " at " + link.address();
    if (link.isForThisRunOnly()) {
        text += "\nThere is no keyring, so the password is asked for once after each start";
    }
    return text.toStdString();
}

}  // namespace

SettingsCode backupSettings(DropboxManager& backup) {
    const auto isLinked = [&backup] { return backup.driveLink().isLinked(); };
    SettingsCode code;
    code["Backup.Dropbox.Auth"] = {
        .title = [isLinked] { return isLinked() ? "Unlink the drive" : "Link a drive"; },
        .detail = [&backup] { return describe(backup.driveLink()); },
        .tapped = [&backup, isLinked] { isLinked() ? backup.unlink() : backup.askToLink(); }};
    code["Backup.BackupToDropbox"] = {.isShown = isLinked,
                                      .tapped = [&backup] { backup.backupPresetFileToDropbox(); }};
    code["Backup.RestoreFromDropbox"] = {.isShown = isLinked,
                                         .tapped = [&backup] { backup.restoreFromDropbox(); }};
    code[kReplacedBanks] = {.isShown = DropboxManager::hasReplacedBanks,
                            .tapped = [&backup] { backup.bringBackBanks(); }};
    return code;
}
