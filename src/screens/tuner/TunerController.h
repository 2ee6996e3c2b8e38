#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QTimer>
#include <cmath>

#include "app/MainController.h"

/// Posted with true or false when a tuner comes or goes, on whichever screen.
inline constexpr char kTunerListens[] = "Tuner.Listens";

/// What a tuner shows, calm enough for the eye. The tuner listens, and the guitar is silent, while
/// one of these is active.
class TunerController : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool active READ isActive WRITE setActive NOTIFY activeChanged)
    /// Nothing was heard yet: the rest has no meaning.
    Q_PROPERTY(bool isNew READ isNew NOTIFY updated)
    /// A string sounds. Without one, note and frequency are those heard last.
    Q_PROPERTY(bool hasPitch READ hasPitch NOTIFY updated)
    /// "Play a string", "In tune" or "+7 cents, tune down".
    Q_PROPERTY(QString advice READ advice NOTIFY updated)
    Q_PROPERTY(bool isInTune READ isInTune NOTIFY updated)
    Q_PROPERTY(QString note READ note NOTIFY updated)
    Q_PROPERTY(int octave READ octave NOTIFY updated)
    Q_PROPERTY(qreal hz READ hz NOTIFY updated)
    Q_PROPERTY(qreal cents MEMBER m_currentCent NOTIFY updated)
    /// In octaves from C, for a strip of notes. Goes the short way round: any number.
    Q_PROPERTY(qreal position MEMBER m_currentNote NOTIFY updated)
    /// 0 to 1: how surely it is in tune.
    Q_PROPERTY(qreal glow MEMBER m_glow NOTIFY updated)
    /// Of the needle: fades when the note is over.
    Q_PROPERTY(qreal strength MEMBER m_strength NOTIFY updated)

public:
    explicit TunerController(QObject* parent = nullptr);
    ~TunerController() override { setActive(false); }

    bool isActive() const { return m_timer.isActive(); }
    void setActive(bool active);
    bool isNew() const { return m_reading.hz == 0.0f; }
    bool hasPitch() const { return m_reading.isPitch; }
    bool isInTune() const { return hasPitch() && std::abs(m_currentCent) < 1.0; }
    QString advice() const;
    QString note() const { return kNoteNames[static_cast<std::size_t>(m_reading.note)]; }
    int octave() const { return m_reading.octave; }
    qreal hz() const { return m_reading.hz; }

signals:
    void activeChanged();
    void updated();

private:
    void update();
    void startAnew();

    static constexpr double kFaint = 0.3;

    TunerModel& m_model = mainController().practice->tuner;
    TunerReading m_reading;
    QTimer m_timer;
    double m_currentCent = 0.0;
    double m_currentNote = 0.0;
    double m_glow = 0.0;
    double m_strength = kFaint;
};
