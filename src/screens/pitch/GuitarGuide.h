#pragma once

#include <QtQml/qqmlregistration.h>

#include <QTimer>

#include "app/chain/SoundFlowController.h"

class GuitarModelingFx;

/// Behind the panel of guitar modelling, for the selected effect: what is chosen, and the steps of
/// the analysis. An analysis needs the player's eyes, so it is cancelled when the panel goes.
class GuitarGuide : public QObject, private IFxObserver {
    Q_OBJECT
    QML_ELEMENT
    /// While it is shown, it looks at the effect ten times a second.
    Q_PROPERTY(bool shown READ isShown WRITE setShown NOTIFY changed)
    Q_PROPERTY(QStringList guitars READ guitars CONSTANT)
    Q_PROPERTY(QStringList pickups READ pickups CONSTANT)
    Q_PROPERTY(int guitar READ guitar NOTIFY changed)
    Q_PROPERTY(int pickup READ pickup NOTIFY changed)
    Q_PROPERTY(int toneSet READ toneSet NOTIFY changed)
    Q_PROPERTY(bool isAnalysed READ isAnalysed NOTIFY changed)
    Q_PROPERTY(bool plays READ plays NOTIFY changed)

    Q_PROPERTY(Step step READ step NOTIFY changed)
    /// 0 no signal, 1 too quiet, 2 good, 3 too loud.
    Q_PROPERTY(int level READ level NOTIFY changed)
    Q_PROPERTY(int plucks READ plucks NOTIFY changed)
    Q_PROPERTY(QString instruction READ instruction NOTIFY changed)
    Q_PROPERTY(QString hint READ hint NOTIFY changed)
    Q_PROPERTY(QString progress READ progress NOTIFY changed)

public:
    enum Step { Playing, Checking, Plucking };
    Q_ENUM(Step)

    explicit GuitarGuide(QObject* parent = nullptr);
    ~GuitarGuide() override;

    bool isShown() const { return m_poll.isActive(); }
    void setShown(bool shown);

    static QStringList guitars();
    static QStringList pickups();
    int guitar() const { return m_state.guitar; }
    int pickup() const { return m_state.pickup; }
    int toneSet() const { return m_state.toneSet; }
    bool isAnalysed() const { return m_state.isAnalysed; }
    bool plays() const { return m_state.plays; }
    Step step() const { return m_state.step; }
    int level() const { return m_state.level; }
    int plucks() const { return m_state.plucks; }
    QString instruction() const;
    QString hint() const;
    QString progress() const;

    // A choice is heard at once, also where a preset left the effect standing by.
    Q_INVOKABLE void chooseGuitar(int guitar);
    Q_INVOKABLE void choosePickup(int pickup);
    Q_INVOKABLE void chooseToneSet(int toneSet);
    Q_INVOKABLE void play();

    Q_INVOKABLE void begin();
    Q_INVOKABLE void repeatFret();
    Q_INVOKABLE void cancel();

signals:
    void changed();
    void failed(const QString& reason);

private:
    enum class Trouble { None, Muted, Stopped, LongWait };
    struct State {
        int guitar = 0, pickup = 0, toneSet = 0;
        bool isAnalysed = false, plays = false;
        Step step = Playing;
        int level = 0, position = 0, positions = 0, plucks = 0;
        Trouble trouble = Trouble::None;

        bool operator==(const State&) const = default;
    };

    void OnFxActiveStateChanged(CFx* fx) override;
    void OnFxParameterValueChanged(CFx*, int) override { refresh(); }
    void OnObservableWillDie() override { m_fx = nullptr; }

    void follow();
    void release();
    void choose(int parameter, float value);
    /// Takes the next step once the effect is ready for it.
    void poll();
    void refresh();
    Trouble troubleIn(const State& now) const;

    GuitarModelingFx* m_fx = nullptr;
    State m_state;
    QTimer m_poll;
};
