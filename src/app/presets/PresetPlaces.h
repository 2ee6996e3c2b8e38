#pragma once

#include <QAbstractListModel>
#include <array>

#include "engine/presets/PresetManager.h"

/// The 32 slots of a bank: "2B", the name of the preset, and whether there is one.
class PresetPlaces : public QAbstractListModel {
    Q_OBJECT

public:
    enum Role { LabelRole = Qt::UserRole, NameRole, ExistsRole, DamagedRole };

    const std::string& bank() const { return m_bank; }
    void showBank(const std::string& bank);
    /// Its file changed.
    void refresh(int slot);

    const QString& nameOf(int slot) const { return m_places.at(std::size_t(slot)).name; }
    bool exists(int slot) const { return m_places.at(std::size_t(slot)).exists; }
    /// Its file is no preset that can be read.
    bool isDamaged(int slot) const { return m_places.at(std::size_t(slot)).isDamaged; }

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    struct Place {
        QString name;
        bool exists = false;
        bool isDamaged = false;
    };
    void read(int slot);

    std::string m_bank;
    std::array<Place, PresetManager::kSlots> m_places;
};
