/*
 * Offers the cells of a settings controller as a flat list. m_cells is the copy that the list
 * knows; setFile() replaces it as a whole, while refresh() compares it with the controller's
 * present cells and reports single rows as removed, inserted or changed. Edits and taps go to the
 * controller first and are then shown by a refresh.
 */
#include "screens/settings/SettingsPane.h"

#include <QVariantMap>
#include <algorithm>

#include "app/MainController.h"
#include "core/AppPreference.h"
#include "screens/settings/jsonVariant.h"

namespace {

QString toQt(const std::string& text) { return QString::fromStdString(text); }

// The list sees a cell only through these keys, so a new field of SettingsCell must be added here
// to reach it.
QVariantMap toQt(const SettingsCell& cell) {
    QStringList choices;
    for (const std::string& choice : cell.choices) choices += toQt(choice);
    return {{"kind", int(cell.kind)},  {"title", toQt(cell.title)}, {"detail", toQt(cell.detail)},
            {"icon", toQt(cell.icon)}, {"file", toQt(cell.file)},   {"text", toQt(cell.text)},
            {"on", cell.on},           {"position", cell.position}, {"choices", choices},
            {"choice", cell.choice}};
}

}  // namespace

SettingsPane::SettingsPane(QObject* parent) : QAbstractListModel(parent) {
    // The key is ignored: a change of one setting may alter other cells as well.
    m_settings = AppPreference::addObserver([this](const std::string&) { refresh(); });
}

int SettingsPane::rowCount(const QModelIndex& parent) const {
    // Only the invisible root has rows; a cell has no children.
    return parent.isValid() ? 0 : int(m_cells.size());
}

QVariant SettingsPane::data(const QModelIndex& at, int) const {
    return at.isValid() ? toQt(m_cells[size_t(at.row())]) : QVariantMap();
}

QString SettingsPane::file() const {
    return m_controller ? toQt(m_controller->settingFileName()) : QString();
}

QString SettingsPane::title() const {
    return m_controller ? toQt(m_controller->title()) : QString();
}

// The reset encloses the whole exchange, so the list never reads half of it. An empty name leaves
// no controller, and with it no rows and an empty title.
void SettingsPane::setFile(const QString& file) {
    if (file == this->file()) return;
    beginResetModel();
    m_controller.reset();
    m_cells.clear();
    if (!file.isEmpty()) {
        m_controller =
            std::make_unique<QKSettingsController>(file.toStdString(), mainController().settings);
        m_cells = m_controller->cells();
    }
    endResetModel();
    emit fileChanged();
}

/// Of what has left the list: -1, which is no row.
ptrdiff_t SettingsPane::describedRow(int shown) const {
    // A place in the list isn't the row in the description: with cells of rows 0, 2 and 3 shown,
    // place 1 is row 2. A negative place becomes huge as size_t and gives -1 too.
    return size_t(shown) < m_cells.size() ? m_cells[size_t(shown)].row : -1;
}

void SettingsPane::edit(int row, const QVariant& to) {
    if (m_controller) m_controller->edit(describedRow(row), toJson(to));
    refresh();
}

void SettingsPane::tap(int row) {
    if (m_controller) m_controller->tap(describedRow(row));
    refresh();
}

void SettingsPane::refresh() {
    if (!m_controller) return;
    const std::vector<SettingsCell> now = m_controller->cells();
    // Both lists must be in ascending order of row, as they are merged in step. From rows 0, 1, 3
    // to 0, 2, 3: at place 1, row 1 is below 2 and is removed; then row 3 is above 2, so 2 is
    // inserted; at place 2 both have row 3. The bound is worked out anew each time, since m_cells
    // grows and shrinks.
    for (size_t at = 0; at < std::max(now.size(), m_cells.size());) {
        if (at == now.size() || (at < m_cells.size() && m_cells[at].row < now[at].row)) {
            beginRemoveRows({}, int(at), int(at));
            m_cells.erase(m_cells.begin() + ptrdiff_t(at));
            endRemoveRows();
            // The place stays the same, because the next cell has moved up into it.
            continue;
        }
        if (at == m_cells.size() || m_cells[at].row > now[at].row) {
            beginInsertRows({}, int(at), int(at));
            m_cells.insert(m_cells.begin() + ptrdiff_t(at), now[at]);
            endInsertRows();
        } else if (m_cells[at] != now[at]) {
            // The cell is stored before the signal, as a view reads it back through data().
            m_cells[at] = now[at];
            emit dataChanged(index(int(at)), index(int(at)));
        }
        ++at;
    }
}
