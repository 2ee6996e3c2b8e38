#include "app/looper/savedLoops.h"

#include <algorithm>
#include <cmath>

#include "app/clips/AudioClipExchange.h"
#include "app/files/FileManagerController.h"
#include "core/text/numbers.h"
#include "media/SamplerFileReader.h"
#include "media/library/MusicItem.h"
#include "media/timeText.h"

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
    ListItem clip{kClipboardRow, text("copyname") + " from " + text("sender") + "  " + tempo,
                  QString::fromStdString(qk_stringWithSeconds(whole("duration")))};
    return {{clip}, "Clipboard"};
}

}  // namespace

void listSavedLoops(FileManagerController& browser) {
    browser.headerTitle = "Saved Songs";
    browser.isBrowser = true;
    browser.firstSection = clipboardSection;
    browser.firstSectionRefusal = "Not support remove AudioCopy items";
    browser.subtitleForName = [&browser](const std::string& name) {
        const auto take = SamplerFileReader::open(browser.pathForName(name));
        return qk_stringWithSeconds(take ? (*take)->getLength() / (*take)->getSampleRate() : 0);
    };
    browser.deleteName = [&browser](const std::string& name) -> Result<void> {
        std::error_code error;
        std::filesystem::remove(browser.pathForName(name), error);
        if (error) return Failure{error.message()};
        return {};
    };
}
