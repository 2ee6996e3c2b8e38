#pragma once

#include <QtQml/qqmlregistration.h>

#include <QAbstractListModel>

#include "app/chain/FxTrial.h"
#include "screens/chain/EffectLook.h"

/// What may take the place of the selected effect: one category at a time, kin beside kin.
class FxPicker : public QAbstractListModel {
    Q_OBJECT
    QML_ELEMENT
    /// "Amp", "NG"... Choosing the one that is shown fills the list anew.
    Q_PROPERTY(QString category READ category WRITE displayCategory NOTIFY categoryChanged)
    /// Amplifiers only give way to amplifiers.
    Q_PROPERTY(bool forAmp READ isForAmp NOTIFY categoryChanged)
    /// The effect that stands there now; -1 when it is of another category.
    Q_PROPERTY(int current READ current NOTIFY categoryChanged)

public:
    enum Role { Key = Qt::UserRole, Name, Kind, Category, Figure, Picture, Controls };

    explicit FxPicker(QObject* parent = nullptr);

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

    QString category() const { return m_category; }
    bool isForAmp() const { return m_forAmp; }
    int current() const;

    /// False when nothing is selected, and there is nothing to pick for.
    Q_INVOKABLE bool begin();
    /// When another place is selected: keeps what was tried, and shows the offers for that one.
    Q_INVOKABLE void followSelection();
    void displayCategory(const QString& category);
    /// Tries it.
    Q_INVOKABLE void pick(int row);
    /// The effect that stood there when the offers for its place were shown.
    Q_INVOKABLE void bringBack();
    /// What is heard is chosen.
    Q_INVOKABLE void end() { m_flow.endTrial(); }
    /// It stays, but what wasn't saved before is on offer.
    Q_INVOKABLE void leave() { m_flow.leaveTrial(); }

signals:
    void categoryChanged();

private:
    struct Offer {
        IFxDescriptor* descriptor;
        EffectLook look;
    };

    SoundFlowController& m_flow = soundFlowController();
    std::vector<Offer> m_offers;
    QString m_category;
    bool m_forAmp = false;
};
