#include "app/LaunchUrls.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/debugOutput.h"
#include "core/files.h"
#include "core/folders.h"

bool LaunchUrls::open(const QUrl& url) {
    if (url.isLocalFile()) return openSong(url.toLocalFile().toStdString());
    return url.scheme().startsWith("dedevezi");
}

bool LaunchUrls::openSong(const std::filesystem::path& file) {
    const QString extension = QString::fromStdString(file.extension().string()).toLower();
    if (extension != ".mp3" && extension != ".m4a") return false;
    const std::filesystem::path song = tmpPath() / file.filename();
    if (const auto copied = copyFile(file, song); !copied) {
        debugOutput(__FILE__, __LINE__, "%s", copied.error().c_str());
        return false;
    }
    AppPreference::setStringValue(song, "Plugin.Vrill.InitSong");
    m_content.switchToId(kSongScreen);
    postNotification({kLoadSong, "", {}});
    return true;
}
