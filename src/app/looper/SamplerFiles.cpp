/*
 * Brings loops in from saved files, songs and the clipboard, and sends them out as files, clips,
 * mails and uploads. Questions to the player come first and wait in `m_yes` for confirm(). The
 * work itself then goes through run(), which takes one job at a time and only while the looper is
 * idle. What replaces the loop ends in takeArrived(), which tells the transport and sets the
 * title; failures end in fail().
 */
#include "app/looper/SamplerFiles.h"

#include "app/OutputVolume.h"
#include "app/clips/AudioClipExchange.h"
#include "app/desktop/mail.h"
#include "app/files/exports.h"
#include "app/looper/savedLoops.h"
#include "app/services/OutsideServices.h"
#include "core/AppPreference.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "dsp/math/gain.h"
#include "media/library/songImport.h"
#include "practice/looper/SamplerTransport.h"
#include "practice/looper/takeFiles.h"

namespace fs = std::filesystem;

namespace {

constexpr char kUntitled[] = "Untitled";

/// The buttons of the panes, and what the usage reports call them.
struct Row {
    const char* key;  // after "Plugin.Sampler."
    const char* usage;
};
constexpr Row kRows[] = {
    {"Import.File", "SavedSongs"},       {"Import.iPodLibrary", "iPodLibrary"},
    {"Import.AudioPaste", "AudioPaste"}, {"Export.Save", nullptr},
    {"Export.AudioCopy", "AudioCopy"},   {"Export.SoundCloud", "SoundCloud"},
    {"Export.Email", "Email"},           {"Export.iTunes", "iTunes"},
};

// "Import.File" is logged as "Sampler_ClickLoad" with the source "SavedSongs". Rows with a null
// name, such as "Export.Save", log nothing.
void logRow(AnalyticsService& usage, const QString& key) {
    const bool isImport = key.startsWith("Import.");
    for (const Row& row : kRows) {
        if (key != row.key || !row.usage) continue;
        usage.logEvent(isImport ? "Sampler_ClickLoad" : "Sampler_ClickSave",
                       jsonObject({{isImport ? "Source" : "Target", row.usage}}), "Sampler");
    }
}

}  // namespace

SamplerFiles::SamplerFiles(SamplerTransport& looper, const AppParts& app, QObject* parent)
    : QObject(parent), m_looper(looper), m_app(app), m_browser(samplerDocPath(), ".sam", this) {
    m_job.progressed = [this](float fraction) { emit progressed(fraction); };
    m_takeChanged = m_looper.takeChanged.add([this](bool isAnother) { followTake(isAnother); });
    // Names the loop that is already there, for which no callback comes.
    followTake(true);
    addRows();
    setUpBrowser();
}

void SamplerFiles::addRows() {
    for (const Row& row : kRows) {
        // A tap only emits rowTapped(); the export or import begins when act() is called with the
        // same key.
        m_app.settings[std::string("Plugin.Sampler.") + row.key].tapped = [this, &row] {
            emit rowTapped(row.key);
        };
    }
    // Looked up whenever the row asks, so `upload` may be set after construction.
    m_app.settings["Plugin.Sampler.Export.SoundCloud"].isShown = [this] { return bool(upload); };
    for (const char* row : {"SoundCloud", "Email", "iTunes"}) {
        m_app.settings[std::string("Plugin.Sampler.Export.") + row].detail = [this] {
            return exportLevelText(m_app.volume);
        };
    }
}

void SamplerFiles::setUpBrowser() {
    m_savedLoops = listSavedLoops(m_browser);
    m_browser.markedName = [this] { return m_title; };
    // One id stands for the clipboard and all others are names of saved loops. The clip's index is
    // read when the work runs, not when the row is tapped.
    m_browser.selectName = [this](const std::string& name) {
        if (name != kClipboardRow) return load(name);
        paste(
            [] { return AudioClipExchange::audioAtIndex(AudioClipExchange::currentPasteIndex()); });
    };
}

void SamplerFiles::offerTitle() {
    AppPreference::setStringValue(m_title, kLoopName);
    AppPreference::announce(kLoopName);
}

// offerTitle() puts the title into this setting, and what it holds when the export begins is what
// counts. The title itself is only the fallback.
std::string SamplerFiles::exportName() const {
    return AppPreference::stringValueOf(kLoopName, m_title);
}

void SamplerFiles::act(const QString& row) {
    if (row.startsWith("Export.")) {
        // Without a stopped loop there is nothing to export, and the request is dropped without a
        // message.
        if (m_looper.status() != SamplerStatus::Stopped) return;
        // The name that the player gives an export is also that of a loop which has none yet.
        if (row != "Export.Save" && m_title == kUntitled && safeName(exportName())) {
            // Save is left out above because it sets the title itself, once the file is written.
            m_title = exportName();
            emit changed();
        }
    }
    logRow(m_app.usage, row);
    // The clipboard is read at once, so a failure is told before any question about the unsaved
    // loop.
    if (row == "Import.AudioPaste") {
        const auto wav = AudioClipExchange::generalPasteboardAudio();
        wav ? paste([wav] { return wav; }) : fail(wav.error());
    }
    if (row == "Export.Save") save();
    if (row == "Export.AudioCopy") copy();
    if (row == "Export.iTunes") exportFile();
    if (row == "Export.Email") mail();
    if (row == "Export.SoundCloud" && upload) {
        const fs::path file = tmpPath() / "SoundCloudTmpFile.m4a";
        exportTo(file, [this, file] { upload(file, exportName()); });
    }
}

// `work` should own copies of what it needs, since it runs after the caller has returned. `done`
// follows only on success. `m_work` is cleared and announced before either outcome, so listeners
// see the end of the work before its result.
void SamplerFiles::run(const char* name, Work work, std::function<void()> done) {
    if (isBusy() || !m_looper.isIdle()) return fail("Stop the looper first.");
    m_work = name;
    emit changed();
    m_job.start(std::move(work), [this, done](const Result<void>& result) {
        m_work.clear();
        emit changed();
        result ? done() : fail(result.error());
    });
}

void SamplerFiles::fail(const std::string& reason) { emit failed(QString::fromStdString(reason)); }

void SamplerFiles::askIfThere(const Result<fs::path>& file, std::function<void()> write) {
    if (!file) return fail(file.error());
    std::error_code error;
    // If the look-up itself fails, exists() gives false and write() goes ahead; the writing then
    // tells the reason.
    if (!exists(*file, error)) return write();
    ask("Replace \"" + file->stem().string() + "\"?", "The sound in it will be lost.", "Replace",
        std::move(write));
}

void SamplerFiles::askIfUnsaved(const QString& action, std::function<void()> replace) {
    // With the looper running there is no question either: the loop isn't replaced then, because
    // run() refuses and says why.
    if (!m_looper.isIdle() || isTakeSaved()) return replace();
    ask("Leave \"" + m_title + "\" without saving?", "The loop that isn't saved will be lost.",
        action, std::move(replace));
}

void SamplerFiles::ask(const std::string& title, const QString& text, const QString& action,
                       std::function<void()> yes) {
    // Only one question can wait. A new one takes the place of one that was never confirmed.
    m_yes = std::move(yes);
    emit asked(QString::fromStdString(title), text, action);
}

void SamplerFiles::confirm() {
    // Emptied before the call, because the answer may ask the next question: an import can go from
    // "Leave" straight to "Replace". Clearing afterwards would wipe out that second one.
    if (m_yes) std::exchange(m_yes, {})();
}

/// It has the name of the saved loop that is the same.
void SamplerFiles::followTake(bool isAnother) {
    // If the same loop has merely changed, its title stays, unless a saved loop matches it.
    if (isAnother) m_title = kUntitled;
    if (const std::string name = nameOfTake(); !name.empty()) m_title = name;
    emit changed();
}

void SamplerFiles::takeArrived(const std::string& title) {
    // The title is set after this call, so that it stands even if followTake() is run by it and
    // puts "Untitled".
    m_looper.takeReplaced();
    m_title = title;
    emit changed();
    emit noted("Done", "");
}

void SamplerFiles::load(const std::string& name) {
    const Work work = [file = m_browser.pathForName(name)](const auto&) { return loadTake(file); };
    askIfUnsaved("Open", [=, this] { run("Loading", work, [this, name] { takeArrived(name); }); });
}

void SamplerFiles::importSong(const QVariant& picked) {
    const auto song = picked.value<MusicItem>();
    if (const auto allowed = checkImport(song); !allowed) return fail(allowed.error());
    const std::string name = fileNameOfTitle(song.title);
    // Two losses are possible, so there may be two questions: the unsaved loop first, then a saved
    // one of the same name, which the import would overwrite.
    askIfUnsaved("Import", [=, this] {
        askIfThere(fullPathOfDoc(name), [=, this] { importAs(name, song.file); });
    });
}

void SamplerFiles::importAs(const std::string& name, const fs::path& song) {
    // Rate and tempo are read here and captured by value, so the job doesn't touch the looper or
    // the metronome.
    const Work work = [=, rateHz = m_looper.model.rateHz(),
                       tempo = m_looper.metronome.getTempo()](const auto& job) {
        return importTake(song, name, rateHz, tempo, job.report);
    };
    run("Importing", work, [this, name] { takeArrived(name); });
}

void SamplerFiles::paste(std::function<Result<std::string>()> source) {
    // Shared by the two functions: the job fills it in, and the end of the job reads it for the
    // title.
    const auto name = std::make_shared<std::string>();
    const Work work = [source, name, rateHz = m_looper.model.rateHz(),
                       tempo = m_looper.metronome.getTempo()](const auto& job) -> Result<void> {
        const auto wav = source();
        if (!wav) return Failure{wav.error()};
        const auto clip = AudioClipExchange::paste(*wav);
        if (!clip) return Failure{clip.error()};
        *name = clip->name;
        // A clip's own tempo wins. One that gives 0 gets the metronome's tempo from the time of
        // the paste request.
        return pasteTake(clip->file, rateHz, clip->tempo > 0.0f ? clip->tempo : tempo, clip->gain,
                         job.report);
    };
    askIfUnsaved("Paste", [=, this] {
        run("Pasting", work, [this, name] { takeArrived(fileNameOfTitle(*name)); });
    });
}

void SamplerFiles::save() {
    // Fixed before the question, so a later change of the setting can't separate the file from the
    // title. The title follows only after a successful save.
    const std::string name = exportName();
    const auto done = [this, name] {
        m_title = name;
        emit changed();
        emit noted("Done", "");
    };
    askIfThere(fullPathOfDoc(name), [=, this] {
        run(
            "Saving", [name](const auto&) { return saveTake(name); }, done);
    });
}

void SamplerFiles::copy() {
    const auto wav = std::make_shared<std::string>();
    const Work work = [wav, name = exportName(),
                       db = m_app.volume.volumeInDb()](const auto&) -> Result<void> {
        const auto take = Take::of(takePath());
        const auto reader = SamplerFileReader::open(takePath());
        // If both fail, the reason given is that of the take.
        if (!take || !reader) return Failure{take ? reader.error() : take.error()};
        (*reader)->closeLoop();
        // The tempo is capped at 400: a take at 480 is offered as 400, one at 120 unchanged.
        auto copied =
            AudioClipExchange::copyClipToPasteboard(**reader, name, std::min(take->tempo, 400.0f),
                                                    AudioClipExchange::levelThatFits(**reader, db));
        if (!copied) return Failure{copied.error()};
        *wav = std::move(*copied);
        return {};
    };
    // The general clipboard gets the clip only here, once the job has succeeded, so a failed copy
    // leaves it as it was.
    run("Processing", work, [this, wav] {
        const auto offered = AudioClipExchange::copyClipToGeneralPasteboard(*wav);
        offered ? emit noted("Done", "") : fail(offered.error());
    });
}

void SamplerFiles::exportTo(const fs::path& file, std::function<void()> done) {
    // Read once at the start, so turning the volume during the export changes nothing. A volume of
    // -6 dB gives a gain of about 0.5.
    const float gain = dbToGain(m_app.volume.volumeInDb());
    run(
        "Exporting", [file, gain](const auto& job) { return exportTake(file, gain, job.report); },
        std::move(done));
}

void SamplerFiles::exportFile() {
    const std::string name = exportName();
    // Checked before the path is made, because exportFileOf() replaces single characters but
    // refuses no name.
    if (!safeName(name))
        return fail(std::string("That can't be the name of a file. ") + kNameAdvice);
    const fs::path file = exportFileOf(name);
    askIfThere(file, [=, this] {
        exportTo(file, [this, file] {
            emit noted("Success", QString::fromStdString(shownExportPath(file)));
        });
    });
}

void SamplerFiles::mail() {
    // The path is chosen once and the letter copied into the callback, so the file that is
    // exported is the one attached. The mail opens only after a successful export.
    const Mail letter{"", exportName(), "", newAttachment("Song.m4a")};
    exportTo(letter.attachment, [this, letter] {
        composeMail(letter, this, [this](const Result<void>& opened) {
            if (!opened) fail(opened.error());
        });
    });
}
