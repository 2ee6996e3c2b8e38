/*
 * Keeps the working project's settings in step with the mixer model, the params file and the line
 * of news about missing sound. A change works on a copy of m_params and ends in take(), which
 * swaps the copy in, passes the channels to the model, notes the change for the saver and then
 * tells the observers. Changes that concern the track files pass through takeWithLengths() first,
 * so that noted lengths and lacking tracks fit the disk. The saver's thread reads m_params through
 * text(), so the lock guards that one member.
 */
#include "practice/tracks/RecorderProject.h"

#include "core/events/PlayerNews.h"
#include "dsp/math/gain.h"
#include "practice/tracks/lostSound.h"

namespace fs = std::filesystem;

RecorderProject::RecorderProject(RecorderModel& model) : model(model) {
    const StoredProject stored = readProject(m_folder, {});
    tellMissing(stored.missing);
    m_params = stored.params;
    // A stored name that can't be a project's is dropped, so the project counts as one that was
    // never saved.
    if (!projectPath(m_params.name)) m_params.name.clear();
    // At a first start there is none.
    if (!stored.hasParams) (void)putAside(m_folder / kParamsFile);
    // What is missing now has an empty file from now on, and must still be missed later.
    reload(m_params);
}

// The stored rate counts only while there is sound. With 48000 stored and the model at 44100, a
// project with sound gives 48000 and one without gives 44100.
int RecorderProject::rateHz() const {
    if (m_params.rateHz != 0 && hasSound()) return m_params.rateHz;
    return model.rateHz() != 0 ? model.rateHz() : 44100;
}

bool RecorderProject::hasSound() const {
    for (int track = 0; track < kTracks; ++track) {
        if (hasSound(track)) return true;
    }
    return false;
}

bool RecorderProject::hasUnsavedWork() const {
    const auto folder = projectPath(m_params.name);
    const auto saved = folder ? RecorderParams::read(*folder, {}) : RecorderParams();
    // A saved project that can't be read counts as different. Without a folder the mixer is
    // compared with that of new params.
    if (!saved || !m_params.hasSameMixer(*saved)) return true;
    IMetronome& click = model.metronome();
    // A tempo of 0 was never noted, so there is nothing that it could differ from; the beats below
    // follow the same rule.
    if (saved->tempo > 0.0f && saved->tempo != click.getTempo()) return true;
    if (saved->beatsPerMeasure > 0 && saved->beatsPerMeasure != click.getBeatsPerMeasure()) {
        return true;
    }
    return hasSound() && !(folder && haveSameTracks(m_folder, *folder));
}

int RecorderProject::armedTrack() const {
    for (int track = 0; track < kTracks; ++track) {
        if (channel(track).recorderState) return track;
    }
    return -1;
}

void RecorderProject::edit(const std::function<void(RecorderParams&)>& change) {
    RecorderParams params = m_params;
    // While there is sound, rateHz() gives back the stored rate, so an edit can't relabel it. An
    // empty project takes on the model's rate here.
    if (model.rateHz() != 0) params.rateHz = rateHz();
    change(params);
    take(std::move(params));
}

// Goes round edit(), so the rate stays the one in `params`.
void RecorderProject::reload(RecorderParams params) {
    model.setFolder(m_folder);
    takeWithLengths(std::move(params));
}

void RecorderProject::noteTake(int track) {
    RecorderParams params = m_params;
    // noteLengths() only raises a length. Had the track lost 100000 frames and got a take of
    // 40000, it would still count as lacking without this reset.
    params.lengths[track] = 0;
    takeWithLengths(std::move(params));
}

void RecorderProject::takeWithLengths(RecorderParams params) {
    noteLengths(m_folder, params);
    const bool lackedSound = !m_lacking.empty();
    m_lacking = tracksLackingSound(m_folder, params);
    // Only the step from lacking to whole withdraws the message.
    if (lackedSound && m_lacking.empty()) tellMissing("");
    take(std::move(params));
}

void RecorderProject::tellMissing(const std::string& line) {
    PlayerNews::sharedInstance().withdraw(m_missing);
    m_missing = line;
    tellPlayer(line);
}

void RecorderProject::take(RecorderParams params) {
    {
        // Only the swap is locked. The calls below run without the lock, and observers come last,
        // when params and model already agree.
        const std::lock_guard held(m_lock);
        m_params = std::move(params);
    }
    model.setChannels(m_params.channels);
    m_saver.noteChange();
    changed.call();
}

// Copies under the lock and measures the files after releasing it, so that a change on the main
// thread needn't wait for the disk. The raised lengths go into the text, not into m_params.
std::string RecorderProject::text() {
    std::unique_lock held(m_lock);
    RecorderParams params = m_params;
    held.unlock();
    noteLengths(m_folder, params);  // a take has made a track longer
    return params.format();
}

void RecorderProject::setFader(int track, float position) {
    if (!std::isfinite(position)) return;
    const float gain = dbToGain(faderDbAt(std::min(position, 1.0f)));
    edit([&](RecorderParams& params) { params.channels[track].volumechannel = gain; });
}

void RecorderProject::setPan(int track, float position) {
    if (!std::isfinite(position)) return;
    // Maps 0 to -1, 0.5 to 0, 0.75 to 0.5 and 1 to 1.
    const float pan = 2.0f * (std::clamp(position, 0.0f, 1.0f) - 0.5f);
    edit([&](RecorderParams& params) { params.channels[track].panchannel = pan; });
}

void RecorderProject::toggle(int track, bool RecorderChannelInfo::*button) {
    edit([&](RecorderParams& params) {
        RecorderChannelInfo& channel = params.channels[track];
        channel.*button = !(channel.*button);
        // Derived from both buttons, so it is worked out again after either: 1 is solo, 2 is mute,
        // 3 is both.
        channel.flagchannel = channel.Sdown + 2 * channel.Mdown;
    });
}

void RecorderProject::setTitle(int track, const std::string& title) {
    edit([&](RecorderParams& params) { params.titles[track] = trackTitleOf(title); });
}

void RecorderProject::arm(int track) {
    if (track == armedTrack()) return;
    edit([&](RecorderParams& params) {
        // At most one track ends up armed, and -1 matches none.
        for (int one = 0; one < kTracks; ++one) params.channels[one].recorderState = one == track;
    });
}

Result<void> RecorderProject::rename(const std::string& name, const std::string& to) {
    const auto from = projectPath(name), target = projectPath(to);
    if (!from || !target) return Failure{from ? target.error() : from.error()};
    if (name == to) return {};
    std::error_code error;
    // The name of this project is taken even if its folder has gone: Save would write there.
    if (to == m_params.name || exists(*target, error)) return Failure{"Project already exists."};
    if (auto renamed = renameIfFree(*from, *target); !renamed) return renamed;
    if (name != m_params.name) return {};
    edit([&](RecorderParams& params) { params.name = to; });
    const auto written = flush();
    // If the new name can't be written, the folder moves back. The name follows only if that
    // worked, so that it still matches the folder; the caller gets the write's error either way.
    if (!written && renameIfFree(*target, *from)) {
        edit([&](RecorderParams& params) { params.name = from->filename(); });
    }
    return written;
}

Result<void> RecorderProject::remove(const std::string& name) {
    if (name == m_params.name && !name.empty()) {
        return Failure{"You can't delete current project \"" + name + "\""};
    }
    if (!isSavedProject(name)) return Failure{"There is no such project."};
    std::error_code error;
    // isSavedProject() was true, so the name gave a valid path and can be dereferenced.
    remove_all(*projectPath(name), error);
    return error ? Failure{error.message()} : Result<void>();
}
