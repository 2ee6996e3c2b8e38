#include "app/ListModel.h"

#include <algorithm>

namespace {
QString withoutAccents(const QString& text) {
    QString letters = text.normalized(QString::NormalizationForm_D);
    return letters.removeIf([](QChar letter) { return letter.isMark(); });
}
}  // namespace

void ListModel::loadTable(std::vector<ListItem> items) {
    loadTable(std::vector<ListSection>{{.items = std::move(items)}});
}

void ListModel::loadTable(std::vector<ListSection> sections) {
    m_source = std::move(sections);
    refresh();
}

std::size_t ListModel::count() const {
    std::size_t count = 0;
    for (const ListSection& section : m_source) count += section.items.size();
    return count;
}

std::optional<ListPlace> ListModel::placeOf(const QString& id) const {
    for (std::size_t section = 0; section < m_source.size(); ++section) {
        const auto& items = m_source[section].items;
        const auto found = std::ranges::find(items, id, &ListItem::id);
        if (found != items.end()) {
            return ListPlace{section, static_cast<std::size_t>(found - items.begin())};
        }
    }
    return {};
}

void ListModel::insertRowObject(ListItem item, ListPlace place) {
    if (place.section >= m_source.size()) return;
    auto& items = m_source[place.section].items;
    const std::size_t row = std::min(place.row, items.size());
    items.insert(items.begin() + static_cast<std::ptrdiff_t>(row), std::move(item));
    refresh();
}

void ListModel::insertSection(ListSection section, std::size_t at) {
    const std::size_t place = std::min(at, m_source.size());
    m_source.insert(m_source.begin() + static_cast<std::ptrdiff_t>(place), std::move(section));
    refresh();
}

void ListModel::removeRows(const std::vector<ListPlace>& places) {
    for (const auto& [section, row] : places) {
        if (section >= m_source.size() || row >= m_source[section].items.size()) continue;
        auto& items = m_source[section].items;
        items.erase(items.begin() + static_cast<std::ptrdiff_t>(row));
        removeIfEmpty(section);
    }
    refresh();
}

void ListModel::removeSections(const std::set<std::size_t>& sections) {
    std::size_t at = 0;
    std::erase_if(m_source, [&](const auto&) { return sections.contains(at++); });
    refresh();
}

bool ListModel::isShown(Show type, std::size_t threshold) const {
    return type == Show::Always || (type == Show::FromThreshold && count() >= threshold);
}

bool ListModel::matches(const ListItem& item, const QString& needle) const {
    const QString text = item.text.toLower();
    const bool isEnd = text.size() > needle.size() && text.endsWith(needle);
    switch (searchType) {
        case Search::Start: return text.startsWith(needle);
        case Search::StartOfWord: return text.startsWith(needle) || text.contains(" " + needle);
        case Search::End: return isEnd;
        case Search::EndOfWord: return isEnd || text.contains(needle + " ");
        case Search::Part: return text.contains(needle);
        case Search::PartWithoutAccents:
            return withoutAccents(text).contains(withoutAccents(needle));
    }
    return false;
}

std::vector<ListModel::Row> ListModel::found(const QString& needle) const {
    std::vector<Row> found;
    if (!searchHeaderTitle.isEmpty()) found.push_back({Header, {0, 0}, {"", searchHeaderTitle}});
    for (std::size_t section = 0; section < m_source.size(); ++section) {
        const auto& items = m_source[section].items;
        for (std::size_t row = 0; row < items.size(); ++row) {
            if (matches(items[row], needle)) found.push_back({Item, {section, row}, items[row]});
        }
    }
    return found;
}

std::vector<ListModel::Row> ListModel::rows() const {
    if (const QString needle = m_searchText.trimmed().toLower(); !needle.isEmpty()) {
        return found(needle);
    }
    const bool headers = isShown(sectionHeaderType, sectionHeaderThreshold);
    const bool footers = isShown(sectionFooterType, sectionFooterThreshold);
    std::vector<Row> rows;
    for (std::size_t section = 0; section < m_source.size(); ++section) {
        const auto& [items, header, footer, index] = m_source[section];
        if (headers && !header.isEmpty()) rows.push_back({Header, {section, 0}, {"", header}});
        for (std::size_t row = 0; row < items.size(); ++row) {
            rows.push_back({Item, {section, row}, items[row]});
        }
        if (footers && !footer.isEmpty()) {
            rows.push_back({Footer, {section, items.size()}, {"", footer}});
        }
    }
    return rows;
}

/// Tells the view only of the rows between what stays the same above and below.
void ListModel::refresh() {
    std::vector<Row> now = rows();
    const auto same = [](const Row& a, const Row& b) { return a.looksLike(b); };
    const auto top = std::ranges::mismatch(m_rows, now, same).in1 - m_rows.begin();
    const auto most = static_cast<std::ptrdiff_t>(std::min(m_rows.size(), now.size())) - top;
    std::ptrdiff_t bottom = 0;
    while (bottom < most && same(m_rows.end()[-1 - bottom], now.end()[-1 - bottom])) ++bottom;

    const auto first = static_cast<int>(top);
    if (const auto end = static_cast<int>(std::ssize(m_rows) - bottom); end > first) {
        beginRemoveRows({}, first, end - 1);
        m_rows.erase(m_rows.begin() + first, m_rows.begin() + end);
        endRemoveRows();
    }
    if (const auto end = static_cast<int>(std::ssize(now) - bottom); end > first) {
        beginInsertRows({}, first, end - 1);
        m_rows = std::move(now);
        endInsertRows();
    } else {
        m_rows = std::move(now);  // the same to see, but in other places
    }
    emit changed();
}

int ListModel::rowCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : static_cast<int>(m_rows.size());
}

QHash<int, QByteArray> ListModel::roleNames() const {
    return {{KindRole, "kind"},
            {TextRole, "text"},
            {DetailRole, "detail"},
            {IconRole, "icon"},
            {MarkRole, "mark"},
            {CanEditRole, "canEdit"},
            {SecondLineRole, "secondLine"},
            {FaceRole, "face"},
            {PictureRole, "picture"}};
}

QVariant ListModel::data(const QModelIndex& at, int role) const {
    if (!at.isValid()) return {};
    const auto& [kind, place, item] = m_rows[static_cast<std::size_t>(at.row())];
    switch (role) {
        case KindRole: return kind == Header ? "header" : kind == Item ? "item" : "footer";
        case TextRole: return item.text;
        case DetailRole: return item.detail;
        case IconRole: return item.icon;
        case MarkRole: return item.mark;
        case CanEditRole: return kind == Item && item.canEdit;
        case SecondLineRole: return item.secondLine;
        case FaceRole: return item.face;
        case PictureRole: return item.picture;
    }
    return {};
}

QString ListModel::countText() const {
    if (!showCountInFooter) return {};
    const std::size_t count = this->count();
    return QString::number(count) + " " +
           (count == 1 ? countLabelTextSingular : countLabelTextPlural);
}

QStringList ListModel::indexTitles() const {
    if (!m_searchText.trimmed().isEmpty() || !isShown(indexType, indexThreshold)) return {};
    QStringList titles;
    for (const ListSection& section : m_source) {
        if (!section.indexTitle.isEmpty()) titles += section.indexTitle;
    }
    return titles;
}

int ListModel::rowOfIndex(int entry) const {
    for (std::size_t section = 0; section < m_source.size(); ++section) {
        if (m_source[section].indexTitle.isEmpty() || entry-- > 0) continue;
        const auto isInside = [section](const Row& row) { return row.place.section == section; };
        const auto row = std::ranges::find_if(m_rows, isInside);
        return static_cast<int>(row - m_rows.begin());
    }
    return 0;
}

void ListModel::setSearchText(const QString& text) {
    if (text == m_searchText) return;
    m_searchText = text;
    refresh();
}

void ListModel::select(int row) {
    if (row < 0 || row >= rowCount() || !didSelectObject) return;
    const Row chosen = m_rows[static_cast<std::size_t>(row)];  // the list may change meanwhile
    if (chosen.kind == Item) didSelectObject(chosen.item);
}

const ListModel::Row* ListModel::editableRow(int row) const {
    if (row < 0 || row >= rowCount() || !m_searchText.trimmed().isEmpty()) return nullptr;
    const Row& found = m_rows[static_cast<std::size_t>(row)];
    return found.kind == Item && found.item.canEdit ? &found : nullptr;
}

void ListModel::removeIfEmpty(std::size_t section) {
    if (!m_source[section].items.empty()) return;
    if (canRemoveSection && !canRemoveSection(section)) return;
    m_source.erase(m_source.begin() + static_cast<std::ptrdiff_t>(section));
    if (didRemoveSection) didRemoveSection(section);
}

void ListModel::remove(int row) {
    const Row* found = editableRow(row);
    if (!allowRemoving || !found) return;
    const ListPlace place = found->place;
    if (mayRemoveItem && !mayRemoveItem(ListItem(found->item))) return;
    removeRows({place});
    if (didRemoveItem) didRemoveItem(place);
}

/// Where the item at `from` comes to lie, in the list without it.
ListPlace ListModel::placeAt(int from, int to) const {
    const ListPlace old = m_rows[static_cast<std::size_t>(from)].place;
    const int above = to > from ? to : to - 1;
    if (above < 0) return {0, 0};
    const auto& [kind, place, item] = m_rows[static_cast<std::size_t>(above)];
    const bool wasBefore = place.section == old.section && place.row > old.row;
    switch (kind) {
        case Header: return {place.section, 0};
        case Footer:
            if (place.section + 1 < m_source.size()) return {place.section + 1, 0};
            return {place.section, place.row - (wasBefore ? 1 : 0)};
        case Item: return {place.section, place.row + 1 - (wasBefore ? 1 : 0)};
    }
    return old;
}

void ListModel::move(int from, int to) {
    const Row* found = editableRow(from);
    if (!allowMoving || !found || to < 0 || to >= rowCount() || to == from) return;
    const ListPlace old = found->place, place = placeAt(from, to);
    if (place == old) return;
    auto& source = m_source[old.section].items;
    ListItem item = std::move(source[old.row]);
    source.erase(source.begin() + static_cast<std::ptrdiff_t>(old.row));
    auto& target = m_source[place.section].items;
    target.insert(target.begin() + static_cast<std::ptrdiff_t>(place.row), std::move(item));
    if (movedRow) movedRow(old, place);
    removeIfEmpty(old.section);
    refresh();
}
