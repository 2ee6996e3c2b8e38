// The recorder's jobs, questions and projects.

#include "app/tracks/RecorderFiles.h"

#include "app/files/exports.h"
#include "app/services/OutsideServices.h"
#include "media/timeText.h"
#include "practice/tracks/RecorderTransport.h"
#include "practice/tracks/lostSound.h"

namespace {

// Each row's key is this plus an entry below. The handlers pass on only the entry, so act()
// compares with "SaveAs", not with the whole key.
const std::string kRowStart = "Plugin.Recorder.Song.";
constexpr const char* kButtons[] = {
    "New", "Save", "SaveAs", "Load", "AudioCopy", "Export.DocumentFolder", "Export.Email"};

}  // namespace

RecorderFiles::RecorderFiles(RecorderProject& project, RecorderTransport& transport,
                             const AppParts& app, QObject* parent)
    : QObject(parent),
      m_project(project),
      m_transport(transport),
      m_app(app),
      m_projects(recorderPath(), "", this) {
    m_job.progressed = [this](float fraction) { emit progressed(fraction); };
    addRows();
    setUpList();
    // A restore that an earlier run left open comes first. The empty function isn't an empty
    // Action, so run() stays quiet instead of saying "Done".
    if (!tracksSavedWhole(m_project.params()).empty()) {
        run("Loading", restoreTracksJob(m_project), [] {});
    }
}

void RecorderFiles::addRows() {
    m_app.settings[kRowStart + "Name"].text = [this] { return shownName(); };
    for (const char* row : kButtons) {
        // The pointer can be captured as it is, since it leads to a string literal.
        m_app.settings[kRowStart + row].tapped = [this, row] { emit rowTapped(row); };
    }
    for (const char* row : {"Export.DocumentFolder", "Export.Email"}) {
        m_app.settings[kRowStart + row].detail = [this] { return exportLevelText(m_app.volume); };
    }
}

void RecorderFiles::setUpList() {
    using Name = const std::string&;
    m_projects.validItem = isSavedProject;
    m_projects.subtitleForName = [this](Name name) {
        const auto folder = m_projects.pathForName(name);
        // The length needs the rate the project was saved with. Where that can't be read or is 0,
        // the open project's rate serves. 463050 frames at 44100 Hz make 10.5 seconds, cut to 10.
        const auto params = RecorderParams::read(folder, {});
        const int rateHz = params && params->rateHz != 0 ? params->rateHz : m_project.rateHz();
        return qk_stringWithSeconds(static_cast<int>(framesOfProject(folder) / rateHz));
    };
    m_projects.selectName = [this](Name name) { askIfUnsaved("Open", [=, this] { open(name); }); };
    m_projects.deleteName = [this](Name name) { return m_project.remove(name); };
    m_projects.renameName = [this](Name name, Name to) { return m_project.rename(name, to); };
}

void RecorderFiles::act(const QString& row) {
    if (row == "New") {
        askIfUnsaved("New project", [this] { run("Clearing", newProjectJob(m_project), [] {}); });
    }
    // A project without a name can't be saved in place, so Save goes the way of SaveAs:
    // nameWanted(), then saveAs().
    if (row == "SaveAs" || (row == "Save" && name().empty())) {
        emit nameWanted(QString::fromStdString(shownName()));
    } else if (row == "Save") {
        save(name(), "Recorder_SaveTracks");
    }
    // No track means the whole mix.
    if (row == "AudioCopy") copy({}, "8-Track");
    if (row.startsWith("Export.")) exportMix(row == "Export.Email");
}

// A name that gives no path fails before anything is asked. Only a folder that exists already
// needs the question; a new name is written at once.
void RecorderFiles::saveAs(const QString& typed) {
    const std::string name = typed.toStdString();
    const auto folder = projectPath(name);
    if (!folder) return fail(folder.error());
    const Action write = [=, this] { save(name, "Recorder_SaveNewTracks"); };
    std::error_code error;
    if (!exists(*folder, error)) return write();
    ask("Project already exists.", "Do you want to overwrite it?", "Overwrite", write,
        [this] { emit noted("Cancelled"); });
}

void RecorderFiles::save(const std::string& name, const char* event) {
    run("Saving", saveProjectJob(m_project, name), [=, this] { finishLogged(event); });
}

void RecorderFiles::open(const std::string& name) {
    // This has to come first, as run() refuses while the transport runs.
    m_transport.stop();
    run("Loading", openProjectJob(m_project, name),
        [this] { finishLogged("Recorder_LoadTracks"); });
}

// Passed to run() as `done`, so neither the event nor the notice follows a failed job.
void RecorderFiles::finishLogged(const char* event) {
    m_app.usage.logEvent(event, {}, "Recorder");
    emit noted("Done");
}

void RecorderFiles::askIfUnsaved(const QString& action, Action replace) {
    // A take still on its way to the disk asks too, whatever hasUnsavedWork() says.
    if (!m_project.model.isWriting() && !m_project.hasUnsavedWork()) return replace();
    ask(QString::fromStdString("Leave \"" + shownName() + "\" without saving?"),
        "What isn't saved will be lost.", action, std::move(replace));
}

void RecorderFiles::ask(const QString& title, const QString& text, const QString& action,
                        Action yes, Action no) {
    // One question is kept at a time, and a new one replaces its actions. They are in place before
    // the signal, so a slot may answer at once.
    m_yes = std::move(yes);
    m_no = std::move(no);
    emit asked(title, text, action);
}

void RecorderFiles::answer(bool isYes) {
    const Action action = isYes ? m_yes : m_no;
    // Both are emptied before the call: a second answer then does nothing, and an action that asks
    // something itself keeps its new question.
    m_yes = m_no = {};
    if (action) action();
}

/// Without `done`, a success says "Done".
void RecorderFiles::run(const char* name, ProjectJob job, Action done) {
    // m_work is both the name shown and the lock, so `name` must not be empty.
    if (isBusy() || m_transport.isRunning()) return fail("Stop the tracks first.");
    m_work = name;
    emit changed();
    m_job.start([work = job.work](const auto& control) { return work(control.report); },
                [this, finish = job.finish, done](const Result<void>& result) {
                    // The project takes over the result only after success, and while still busy.
                    // The lock is gone before `done`, which may therefore start another job; after
                    // a failure `done` is never called.
                    if (result) finish();
                    m_work.clear();
                    emit changed();
                    if (!result) return fail(result.error());
                    done ? done() : emit noted("Done");
                });
}

void RecorderFiles::fail(const std::string& reason) {
    emit told("Failed", QString::fromStdString(reason));
}
