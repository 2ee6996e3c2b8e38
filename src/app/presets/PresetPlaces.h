#pragma once

#include <QAbstractListModel>
#include <QFileSystemWatcher>
#include <QTimer>
#include <array>

#include "engine/chain/FxDescriptorManager.h"
#include "engine/presets/PresetManager.h"

/// What a preset says of itself beside its name.
struct PresetLabels {
    std::string description;
    std::string category = "Rock";
};

/// The 32 slots of a bank: "2B", the name of the preset, and whether there is one.
class PresetPlaces : public QAbstractListModel {
    Q_OBJECT

public:
    enum Role { LabelRole = Qt::UserRole, NameRole, ExistsRole, DamagedRole };

    /// Which presets can be played depends on the effects that there are.
    explicit PresetPlaces(IFxDescriptorProvider& effects);

    struct Place {
        QString name;
        PresetLabels labels;
        bool exists = false;
        bool isDamaged = false;  // its file is no preset that can be read
        bool isPlayable = false;
    };
    /// What stands in a place of any bank, from its file.
    Place read(const PresetSlot& slot) const;
    /// "2B Small Hours"; "" for an empty one.
    QString titleOf(const PresetSlot& slot) const;

    const std::string& bank() const { return m_bank; }
    /// And follows what other programs put there.
    void showBank(const std::string& bank);
    void readAnew() { showBank(m_bank); }

    const QString& nameOf(int slot) const { return m_places.at(std::size_t(slot)).name; }
    bool exists(int slot) const { return m_places.at(std::size_t(slot)).exists; }
    bool isDamaged(int slot) const { return m_places.at(std::size_t(slot)).isDamaged; }
    /// Also false for a number that no slot has.
    bool isPlayable(int slot) const {
        return slot >= 0 && slot < PresetManager::kSlots &&
               m_places.at(std::size_t(slot)).isPlayable;
    }

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    IFxDescriptorProvider& m_effects;
    std::string m_bank;
    std::array<Place, PresetManager::kSlots> m_places;
    QFileSystemWatcher m_folder;
    QTimer m_settled;  // a file that appears isn't written yet
};
