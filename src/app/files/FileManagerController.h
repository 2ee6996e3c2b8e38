#pragma once

#include <QTimer>
#include <filesystem>

#include "app/ListModel.h"
#include "core/Result.h"
#include "core/files/folders.h"
#include "media/library/DirectoryChangeMonitor.h"

/// Lists the entries of one folder to choose, rename or delete. It changes no file: its owner
/// does, and may refuse. Main thread.
class FileManagerController : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* list READ list CONSTANT)
    Q_PROPERTY(bool canRename READ canRename CONSTANT)

public:
    /// Names are those without `extension`, which is like ".sam", or empty for all entries.
    FileManagerController(std::filesystem::path folder, std::string extension, QObject* parent);

    /// What is listed. Whoever sets it finds out for himself when it changes, and calls refresh().
    std::function<std::vector<std::string>()> names = [this] {
        return namesIn(m_folder, m_extension);
    };
    /// Called every few seconds while the list is shown, to look for changes.
    std::function<void()> check = [this] {
        if (m_monitor.checkChangeImmedately()) refresh();
    };

    // The owner's answers. All are optional.
    std::function<void(const std::string& name)> selectName;
    std::function<Result<void>(const std::string& name)> deleteName;
    std::function<Result<void>(const std::string& name, const std::string& to)> renameName;
    std::function<std::string(const std::string& name)> subtitleForName;
    std::function<bool(const std::string& name)> validItem;
    /// Rows above the entries. Their id, which must have a slash, goes to selectName.
    std::function<ListSection()> firstSection;
    /// What the player is told who wants to delete one of those.
    QString firstSectionRefusal;
    QString headerTitle;
    /// For a browser, which numbers the rows of each section: the entry that it marks.
    std::function<std::string()> markedName;

    ListModel* list() { return &m_list; }
    bool canRename() const { return bool(renameName); }
    std::filesystem::path pathForName(const std::string& name) const {
        return m_folder / (name + m_extension);
    }

    /// While it is shown, the list follows the folder.
    Q_INVOKABLE void setShown(bool isShown);
    /// The list's row of the marked entry, or -1.
    Q_INVOKABLE int markedRow() const;
    Q_INVOKABLE void refresh();
    Q_INVOKABLE void select(const QString& name);
    Q_INVOKABLE void remove(const QString& name);
    Q_INVOKABLE void rename(const QString& name, const QString& to);

signals:
    // The screen asks the player, and calls back.
    void tapped(const QString& name);
    void removalWanted(const QString& name);
    void failed(const QString& reason);

private:
    void finish(const Result<void>& done);

    std::filesystem::path m_folder;
    std::string m_extension;
    DirectoryChangeMonitor m_monitor{m_folder};
    QTimer m_checks;
    ListModel m_list{this};
};
