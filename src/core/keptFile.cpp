#include "core/keptFile.h"

#include <map>
#include <utility>

#include "core/events/PlayerNews.h"

namespace {

constexpr std::uintmax_t kKeptLimit = 16 << 20;

struct KeptFile {
    DictionaryParser parse;
    Readers readers;
    bool isCopied = false;  // once a start: what goes wrong may be noticed only at the next
};

/// All that were asked for in this start.
std::map<std::filesystem::path, KeptFile>& keptFiles() {
    static std::map<std::filesystem::path, KeptFile> files;
    return files;
}

std::filesystem::path copyOf(const std::filesystem::path& file) {
    return file.string() + ".previous";
}

void renewCopy(const std::filesystem::path& file, const KeptFile& how) {
    if (readDictionary(file, how.parse).isNull()) return;
    const auto now = readWhole(file, kKeptLimit), before = readWhole(copyOf(file), kKeptLimit);
    if (now && (!before || *before != *now)) (void)writeWhole(copyOf(file), *now, how.readers);
}

}  // namespace

Json::Value readDictionary(const std::filesystem::path& file, const DictionaryParser& parse) {
    const auto bytes = readWhole(file, kKeptLimit);
    const auto content = bytes ? parse(*bytes) : Failure{bytes.error()};
    return content && content->isObject() ? *content : Json::Value();
}

Json::Value readKept(const std::filesystem::path& file, const DictionaryParser& parse,
                     Readers readers, Copies copies) {
    if (copies == Copies::Kept) keptFiles().try_emplace(file, KeptFile{parse, readers});
    if (const Json::Value content = readDictionary(file, parse); !content.isNull()) {
        const auto kept = keptFiles().find(file);
        if (kept != keptFiles().end() && !std::exchange(kept->second.isCopied, true)) {
            renewCopy(file, kept->second);
        }
        return content;
    }
    std::error_code ignored;
    const Json::Value last = readDictionary(copyOf(file), parse);
    const std::string name = '"' + file.filename().string() + '"';
    std::string trouble = "You have no right to read " + name + ", so no change is kept.";
    if (!isForbidden(file)) {
        const bool isThere = std::filesystem::exists(file, ignored);
        if (!isThere && last.isNull()) return {};
        trouble = name + (isThere ? " was damaged." : " was missing.");
        if (isThere) (void)putAside(file);  // the next change would replace it
        if (!last.isNull()) (void)writeWhole(file, *readWhole(copyOf(file), kKeptLimit), readers);
    }
    tellPlayer(trouble + (last.isNull() ? " It begins anew." : " The last good copy is used."));
    return last;
}

void renewCopies() {
    for (const auto& [file, how] : keptFiles()) renewCopy(file, how);
}
