#pragma once

#include "practice/CountIn.h"
#include "practice/tracks/RecorderProject.h"

/// The recorder's transport buttons, and what they mean for the armed track and the metronome.
/// Main thread.
class RecorderTransport : public IMetronomeObserver {
public:
    /// Both outlive it.
    RecorderTransport(RecorderProject& project, CMetronomeImpl& metronome);
    ~RecorderTransport() override { m_metronome.removeObserver(this); }

    // Each is one press of its button.
    void play();
    void record();
    void back();
    void forward();
    void toggleArm(int track);

    /// Disarms, and rewinds after a recording.
    void stop();
    /// Stops, and returns when the take and the settings are on the disk.
    void finish();
    /// Takes up what the other threads, or a new rate, have done. Often while it runs.
    void poll();

    /// As of the last poll or button.
    RecorderState state() const { return m_state; }
    bool isRunning() const { return m_state != RecorderState::Standing; }
    /// With its count-in.
    bool isRecording() const { return isRunning() && m_state != RecorderState::Playing; }

    bool mode4Beats = false;  // a count-in comes before a recording that begins from standstill

    Observers<> changed;
    Observers<std::string> failed;

private:
    bool checkRate();
    void noteStart(int recordingTrack);
    void follow();
    void metronomeActiveChanged() override;

    RecorderProject& m_project;
    RecorderModel& m_model = m_project.model;
    CMetronomeImpl& m_metronome;
    CountIn m_countIn{m_metronome};
    RecorderState m_state = RecorderState::Standing;
};
