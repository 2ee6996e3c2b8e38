#include "core/keptFile.h"

#include <set>

#include "core/events/PlayerNews.h"

namespace {

constexpr std::uintmax_t kKeptLimit = 16 << 20;

/// Once a start: what goes wrong within one may be noticed only at the next.
void keepCopy(const std::filesystem::path& file, const std::filesystem::path& copy,
              Readers readers) {
    static std::set<std::filesystem::path> done;
    if (!done.insert(file).second) return;
    const auto now = readWhole(file, kKeptLimit), before = readWhole(copy, kKeptLimit);
    if (now && (!before || *before != *now)) (void)writeWhole(copy, *now, readers);
}

}  // namespace

Json::Value readDictionary(const std::filesystem::path& file, const DictionaryParser& parse) {
    const auto bytes = readWhole(file, kKeptLimit);
    const auto content = bytes ? parse(*bytes) : Failure{bytes.error()};
    return content && content->isObject() ? *content : Json::Value();
}

Json::Value readKept(const std::filesystem::path& file, const DictionaryParser& parse,
                     Readers readers, Copies copies) {
    std::error_code ignored;
    if (!std::filesystem::exists(file, ignored)) return {};
    const std::filesystem::path copy = file.string() + ".previous";
    if (const Json::Value content = readDictionary(file, parse); !content.isNull()) {
        if (copies == Copies::Kept) keepCopy(file, copy, readers);
        return content;
    }
    (void)putAside(file);  // the next change would replace it
    const Json::Value last = readDictionary(copy, parse);
    if (!last.isNull()) (void)writeWhole(file, *readWhole(copy, kKeptLimit), readers);
    tellPlayer("\"" + file.filename().string() + "\" was damaged. " +
               (last.isNull() ? "It begins anew." : "The last good copy is used."));
    return last;
}
