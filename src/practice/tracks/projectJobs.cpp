/*
 * Each job is a pair of functions: `work` prepares the result on the disk, and `finish` lets the
 * project take it over on the main thread. Jobs that change settings go through changing(), where
 * both functions share one copy of them; what the work changes there reaches the project in
 * finish. Saving, opening and importing build their files in a NextFolder and put them in place as
 * the last step, so that a failure on the way leaves the old ones. Mixing down changes no settings
 * and reads the working folder directly. Jobs hold a reference to the project, which has to
 * outlive them.
 */
#include "practice/tracks/projectJobs.h"

#include "media/AudioFileReader.h"
#include "practice/exportSound.h"
#include "practice/tracks/RecorderFileReader.h"
#include "practice/tracks/lostSound.h"

namespace fs = std::filesystem;

namespace {

using Work = decltype(ProjectJob::work);
using ParamsWork = std::function<Result<void>(RecorderParams&, const TrackProgress&)>;

/// The work begins when nothing is on its way into the working folder any more.
Work whenSettled(RecorderProject& project, Work work) {
    return [&project, work](const TrackProgress& progress) {
        // Waiting comes first: the work copies, measures or replaces files that the last take may
        // still be written to.
        project.model.waitForDisk();
        (void)project.flush();  // who needs the settings on the disk writes them anew
        return work(progress);
    };
}

/// A work that may change its copy of the settings, which the project then takes. Only if the work
/// replaces the project does that go for the mixer, too: a finger may have moved a fader meanwhile.
ProjectJob changing(RecorderProject& project, ParamsWork work, bool replacesProject = false) {
    // Shared, because `work` and `finish` are separate function objects that may be copied, yet
    // finish must see what the work wrote. The copy is made when the job is made, so edits to the
    // project after that are overwritten by reload(), except for the mixer.
    const auto params = std::make_shared<RecorderParams>(project.params());
    params->rateHz = project.rateHz();
    return {whenSettled(project, [=](const auto& progress) { return work(*params, progress); }),
            [&project, params, replacesProject] {
                if (!replacesProject) params->channels = project.params().channels;
                project.reload(*params);
                if (!replacesProject) return;
                project.model.rewind();
                project.tellMissing("");
            }};
}

// Settings go into the draft before the swap, so the working folder doesn't appear without them.
Result<void> replaceWorkingFolder(NextFolder& next, const RecorderParams& params) {
    auto done = next.write(params);
    if (done) done = next.replaceTarget();
    workingProjectPath();  // keeps the new folder out of backups
    return done;
}

Result<void> writeWorking(const RecorderParams& params) {
    return writeWhole(workingProjectPath() / kParamsFile, params.format());
}

Result<void> save(const std::string& name, RecorderParams& params, const TrackProgress& progress) {
    const auto folder = projectPath(name);
    if (!folder) return Failure{folder.error()};
    // Saving under the project's own name would replace the folder that still holds the missing
    // sound. Another name leaves that folder alone, so it is let through.
    if (name == params.name && !tracksSavedWhole(params).empty()) {
        return Failure{"\"" + name + "\" has sound that is missing here. Save under another name."};
    }
    noteLengths(workingProjectPath(), params);
    // Taken after noteLengths() and before the name changes: this is what the working folder gets
    // back if the swap fails.
    const RecorderParams before = params;
    params.name = name;
    // The saved copy starts a new account of its losses: a track without sound gets its length
    // noted as a known loss, all others get none.
    params.knownLosses = params.lostTakes = {};
    for (const int track : tracksLackingSound(workingProjectPath(), params)) {
        params.knownLosses[track] = params.lengths[track];
    }
    NextFolder next(*folder);
    auto done = next.copyTracks(workingProjectPath(), progress);
    if (done) done = next.write(params);
    // The name comes first: after a crash, Save must not go to the project that was left.
    if (done) done = writeWorking(params);
    // Up to here the target is untouched, so a failure needs no more than the draft to be given
    // up.
    if (!done) return done;
    done = next.replaceTarget();
    // The working settings already bear the new name. The result is dropped because the failed
    // swap is what the caller has to hear of.
    if (!done) (void)writeWorking(before);
    return done;
}

Result<void> openSaved(const std::string& name, std::string& missing, RecorderParams& params,
                       const TrackProgress& progress) {
    if (!isSavedProject(name)) return Failure{"There is no such project."};
    // Dereferenced without a check, which relies on isSavedProject() having turned away names that
    // projectPath() refuses.
    const fs::path folder = *projectPath(name);
    NextFolder next(workingProjectPath());
    const StoredProject stored = readProject(folder, params);
    missing = stored.missing;
    params = stored.params;
    // Settings that couldn't be read are carried along and put aside in the draft. This has to
    // precede next.write(), which writes the settings anew.
    if (!stored.hasParams && copyFile(folder / kParamsFile, next.path() / kParamsFile)) {
        (void)putAside(next.path() / kParamsFile);
    }
    // The name asked for counts, not the one in the stored settings.
    params.name = name;
    const auto copied = next.copyTracks(folder, progress);
    return copied ? replaceWorkingFolder(next, params) : copied;
}

Result<void> importFile(const TrackSource& source, int track, RecorderParams& params,
                        const TrackProgress& progress) {
    auto reader = AudioFileReader::open(source.file, 0, params.rateHz);
    // A second opening, with the number of channels given, is needed just for files with more than
    // a track has. A mono file stays mono here, and WriteStream() gives it to both sides.
    if (reader && (*reader)->getChannelCount() > kTrackChannels) {
        reader = AudioFileReader::open(source.file, kTrackChannels, params.rateHz);
    }
    if (!reader) return Failure{reader.error()};
    NextFolder next(workingProjectPath());
    auto done =
        RecorderFileWritter{source.gain, progress}.WriteStream(**reader, next.path(), track);
    // Checked on the draft, before the settings or the files in the working folder change.
    if (done && framesOfTrack(next.path(), track) == 0) return Failure{"The file has no sound."};
    keepSavedTake(params, track);
    params.lengths[track] = 0;
    if (done) done = writeWorking(params);  // the rate, before there is sound that needs it
    // Set after writeWorking(), so the title isn't in the settings written above; it reaches the
    // project through reload() in finish.
    if (source.title) params.titles[track] = trackTitleOf(*source.title);
    return done ? next.replaceTrack(track) : done;
}

}  // namespace

ProjectJob newProjectJob(RecorderProject& project) {
    const auto work = [](RecorderParams& params, const TrackProgress&) {
        NextFolder next(workingProjectPath());
        // The draft gets no tracks, just default settings. Assigning to `params` also hands these
        // defaults to finish.
        return replaceWorkingFolder(next, params = {});
    };
    return changing(project, work, true);
}

ProjectJob saveProjectJob(RecorderProject& project, const std::string& name) {
    // Has to happen before changing(), which copies the settings: otherwise the saved project
    // would lack the metronome's present tempo and measure.
    project.edit([&click = project.model.metronome()](RecorderParams& params) {
        params.tempo = click.getTempo();
        params.beatsPerMeasure = click.getBeatsPerMeasure();
    });
    return changing(project, std::bind_front(save, name));
}

ProjectJob openProjectJob(RecorderProject& project, const std::string& name) {
    const auto missing = std::make_shared<std::string>();
    const auto work = [=](RecorderParams& params, const TrackProgress& progress) {
        return openSaved(name, *missing, params, progress);
    };
    ProjectJob job = changing(project, work, true);
    // The earlier finish is captured by copy before it is replaced. It must run first: it loads
    // the settings that are read below, and it clears the message about missing sound that is then
    // set.
    job.finish = [&project, missing, finish = job.finish] {
        finish();
        project.tellMissing(*missing);
        IMetronome& click = project.model.metronome();
        const RecorderParams& params = project.params();
        if (click.isLocked()) return;  // the looper keeps the time
        // A tempo or measure of 0 leaves the metronome as it is.
        if (params.tempo > 0.0f) click.setTempo(params.tempo);
        if (params.beatsPerMeasure > 0) click.setBeatsPerMeasure(params.beatsPerMeasure);
    };
    return job;
}

ProjectJob restoreTracksJob(RecorderProject& project) {
    const auto line = std::make_shared<std::string>();
    ProjectJob job = changing(project, [=](RecorderParams& params, const TrackProgress&) {
        *line = restoreTracks(params);
        return Result<void>();
    });
    job.finish = [&project, line, finish = job.finish] {
        finish();
        project.tellMissing(*line);
    };
    return job;
}

ProjectJob clearTrackJob(RecorderProject& project, int track) {
    return changing(project, [track](RecorderParams& params, const TrackProgress&) {
        params.titles[track] = defaultTrackTitle(track);
        // A lost take stays lost when the one in its place goes.
        params.lengths[track] = std::exchange(params.lostTakes[track], 0);
        return clearTrackFiles(workingProjectPath(), track);
    });
}

ProjectJob resetRecorderJob(RecorderProject& project) {
    return changing(project, [](RecorderParams& params, const TrackProgress&) {
        // Unlike clearing one track, this forgets the lost takes too. The loop below stops at the
        // first track that fails.
        params.lengths = params.lostTakes = {};
        Result<void> done;
        for (int track = 0; done && track < kTracks; ++track) {
            done = clearTrackFiles(workingProjectPath(), track);
        }
        return done;
    });
}

ProjectJob importTrackJob(RecorderProject& project, int track,
                          std::function<Result<TrackSource>()> source) {
    return changing(project, [=](RecorderParams& params, const TrackProgress& progress) {
        const auto found = source();
        return found ? importFile(*found, track, params, progress) : Failure{found.error()};
    });
}

ProjectJob mixDownJob(RecorderProject& project, std::optional<int> track, MixWriter write) {
    // Copied when the job is made, so a fader moved during the work doesn't change the mix.
    RecorderChannels mixer = project.params().channels;
    if (track) {
        // A single track is mixed with default settings, so its fader and the other channels have
        // no say.
        mixer = {};
        mixer[*track].Sdown = true;
    }
    const int rateHz = project.rateHz();
    return {whenSettled(project, [=](const TrackProgress& progress) -> Result<void> {
        RecorderFileReader mix(workingProjectPath(), mixer, rateHz);
        if (mix.getLength() == 0) return Failure{"Empty Track. Abort Copy!"};
        const auto written = mix.result() ? write(mix, progress) : mix.result();
        // Asked again after writing: the reader may have failed midway while the writer was
        // content with what it got.
        return written ? mix.result() : written;
    })};
}

ProjectJob exportMixJob(RecorderProject& project, const fs::path& file, float gain) {
    ProjectJob job = mixDownJob(project, {}, [=](auto& mix, const TrackProgress& progress) {
        return exportSound(mix, file, gain, progress);
    });
    job.finish = [&project] { project.model.rewind(); };
    return job;
}
