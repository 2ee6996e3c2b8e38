/*
 * Builds small packs and puts them on disk, so that a test can state a pack in a few words. json()
 * turns text into a value, block() and chain() make the signal path from such values, twoKnobs()
 * makes a panel, and writePack() stores data, panel and meta in one folder named after the id.
 */
#pragma once

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "core/files/files.h"
#include "core/formats/json.h"
#include "packs/storage/OlvexAmpPack.h"
#include "support/TempHome.h"

inline constexpr char kPackId[] = "6F9619FF-8B86-4D11-B42D-00C04FC964FF";

/// JSON as a person writes it, with ' for quotes.
inline Json::Value json(std::string text) {
    std::ranges::replace(text, '\'', '"');
    // The text must be valid JSON, and no string in it may hold an apostrophe, since that has just
    // become a quote.
    return *parseJson(text);
}

// `params` and `on` are pasted in as JSON text, so `on` is the bare word true or false.
inline Json::Value block(const std::string& id, const std::string& params = "[]",
                         const std::string& on = "true") {
    return json("{'id': '" + id + "', 'isActive': " + on +
                ", 'selected': 'false', 'name': 'Any', 'params': " + params + "}");
}

/// A document with these blocks.
inline Json::Value chain(const std::vector<Json::Value>& blocks) {
    Json::Value data;
    // Without this, an empty chain would hold null in place of an empty list.
    Json::Value& items = data["sigPath"]["blocks"]["items"] = Json::arrayValue;
    for (const Json::Value& one : blocks) items.append(one);
    return data;
}

/// A knob for parameter 13 of the preamp, and one for parameter 2 of two blocks.
inline Json::Value twoKnobs() {
    return json(
        "{'brand': 'Oak', 'elements': {'items': ["
        "{'type': 'knob', 'paramID': '13', 'indexID': 'olvex.preamp', 'res': '', 'position': ''},"
        "{'type': 'knob', 'paramID': 2, 'indexID': ['olvex.eq1', 'olvex.eq2'], 'res': '',"
        " 'position': ''}]}}");
}

inline void writeText(const std::filesystem::path& file, const std::string& text) {
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
}

/// Puts a pack into the player's folder.
inline std::filesystem::path writePack(const OlvexAmpPack& kind, const std::string& version,
                                       const Json::Value& data, const Json::Value& panel,
                                       const std::string& id = kPackId) {
    const std::filesystem::path folder = kind.folder() / id;
    // Files of an earlier pack with this id would otherwise stay among the new ones.
    std::filesystem::remove_all(folder);
    writeText(folder / "meta.json",
              formatJson(json("{'id': '" + id + "', 'displayName': 'Test', 'sortID': 'A.1'," +
                              "'version': '" + version + "'}")));
    writeText(folder / "data.json", formatJson(data));
    writeText(folder / "template.json", formatJson(panel));
    return folder;
}
