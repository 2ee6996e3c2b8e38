/*
 * Sends every song through loadSongWithPath(), which gives the file to the model and notes what to
 * do once it opens; the model answers in OnSongOpened(), which plays, reports and tidies up. An
 * import first makes a copy and then takes the same way. Two settings hold paths: kInitSong the
 * file asked for last, kOpenedSong the one that opened last. Comparing the latter with the model's
 * path tells which copy can be deleted.
 */
#include "app/song/SongLoader.h"

#include <QVariant>
#include <utility>

#include "app/LaunchUrls.h"
#include "core/AppPreference.h"
#include "core/events/PlayerNews.h"
#include "core/files/folders.h"
#include "media/library/songImport.h"

namespace fs = std::filesystem;

namespace {

constexpr char kPlayAfterInit[] = "Plugin.Vrill.PlaySongAfterInit";
constexpr char kPlayWhenPicked[] = "Plugin.Vrill.PlaySongWhenSelectedInIpodImporter";
constexpr char kCloseWhenPicked[] = "Plugin.Vrill.ReturnPlayerWhenSelectSongInIpodImporter";
constexpr char kFromLastRun[] = "Your last song";
/// The file that opened last. It waits for its successor, also over a restart.
constexpr char kOpenedSong[] = "Plugin.Vrill.OpenedSong";

fs::path fileIn(const char* setting) { return AppPreference::stringValueOf(setting, ""); }

/// Whatever the settings say, nothing outside the temporary folder is ever deleted.
void removeCopy(const fs::path& file) {
    std::error_code error;
    // With an error code, equivalent() gives false for a path that doesn't exist, so an empty path
    // deletes nothing.
    if (fs::equivalent(file.parent_path(), tmpPath(), error) && !fs::is_directory(file, error)) {
        fs::remove(file, error);
    }
}

}  // namespace

SongLoader::SongLoader(CVrillModel& model, QObject* parent) : QObject(parent), m_model(model) {
    m_model.addObserver(this);
    m_handedOver = observeNotification(kLoadSong, [this](const Notification&) {
        loadSongWithPath(fileIn(kInitSong), "From a file", true);
    });
}

QString SongLoader::name() const {
    return m_model.hasSong() ? QString::fromStdString(m_model.songPath().stem()) : "";
}

void SongLoader::loadInitSong() {
    const bool plays = AppPreference::boolValueOf(kPlayAfterInit, false);
    // Cleared before the file is looked for, so the wish holds for one start, even if the file is
    // gone.
    if (plays) AppPreference::setBoolValue(false, kPlayAfterInit);
    std::error_code error;
    if (!fs::exists(fileIn(kInitSong), error)) return;
    loadSongWithPath(fileIn(kInitSong), kFromLastRun, plays);
}

bool SongLoader::takePicked(const QVariant& song) {
    importSong(song.value<MusicItem>());
    return settingOf<bool>(kCloseWhenPicked);
}

void SongLoader::importSong(const MusicItem& song) {
    if (const auto allowed = checkImport(song); !allowed) {
        emit failed(QString::fromStdString(song.title), QString::fromStdString(allowed.error()));
        return;
    }
    m_isImporting = true;
    emit changed();
    const fs::path copy = exportPathOf(song);
    m_copy.start([file = song.file, copy](const auto&) { return copySong(file, copy); },
                 [this, copy](const Result<void>& copied) {
                     if (!copied) return refuse(copied.error());
                     loadSongWithPath(copy, "From the music library",
                                      settingOf<bool>(kPlayWhenPicked));
                 });
}

void SongLoader::loadSongWithPath(const fs::path& file, const char* origin, bool plays) {
    const fs::path before = m_model.songPath();
    // Loading the same file again must not delete it.
    if (before != file && before != fileIn(kOpenedSong)) removeCopy(before);  // it never opened
    // These are set before loadSong(), so that OnSongOpened() finds them however soon it comes.
    m_origin = origin;
    m_isAsked = true;
    m_playsWhenOpened = plays;
    m_model.loadSong(file);
    AppPreference::setStringValue(file, kInitSong);
    emit changed();
}

/// The song that is loaded stays.
void SongLoader::refuse(const std::string& reason) {
    // Another import may be copying by now; then the flag stays.
    m_isImporting = m_copy.isRunning();
    emit changed();
    emit failed("Failed", QString::fromStdString(reason));
}

void SongLoader::OnSongOpened(const Result<void>& opened) {
    if (!opened) {
        // The empty path replaces the failed one in kInitSong too, so the next start doesn't try
        // it again.
        loadSongWithPath({}, "", false);
        return refuse(opened.error());
    }
    std::error_code error;
    const fs::path before = fileIn(kOpenedSong);
    // Compares files, not names, so that another path to the song now open doesn't get it deleted.
    if (!fs::equivalent(before, m_model.songPath(), error)) removeCopy(before);
    AppPreference::setStringValue(m_model.songPath(), kOpenedSong);
    // While a copy runs, the flag is left alone for it: a song handed over meanwhile doesn't count
    // as the import.
    const bool wasImport = !m_copy.isRunning() && std::exchange(m_isImporting, false);
    if (std::exchange(m_playsWhenOpened, false)) m_model.play();
    emit changed();
    if (std::exchange(m_isAsked, false)) {
        if (m_model.isCut() && m_origin != kFromLastRun) {
            tellPlayer("The end of \"" + name().toStdString() +
                       "\" is missing. It plays as far as it goes.");
        }
        emit loaded();
    }
    if (wasImport) emit imported();
}
