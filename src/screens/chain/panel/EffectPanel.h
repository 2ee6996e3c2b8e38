#pragma once

#include <QtQml/qqmlregistration.h>

#include <QAbstractListModel>
#include <QTimer>

#include "app/chain/SoundFlowController.h"
#include "screens/chain/EffectLook.h"
#include "screens/chain/layout/panelLayout.h"
#include "screens/chain/panel/controlState.h"

/// The selected effect with all its controls, each in its place on the panel. Follows the effect,
/// whoever turns it.
class EffectPanel : public QAbstractListModel, private IFxObserver {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString key READ key NOTIFY effectChanged)
    Q_PROPERTY(QString name READ name NOTIFY effectChanged)
    Q_PROPERTY(QString kind READ kind NOTIFY effectChanged)
    Q_PROPERTY(QString category READ category NOTIFY effectChanged)
    Q_PROPERTY(QString figure READ figure NOTIFY figureChanged)
    /// An amp or a cabinet.
    Q_PROPERTY(bool hasWindow READ hasWindow NOTIFY figureChanged)
    Q_PROPERTY(QString picture READ picture NOTIFY effectChanged)
    /// The QML file that draws it.
    Q_PROPERTY(QString editor READ editor NOTIFY effectChanged)
    /// Of its tile's menu, besides changing it.
    Q_PROPERTY(QVariantList actions READ actions NOTIFY effectChanged)
    Q_PROPERTY(bool on READ isOn NOTIFY onChanged)
    /// Why it is off and can't be switched on; else empty.
    Q_PROPERTY(QString note READ note NOTIFY onChanged)
    /// While it is shown, it reads the meters and what the effect changed by itself ten times a
    /// second.
    Q_PROPERTY(bool shown READ isShown WRITE setShown NOTIFY shownChanged)

    // The room, as in PanelRoom.
    Q_PROPERTY(bool compact READ isCompact WRITE setCompact NOTIFY roomChanged)
    Q_PROPERTY(QSizeF size READ size WRITE setSize NOTIFY roomChanged)
    /// What the panel's height gains when the chain folds.
    Q_PROPERTY(qreal foldGain MEMBER m_foldGain WRITE setFoldGain NOTIFY roomChanged)

    // What it makes of it, as in PanelLayout.
    Q_PROPERTY(Form form READ form NOTIFY arranged)
    Q_PROPERTY(bool folds READ folds NOTIFY arranged)
    Q_PROPERTY(QStringList pages READ pages NOTIFY arranged)
    Q_PROPERTY(QRectF controlsRoom READ controlsRoom NOTIFY arranged)
    Q_PROPERTY(QRectF window READ window NOTIFY arranged)
    Q_PROPERTY(qreal switchSize READ switchSize NOTIFY arranged)
    Q_PROPERTY(qreal stringY READ stringY NOTIFY arranged)
    Q_PROPERTY(qreal amplitude READ amplitude NOTIFY arranged)
    /// {title, place, page, toggle}: the row of its switch, or -1.
    Q_PROPERTY(QVariantList cards READ cards NOTIFY arranged)
    /// {label, place, page}, and for each {level, text}.
    Q_PROPERTY(QVariantList meters READ meters NOTIFY arranged)
    Q_PROPERTY(QVariantList readings READ readings NOTIFY readingsChanged)

public:
    enum Form { Pedal, Amp, Rack };
    Q_ENUM(Form)
    enum Kind { Knob, CentredKnob, SteppedKnob, Switch, List, Fader, Treadle, ReadOut };
    Q_ENUM(Kind)
    enum Role {
        // of the parameter
        Label = Qt::UserRole,
        WholeLabel,  // with its card's title
        Control,
        Value,
        Position,  // of a smooth control, 0 to 1
        ValueText,
        Lit,  // for switches
        Default,
        DefaultPosition,
        Stops,
        Texts,
        // on the panel
        Place,
        Diameter,
        Page,
        IsHead,
        IsBeside,
        Awake,  // not in a card that is switched off
    };

    explicit EffectPanel(QObject* parent = nullptr);
    ~EffectPanel() override;

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

    QString key() const { return m_look.key; }
    QString name() const { return m_look.name; }
    QString kind() const { return m_look.kind; }
    QString category() const { return m_look.category; }
    QString figure() const { return wordOf(m_look.figure); }
    bool hasWindow() const { return ::hasWindow(m_look.figure); }
    QString picture() const { return m_look.picture; }
    QString editor() const { return m_editor; }
    QVariantList actions() const {
        return m_descriptor ? actionsOf(*m_descriptor) : QVariantList();
    }
    bool isOn() const { return m_fx && m_fx->active; }
    QString note() const { return m_fx ? m_flow.noteOn(*m_fx) : ""; }
    bool isShown() const { return m_poll.isActive(); }
    void setShown(bool shown);

    bool isCompact() const { return m_compact; }
    QSizeF size() const { return m_size; }
    void setCompact(bool compact) { changeRoom(m_compact, compact); }
    void setSize(QSizeF size) { changeRoom(m_size, size); }
    void setFoldGain(qreal gain) { changeRoom(m_foldGain, gain); }

    const PanelLayout& layout() const { return m_layout; }
    Form form() const { return static_cast<Form>(m_layout.form); }
    bool folds() const { return m_layout.folds; }
    QStringList pages() const { return m_layout.pages; }
    QRectF controlsRoom() const { return m_layout.room; }
    QRectF window() const { return m_layout.window; }
    qreal switchSize() const { return m_layout.switchSize; }
    qreal stringY() const { return m_layout.stringY; }
    qreal amplitude() const { return m_layout.amplitude; }
    QVariantList cards() const;
    QVariantList meters() const;
    QVariantList readings() const;

    Q_INVOKABLE void setValue(int row, qreal value);
    /// Of a smooth control, 0 to 1 along its span.
    Q_INVOKABLE void setPosition(int row, qreal position);
    /// Between the two stops of a switch.
    Q_INVOKABLE void flip(int row);
    Q_INVOKABLE void toggle();

signals:
    void effectChanged();
    void figureChanged();
    void onChanged();
    void shownChanged();
    void roomChanged();
    void arranged();
    void readingsChanged();
    /// A finger came to one of the controls, or left it.
    void held(bool isHeld);
    /// By a finger, a pedal or a foot controller.
    void turned(const QString& label, const QString& text);

private:
    /// A parameter that can be seen.
    struct Row {
        int parameter;
        const ParamRow* param;
        ControlState state;
    };

    void OnFxActiveStateChanged(CFx* fx) override;
    void OnFxParameterValueChanged(CFx* fx, int parameter) override;
    void OnObservableWillDie() override { m_fx = nullptr; }

    template <class T>
    void changeRoom(T& measure, const T& to) {
        if (measure == to) return;
        measure = to;
        emit roomChanged();
        rearrange();
    }
    DSPLib::MultiChannelFx* effect() const { return m_fx ? m_fx->GetEffect() : nullptr; }
    void follow();
    void takeRows(std::span<const ParamRow> table);
    void takeMeters();
    /// Tells of whatever is no longer as it is shown.
    void refresh();
    void readMeters();
    void arrange();
    void rearrange();
    void tellAll(const QList<int>& roles);

    SoundFlowController& m_flow = soundFlowController();
    CFx* m_fx = nullptr;
    IFxDescriptor* m_descriptor = nullptr;
    std::vector<ParamRow> m_table;  // a copy: that of a user-built model goes with it
    std::vector<int> m_order;       // of the parameters on the panel
    EffectLook m_look;
    QString m_editor;
    QString m_note;  // as last told
    std::vector<Row> m_rows;
    std::span<const MeterRow> m_meters;
    std::vector<MeterReading> m_readings;
    QTimer m_poll;

    PanelContent m_content;
    PanelLayout m_layout;
    QSizeF m_size{1160, 401};
    qreal m_foldGain = 136.0;
    bool m_compact = false;
};
