#include "packs/storage/PackWriter.h"

#include "core/files/files.h"
#include "core/files/folders.h"
#include "packs/storage/packJson.h"

namespace fs = std::filesystem;

namespace {
constexpr char kWork[] = ".saving-";

Failure cantWrite(const fs::path& path, const std::error_code& error) {
    return {"Can't write \"" + path.string() + "\": " + error.message()};
}
}  // namespace

PackWriter::PackWriter(const fs::path& pack)
    : m_pack(pack), m_work(pack.parent_path() / (kWork + pack.filename().string())) {}

PackWriter::~PackWriter() {
    std::error_code error;
    fs::remove_all(m_work, error);
}

Result<void> PackWriter::begin(const fs::path& like) {
    std::error_code error;
    fs::remove_all(m_work, error);
    if (!fs::create_directories(m_work, error)) return cantWrite(m_work, error);
    if (!fs::exists(like, error)) return {};
    // What stays as it is in the same pack needn't be written again.
    return copyFolder(like, m_work, like == m_pack ? linkFile : copyFile);
}

Result<void> PackWriter::write(const std::string& name, const Json::Value& document) {
    const auto text = formatPackJson(document);
    return text ? writeWhole(m_work / name, *text) : Failure{text.error()};
}

Result<void> PackWriter::tag(const std::string& name) { return writeWhole(m_work / name, ""); }

Result<void> PackWriter::copy(const fs::path& file) {
    return copyFile(file, m_work / file.filename());
}

Result<void> PackWriter::move(const fs::path& file) {
    return moveFile(file, m_work / file.filename());
}

Result<void> PackWriter::finish() { return replaceFolder(m_work, m_pack); }

Result<void> PackWriter::removePack() {
    std::error_code ignored;
    fs::remove_all(m_work, ignored);
    return renameIfFree(m_pack, m_work);
}

void PackWriter::removeLeftovers(const fs::path& folder) {
    std::error_code error;
    for (const std::string& name : namesIn(folder)) {
        if (name.starts_with(kWork)) fs::remove_all(folder / name, error);
    }
}
