/*
 * Stands between the recorder's screen and its transport, project and files. Requests go to the
 * transport, whose changes come back through follow(); that starts a timer, and tick() polls the
 * transport and moves the meters and the time until nothing runs or is written. Changes of the
 * project also start a delayed check whether its settings could be saved.
 */
#include "app/tracks/RecorderController.h"

#include "app/PracticeTools.h"
#include "app/services/OutsideServices.h"
#include "core/AppPreference.h"
#include "core/events/PlayerNews.h"

namespace {

constexpr int kTickMs = 100;
constexpr int kParamsCheckMs = 1000;
constexpr char kCountIn[] = "Plugin.Recorder.Setup.4Beats";
constexpr char kNoneArmed[] = "No track is armed. Tap R on the track to record.";

}  // namespace

RecorderController::RecorderController(RecorderModel& model, const AppParts& app)
    : m_app(app), m_project(model), m_transport(m_project, app.practice.metronome) {
    for (int track = 0; track < kTracks; ++track) {
        m_strips.push_back(new TrackStrip(m_project, track, this));
        connect(this, &RecorderController::changed, m_strips.back(), &TrackStrip::changed);
    }
    m_timer.setInterval(kTickMs);
    m_timer.setTimerType(Qt::PreciseTimer);
    m_paramsCheck.setSingleShot(true);
    connect(&m_timer, &QTimer::timeout, this, &RecorderController::tick);
    connect(&m_paramsCheck, &QTimer::timeout, this, &RecorderController::checkParams);
    connect(&m_files, &RecorderFiles::changed, this, &RecorderController::moved);
    m_registrations = {
        m_project.changed.add([this] {
            // Every change starts the second anew, so a row of quick changes leads to one check
            // after the last.
            m_paramsCheck.start(kParamsCheckMs);
            emit changed();
        }),
        m_transport.changed.add([this] { follow(); }),
        m_transport.failed.add([this](const auto& reason) { m_files.fail(reason); }),
        app.stopped.add([this] { m_transport.finish(); }),
    };
}

RecorderController::~RecorderController() {
    // First, so that finish() can't call back into an object that is being destroyed.
    m_registrations.clear();
    m_transport.finish();
}

QString RecorderController::timeText() const {
    // In tenths of a second: 3000000 frames at 48000 Hz are 625 tenths, shown as 01:02.5.
    const int tenths = static_cast<int>(10 * m_project.model.position() / m_project.rateHz());
    return QString::asprintf("%02d:%02d.%d", tenths / 600, tenths / 10 % 60, tenths % 10);
}

void RecorderController::play() {
    if (m_files.isBusy()) return;
    m_transport.play();
    if (isRunning()) logPlay();
}

void RecorderController::forward() {
    const bool wasRecording = isRecording();
    m_transport.forward();
    if (wasRecording && isRunning()) logPlay();
}

void RecorderController::logPlay() { m_app.usage.logEvent("Recorder_Play", {}, "Recorder"); }

void RecorderController::record() {
    if (m_files.isBusy()) return;
    if (!isArmed()) return answerPlayer(kNoneArmed);
    m_transport.mode4Beats = settingOf<bool>(kCountIn);
    m_transport.record();
    if (!isRecording()) return;
    m_app.usage.logEvent("Recorder_Record", jsonObject({{"Track", m_project.armedTrack()}}),
                         "Recorder");
}

void RecorderController::toggleArm(int track) {
    m_transport.toggleArm(track);
    // The hint is withdrawn by its text, so it must be the same constant that was shown.
    PlayerNews::sharedInstance().withdraw(kNoneArmed);
}

void RecorderController::follow() {
    // Starting a running timer would begin its interval anew and put off the next tick.
    if (isRunning() && !m_timer.isActive()) m_timer.start();
    for (TrackStrip* strip : m_strips) {
        if (!isRunning()) strip->updateMeters(false);
    }
    emit changed();
    emit moved();
}

void RecorderController::tick() {
    const bool isWriting = m_project.model.isWriting();  // first: then poll() has its failure
    m_transport.poll();
    // The timer outlasts a stop while writing goes on, so one more poll follows its end.
    if (!isRunning() && !isWriting) m_timer.stop();
    for (TrackStrip* strip : m_strips) strip->updateMeters(isRunning());
    emit moved();
}

void RecorderController::checkParams() {
    const auto saved = m_project.outcome();
    // Tells only of the change from saved to failed; further failures stay quiet until a save
    // works again.
    if (std::exchange(m_couldSaveParams, bool(saved)) && !saved) {
        m_files.fail("The mixer's settings can't be kept: " + saved.error());
    }
}
