#pragma once

#include <QObject>

class CVrillModel;

/// One of the song player's knobs, as a value from 0 to 1 whose middle changes nothing. It follows
/// the model, whoever set that. Main thread.
class SongKnob : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString label READ label CONSTANT)
    Q_PROPERTY(qreal value READ value NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)

public:
    enum Kind { Speed, Pitch, Volume };

    SongKnob(Kind kind, CVrillModel& model, QObject* parent)
        : QObject(parent), kind(kind), m_model(model) {}

    QString label() const;
    qreal value() const;
    QString text() const;
    Q_INVOKABLE void turnTo(qreal value);

    const Kind kind;

signals:
    void changed();
    /// By a finger or a foot switch.
    void turned();

private:
    CVrillModel& m_model;
    double m_turnedTo = 0.5;
};
