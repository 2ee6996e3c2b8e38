/*
 * Builds a pack in a work folder beside the real one, whose own files aren't touched until
 * finish() hands both folders to replaceFolder. begin() has to come first, since it empties the
 * work folder and carries over the files of an earlier pack; write(), tag() and copy() then add to
 * them or take their place. The destructor clears away what is left, so a pack given up halfway
 * needs no other care.
 */
#include "packs/PackWriter.h"

#include "core/files.h"
#include "core/folders.h"

namespace fs = std::filesystem;

namespace {
constexpr char kWork[] = ".saving-";
}

PackWriter::PackWriter(const fs::path& pack)
    : m_pack(pack), m_work(pack.parent_path() / (kWork + pack.filename().string())) {}

PackWriter::~PackWriter() {
    std::error_code error;
    fs::remove_all(m_work, error);
}

Result<void> PackWriter::begin(const fs::path& like) {
    std::error_code error;
    fs::remove_all(m_work, error);
    fs::create_directories(m_work, error);
    // A path that is empty or doesn't exist gives the end iterator at once, and the new pack
    // starts with an empty folder.
    for (fs::directory_iterator entry(like, error), end; entry != end; entry.increment(error)) {
        const fs::path to = m_work / entry->path().filename();
        if (entry->is_regular_file(error)) {
            // A link shares its bytes with the pack still in use; where linking fails, the file is
            // copied.
            fs::create_hard_link(entry->path(), to, error);  // nobody writes into a file
            if (!error) continue;
            if (auto copied = copyFile(entry->path(), to); !copied) return copied;
        } else if (entry->is_directory(error)) {
            fs::create_directory(to, error);  // a tag
        }
    }
    if (fs::is_directory(m_work, error)) return {};
    return Failure{"Can't write \"" + m_work.string() + "\""};
}

Result<void> PackWriter::write(const std::string& name, const Json::Value& document) {
    return writeWhole(m_work / name, formatJson(document));
}

Result<void> PackWriter::tag(const std::string& name) { return writeWhole(m_work / name, ""); }

Result<void> PackWriter::copy(const fs::path& file) {
    return copyFile(file, m_work / file.filename());
}

Result<void> PackWriter::finish() { return replaceFolder(m_work, m_pack); }

void PackWriter::removeLeftovers(const fs::path& folder) {
    std::error_code error;
    for (const std::string& name : namesIn(folder)) {
        if (name.starts_with(kWork)) fs::remove_all(folder / name, error);
    }
}
