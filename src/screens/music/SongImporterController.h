#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QTimer>
#include <optional>

#include "app/BackgroundJob.h"
#include "app/ListModel.h"
#include "media/library/MusicLibrary.h"

/// The lists of the music library, behind SongPicker.qml. While it is active it reads the library
/// in the background, and again when one of its folders has changed.
class SongImporterController : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool active READ isActive WRITE setActive NOTIFY changed)
    Q_PROPERTY(QStringList tabs READ tabs CONSTANT)
    Q_PROPERTY(int tab READ tab NOTIFY changed)
    /// The songs, or the groups, of the tab.
    Q_PROPERTY(QObject* mainList READ mainList CONSTANT)
    /// The songs of the group that is open.
    Q_PROPERTY(QObject* groupList READ groupList CONSTANT)
    Q_PROPERTY(bool isInGroup READ isInGroup NOTIFY changed)
    Q_PROPERTY(QString groupTitle READ groupTitle NOTIFY changed)
    /// What stands in the place of an empty list; else "".
    Q_PROPERTY(QString notice READ notice NOTIFY changed)

public:
    explicit SongImporterController(QObject* parent = nullptr);

    bool isActive() const { return m_timer.isActive(); }
    void setActive(bool active);
    QStringList tabs() const;
    int tab() const { return m_tab; }
    ListModel* mainList() { return &m_mainList; }
    ListModel* groupList() { return &m_groupList; }
    bool isInGroup() const { return m_group.has_value(); }
    QString groupTitle() const { return m_group ? QString::fromStdString(m_group->title) : ""; }
    QString notice() const;

    Q_INVOKABLE void showTab(int tab);
    Q_INVOKABLE void leaveGroup();

signals:
    void changed();
    /// Holds a MusicItem.
    void didSelectItem(const QVariant& song);

private:
    void updateQuery(bool onlyIfChanged);
    void showLibrary();
    void showGroup(const MusicCollection& group);
    /// Null for the tab of single songs.
    const std::vector<MusicCollection>* groups() const;

    MusicLibrary m_library;
    bool m_isRead = false;
    int m_tab = 2;
    std::optional<MusicCollection> m_group;
    ListModel m_mainList{this};
    ListModel m_groupList{this};
    QTimer m_timer;
    BackgroundJob m_job;
};
