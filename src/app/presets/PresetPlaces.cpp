/*
 * Reads the slots of one bank from their files and offers them as the rows of a list model.
 * showBank fills m_places, from which data() and the short getters answer, while read and titleOf
 * go to the file at each call and reach any bank. A watcher on the bank's folder starts a timer,
 * and that reads the bank anew when the folder has come to rest.
 */
#include "app/presets/PresetPlaces.h"

#include "engine/presets/PresetEntry.h"

PresetPlaces::PresetPlaces(IFxDescriptorProvider& effects) : m_effects(effects) {
    m_settled.setSingleShot(true);
    // Each change of the folder starts the time anew: changes at 0 and 300 ms lead to one reading
    // at 800 ms.
    m_settled.setInterval(500);
    m_settled.callOnTimeout(this, [this] { readAnew(); });
    connect(&m_folder, &QFileSystemWatcher::directoryChanged, &m_settled,
            qOverload<>(&QTimer::start));
}

void PresetPlaces::showBank(const std::string& bank) {
    m_bank = bank;
    const auto folder = PresetManager::defaultManager().pathOfBank(bank);
    // One folder at most is watched at a time. The checks keep empty lists and paths from the
    // watcher, which would warn of them.
    if (const auto before = m_folder.directories(); !before.isEmpty()) m_folder.removePaths(before);
    if (!folder.empty()) m_folder.addPath(QString::fromStdString(folder));
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        m_places.at(std::size_t(slot)) = read({bank, slot});
    }
    emit dataChanged(index(0), index(PresetManager::kSlots - 1));
}

PresetPlaces::Place PresetPlaces::read(const PresetSlot& slot) const {
    const PresetManager& manager = PresetManager::defaultManager();
    if (!manager.presetExistWithIndex(slot)) return {};
    const auto preset = manager.openAsXmlDocAtPath(manager.filePathOfPresetNumber(slot));
    // A file that can't be read or has another root still takes up its slot, so it exists but is
    // damaged and not playable.
    if (!preset || preset->root().name() != "VoxariPreset") return {{}, {}, true, true, false};
    const auto text = [root = preset->root()](const char* attribute, const std::string& otherwise) {
        return root.attribute(attribute).value_or(otherwise);
    };
    return {QString::fromStdString(PresetManager::shownName(text("name", ""))),
            {text("description", ""), text("category", PresetLabels().category)},
            true,
            false,
            bool(readPlayablePreset(*preset, m_effects))};
}

QString PresetPlaces::titleOf(const PresetSlot& slot) const {
    const Place place = read(slot);
    if (!place.exists) return "";
    const QString name = place.isDamaged        ? "Damaged"
                         : place.name.isEmpty() ? "Untitled"
                                                : place.name;
    return PresetManager::numericIndexToString(slot.index).c_str() + (" " + name);
}

int PresetPlaces::rowCount(const QModelIndex& parent) const {
    // A list has no rows beneath its rows.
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
