#pragma once

#include <QFile>
#include <QStandardPaths>
#include <filesystem>

/// Where the player's desktop keeps music.
inline std::filesystem::path musicFolder() {
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::MusicLocation);
    return QFile::encodeName(folder).toStdString();
}
