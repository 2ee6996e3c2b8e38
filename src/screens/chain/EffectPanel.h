#pragma once

#include <QtQml/qqmlregistration.h>

#include <QAbstractListModel>
#include <QSizeF>

#include "app/chain/SoundFlowController.h"
#include "screens/chain/EffectLook.h"
#include "screens/chain/panelLayout.h"

/// The selected effect with all its controls, each in its place on the panel. Follows the effect,
/// whoever turns it.
class EffectPanel : public QAbstractListModel, private IFxObserver {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString key READ key NOTIFY effectChanged)
    Q_PROPERTY(QString name READ name NOTIFY effectChanged)
    Q_PROPERTY(QString kind READ kind NOTIFY effectChanged)
    Q_PROPERTY(QString category READ category NOTIFY effectChanged)
    Q_PROPERTY(QString figure READ figure NOTIFY effectChanged)
    Q_PROPERTY(QString picture READ picture NOTIFY effectChanged)
    /// The QML file that draws it.
    Q_PROPERTY(QString editor READ editor NOTIFY effectChanged)
    /// Of its tile's menu, besides changing it.
    Q_PROPERTY(QStringList actions READ actions NOTIFY effectChanged)
    Q_PROPERTY(bool on READ isOn NOTIFY onChanged)

    Q_PROPERTY(bool compact MEMBER m_compact WRITE setCompact NOTIFY arranged)
    /// Without the lip.
    Q_PROPERTY(QSizeF size MEMBER m_size WRITE setSize NOTIFY arranged)
    Q_PROPERTY(Form form READ form NOTIFY arranged)
    /// Whether it needs the room of the chain's tiles.
    Q_PROPERTY(bool folds READ folds NOTIFY foldsChanged)
    /// Whether treadles or faders need the string's room.
    Q_PROPERTY(bool tall READ isTall NOTIFY arranged)
    Q_PROPERTY(int pages READ pages NOTIFY arranged)
    /// {title, place, page, member}: the row of one of its controls.
    Q_PROPERTY(QVariantList cards READ cards NOTIFY arranged)

public:
    enum Form { Pedal, Amp, Rack };
    Q_ENUM(Form)
    enum Kind { Knob, CentredKnob, SteppedKnob, Switch, List, Fader, Treadle, ReadOut };
    Q_ENUM(Kind)
    enum Role {
        // of the parameter
        Label = Qt::UserRole,
        Control,
        Value,
        ValueText,
        Lit,  // for switches
        Default,
        // of its range
        From,
        To,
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
    QString figure() const { return m_look.figure; }
    QString picture() const { return m_look.picture; }
    QString editor() const { return m_editor; }
    QStringList actions() const { return m_descriptor ? actionsOf(*m_descriptor) : QStringList(); }
    bool isOn() const { return m_fx && m_fx->active; }

    void setCompact(bool compact);
    void setSize(QSizeF size);
    Form form() const { return static_cast<Form>(m_form); }
    bool folds() const { return foldsChain(m_rows.size(), m_compact); }
    bool isTall() const;
    int pages() const { return m_layout.pages; }
    QVariantList cards() const;

    Q_INVOKABLE void setValue(int row, qreal value);
    /// Between the two stops of a switch.
    Q_INVOKABLE void flip(int row);
    Q_INVOKABLE void toggle();
    Q_INVOKABLE void act(int action) { ::act(*m_descriptor, action); }

signals:
    void effectChanged();
    void onChanged();
    void arranged();
    void foldsChanged();
    /// A finger came to one of the controls, or left it.
    void held(bool isHeld);
    /// By a finger, a pedal or a foot controller.
    void turned(const QString& label, const QString& text);

private:
    /// A parameter that can be seen.
    struct Row {
        int parameter;
        const ParamRow* param;
    };

    void OnFxActiveStateChanged(CFx* fx) override;
    void OnFxParameterValueChanged(CFx* fx, int parameter) override;
    void OnObservableWillDie() override { m_fx = nullptr; }

    void follow();
    void arrange();
    bool isAtLastStop(const Row& row) const;
    /// Whether a switch stands at its lit side.
    bool isLit(int row) const;
    void listenToPedals();
    static void forgetPedals();
    QVariantList stopsOf(const Row& row) const;
    QStringList textsOf(const Row& row) const;
    QString textOf(const Row& row) const;
    QString shortTextOf(const Row& row) const;

    SoundFlowController& m_flow = soundFlowController();
    CFx* m_fx = nullptr;
    IFxDescriptor* m_descriptor = nullptr;
    std::vector<ParamRow> m_table;  // a copy: that of a user-built model goes with it
    EffectLook m_look;
    QString m_editor;
    std::vector<Row> m_rows;
    PanelLayout m_layout;
    PanelForm m_form = PanelForm::Pedal;
    QSizeF m_size{1160, 401};
    bool m_compact = false;
};
