#pragma once

#include <QtQml/qqmlregistration.h>

#include <QAbstractListModel>

#include "app/chain/SoundFlowController.h"
#include "screens/chain/EffectLook.h"

/// The effects of the chain as tiles in a row. Follows the chain, whoever changes it.
class ChainStrip : public QAbstractListModel,
                   private IVectorObserver<qk::audioprocessor::AudioProcessor*>,
                   private IFxObserver {
    Q_OBJECT
    QML_ELEMENT
    /// The width of the row, and what its tiles keep between them at least.
    Q_PROPERTY(qreal room MEMBER m_room WRITE setRoom NOTIFY arranged)
    Q_PROPERTY(bool compact MEMBER m_compact WRITE setCompact NOTIFY arranged)
    /// Of the tiles, in a window that is larger than the design's.
    Q_PROPERTY(qreal growth MEMBER m_growth WRITE setGrowth NOTIFY arranged)
    /// Of all tiles; more than the room when they scroll.
    Q_PROPERTY(qreal length READ length NOTIFY arranged)
    Q_PROPERTY(int current READ current NOTIFY currentChanged)
    Q_PROPERTY(int count READ count NOTIFY arranged)

public:
    enum Role {
        Key = Qt::UserRole,
        Name,
        Kind,
        Category,
        Figure,
        HasWindow,  // an amp or a cabinet
        Picture,
        On,
        Note,  // why it is off, where that isn't the player's choice
        Left,
        Width,
    };

    explicit ChainStrip(QObject* parent = nullptr);
    ~ChainStrip() override;

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

    void setRoom(qreal room);
    void setCompact(bool compact);
    void setGrowth(qreal growth);
    qreal length() const;
    int count() const { return rowCount(); }
    int current() const;

    Q_INVOKABLE void select(int place);
    Q_INVOKABLE void switchOn(int place, bool on);
    /// Changes places with the neighbour at the left (-1) or at the right (1), if there is one.
    Q_INVOKABLE void step(int place, int way) { m_flow.exchangeFx(place, place + way); }
    /// A tile is held with its left edge there, and lifted by so much of its way. Returns its
    /// place.
    Q_INVOKABLE int drag(int place, qreal left);
    Q_INVOKABLE void lift(int place, qreal by);

signals:
    void arranged();
    void currentChanged();
    /// An effect broke while it played, and was switched off.
    void broken(const QString& name);

private:
    void OnItemReplaced(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemWillInsert(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemInserted(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemRemoved(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemsExchanged(int first, int second) override;
    void OnFxActiveStateChanged(CFx* fx) override;
    void OnFxParameterValueChanged(CFx* fx, int parameter) override;
    void OnFxFailed(CFx* fx) override;

    struct Tile {
        CFx* fx;
        EffectLook look;
        int controls;  // on its panel
    };
    Tile follow(qk::audioprocessor::AudioProcessor* fx);
    int placeOf(CFx* fx) const;
    void arrange();

    SoundFlowController& m_flow = soundFlowController();
    std::vector<Tile> m_tiles;
    std::vector<double> m_widths;
    std::vector<double> m_lefts;
    qreal m_room = 1192.0;
    qreal m_growth = 1.0;
    bool m_compact = false;
};
