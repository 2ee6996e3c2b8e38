/*
 * Shows the downloaded presets as one searchable section, plays the one that is tapped and can
 * write it to a slot. appear() reads the folder anew each time, so the list follows what has been
 * added or removed. The file's path is the item's id, and m_selectedPath carries it from the tap
 * to assignToBank().
 */
#include "screens/cloud/lists/HarvoCloudMyPresetsTableViewController.h"

#include "cloud/presets/presetActions.h"
#include "core/formats/json.h"

using Downloaded = HarvoCloudMyPresetsTableViewController;

Downloaded::HarvoCloudMyPresetsTableViewController(QObject* parent) : CloudView(parent) {
    m_list.searchType = ListModel::Search::PartWithoutAccents;
    m_list.searchHeaderTitle = "Search Results";
    m_list.sectionHeaderType = ListModel::Show::Always;
    m_list.showCountInFooter = false;
    m_list.didSelectObject = [this](const ListItem& item) {
        m_selectedPath = item.id.toStdString();
        postNotification({"LoadPreset", "", jsonObject({{"presetPath", m_selectedPath}})});
    };
}

void Downloaded::appear() {
    const PresetManager& presets = PresetManager::defaultManager();
    ListSection all{{}, "Downloaded Presets"};
    for (const std::string& fileName : presets.downloadedPresetFilePaths()) {
        const std::string path = presets.downloadedPresetDir() / fileName;
        const QString name = QString::fromStdString(presets.nameOfPresetFileAtPath(path));
        all.items.push_back({.id = QString::fromStdString(path),
                             .text = name.isEmpty() ? "Untitled" : name,
                             .face = name.isEmpty() ? "Untitled" : name});
    }
    // Compares character codes, so "Zoo" comes before "apple". Presets of the same name keep the
    // order in which the files were listed.
    std::ranges::stable_sort(all.items, {}, &ListItem::text);
    m_list.loadTable(std::vector{std::move(all)});
    emit changed();
}

QString Downloaded::assignToBank(int slot, const QString& bank) {
    // The file is read again now, since it may have gone after the tap. In that case the player
    // gets a message and the slot isn't touched.
    const auto document = PresetManager::defaultManager().openAsXmlDocAtPath(m_selectedPath);
    if (!document) return "The preset is damaged or gone.";
    const auto stored =
        storeInSlot(m_cloud, QString::fromStdString(document->text()), {bank.toStdString(), slot});
    return stored ? QString() : QString::fromStdString(stored.error());
}
