#include "app/looper/savedLoops.h"

#include <algorithm>
#include <cmath>

#include "app/clips/AudioClipExchange.h"
#include "app/files/FileManagerController.h"
#include "core/events/notifications.h"
#include "core/text/numbers.h"
#include "media/library/MediaLibrary.h"
#include "media/library/MusicItem.h"
#include "media/timeText.h"
#include "practice/looper/takeFiles.h"

namespace {

ListSection clipboardSection() {
    const Json::Value info =
        AudioClipExchange::pasteInfoForIndex(AudioClipExchange::currentPasteIndex());
    if (info.isNull()) return {};
    const auto text = [&](const char* key) {
        return QString::fromStdString(info[key].isString() ? oneLine(info[key].asString(), 200)
                                                           : "");
    };
    const auto whole = [&](const char* key) {
        return info[key].isNumeric() ? std::max(0, toInt(std::floor(info[key].asDouble()))) : 0;
    };
    const QString tempo = whole("tempo") > 0 ? QString::asprintf("%3d bpm", whole("tempo"))
                                             : QString("without bpm information");
    const QString sender = text("sender") == "Harvo" ? "Voxari" : text("sender");
    ListItem clip{kClipboardRow, text("copyname") + " from " + sender + "  " + tempo,
                  QString::fromStdString(qk_stringWithSeconds(whole("duration")))};
    return {{clip}, "Clipboard"};
}

/// Without what lies in folders below.
std::vector<std::string> namesOfLoops() {
    std::vector<std::string> names;
    for (const SongInfo& loop : MediaLibrary::songListOfExtensions({"sam"}, samplerDocPath())) {
        if (!loop.localPath.has_parent_path()) names.push_back(loop.localPath.stem());
    }
    return names;
}

}  // namespace

Registration listSavedLoops(FileManagerController& browser) {
    browser.headerTitle = "Saved Songs";
    browser.firstSection = clipboardSection;
    browser.firstSectionRefusal = "This sound is on the clipboard, so it can't be deleted here.";
    browser.check = MediaLibrary::checkChangeImmedately;
    browser.names = namesOfLoops;
    browser.subtitleForName = [](const std::string& name) {
        const std::filesystem::path folder = samplerDocPath();
        const auto& loops = MediaLibrary::songListOfPath(folder);
        const auto loop =
            std::ranges::find(loops, std::filesystem::path(name + ".sam"), &SongInfo::localPath);
        return qk_stringWithSeconds(loop == loops.end() ? 0 : toInt(loop->timeDuration));
    };
    browser.deleteName = [&browser](const std::string& name) -> Result<void> {
        std::error_code error;
        std::filesystem::remove(browser.pathForName(name), error);
        if (error) return Failure{error.message()};
        MediaLibrary::checkChangeImmedately();
        return {};
    };
    return observeNotification(kSongListChanged, [&browser](const auto&) { browser.refresh(); });
}
