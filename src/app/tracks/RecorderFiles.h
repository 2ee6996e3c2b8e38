#pragma once

#include <QVariant>

#include "app/AppParts.h"
#include "app/BackgroundJob.h"
#include "app/files/FileManagerController.h"
#include "practice/tracks/projectJobs.h"

class RecorderTransport;

/// What the recorder's project pane and track menu do: projects, import, copy and paste, export
/// and mail. One job at a time, while the transport stands. Main thread.
class RecorderFiles : public QObject {
    Q_OBJECT
    /// What the running job is called; empty without one.
    Q_PROPERTY(QString work READ work NOTIFY changed)
    Q_PROPERTY(FileManagerController* projects READ projects CONSTANT)

public:
    RecorderFiles(RecorderProject& project, RecorderTransport& transport, const AppParts& app,
                  QObject* parent);

    QString work() const { return m_work; }
    bool isBusy() const { return !m_work.isEmpty(); }
    FileManagerController* projects() { return &m_projects; }

    /// Does what a row of the project pane stands for, by the end of its key: "Export.Email".
    Q_INVOKABLE void act(const QString& row);
    Q_INVOKABLE void saveAs(const QString& name);
    /// To the last asked().
    Q_INVOKABLE void answer(bool isYes);

    Q_INVOKABLE void copyTrack(int track);
    Q_INVOKABLE void pasteTrack(int track);
    Q_INVOKABLE void clearTrack(int track);
    /// A MusicItem.
    Q_INVOKABLE void importSong(int track, const QVariant& song);

    void fail(const std::string& reason);

signals:
    void changed();
    void progressed(qreal fraction);
    /// The screen closes the pane, and calls act().
    void rowTapped(const QString& row);
    /// Before sound is lost.
    void asked(const QString& title, const QString& text, const QString& action);
    /// The screen asks for a name, and calls saveAs().
    void nameWanted(const QString& offered);
    void noted(const QString& title);
    void told(const QString& title, const QString& text);

private:
    using Action = std::function<void()>;

    void run(const char* name, ProjectJob job, Action done = {});
    void ask(const QString& title, const QString& text, const QString& action, Action yes,
             Action no = {});
    const std::string& name() const { return m_project.params().name; }
    std::string shownName() const { return name().empty() ? "Untitled" : name(); }

    // RecorderFiles.cpp
    void addRows();
    void setUpList();
    void askIfUnsaved(const QString& action, Action replace);
    void open(const std::string& name);
    void save(const std::string& name, const char* event);
    void finishLogged(const char* event);

    // recorderSharing.cpp
    void askIfSound(int track, const QString& action, Action replace);
    void askForTrack(int track, const QString& loss, const QString& action, Action replace);
    void copy(std::optional<int> track, const std::string& title);
    void exportMix(bool mails);
    void exportTo(const std::filesystem::path& file, bool mails);

    RecorderProject& m_project;
    RecorderTransport& m_transport;
    const AppParts m_app;
    QString m_work;
    Action m_yes, m_no;
    FileManagerController m_projects;
    BackgroundJob m_job;
};
