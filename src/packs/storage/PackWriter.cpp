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
    for (fs::directory_iterator entry(like, error), end; !error && entry != end;
         entry.increment(error)) {
        if (auto taken = take(*entry, like == m_pack); !taken) return taken;
    }
    if (error) return cantWrite(m_work, error);
    return {};
}

/// What stays as it is in the same pack needn't be written again: nobody writes into a file.
Result<void> PackWriter::take(const fs::directory_entry& entry, bool isSamePack) {
    const fs::path to = m_work / entry.path().filename();
    std::error_code error;
    if (entry.is_directory(error)) return copyFolder(entry, to);
    if (isSamePack) fs::create_hard_link(entry, to, error);
    return isSamePack && !error ? Result<void>() : copyFile(entry, to);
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
