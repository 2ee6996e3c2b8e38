// How sound gets into the recorder and out of it.

#include "app/OutputVolume.h"
#include "app/PracticeTools.h"
#include "app/clips/AudioClipExchange.h"
#include "app/desktop/mail.h"
#include "app/files/exports.h"
#include "app/tracks/RecorderFiles.h"
#include "dsp/math/gain.h"
#include "media/library/songImport.h"
#include "practice/tracks/RecorderFileReader.h"
#include "practice/tracks/lostSound.h"

// An empty track has nothing to lose, so `replace` runs without a question.
void RecorderFiles::askIfSound(int track, const QString& action, Action replace) {
    if (!m_project.hasSound(track)) return replace();
    askForTrack(track, "The sound on this track will be lost.", action, std::move(replace));
}

void RecorderFiles::askForTrack(int track, const QString& loss, const QString& action,
                                Action replace) {
    // With "Clear" and a track called Bass, the title is: Clear "Bass"?
    ask(action + " \"" + QString::fromStdString(m_project.params().titles[track]) + "\"?", loss,
        action, std::move(replace));
}

void RecorderFiles::clearTrack(int track) {
    const Action clear = [=, this] { run("Clearing", clearTrackJob(m_project, track), [] {}); };
    // A track that tracksSavedWhole() lists, with 0 in lostTakes, gets a question of its own. It
    // may have no sound now, and askIfSound() would then clear it unasked.
    const RecorderParams& params = m_project.params();
    const bool givesUpLostTake =
        params.lostTakes[track] == 0 && std::ranges::count(tracksSavedWhole(params), track) > 0;
    if (!givesUpLostTake) return askIfSound(track, "Clear", clear);
    askForTrack(track, "Its missing sound can't be brought back then.", "Clear", clear);
}

void RecorderFiles::importSong(int track, const QVariant& picked) {
    const auto song = picked.value<MusicItem>();
    // Checked before the question, so nobody agrees to lose a track for a song that can't be
    // imported.
    if (const auto allowed = checkImport(song); !allowed) return fail(allowed.error());
    // The song is captured by value, because the job calls this after importSong() has returned.
    // The gain of 1 leaves its level alone.
    const auto source = [song] { return TrackSource{song.file, 1.0f, song.title}; };
    askIfSound(track, "Replace",
               [=, this] { run("Importing", importTrackJob(m_project, track, source)); });
}

void RecorderFiles::pasteTrack(int track) {
    // Read before the question, so what gets pasted is what lay there at the request, even if the
    // clipboard changes meanwhile.
    auto offered = AudioClipExchange::generalPasteboardAudio();
    if (!offered) return fail(offered.error());
    // Shared, because the functions below are copied along the way, and the sound itself shouldn't
    // be.
    const auto wav = std::make_shared<std::string>(std::move(*offered));
    const auto source = [wav]() -> Result<TrackSource> {
        const auto clip = AudioClipExchange::paste(*wav);
        // A clip that can't be read becomes the failure of the job, and run() reports it.
        if (!clip) return Failure{clip.error()};
        return TrackSource{clip->file, clip->gain};
    };
    askIfSound(track, "Replace",
               [=, this] { run("Pasting", importTrackJob(m_project, track, source)); });
}

void RecorderFiles::copyTrack(int track) { copy(track, m_project.params().titles[track]); }

void RecorderFiles::copy(std::optional<int> track, const std::string& title) {
    // Carries the result from `write` to the end of the job: `write` fills it, and the last
    // function reads it only after success.
    const auto wav = std::make_shared<std::string>();
    // Tempo and volume are read here, at the request; moving the slider during the job doesn't
    // change the copy.
    const auto write = [=, tempo = m_app.practice.metronome.getTempo(),
                        volumeDb = m_app.volume.volumeInDb()](auto& mix,
                                                              const auto&) -> Result<void> {
        // A single track gets a level fitted to its own sound, the whole mix the output volume as
        // it is.
        const float db = track ? AudioClipExchange::levelThatFits(mix, volumeDb) : volumeDb;
        auto copied = AudioClipExchange::copyClipToPasteboard(mix, title, tempo, db);
        if (!copied) return Failure{copied.error()};
        *wav = std::move(*copied);
        return {};
    };
    run("Copying", mixDownJob(m_project, track, write), [this, wav] {
        const auto offered = AudioClipExchange::copyClipToGeneralPasteboard(*wav);
        offered ? emit noted("Done") : fail(offered.error());
    });
}

void RecorderFiles::exportMix(bool mails) {
    // The file and the letter's subject both take the project's name, so there must be one.
    if (name().empty()) return emit told("Please save before export", "");
    // Mail writes to an attachment of its own, so there is no earlier export to ask about.
    if (mails) return exportTo(newAttachment("Song.m4a"), true);
    const auto file = exportFileOf(name());
    // A take still being written counts as sound, though the files may not show it yet.
    const bool isEmpty =
        !m_project.model.isWriting() &&
        RecorderFileReader(m_project.folder(), m_project.params().channels, m_project.rateHz())
                .getLength() == 0;
    std::error_code ignored;
    // An empty mix is refused there, and replaces nothing.
    if (isEmpty || !std::filesystem::exists(file, ignored)) return exportTo(file, false);
    ask("Replace \"" + QString::fromStdString(file.filename()) + "\"?",
        "The earlier export will be lost.", "Replace", [=, this] { exportTo(file, false); });
}

void RecorderFiles::exportTo(const std::filesystem::path& file, bool mails) {
    // The volume is fixed when the job is made, not when it ends.
    const ProjectJob job = exportMixJob(m_project, file, dbToGain(m_app.volume.volumeInDb()));
    if (!mails) {
        return run("Exporting", job,
                   [=, this] { emit told("Done", QString::fromStdString(shownExportPath(file))); });
    }
    // The letter waits for the finished file it is to carry.
    run("Exporting", job, [this, letter = Mail{"", name(), "", file}] {
        composeMail(letter, this, [this](const Result<void>& opened) {
            if (!opened) fail(opened.error());
        });
    });
}
