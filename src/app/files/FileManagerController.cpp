#include "app/files/FileManagerController.h"

#include "core/failureReason.h"
#include "core/folders.h"

FileManagerController::FileManagerController(std::filesystem::path folder, std::string extension,
                                             QObject* parent)
    : QObject(parent), m_folder(std::move(folder)), m_extension(std::move(extension)) {
    m_list.allowSearching = false;
    m_list.didSelectObject = [this](const ListItem& item) { emit tapped(item.id); };
    m_list.mayRemoveItem = [this](const ListItem& item) {
        emit removalWanted(item.id);
        return false;
    };
}

void FileManagerController::refresh() {
    ListSection entries{{}, headerTitle};
    for (const std::string& name : namesIn(m_folder, m_extension)) {
        if (validItem && !validItem(name)) continue;
        const QString text = QString::fromStdString(name);
        entries.items.push_back(
            {text, text, QString::fromStdString(subtitleForName ? subtitleForName(name) : "")});
    }
    std::vector<ListSection> sections = {firstSection ? firstSection() : ListSection(), entries};
    std::erase_if(sections, [](const ListSection& section) { return section.items.empty(); });
    m_list.allowRemoving = bool(deleteName);
    m_list.sectionHeaderType = firstSection ? ListModel::Show::Always : ListModel::Show::Never;
    m_list.loadTable(std::move(sections));
}

void FileManagerController::select(const QString& name) {
    if (selectName) selectName(name.toStdString());
}

void FileManagerController::remove(const QString& name) {
    if (deleteName) finish(deleteName(name.toStdString()));
}

void FileManagerController::rename(const QString& name, const QString& to) {
    if (renameName && name != to) finish(renameName(name.toStdString(), to.toStdString()));
}

void FileManagerController::finish(const Result<void>& done) {
    refresh();
    if (!done) emit failed(QString::fromStdString(failureReason(done.error())));
}
