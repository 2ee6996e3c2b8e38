#pragma once

#include <QTimer>

#include "app/tracks/RecorderFiles.h"
#include "app/tracks/TrackStrip.h"
#include "practice/tracks/RecorderTransport.h"

/// The eight-track recorder as its screen works it. It runs on behind other screens. Main thread.
class RecorderController : public QObject {
    Q_OBJECT
    Q_PROPERTY(RecorderFiles* files READ files CONSTANT)
    /// A TrackStrip for each track.
    Q_PROPERTY(QList<QObject*> strips READ strips CONSTANT)
    Q_PROPERTY(bool isRunning READ isRunning NOTIFY changed)
    /// From the press of Record on, with the count-in.
    Q_PROPERTY(bool isRecording READ isRecording NOTIFY changed)
    Q_PROPERTY(bool isCounting READ isCounting NOTIFY changed)
    Q_PROPERTY(bool isFastForward READ isFastForward NOTIFY changed)
    Q_PROPERTY(bool isArmed READ isArmed NOTIFY changed)
    /// "01:15.4"
    Q_PROPERTY(QString timeText READ timeText NOTIFY moved)

public:
    /// The model outlives it.
    RecorderController(RecorderModel& model, const AppParts& app);
    ~RecorderController() override;

    RecorderFiles* files() { return &m_files; }
    TrackStrip& strip(int track) { return *m_strips[track]; }
    QList<QObject*> strips() const { return {m_strips.begin(), m_strips.end()}; }
    bool isRunning() const { return m_transport.isRunning(); }
    bool isRecording() const { return m_transport.isRecording(); }
    bool isCounting() const { return m_transport.state() == RecorderState::Counting; }
    bool isFastForward() const { return m_project.model.isFastForward(); }
    bool isArmed() const { return m_project.armedTrack() >= 0; }
    QString timeText() const;

    Q_INVOKABLE void play();
    /// Without an armed track it only tells the player so.
    Q_INVOKABLE void record();
    Q_INVOKABLE void back() { m_transport.back(); }
    Q_INVOKABLE void forward();
    Q_INVOKABLE void stop() { m_transport.stop(); }
    Q_INVOKABLE void toggleArm(int track);

signals:
    void changed();
    void moved();

private:
    void logPlay();
    void follow();
    void tick();
    void checkParams();

    const AppParts m_app;
    RecorderProject m_project;
    RecorderTransport m_transport;
    RecorderFiles m_files{m_project, m_transport, m_app, this};
    std::vector<TrackStrip*> m_strips;  // children
    QTimer m_timer;                     // only while it runs, or a take is on its way to the disk
    QTimer m_paramsCheck;
    bool m_couldSaveParams = true;
    std::vector<Registration> m_registrations;
};
