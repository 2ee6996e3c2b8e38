#pragma once

#include <QObject>
#include <QtNumeric>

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
    /// A finger takes hold of it, or lets go. While it holds the pitch, a long turn goes by whole
    /// semitones, and a short one is fine tuning.
    Q_INVOKABLE void hold(bool isHeld);

    const Kind kind;

signals:
    void changed();
    /// By a finger or a foot switch.
    void turned();

private:
    float setting() const;

    CVrillModel& m_model;
    double m_turnedTo = 0.5;
    float m_turnedInto = qQNaN();  // the setting that this gave; NaN once the finger has left
    double m_heldAt = qQNaN();     // the value when the finger came; NaN without one
};
