/*
 * A list model that holds only preset ids and reads the rest from the cache when a view asks. One
 * table, kFields, defines both the role names and how each value is read. show() takes the full
 * list of ids and works out whether rows were added or the list is a different one, and a
 * presetUpdated from the cache redraws the rows concerned.
 */
#include "screens/cloud/lists/SharedPresetRows.h"

#include "cloud/presets/HarvoCloudBufferingManager.h"

namespace {

constexpr int kLettersInRow = 400;  // a row has room for fewer, and laying out more takes long

using Record = const LoftwavePreset&;
// A field's place in the table is its role: "name" is second, so it is Qt::UserRole + 1. Functions
// without captures fit the plain pointer, which lets the table be constexpr.
struct Field {
    const char* name;
    QVariant (*read)(Record preset);
};
// clang-format off
constexpr Field kFields[] = {
    {"presetId",    [](Record p) -> QVariant { return p.presetId; }},
    {"name",        [](Record p) -> QVariant { return p.text("name").left(kLettersInRow); }},
    {"description", [](Record p) -> QVariant { return p.text("description").left(kLettersInRow).simplified(); }},
    {"author",      [](Record p) -> QVariant { return p.creator(); }},
    {"postInfo",    [](Record p) -> QVariant { return p.postInfo(QDateTime::currentDateTimeUtc()).left(kLettersInRow); }},
    {"feedback",    [](Record p) -> QVariant { return p.feedback(); }},
    {"picture",     [](Record p) -> QVariant { return p.pictureAddress(); }},
    {"isLiked",     [](Record p) -> QVariant { return p.user_liked(); }},
};
// clang-format on

}  // namespace

SharedPresetRows::SharedPresetRows(const HarvoCloudBufferingManager& cache) : m_cache(cache) {
    connect(&cache, &HarvoCloudBufferingManager::presetUpdated, this, [this](const QString& id) {
        for (int row = 0; row < m_ids.size(); ++row) {
            // Goes on after a match, since nothing here keeps an id from being in the list twice.
            if (m_ids[row] == id) emit dataChanged(index(row), index(row));
        }
    });
}

void SharedPresetRows::show(const QStringList& ids) {
    // Tells growth from replacement. With rows a, b the list a, b, c begins the same way and only
    // row 2 is inserted, so a view keeps its place. The list a or b, a differs in its first two
    // and resets the model. The same list does nothing.
    if (ids.mid(0, m_ids.size()) != m_ids) {
        beginResetModel();
        m_ids = ids;
        endResetModel();
    } else if (ids.size() > m_ids.size()) {
        beginInsertRows({}, int(m_ids.size()), int(ids.size()) - 1);
        m_ids = ids;
        endInsertRows();
    }
}

void SharedPresetRows::updateAges() {
    // The age is worked out in data() from the current time, so asking the views to read again is
    // enough. An empty list has no last row to name.
    if (!m_ids.isEmpty()) emit dataChanged(index(0), index(rowCount() - 1));
}

int SharedPresetRows::rowCount(const QModelIndex& parent) const {
    // In a flat list only the invisible root has rows.
    return parent.isValid() ? 0 : int(m_ids.size());
}

QVariant SharedPresetRows::data(const QModelIndex& at, int role) const {
    const int field = role - Qt::UserRole;
    if (!at.isValid() || field < 0 || field >= std::ssize(kFields)) return {};
    const auto record = m_cache.presetOfId(m_ids[at.row()]);
    // A preset that the cache doesn't have is read as a blank one, so the row stays in place.
    return kFields[field].read(record ? *record : LoftwavePreset());
}

QHash<int, QByteArray> SharedPresetRows::roleNames() const {
    QHash<int, QByteArray> names;
    for (int field = 0; field < std::ssize(kFields); ++field) {
        names[Qt::UserRole + field] = kFields[field].name;
    }
    return names;
}
