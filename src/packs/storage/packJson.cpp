/*
 * Reads and writes JSON within limits on size, number of values and depth.
 */
#include "packs/storage/packJson.h"

#include <algorithm>

namespace {

constexpr std::ptrdiff_t kMostValues = 200'000;  // a full amp has 500, a long response 100,000
constexpr int kMostLevels = 32;

// Stops at the limit instead of following the nesting to its end: [1] has depth 1, [[1]] has depth
// 2.
bool isDeeperThan(const Json::Value& value, int levels) {
    return std::any_of(value.begin(), value.end(), [levels](const Json::Value& inside) {
        return levels == 0 || isDeeperThan(inside, levels - 1);
    });
}

}  // namespace

Result<Json::Value> parsePackJson(std::string_view text) {
    // Counted before parsing, so that a document with too many values is never built; signs inside
    // strings count too.
    const auto leadsToValue = [](char sign) { return sign == ',' || sign == '[' || sign == '{'; };
    const bool isTooLarge =
        text.size() > kMostFileBytes || std::ranges::count_if(text, leadsToValue) > kMostValues;
    if (isTooLarge) return Failure{kPackTooLarge};
    auto document = parseJson(text);
    if (!document) return Failure{"Invalid file format"};
    if (isDeeperThan(*document, kMostLevels)) return Failure{kPackTooLarge};
    return document;
}

Result<std::string> formatPackJson(const Json::Value& document) {
    std::string text = formatJson(document);
    // Reads its own text back, so saving keeps the same limits as loading.
    if (const auto read = parsePackJson(text); !read) return Failure{read.error()};
    return text;
}
