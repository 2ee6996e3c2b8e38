/*
 * Turns button presses into calls on the model and the project, and reacts when the model changes
 * state by itself. Play, record and forward poll first, so that a run that has ended is settled
 * before the press is judged. m_state is the state last taken over by follow(), which is how
 * poll() can tell a change that no button made.
 */
#include "practice/tracks/RecorderTransport.h"

#include "practice/qualityNeeded.h"
#include "practice/tracks/lostSound.h"

using enum RecorderState;

RecorderTransport::RecorderTransport(RecorderProject& project, CMetronomeImpl& metronome)
    : m_project(project), m_metronome(metronome) {
    m_model.setMetronome(metronome);
    metronome.addObserver(this);
}

void RecorderTransport::play() {
    poll();
    if (isRunning()) return stop();
    if (!checkRate()) return;
    noteStart(-1);
    m_model.alignClick();
    m_model.play();
    follow();
}

void RecorderTransport::record() {
    poll();
    if (isRecording()) return stop();
    const int track = m_project.armedTrack();
    if (track < 0 || !checkRate()) return;
    noteStart(track);
    m_model.setFastForward(false);
    const bool punchesIn = isRunning();  // the click goes on as the music does
    const bool countsIn = mode4Beats && !punchesIn;
    if (countsIn) {
        m_countIn.begin(m_model.beat());
    } else if (!punchesIn) {
        m_model.alignClick();
    }
    // With 0 beats the recording has no count-in, as when it punches into running playback.
    m_model.record(track, countsIn ? CountIn::kBeats : 0);
    follow();
}

void RecorderTransport::back() {
    if (isRunning()) stop();
    m_model.rewind();
    follow();
}

void RecorderTransport::forward() {
    poll();
    // Ends the recording but not the run: the model plays on, and the track is disarmed.
    if (isRecording()) {
        m_model.play();
        m_project.arm(-1);
    }
    m_model.setFastForward(!m_model.isFastForward());
    follow();
}

void RecorderTransport::toggleArm(int track) {
    if (!isRecording()) m_project.arm(track == m_project.armedTrack() ? -1 : track);
}

void RecorderTransport::stop() {
    m_model.stand();
    // m_state is still that from before stand(), until follow() renews it; that is how a recording
    // is recognised here.
    if (isRecording()) m_model.rewind();
    m_project.arm(-1);
    follow();
}

void RecorderTransport::finish() {
    if (isRunning()) stop();
    // The order matters: once the disk thread is done, poll() notes the new take's length, and
    // only then does flush() wait for settings that include it.
    m_model.waitForDisk();
    flushTrackFiles(m_project.folder());
    poll();
    if (const auto written = m_project.flush(); !written) failed.call(written.error());
}

void RecorderTransport::poll() {
    const RecorderState now = m_model.state();
    const auto recorded = m_model.takeFailure();
    if (const int track = m_model.takenTrack(); track >= 0) m_project.noteTake(track);
    // By itself the model only goes from counting to recording. All else is the end of the run.
    const bool hasBegun = m_state == Counting && now == Recording;
    // From Playing to Standing leads to stop(), from Counting to Recording only to follow(). A
    // failure ends a recording, but playback goes on and the failure is just reported.
    if ((now != m_state && !hasBegun) || (!recorded && isRecording())) {
        stop();
    } else if (hasBegun) {
        follow();
    }
    if (!recorded) failed.call(recorded.error());
}

bool RecorderTransport::checkRate() {
    // An unknown rate of 0 passes, and so does a project without sound, since it answers with the
    // model's own rate.
    const bool fits = m_model.rateHz() == 0 || m_project.rateHz() == m_model.rateHz();
    if (!fits) failed.call(qualityNeeded("project", m_project.rateHz()));
    return fits;
}

void RecorderTransport::noteStart(int recordingTrack) {
    m_project.edit([=, this](RecorderParams& params) {
        for (int track = 0; track < kTracks; ++track) {
            params.channels[track].playerState = isAudible(params.channels, track);
        }
        if (recordingTrack < 0) return;
        params.channels[recordingTrack].flagState = 2;
        // Must come before the take, because noteTake() later resets the length that shows what
        // was lost.
        keepSavedTake(params, recordingTrack);
    });
}

/// Somebody has switched the click on or off while tracks play.
void RecorderTransport::metronomeActiveChanged() {
    // A count-in is left alone, as record() doesn't align the click for one either.
    if (isRunning() && m_state != Counting) m_model.alignClick();
}

void RecorderTransport::follow() {
    m_state = m_model.state();
    // Runs after any action outside a count-in, so end() must bear a call when none has begun.
    if (m_state != Counting) m_countIn.end();
    changed.call();
}
