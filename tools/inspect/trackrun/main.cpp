// Works the eight-track recorder in the tree of processors, without window or sound card, on the
// program's own working project. A STEP is SECONDS:WORD or SECONDS:WORD=VALUE, in rising order; T
// is a track from 1 to 8:
//
//   play  rec  back  forward  arm=T  mute=T  solo=T  fader=T,0..1  pan=T,0..1
//   countin=0|1  tempo=BPM  click=0|1  clickdb=DB  block=N  title=T,TEXT  clear=T  import=T,FILE
//   new  save  saveas=NAME  open=NAME  rename=OLD,NEW  delete=NAME  export=FILE
//   quit or kill (the last)
//
// It prints FRAME, STATE and POSITION after each step and at every change of state, and FRAME,
// "error" and the reason of a failure.

#include <unistd.h>

#include "media/library/songImport.h"
#include "practice/practiceElements.h"
#include "practice/tracks/RecorderTransport.h"
#include "practice/tracks/lostSound.h"
#include "practice/tracks/projectJobs.h"
#include "treerun/TreeRun.h"
#include "treerun/clickWords.h"

namespace {

constexpr char kUsage[] =
    "trackrun [--rate 44100|32000] [--block N] [--in IN.wav] --to OUT.wav STEP...";
constexpr const char* kStates[] = {"standing", "counting", "playing", "recording"};

using Text = const std::string&;

StepWord trackWord(std::function<void(int track)> action) {
    return wholeNumberWord(1, kTracks, [=](int number) { action(number - 1); });
}

/// T,VALUE, where the word that `wordOf` gives for the track reads the value.
StepWord trackAndValueWord(std::function<StepWord(int track)> wordOf) {
    return [=](const StepValue& value) {
        const auto [number, rest] = value.pair();
        return wordOf(number.wholeNumber(1, kTracks) - 1)(rest);
    };
}

class TrackRun {
public:
    explicit TrackRun(Arguments& arguments) : m_run(arguments) {}

    /// False after a failure.
    bool play() {
        m_metronome.setTempo(120.0f);
        if (!tracksSavedWhole(m_project.params()).empty()) run(restoreTracksJob(m_project));
        m_model.waitForDisk();
        m_run.afterBlock = [this] {
            catchUp();
            if (m_transport.state() == m_reported) return;
            const bool isTake = m_transport.state() == RecorderState::Recording;
            report(isTake ? m_model.position() - m_model.takeStart() : 0);
        };
        m_run.afterStep = [this] {
            catchUp();
            check(m_project.flush());
            report(0);
        };
        m_run.play(words());
        return !m_hasFailed;
    }

private:
    void catchUp() {
        m_model.waitForDisk();
        m_transport.poll();
        m_model.waitForDisk();  // a failure has stopped it
    }
    void report(int64_t framesAgo) {
        m_reported = m_transport.state();
        m_run.print(m_run.frame() - framesAgo,
                    kStates[static_cast<int>(m_reported)] +
                        ('\t' + std::to_string(m_model.position() - framesAgo)));
    }
    bool check(const Result<void>& done) {
        if (done) return true;
        m_hasFailed = true;
        m_run.print("error\t" + done.error());
        return false;
    }
    void run(const ProjectJob& job) {
        if (check(job.work({}))) job.finish();
    }

    /// The project as its pane has it: the transport stops when that opens.
    RecorderProject& stopped() {
        m_transport.stop();
        return m_project;
    }
    /// A track's menu doesn't open while the transport runs.
    bool hasMenu() { return !m_transport.isRunning() || check(Failure{"Stop the tracks first."}); }

    StepWord button(void (RecorderTransport::*press)()) {
        return plainWord([this, press] { (m_transport.*press)(); });
    }
    StepWord control(void (RecorderProject::*move)(int, float)) {
        return trackAndValueWord([this, move](int track) {
            return numberWord(0.0, 1.0, [=, this](double to) { (m_project.*move)(track, to); });
        });
    }
    StepWord menuText(void (TrackRun::*action)(int, Text)) {
        return trackAndValueWord([this, action](int track) {
            return textWord([=, this](Text text) {
                if (hasMenu()) (this->*action)(track, text);
            });
        });
    }

    void setTitle(int track, Text title) { m_project.setTitle(track, title); }
    void clear(int track) {
        if (hasMenu()) run(clearTrackJob(m_project, track));
    }
    void importFile(int track, Text file) {
        const MusicItem song = MusicItem::read(file);
        if (!check(checkImport(song))) return;
        run(importTrackJob(m_project, track, [&] { return TrackSource{file, 1.0f, song.title}; }));
    }
    void save() {
        const std::string name = m_project.params().name;
        run(saveProjectJob(stopped(), name.empty() ? "Untitled" : name));
    }
    StepAction rename(const StepValue& value) {
        const auto [name, to] = value.pair();
        return [this, name = name.text(), to = to.text()] { check(stopped().rename(name, to)); };
    }

    StepWords words() {
        StepWords all = {
            {"play", button(&RecorderTransport::play)},
            {"rec", button(&RecorderTransport::record)},
            {"back", button(&RecorderTransport::back)},
            {"forward", button(&RecorderTransport::forward)},
            {"quit", button(&RecorderTransport::finish)},
            {"kill", plainWord([] { _exit(0); })},
            {"arm", trackWord([this](int track) { m_transport.toggleArm(track); })},
            {"mute", trackWord([this](int track) { m_project.toggleMute(track); })},
            {"solo", trackWord([this](int track) { m_project.toggleSolo(track); })},
            {"fader", control(&RecorderProject::setFader)},
            {"pan", control(&RecorderProject::setPan)},
            {"countin", wholeNumberWord(0, 1, [this](int on) { m_transport.mode4Beats = on; })},
            {"title", menuText(&TrackRun::setTitle)},
            {"import", menuText(&TrackRun::importFile)},
            {"clear", trackWord([this](int track) { clear(track); })},
            {"new", plainWord([this] { run(newProjectJob(stopped())); })},
            {"save", plainWord([this] { save(); })},
            {"saveas", textWord([this](Text name) { run(saveProjectJob(stopped(), name)); })},
            {"open", textWord([this](Text name) { run(openProjectJob(stopped(), name)); })},
            {"rename", [this](const StepValue& value) { return rename(value); }},
            {"delete", textWord([this](Text name) { check(stopped().remove(name)); })},
            {"export", textWord([this](Text file) { run(exportMixJob(stopped(), file, 1.0f)); })},
        };
        all.merge(clickWords(m_metronome));
        return all;
    }

    TreeRun m_run;
    RecorderModel& m_model = m_run.processor<RecorderModel>("recorder");
    CMetronomeImpl& m_metronome = m_run.processor<CMetronomeImpl>("metronome");
    RecorderProject m_project{m_model};
    RecorderTransport m_transport{m_project, m_metronome};
    Registration m_failures = m_transport.failed.add([this](Text text) { check(Failure{text}); });
    RecorderState m_reported = RecorderState::Standing;
    bool m_hasFailed = false;
};

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, kUsage);
    addPracticeElements();
    return TrackRun(arguments).play() ? 0 : 1;
}
