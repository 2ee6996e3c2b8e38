#pragma once

#include <algorithm>

#include "core/events/Observers.h"
#include "core/files/FileSaver.h"
#include "practice/tracks/RecorderModel.h"
#include "practice/tracks/projectFolders.h"

/// The working project: its name, its rate and its mixer. Every change goes to the model, and to
/// the disk without anybody waiting. Main thread.
class RecorderProject {
public:
    /// Brings back the project that was there last. The model outlives it.
    explicit RecorderProject(RecorderModel& model);

    const RecorderParams& params() const { return m_params; }
    const RecorderChannelInfo& channel(int track) const { return m_params.channels[track]; }
    const std::filesystem::path& folder() const { return m_folder; }
    /// Of the sound that it holds; without any, the program's.
    int rateHz() const;
    bool hasSound(int track) const { return model.framesOf(track) > 0; }
    bool hasSound() const;
    /// Some of its sound has gone, or all, and nothing new has taken its place.
    bool lacksSound(int track) const { return std::ranges::count(m_lacking, track) > 0; }
    /// Sound, mixer or names differ from what was saved, or from a new project; or tempo or beats
    /// do from what was saved.
    bool hasUnsavedWork() const;
    /// -1 without one.
    int armedTrack() const;

    void edit(const std::function<void(RecorderParams&)>& change);
    /// The controls' positions, 0 to 1.
    void setFader(int track, float position);
    void setPan(int track, float position);
    void toggleMute(int track) { toggle(track, &RecorderChannelInfo::Mdown); }
    void toggleSolo(int track) { toggle(track, &RecorderChannelInfo::Sdown); }
    void setTitle(int track, const std::string& title);
    /// -1 disarms.
    void arm(int track);
    /// After a take, which is all that the track has now.
    void noteTake(int track);
    /// After the files of the working folder were replaced.
    void reload(RecorderParams params);
    /// Tells what the project lacks, in place of what was said of the one before.
    void tellMissing(const std::string& line);

    // Of saved projects, this one or another.
    Result<void> rename(const std::string& name, const std::string& to);
    Result<void> remove(const std::string& name);

    /// Waits until the last change is on the disk. Any thread.
    Result<void> flush() { return m_saver.flush(); }
    /// Whether the last write that has ended went well.
    Result<void> outcome() { return m_saver.outcome(); }

    Observers<> changed;
    RecorderModel& model;

private:
    void toggle(int track, bool RecorderChannelInfo::*button);
    void take(RecorderParams params);
    void takeWithLengths(RecorderParams params);
    std::string text();

    const std::filesystem::path m_folder = workingProjectPath();
    std::mutex m_lock;  // the saver's thread reads m_params
    RecorderParams m_params;
    std::vector<int> m_lacking;
    std::string m_missing;
    FileSaver m_saver{m_folder / kParamsFile, [this] { return text(); }};
};
