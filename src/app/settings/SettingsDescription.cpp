#include "app/settings/SettingsDescription.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "core/files/files.h"
#include "core/files/folders.h"

namespace {

constexpr std::uintmax_t kLimit = 1 << 20;

struct KindRule {
    std::string_view name;
    SettingsRow::Kind kind;
    bool needsKey;
};

// clang-format off
constexpr KindRule kKinds[] = {
    {"Group",  SettingsRow::Group,  false},
    {"Switch", SettingsRow::Switch, true},
    {"Slider", SettingsRow::Slider, true},
    {"Text",   SettingsRow::Text,   true},
    {"Masked", SettingsRow::Masked, true},
    {"Choice", SettingsRow::Choice, true},
    {"Button", SettingsRow::Button, true},
    {"Info",   SettingsRow::Info,   false},
    {"Page",   SettingsRow::Page,   false},
};
// clang-format on

std::vector<SettingsChoice> choicesIn(const Json::Value& pairs) {
    std::vector<SettingsChoice> choices;
    for (const Json::Value& pair : pairs) {
        if (pair.isArray() && pair.size() == 2) choices.push_back({stringIn(pair[0]), pair[1]});
    }
    return choices;
}

Result<SettingsRow> rowIn(const Json::Value& json) {
    const auto text = [&json](const char* name) { return stringIn(member(json, name)); };
    const auto* rule = std::ranges::find(kKinds, text("Type"), &KindRule::name);
    if (rule == std::end(kKinds)) return Failure{"no such type: \"" + text("Type") + "\""};
    SettingsRow row{.kind = rule->kind,
                    .key = text("Key"),
                    .title = text("Title"),
                    .detail = text("Detail"),
                    .text = text("Text"),
                    .icon = text("Icon"),
                    .file = text("File"),
                    .initial = member(json, "Default"),
                    .choices = choicesIn(member(json, "Choices")),
                    .unit = text("Unit")};
    if (rule->needsKey && row.key.empty()) return Failure{"\"" + row.title + "\" has no key"};
    if (row.kind == SettingsRow::Page && row.file.empty()) {
        return Failure{"\"" + row.title + "\" leads nowhere"};
    }
    if (const Json::Value& from = member(json, "Minimum")) row.minimum = numberIn(from);
    if (const Json::Value& to = member(json, "Maximum")) row.maximum = numberIn(to);
    if (!(row.minimum < row.maximum)) return Failure{"\"" + row.title + "\" has no range"};
    return row;
}

}  // namespace

Result<SettingsDescription> readSettingsDescription(const std::string& name) {
    const auto file = resourcePath() / "settings" / (name + ".json");
    const auto text = readWhole(file, kLimit);
    if (!text) return Failure{text.error()};
    const auto json = parseJson(*text);
    if (!json) return Failure{name + ": " + json.error()};
    SettingsDescription description{stringIn(member(*json, "Title")), {}};
    for (const Json::Value& one : member(*json, "Rows")) {
        auto row = rowIn(one);
        if (!row) return Failure{name + ": " + row.error()};
        description.rows.push_back(std::move(*row));
    }
    return description;
}
