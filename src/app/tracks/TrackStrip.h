#pragma once

#include <QObject>
#include <array>

class RecorderProject;

/// One strip of the recorder's mixer. Main thread.
class TrackStrip : public QObject {
    Q_OBJECT
    Q_PROPERTY(int track READ track CONSTANT)
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(bool hasSound READ hasSound NOTIFY changed)
    /// What was there has gone, or a part of it.
    Q_PROPERTY(bool lacksSound READ lacksSound NOTIFY changed)
    Q_PROPERTY(bool isArmed READ isArmed NOTIFY changed)
    Q_PROPERTY(bool isMuted READ isMuted NOTIFY changed)
    Q_PROPERTY(bool isSoloed READ isSoloed NOTIFY changed)
    /// By its mute, or by the solo of another.
    Q_PROPERTY(bool isSilenced READ isSilenced NOTIFY changed)
    // Positions, 0 to 1.
    Q_PROPERTY(qreal fader READ fader NOTIFY changed)
    Q_PROPERTY(qreal unityPosition READ unityPosition CONSTANT)
    Q_PROPERTY(qreal pan READ pan NOTIFY changed)
    Q_PROPERTY(qreal leftLevel READ leftLevel NOTIFY metered)
    Q_PROPERTY(qreal rightLevel READ rightLevel NOTIFY metered)
    /// "-3.10 dB", and for the strip itself "−3.1".
    Q_PROPERTY(QString faderText READ faderText NOTIFY changed)
    Q_PROPERTY(QString shortFaderText READ shortFaderText NOTIFY changed)
    Q_PROPERTY(QString panText READ panText NOTIFY changed)

public:
    /// The project outlives it.
    TrackStrip(RecorderProject& project, int track, QObject* parent)
        : QObject(parent), m_project(project), m_track(track) {}

    int track() const { return m_track; }
    QString title() const;
    bool hasSound() const;
    bool lacksSound() const;
    bool isArmed() const;
    bool isMuted() const;
    bool isSoloed() const;
    bool isSilenced() const;
    qreal fader() const;
    qreal unityPosition() const;
    qreal pan() const;
    qreal leftLevel() const { return m_levels[0]; }
    qreal rightLevel() const { return m_levels[1]; }
    QString faderText() const;
    QString shortFaderText() const;
    QString panText() const;

    Q_INVOKABLE void setFader(qreal position);
    Q_INVOKABLE void setPan(qreal position);
    Q_INVOKABLE void toggleMute();
    Q_INVOKABLE void toggleSolo();
    /// A blank one brings back the first.
    Q_INVOKABLE void setTitle(const QString& title);

    /// Takes the peaks since the last call; without `showsPeaks` the meters are cleared.
    void updateMeters(bool showsPeaks);

signals:
    void changed();
    void metered();

private:
    double faderDb(int decimals) const;

    RecorderProject& m_project;
    const int m_track;
    std::array<float, 2> m_levels = {};
};
