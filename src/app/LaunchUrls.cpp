#include "app/LaunchUrls.h"

#include "core/AppPreference.h"
#include "core/debugOutput.h"
#include "core/files/folders.h"
#include "media/library/songImport.h"

namespace {

void refuse(const std::string& reason) {
    debugOutput(__FILE__, __LINE__, "%s", reason.c_str());
    Json::Value info;
    info["text"] = reason;
    postNotification({kFileRefused, "", info});
}

}  // namespace

bool LaunchUrls::open(const QUrl& url) {
    if (importPack && importPack(url)) return true;
    if (signIn && signIn(url)) return true;
    if (url.isLocalFile()) return openSong(url.toLocalFile().toStdString());
    return url.scheme().startsWith("dedevezi");
}

bool LaunchUrls::openSong(const std::filesystem::path& file) {
    MusicItem item;
    item.file = file;
    if (const auto allowed = checkImport(item); !allowed) {
        refuse('"' + file.filename().string() + "\" can't be opened: " + allowed.error());
        return false;
    }
    const std::filesystem::path song = tmpPath() / file.filename();
    m_copy.start([file, song](const auto&) { return copySong(file, song); },
                 [this, song](const Result<void>& copied) {
                     if (!copied) return refuse(copied.error());
                     AppPreference::setStringValue(song, kInitSong);
                     m_content.switchToId(kSongScreen);
                     postNotification({kLoadSong, "", {}});
                 });
    return true;
}
