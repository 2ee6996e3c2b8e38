/*
 * Shows names in a list and passes what the player does with them to callbacks; where one isn't
 * set, that action does nothing. refresh() builds the whole list anew from the optional first
 * section and the names. Removing takes two steps: the list only emits removalWanted, and remove()
 * does the work. While the list is shown, a timer keeps calling check().
 */
#include "app/files/FileManagerController.h"

namespace {

constexpr char kMark[] = "check";

/// The ids of other rows have a slash.
bool isEntry(const QString& id) { return !id.contains('/'); }

// Numbers start at 1 in each section. The mark goes by the id, because the text has its number in
// front by then: "Lead" reads "1. Lead".
void numberAndMark(ListSection& section, const std::string& marked) {
    for (int number = 1; ListItem & item : section.items) {
        item.text.prepend(QString::number(number++) + ". ");
        if (item.id.toStdString() == marked) item.mark = kMark;
    }
}

}  // namespace

FileManagerController::FileManagerController(std::filesystem::path folder, std::string extension,
                                             QObject* parent)
    : QObject(parent), m_folder(std::move(folder)), m_extension(std::move(extension)) {
    m_list.allowSearching = false;
    m_list.didSelectObject = [this](const ListItem& item) { emit tapped(item.id); };
    m_list.mayRemoveItem = [this](const ListItem& item) {
        isEntry(item.id) ? emit removalWanted(item.id) : emit failed(firstSectionRefusal);
        // Refused in either case: the row goes when refresh() loads the list after remove().
        return false;
    };
    connect(&m_checks, &QTimer::timeout, this, [this] { check(); });
}

void FileManagerController::setShown(bool isShown) {
    if (!isShown) return m_checks.stop();
    // Done at once, as the timer first fires only after a whole interval.
    check();
    refresh();
    m_checks.start(DirectoryChangeMonitor::kInterval);
}

int FileManagerController::markedRow() const {
    for (int row = 0; row < m_list.rowCount(); ++row) {
        if (m_list.data(m_list.index(row), ListModel::MarkRole) == kMark) return row;
    }
    return -1;
}

void FileManagerController::refresh() {
    ListSection entries{{}, headerTitle};
    for (const std::string& name : names()) {
        if (validItem && !validItem(name)) continue;
        const QString text = QString::fromStdString(name);
        entries.items.push_back(
            {text, text, QString::fromStdString(subtitleForName ? subtitleForName(name) : "")});
    }
    std::vector<ListSection> sections = {firstSection ? firstSection() : ListSection(), entries};
    // This also drops the empty section that stands in when firstSection isn't set.
    std::erase_if(sections, [](const ListSection& section) { return section.items.empty(); });
    for (ListSection& section : sections) {
        // Without markedName, rows get neither a mark nor a number.
        if (markedName) numberAndMark(section, markedName());
    }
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
    // Also after a failure, and before the signal, so that whoever receives it finds the list up
    // to date.
    refresh();
    if (!done) emit failed(QString::fromStdString(done.error()));
}
