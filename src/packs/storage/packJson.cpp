#include "packs/storage/packJson.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

constexpr std::size_t kLongestPlainList = 2048;
constexpr std::ptrdiff_t kMostValues = 20'000;  // a full amp has 500
constexpr int kMostLevels = 32;
/// How the string begins that holds a long list as text. A blank precedes each number.
constexpr std::string_view kLongList = "long list:";

bool isBlank(char sign) { return sign == ' ' || sign == '\t' || sign == '\r' || sign == '\n'; }

void skipBlanks(std::string_view& text) {
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
}

bool skip(std::string_view& text, char sign) {
    skipBlanks(text);
    if (!text.starts_with(sign)) return false;
    text.remove_prefix(1);
    return true;
}

/// Takes a number off the text, if one stands there.
bool takeNumber(std::string_view& text, double& number) {
    skipBlanks(text);
    number = 0.0;
    const char* const start = text.data();
    const char* const end = std::from_chars(start, start + text.size(), number).ptr;
    text.remove_prefix(static_cast<std::size_t>(end - start));
    return end != start;
}

/// `rest` begins behind a "[". If a long list of numbers follows, it becomes a string.
void longListToString(std::string_view& rest, std::string& into) {
    std::string_view text = rest;
    std::size_t count = 0;
    do {
        if (double ignored; !takeNumber(text, ignored)) return;
        ++count;
    } while (skip(text, ','));
    if (count <= kLongestPlainList || !skip(text, ']')) return;
    into.append(1, '"').append(kLongList).append(1, ' ');
    for (const char sign : rest.substr(0, rest.size() - text.size() - 1)) {
        if (!isBlank(sign)) into += sign == ',' ? ' ' : sign;
    }
    into += "\"]";
    rest = text;
}

std::string longListsToStrings(std::string_view text) {
    std::string shorter;
    shorter.reserve(text.size() + text.size() / 64);
    for (std::size_t open; (open = text.find('[')) != text.npos;) {
        shorter += text.substr(0, open + 1);
        text.remove_prefix(open + 1);
        longListToString(text, shorter);
    }
    return shorter += text;
}

std::string stringsToLongLists(std::string_view text) {
    const std::string start = std::string(1, '"').append(kLongList).append(1, ' ');
    std::string plain;
    for (std::size_t open; (open = text.find(start)) != text.npos;) {
        plain += text.substr(0, open);
        text.remove_prefix(open + start.size());
        const std::string_view numbers = text.substr(0, text.find('"'));
        std::ranges::replace_copy(numbers, std::back_inserter(plain), ' ', ',');
        text.remove_prefix(std::min(numbers.size() + 1, text.size()));
    }
    return plain += text;
}

bool isDeeperThan(const Json::Value& value, int levels) {
    return std::any_of(value.begin(), value.end(), [levels](const Json::Value& inside) {
        return levels == 0 || isDeeperThan(inside, levels - 1);
    });
}

float finiteFloat(double number) {
    const bool fits = std::abs(number) <= std::numeric_limits<float>::max();
    return fits ? static_cast<float>(number) : 0.0f;
}

}  // namespace

Result<Json::Value> parsePackJson(std::string_view text) {
    if (text.size() > kMostTextBytes) return Failure{kPackTooLarge};
    const std::string shorter = longListsToStrings(text);
    const auto leadsToValue = [](char sign) { return sign == ',' || sign == '[' || sign == '{'; };
    if (std::ranges::count_if(shorter, leadsToValue) > kMostValues) return Failure{kPackTooLarge};
    auto document = parseJson(shorter);
    if (!document) return Failure{"Invalid file format"};
    if (isDeeperThan(*document, kMostLevels)) return Failure{kPackTooLarge};
    return document;
}

Result<std::string> formatPackJson(const Json::Value& document) {
    std::string text = stringsToLongLists(formatJson(document));
    if (const auto read = parsePackJson(text); !read) return Failure{read.error()};
    return text;
}

std::vector<float> floatsIn(const Json::Value& list) {
    std::vector<float> floats;
    for (const Json::Value& one : list) {
        std::string_view text = one.isString() ? one.asCString() : "";
        if (!text.starts_with(kLongList)) {
            floats.push_back(finiteFloat(numberIn(one)));
            continue;
        }
        text.remove_prefix(kLongList.size());
        if (floats.empty()) floats.reserve(text.size() / 2);
        for (double number; takeNumber(text, number);) {
            floats.push_back(finiteFloat(number));
        }
    }
    return floats;
}

Json::Value listOfFloats(std::span<const float> floats) {
    Json::Value list(Json::arrayValue);
    if (floats.size() <= kLongestPlainList) {
        for (const float one : floats) list.append(finiteFloat(one));
        return list;
    }
    std::string text(kLongList);
    for (const float one : floats) {
        char digits[32];
        char* const end = std::to_chars(digits, std::end(digits), finiteFloat(one)).ptr;
        text.append(1, ' ').append(digits, end);
    }
    list.append(text);
    return list;
}
