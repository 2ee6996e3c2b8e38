#pragma once

#include <QVariant>

#include "app/AppParts.h"
#include "app/BackgroundJob.h"
#include "app/files/FileManagerController.h"

class SamplerTransport;

inline constexpr char kLoopName[] = "Plugin.Sampler.Export.FileName";

/// Brings loops into the looper and out of it: saved loops, the music library, copy and paste,
/// export and mail. One job at a time, and only while the looper is idle. Main thread.
class SamplerFiles : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString title READ title NOTIFY changed)
    /// What the running job is called; empty without one.
    Q_PROPERTY(QString work READ work NOTIFY changed)
    Q_PROPERTY(FileManagerController* browser READ browser CONSTANT)

public:
    SamplerFiles(SamplerTransport& looper, const AppParts& app, QObject* parent);

    QString title() const { return QString::fromStdString(m_title); }
    QString work() const { return m_work; }
    bool isBusy() const { return !m_work.isEmpty(); }
    FileManagerController* browser() { return &m_browser; }

    /// Before the export pane opens: its name is the title.
    Q_INVOKABLE void offerTitle();
    /// Does what a row of the panes stands for, by the end of its key: "Export.Email".
    Q_INVOKABLE void act(const QString& row);
    /// A MusicItem.
    Q_INVOKABLE void importSong(const QVariant& song);
    /// The answer to the last asked() was yes.
    Q_INVOKABLE void confirm();

    /// Whoever can upload a file sets this; the row is hidden until then.
    std::function<void(const std::filesystem::path& file, const std::string& title)> upload;

signals:
    void changed();
    void progressed(qreal fraction);
    /// The screen closes the pane, which ends an edit of the name, and calls act().
    void rowTapped(const QString& row);
    /// Before sound is lost.
    void asked(const QString& title, const QString& text, const QString& action);
    void noted(const QString& title, const QString& text);
    void failed(const QString& reason);

private:
    using Work = std::function<Result<void>(const BackgroundJob::Control&)>;

    void addRows();
    void setUpBrowser();
    void run(const char* name, Work work, std::function<void()> done);
    void ask(const std::string& title, const QString& text, const QString& action,
             std::function<void()> yes);
    void askIfThere(const Result<std::filesystem::path>& file, std::function<void()> write);
    void askIfUnsaved(const QString& action, std::function<void()> replace);
    void followTake(bool isAnother);
    void takeArrived(const std::string& title);
    void load(const std::string& name);
    void importAs(const std::string& name, const std::filesystem::path& song);
    void paste(std::function<Result<std::string>()> source);
    void save();
    void copy();
    void exportTo(const std::filesystem::path& file, std::function<void()> done);
    void exportFile();
    void mail();
    void fail(const std::string& reason);
    std::string exportName() const;

    SamplerTransport& m_looper;
    const AppParts m_app;
    std::string m_title;
    QString m_work;
    std::function<void()> m_yes;
    FileManagerController m_browser;
    Registration m_savedLoops;
    Registration m_takeChanged;
    BackgroundJob m_job;
};
