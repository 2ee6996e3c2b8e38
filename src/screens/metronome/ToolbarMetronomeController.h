#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "app/MainController.h"

/// The metronome as the top bar and its panel show it.
class ToolbarMetronomeController : public QObject, public IMetronomeObserver {
    Q_OBJECT
    QML_NAMED_ELEMENT(Metronome)
    QML_SINGLETON
    Q_PROPERTY(bool on READ isOn NOTIFY activeChanged)
    Q_PROPERTY(qreal tempo READ tempo WRITE setTempo NOTIFY settingsChanged)
    Q_PROPERTY(int beats READ beats WRITE setBeats NOTIFY settingsChanged)
    Q_PROPERTY(int sound READ sound WRITE setSound NOTIFY settingsChanged)
    Q_PROPERTY(qreal volumeDb READ volumeDb WRITE setVolumeDb NOTIFY volumeChanged)
    Q_PROPERTY(QString volumeText READ volumeText NOTIFY volumeChanged)
    /// From 0.
    Q_PROPERTY(int beat READ beat WRITE setBeat NOTIFY beatChanged)

public:
    explicit ToolbarMetronomeController(QObject* parent = nullptr);
    ~ToolbarMetronomeController() override;

    bool isOn() const { return m_metronome.isActive(); }
    qreal tempo() const { return m_metronome.getTempo(); }
    int beats() const { return m_metronome.getBeatsPerMeasure(); }
    int sound() const { return m_metronome.getSoundPreset(); }
    qreal volumeDb() const { return m_metronome.getVolumeDB(); }
    QString volumeText() const;
    int beat() const { return static_cast<int>(m_metronome.getBeatPosition()); }

    void setTempo(qreal bpm) { m_metronome.setTempo(static_cast<float>(bpm)); }
    void setBeats(int beats) { m_metronome.setBeatsPerMeasure(beats); }
    void setSound(int preset) { m_metronome.setSoundPreset(preset); }
    void setVolumeDb(qreal db);
    void setBeat(int beat);

    Q_INVOKABLE void toggle();
    /// Off, and back to the first beat.
    Q_INVOKABLE void stop();
    Q_INVOKABLE void tap();
    /// False while a tool that records or plays keeps the time itself. The player is told, in a
    /// line that covers none of that tool's keys.
    Q_INVOKABLE bool checkFree() const;

signals:
    void activeChanged();
    void settingsChanged();
    void volumeChanged();
    void beatChanged();

private:
    void metronomeSettingsChanged() override { emit settingsChanged(); }
    void metronomeActiveChanged() override { emit activeChanged(); }
    void metronomeBeatChanged() override { emit beatChanged(); }

    IMetronome& m_metronome = mainController().practice->metronome;
};
