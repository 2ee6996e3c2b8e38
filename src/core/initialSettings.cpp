#include "core/initialSettings.h"

#include "core/debugOutput.h"
#include "core/files/files.h"
#include "core/files/folders.h"

namespace {

Json::Value readDefaults() {
    Json::Value defaults(Json::objectValue);
    const auto folder = resourcePath() / "settings";
    for (const std::string& name : namesIn(folder, ".json")) {
        const auto text = readWhole(folder / (name + ".json"), 1 << 20);
        const auto pane = text ? parseJson(*text) : Failure{text.error()};
        if (!pane) {
            debugOutput(__FILE__, __LINE__, "%s: %s", name.c_str(), pane.error().c_str());
            continue;
        }
        for (const Json::Value& row : member(*pane, "Rows")) {
            const Json::Value& value = member(row, "Default");
            if (!value.isNull()) defaults[stringIn(member(row, "Key"))] = value;
        }
    }
    return defaults;
}

}  // namespace

const Json::Value& initialSetting(const std::string& key) {
    static const Json::Value defaults = readDefaults();
    return member(defaults, key);
}
