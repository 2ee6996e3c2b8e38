#include "app/presets/PresetPlaces.h"

namespace {

bool isPreset(const std::filesystem::path& file) {
    const auto document = PresetManager::defaultManager().openAsXmlDocAtPath(file);
    return document && document->root().name() == "VoxariPreset";
}

}  // namespace

void PresetPlaces::showBank(const std::string& bank) {
    m_bank = bank;
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) read(slot);
    emit dataChanged(index(0), index(PresetManager::kSlots - 1));
}

void PresetPlaces::refresh(int slot) {
    if (slot < 0 || slot >= PresetManager::kSlots) return;
    read(slot);
    emit dataChanged(index(slot), index(slot));
}

void PresetPlaces::read(int slot) {
    const PresetManager& manager = PresetManager::defaultManager();
    Place& place = m_places.at(std::size_t(slot));
    place.exists = manager.presetExistWithIndex(slot, m_bank);
    place.name =
        QString::fromStdString(place.exists ? manager.nameOfPresetNumber(slot, m_bank) : "");
    place.isDamaged = place.exists && place.name.isEmpty() &&
                      !isPreset(manager.filePathOfPresetNumber(slot, m_bank));
}

int PresetPlaces::rowCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : PresetManager::kSlots;
}

QVariant PresetPlaces::data(const QModelIndex& at, int role) const {
    if (!at.isValid()) return {};
    switch (role) {
        case LabelRole: return PresetManager::numericIndexToString(at.row()).c_str();
        case NameRole: return nameOf(at.row());
        case ExistsRole: return exists(at.row());
        case DamagedRole: return isDamaged(at.row());
    }
    return {};
}

QHash<int, QByteArray> PresetPlaces::roleNames() const {
    return {
        {LabelRole, "label"}, {NameRole, "name"}, {ExistsRole, "exists"}, {DamagedRole, "damaged"}};
}
