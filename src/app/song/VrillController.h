#pragma once

#include <QObject>
#include <QTimer>

#include "app/song/SongKnob.h"
#include "app/song/SongLoader.h"

class AnalyticsService;

/// Posted after play, stop, and a turn of speed or volume: a watch looks at the player again.
inline constexpr char kRefreshVrillStatus[] = "refreshVrillplayerStatus";

/// The song player as screens and foot switches work it, whether its screen was shown or not.
/// Places in the song run from 0 to 1. Main thread.
class VrillController : public QObject, private CVrillModelObserver {
    Q_OBJECT
    Q_PROPERTY(SongLoader* loader READ loader CONSTANT)
    Q_PROPERTY(SongKnob* speed READ speed CONSTANT)
    Q_PROPERTY(SongKnob* pitch READ pitch CONSTANT)
    Q_PROPERTY(SongKnob* volume READ volume CONSTANT)
    Q_PROPERTY(bool hasSong READ hasSong NOTIFY changed)
    Q_PROPERTY(bool isPlaying READ isPlaying NOTIFY changed)
    Q_PROPERTY(bool isLooping READ isLooping NOTIFY changed)
    /// Below 0 while the flag isn't set.
    Q_PROPERTY(qreal loopFrom READ loopFrom NOTIFY changed)
    Q_PROPERTY(qreal loopTo READ loopTo NOTIFY changed)
    Q_PROPERTY(QString loopFromTime READ loopFromTime NOTIFY changed)
    Q_PROPERTY(QString loopToTime READ loopToTime NOTIFY changed)
    Q_PROPERTY(qreal position READ position NOTIFY positionChanged)
    Q_PROPERTY(QString playTime READ playTime NOTIFY positionChanged)
    Q_PROPERTY(QString restTime READ restTime NOTIFY positionChanged)

public:
    /// Both outlive it.
    VrillController(CVrillModel& model, AnalyticsService& usage);
    ~VrillController() override;

    SongLoader* loader() { return &m_loader; }
    SongKnob* speed() { return &m_speed; }
    SongKnob* pitch() { return &m_pitch; }
    SongKnob* volume() { return &m_volume; }
    bool hasSong() const { return model.hasSong(); }
    bool isPlaying() const { return model.active; }
    bool isLooping() const { return model.getLoop().isOn; }
    qreal loopFrom() const { return m_hasLoopFrom ? placeOf(model.getLoop().start) : -1.0; }
    qreal loopTo() const { return m_hasLoopTo ? placeOf(model.getLoop().end) : -1.0; }
    QString loopFromTime() const { return timeOf(model.getLoop().start); }
    QString loopToTime() const { return timeOf(model.getLoop().end); }
    qreal position() const { return placeOf(model.getPosition()); }
    QString playTime() const { return timeOf(model.getPosition()); }
    QString restTime() const { return "−" + timeOf(model.getSongLength() - model.getPosition()); }

    Q_INVOKABLE void playOrStop();
    Q_INVOKABLE void seek(qreal position);
    Q_INVOKABLE void toggleLoop();
    // Each sets its flag where the song is being heard, or takes it away.
    Q_INVOKABLE void toggleLoopFrom();
    Q_INVOKABLE void toggleLoopTo();

    CVrillModel& model;

signals:
    void changed();
    void positionChanged();
    /// A few words that go away by themselves.
    void noted(const QString& title, const QString& text);

private:
    void addEvents();
    void tellOfTurn(const SongKnob& knob);
    void followState();
    void poll();
    void log(const std::string& event);
    qreal placeOf(int frame) const;
    QString timeOf(int frames) const;
    void OnLoopSettingChanged() override { emit changed(); }
    void OnKnobsChanged() override;

    AnalyticsService& m_usage;
    SongLoader m_loader{model, this};
    SongKnob m_speed{SongKnob::Speed, model, this};
    SongKnob m_pitch{SongKnob::Pitch, model, this};
    SongKnob m_volume{SongKnob::Volume, model, this};
    bool m_hasLoopFrom = false;
    bool m_hasLoopTo = false;
    unsigned m_polls = 0;
    QTimer m_timer;  // only while the song loads or plays
    std::vector<std::string> m_events;
    Registration m_refusals;
};
