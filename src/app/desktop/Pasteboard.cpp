/*
 * Keeps typed data either in Qt's clipboard or in a folder; whether m_folder is set decides which.
 * In a folder, setItems() writes numbered subfolders into a draft and then finishes it, and the
 * readers find them again through filesOf(), which counts up from 0. data() takes the front of
 * what allData() returns.
 */
#include "app/desktop/Pasteboard.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"

namespace fs = std::filesystem;

namespace {

// For all items of a type together, not for each: after a first file of 1000 bytes, allData() has
// 1073740824 left for the next.
constexpr std::uintmax_t kMostBytesOfAType = 1 << 30;

void fillClipboard(const std::vector<PasteboardItem>& items) {
    auto content = std::make_unique<QMimeData>();
    for (const auto& [type, data] : items) {
        content->setData(QString::fromStdString(type), QByteArray::fromStdString(data));
    }
    // The clipboard takes ownership of the content, hence release().
    QGuiApplication::clipboard()->setMimeData(content.release());
}

Result<void> writeItems(const fs::path& folder, const std::vector<PasteboardItem>& items) {
    std::error_code ignored;  // writing tells the reason
    fs::create_directories(folder, ignored);
    for (std::size_t index = 0; index < items.size(); ++index) {
        const auto type = safeName(items[index].type);
        if (!type) return Failure{"\"" + items[index].type + "\" is no type of a pasteboard."};
        // A folder for each item lets a type occur twice: items of the types a, b, a become 0/a,
        // 1/b and 2/a.
        const fs::path place = folder / std::to_string(index);
        fs::create_directory(place, ignored);
        if (auto written = writeWhole(place / *type, items[index].data); !written) return written;
    }
    return {};
}

}  // namespace

Pasteboard Pasteboard::named(const std::string& name) {
    // Names that safeName() refuses share the folder "unnamed".
    return Pasteboard(docPath().parent_path() / "pasteboards" / safeName(name).value_or("unnamed"));
}

Result<void> Pasteboard::setItems(const std::vector<PasteboardItem>& items) {
    if (!m_folder) {
        fillClipboard(items);
        return {};
    }
    const Draft draft(*m_folder);
    const auto written = writeItems(draft.path(), items);
    // finish() is reached only when all items have been written.
    return written ? draft.finish() : written;
}

void Pasteboard::clear() {
    if (!m_folder) return QGuiApplication::clipboard()->clear();
    std::error_code ignored;
    fs::remove_all(*m_folder, ignored);
}

bool Pasteboard::has(const std::string& type) const {
    if (m_folder) return !filesOf(type).empty();
    const QMimeData* content = QGuiApplication::clipboard()->mimeData();
    return content && content->hasFormat(QString::fromStdString(type));
}

std::optional<std::string> Pasteboard::data(const std::string& type) const {
    std::vector<std::string> all = allData(type);
    if (all.empty()) return {};
    return std::move(all.front());
}

std::vector<std::string> Pasteboard::allData(const std::string& type) const {
    if (!m_folder) {
        if (!has(type)) return {};
        const QMimeData* content = QGuiApplication::clipboard()->mimeData();
        return {content->data(QString::fromStdString(type)).toStdString()};
    }
    std::vector<std::string> all;
    std::uintmax_t left = kMostBytesOfAType;
    for (const fs::path& file : filesOf(type)) {
        auto read = readWhole(file, left);
        if (!read) return {};
        left -= read->size();
        all.push_back(std::move(*read));
    }
    return all;
}

std::vector<fs::path> Pasteboard::filesOf(const std::string& type) const {
    std::vector<fs::path> files;
    if (!safeName(type)) return files;
    std::error_code ignored;
    // The first missing number ends the search, so the folders must be numbered without gaps. One
    // that lacks this type is passed over: with 0/a, 1/b and 2/a, asking for a gives 0/a and 2/a.
    for (int index = 0; fs::is_directory(*m_folder / std::to_string(index), ignored); ++index) {
        fs::path file = *m_folder / std::to_string(index) / type;
        if (fs::is_regular_file(file, ignored)) files.push_back(std::move(file));
    }
    return files;
}
