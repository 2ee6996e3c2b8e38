#pragma once

#include <QTimer>

#include "app/looper/SamplerFiles.h"
#include "core/AppPreference.h"
#include "practice/looper/SamplerTransport.h"

/// The looper as screens and foot switches work it, whether its screen was shown or not. Main
/// thread.
class SamplerController : public QObject {
    Q_OBJECT
    Q_PROPERTY(SamplerFiles* files READ files CONSTANT)
    Q_PROPERTY(bool isIdle READ isIdle NOTIFY changed)
    Q_PROPERTY(bool hasTake READ hasTake NOTIFY changed)
    /// There is a loop, and Play would only tell what is wrong with it.
    Q_PROPERTY(bool isUnreadable READ isUnreadable NOTIFY changed)
    Q_PROPERTY(bool isArmed READ isArmed NOTIFY changed)
    /// From the press of Record to the last packet.
    Q_PROPERTY(bool isRecording READ isRecording NOTIFY changed)
    Q_PROPERTY(bool isPlaying READ isPlaying NOTIFY changed)
    Q_PROPERTY(bool isOverdubbing READ isOverdubbing NOTIFY changed)
    Q_PROPERTY(int barsToRecord READ barsToRecord NOTIFY changed)
    /// A recording ends by itself, after the bars to record.
    Q_PROPERTY(bool endsAfterBars READ endsAfterBars NOTIFY changed)
    Q_PROPERTY(QString startText READ startText NOTIFY changed)
    Q_PROPERTY(qreal loopLevel READ loopLevel NOTIFY changed)
    Q_PROPERTY(qreal guitarLevel READ guitarLevel NOTIFY changed)
    /// "−6.0 dB"
    Q_PROPERTY(QString loopLevelText READ loopLevelText NOTIFY changed)
    Q_PROPERTY(QString guitarLevelText READ guitarLevelText NOTIFY changed)
    Q_PROPERTY(int bar READ bar NOTIFY moved)
    /// Of the ring: those of the loop, or of the recording so far.
    Q_PROPERTY(int bars READ bars NOTIFY moved)
    Q_PROPERTY(qreal barsElapsed READ barsElapsed NOTIFY moved)

public:
    /// The model outlives it.
    SamplerController(CSamplerModel& model, const AppParts& app);
    ~SamplerController() override;

    SamplerFiles* files() { return &m_files; }
    bool isIdle() const { return m_looper.isIdle(); }
    bool hasTake() const { return m_looper.takeBars() > 0; }
    bool isUnreadable() const { return is({SamplerStatus::Stopped}) && !hasTake(); }
    bool isArmed() const { return is({SamplerStatus::Armed}); }
    bool isRecording() const;
    bool isPlaying() const { return is({SamplerStatus::Playing, SamplerStatus::Overdubbing}); }
    bool isOverdubbing() const { return is({SamplerStatus::Overdubbing}); }
    int barsToRecord() const { return m_looper.barsToRecord(); }
    bool endsAfterBars() const { return m_looper.lengthMode == SamplerLengthMode::Manual; }
    QString startText() const;
    qreal loopLevel() const { return m_looper.model.trackLevel; }
    qreal guitarLevel() const { return m_looper.model.guitarLevel; }
    QString loopLevelText() const { return levelText(m_looper.model.trackLevel); }
    QString guitarLevelText() const { return levelText(m_looper.model.guitarLevel); }
    int bar() const { return m_looper.bar(); }
    int bars() const;
    qreal barsElapsed() const { return m_looper.barsElapsed(); }

    Q_INVOKABLE void record() { press(&SamplerTransport::record); }
    Q_INVOKABLE void play() { press(&SamplerTransport::play); }
    Q_INVOKABLE void overdub() { press(&SamplerTransport::overdub); }
    Q_INVOKABLE void undo() { press(&SamplerTransport::undo); }
    Q_INVOKABLE void stop() { press(&SamplerTransport::stop); }
    Q_INVOKABLE void stepBars(int by);
    Q_INVOKABLE void setLoopLevel(qreal level);
    Q_INVOKABLE void setGuitarLevel(qreal level);
    /// For the usage reports: "ClickSettings".
    Q_INVOKABLE void log(const QString& event);

signals:
    void changed();
    void moved();
    void failed(const QString& reason);

private:
    static QString levelText(float level);
    bool is(std::initializer_list<SamplerStatus> any) const;
    void addEvents();
    void followSettings();
    void followStatus();
    void press(void (SamplerTransport::*button)());
    void setLevel(std::atomic<float>& gain, const char* key, const QString& label, qreal level);

    const AppParts m_app;
    SamplerTransport m_looper;
    SamplerFiles m_files{m_looper, m_app, this};
    QTimer m_timer;  // only while the looper isn't idle
    std::vector<Registration> m_registrations;
};
