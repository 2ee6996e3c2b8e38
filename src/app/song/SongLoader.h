#pragma once

#include <QObject>
#include <filesystem>

#include "app/BackgroundJob.h"
#include "core/events/Observers.h"
#include "song/CVrillModel.h"

struct MusicItem;

/// Brings songs into the player: the last one at the start, those that are handed over, and copies
/// from the music library. A copy goes once its successor has opened. Main thread.
class SongLoader : public QObject, private CVrillModelObserver {
    Q_OBJECT
    /// Empty without a song.
    Q_PROPERTY(QString name READ name NOTIFY changed)
    /// Where it came from, in words.
    Q_PROPERTY(QString origin READ origin NOTIFY changed)
    Q_PROPERTY(bool isImporting READ isImporting NOTIFY changed)

public:
    SongLoader(CVrillModel& model, QObject* parent);
    ~SongLoader() override { m_model.removeObserver(this); }

    QString name() const;
    QString origin() const { return m_model.hasSong() ? m_origin : ""; }
    bool isImporting() const { return m_isImporting; }

    /// The song of the last run, if it is still there.
    void loadInitSong();
    void importSong(const MusicItem& song);
    /// What SongPicker.qml has picked. True if the picker is to close.
    Q_INVOKABLE bool takePicked(const QVariant& song);

signals:
    void changed();
    /// A song that was asked for has opened.
    void loaded();
    void imported();
    void failed(const QString& title, const QString& reason);

private:
    void loadSongWithPath(const std::filesystem::path& file, const char* origin, bool plays);
    void refuse(const std::string& reason);
    void OnSongOpened(const Result<void>& opened) override;

    CVrillModel& m_model;
    QString m_origin;
    bool m_isAsked = false;  // a new sample rate loads the song too
    bool m_playsWhenOpened = false;
    bool m_isImporting = false;
    Registration m_handedOver;
    BackgroundJob m_copy;
};
