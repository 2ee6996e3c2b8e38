#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QStringList>

/// What the player has set for the tuner. A change is stored and heard at once.
class TunerSettings : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(qreal a4Hz READ a4Hz WRITE setA4Hz NOTIFY changed)  // 400 to 500
    Q_PROPERTY(int temperament READ temperament WRITE setTemperament NOTIFY changed)
    Q_PROPERTY(int transposition READ transposition WRITE setTransposition NOTIFY changed)
    Q_PROPERTY(int damping READ damping WRITE setDamping NOTIFY changed)
    /// The three thresholds, from 0 to 1, and where they stand at first.
    Q_PROPERTY(QList<qreal> thresholds READ thresholds NOTIFY changed)
    Q_PROPERTY(QList<qreal> initialThresholds READ initialThresholds CONSTANT)
    Q_PROPERTY(QString summary READ summary NOTIFY changed)

public:
    /// To the tuner, from what is stored.
    static void apply();

    static qreal a4Hz();
    static int temperament();
    static int transposition();
    static int damping();
    static QList<qreal> thresholds();
    static QList<qreal> initialThresholds();
    QString summary() const;

    void setA4Hz(qreal hz);
    void setTemperament(int code);
    void setTransposition(int semitones);
    void setDamping(int code);
    Q_INVOKABLE void setThreshold(int which, qreal value);

    /// The part of its way that the needle goes in a twentieth of a second.
    static double needleSpeed();

signals:
    void changed();

private:
    void store(const char* key, int value);
    void tell();
};
