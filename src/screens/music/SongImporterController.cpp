/*
 * Reads the music library in a background job and shows it as tabs of songs or groups, with a
 * second list for the group that is open. A timer looks for changed folders while the picker is
 * active. Each finished read replaces m_library and goes through showLibrary, which fills the
 * lists anew. Rows carry their index in the library as id, so the lists must be reloaded whenever
 * the library or the tab changes.
 */
#include "screens/music/SongImporterController.h"

#include <QQmlEngine>

#include "app/desktop/musicFolder.h"
#include "core/text/numbers.h"
#include "media/timeText.h"
#include "screens/music/CoverProvider.h"
#include "screens/music/letterSections.h"

namespace {

struct CollectionGroupType {
    const char* displayText;
    // Which list of the library the tab shows; null stands for the single songs.
    std::vector<MusicCollection> MusicLibrary::*groups;
    const char* whatToAdd;  // while the list is empty
};

// The position here is the number of the tab, so m_tab = 2 begins with the artists. A new order
// needs a new default there.
constexpr CollectionGroupType kTypes[] = {
    {"Songs", nullptr, "songs"},
    {"Album", &MusicLibrary::albums, "songs"},
    {"Artist", &MusicLibrary::artists, "songs"},
    {"Playlist", &MusicLibrary::playlists, "playlists (M3U files)"},
};

ListItem rowOf(const MusicItem& song) {
    const std::string length = qk_stringWithSeconds(toInt(song.playbackDuration));
    return {.id = {},
            .text = QString::fromStdString(song.title),
            .detail = QString::fromStdString(length),
            .secondLine = QString::fromStdString(song.artist + "  ·  " + song.albumTitle)};
}

ListItem rowOf(const MusicCollection& group) {
    // The group borrows the cover of its first song that has one; if none has, the picture stays
    // empty.
    const auto covered = std::ranges::find_if(group.items, &MusicItem::hasArtwork);
    const std::size_t count = group.items.size();
    return {.id = {},
            .text = QString::fromStdString(group.title),
            .mark = "right",
            .secondLine = QString::number(count) + (count == 1 ? " song" : " songs"),
            .face = QString::fromStdString(group.title),
            .picture = covered == group.items.end() ? "" : CoverProvider::addressOf(covered->file)};
}

/// The id of each is its index.
template <class Thing>
std::vector<ListItem> rowsOf(const std::vector<Thing>& things) {
    std::vector<ListItem> rows;
    for (const Thing& thing : things) {
        rows.push_back(rowOf(thing));
        // Set before letterSections sorts the rows, so that a row still leads to its own item
        // wherever it ends up in the list.
        rows.back().id = QString::number(rows.size() - 1);
    }
    return rows;
}

}  // namespace

SongImporterController::SongImporterController(QObject* parent) : QObject(parent) {
    for (ListModel* list : {&m_mainList, &m_groupList}) {
        list->allowSearching = list->showCountInFooter = false;
        list->sectionHeaderType = list->indexType = ListModel::Show::Always;
    }
    // The id is used as an index without a check. That holds because the main list is always
    // filled from the same vector that is looked up here.
    m_mainList.didSelectObject = [this](const ListItem& row) {
        if (groups()) return showGroup((*groups())[row.id.toUInt()]);
        emit didSelectItem(QVariant::fromValue(m_library.songs[row.id.toUInt()]));
    };
    m_groupList.didSelectObject = [this](const ListItem& row) {
        if (m_group) emit didSelectItem(QVariant::fromValue(m_group->items[row.id.toUInt()]));
    };
    m_timer.setInterval(DirectoryChangeMonitor::kInterval);
    connect(&m_timer, &QTimer::timeout, this, [this] {
        // A read that takes longer than the interval is left to finish, rather than being started
        // over at each tick.
        if (!m_job.isRunning()) updateQuery(true);
    });
}

void SongImporterController::setActive(bool active) {
    // The running timer is itself the state "active", so a repeated call must not start another
    // read.
    if (active == isActive()) return;
    active ? m_timer.start() : m_timer.stop();
    active ? updateQuery(false) : m_job.cancel();
    emit changed();
}

/// Even a look at the folders may take long, on a disk that sleeps or lies in the network.
void SongImporterController::updateQuery(bool onlyIfChanged) {
    // The job gets the folder and the monitors as copies, so it touches no member while the lists
    // are in use. An empty result means that nothing has changed or that the job was stopped, and
    // then the library shown stays.
    m_job.start(
        [onlyIfChanged, folder = musicFolder(),
         monitors = m_library.folders](const auto& control) mutable -> std::optional<MusicLibrary> {
            if (onlyIfChanged && !anyHasChanged(monitors)) return {};
            MusicLibrary library = MusicLibrary::read(folder, control.stop);
            if (control.stop.stop_requested()) return {};
            return library;
        },
        [this](std::optional<MusicLibrary> library) {
            if (!library) return;
            m_library = std::move(*library);
            m_isRead = true;
            showLibrary();
        });
}

void SongImporterController::showLibrary() {
    // Done here and not in the constructor, since QML ties an object to its engine only after
    // constructing it. It must come before the rows, whose pictures need the provider.
    if (QQmlEngine* const engine = qmlEngine(this)) CoverProvider::addTo(*engine);
    m_mainList.loadTable(letterSections(groups() ? rowsOf(*groups()) : rowsOf(m_library.songs)));
    // The open group is a copy from the library before, so it is looked up again by its id. If it
    // is gone, the group is closed. groups() can't be null here, as showTab closes the group
    // before the tab changes.
    if (m_group) {
        const auto same = std::ranges::find(*groups(), m_group->id, &MusicCollection::id);
        same == groups()->end() ? leaveGroup() : showGroup(*same);
    }
    emit changed();
}

void SongImporterController::showTab(int tab) {
    // The number comes from QML and is an index into kTypes, so one out of range is ignored.
    if (tab < 0 || tab >= std::ssize(kTypes)) return;
    m_tab = tab;
    m_group.reset();
    showLibrary();
}

void SongImporterController::showGroup(const MusicCollection& group) {
    // A copy, because the library that holds the original is replaced by the next read.
    m_group = group;
    m_groupList.loadTable(rowsOf(group.items));
    emit changed();
}

void SongImporterController::leaveGroup() {
    m_group.reset();
    emit changed();
}

const std::vector<MusicCollection>* SongImporterController::groups() const {
    return kTypes[m_tab].groups ? &(m_library.*kTypes[m_tab].groups) : nullptr;
}

QStringList SongImporterController::tabs() const {
    QStringList texts;
    for (const CollectionGroupType& type : kTypes) texts += type.displayText;
    return texts;
}

QString SongImporterController::notice() const {
    if (m_mainList.count() > 0) return {};
    // Before the first read has finished, an empty list doesn't yet mean that there is no music.
    if (!m_isRead) return "Loading";
    return QString("Nothing here yet. Put %1 into the folder\n%2")
        .arg(kTypes[m_tab].whatToAdd, QFile::decodeName(musicFolder().c_str()));
}
