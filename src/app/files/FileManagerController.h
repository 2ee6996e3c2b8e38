#pragma once

#include <filesystem>

#include "app/ListModel.h"
#include "core/Result.h"

/// Lists the entries of one folder to choose, rename or delete. It changes no file: its owner
/// does, and may refuse. Main thread.
class FileManagerController : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* list READ list CONSTANT)
    Q_PROPERTY(bool canRename READ canRename CONSTANT)

public:
    /// Names are those without `extension`, which is like ".sam", or empty for all entries.
    FileManagerController(std::filesystem::path folder, std::string extension, QObject* parent);

    // The owner's answers. All are optional.
    std::function<void(const std::string& name)> selectName;
    std::function<Result<void>(const std::string& name)> deleteName;
    std::function<Result<void>(const std::string& name, const std::string& to)> renameName;
    std::function<std::string(const std::string& name)> subtitleForName;
    std::function<bool(const std::string& name)> validItem;
    /// Rows above the entries. Their id, which no entry's name can be, goes to selectName.
    std::function<ListSection()> firstSection;
    QString headerTitle;

    ListModel* list() { return &m_list; }
    bool canRename() const { return bool(renameName); }
    std::filesystem::path pathForName(const std::string& name) const {
        return m_folder / (name + m_extension);
    }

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
    ListModel m_list{this};
};
