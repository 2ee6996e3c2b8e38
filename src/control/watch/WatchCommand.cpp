/*
 * Translates watch commands to and from keyed archives, the property lists in which objects refer
 * to each other by their index in "$objects". Writing collects the objects in a flat list and
 * wraps the finished archive as data in an outer property list. Reading undoes both layers,
 * follows the references from the root and keeps only known kinds of fields. Both ways depend on
 * index 0 being "$null".
 */
#include "control/watch/WatchCommand.h"

#include <algorithm>
#include <cmath>

#include "core/formats/plist.h"

namespace {

// fromPayload() refuses every class that isn't named here.
constexpr std::string_view kClasses[] = {
    "QKBaseCommand",        "QKIntGeneralCmd",        "QKFloatGeneralCmd",
    "QKBoolGeneralCmd",     "QKStringCommand",        "QKArrayCommand",
    "QKIntRangeGeneralCmd", "QKFloatRangeGeneralCmd", "QKUniversalCmd"};

/// The "$objects" of an archive in the making.
struct Objects {
    // The reference is the index of the new object, so objects may be appended but never moved or
    // removed.
    Json::Value add(const Json::Value& object) {
        all.append(object);
        return plistUid(all.size() - 1);
    }
    Json::Value addClass(const std::string& name, const std::string& base) {
        Json::Value line;
        line.append(name);
        // A class that is its own base is listed once: QKBaseCommand gives QKBaseCommand,
        // NSObject.
        if (base != name) line.append(base);
        line.append("NSObject");
        return add(jsonObject({{"$classname", name}, {"$classes", line}}));
    }
    Json::Value addTexts(const Json::Value& texts) {
        Json::Value members(Json::arrayValue);
        for (const Json::Value& text : texts) members.append(add(text));
        return add(
            jsonObject({{"NS.objects", members}, {"$class", addClass("NSArray", "NSArray")}}));
    }

    Json::Value all;
};

/// Null for "$null", and for what is no reference.
const Json::Value& objectAt(const Json::Value& objects, const Json::Value& reference) {
    // Index 0 holds "$null", so it can also stand for a missing reference. An index beyond the end
    // gives null as well.
    const auto index = uidIn(reference).value_or(0);
    if (!objects.isArray() || index == 0 || index >= objects.size())
        return Json::Value::nullSingleton();
    return objects[static_cast<Json::ArrayIndex>(index)];
}

/// A text that may change is archived as an object of its own.
Json::Value textIn(const Json::Value& object) {
    const Json::Value& text = object.isObject() ? member(object, "NS.string") : object;
    return text.isString() ? text : Json::Value();
}

}  // namespace

std::string WatchCommand::payload() const {
    Objects objects;
    objects.add("$null");
    // Keeps index 1 for the root, which can't be written yet: it needs the references of objects
    // that are added after it.
    const Json::Value top = jsonObject({{"root", objects.add("")}});
    const Json::Value none(Json::arrayValue);
    Json::Value root;
    root["$class"] = objects.addClass(className, "QKBaseCommand");
    root["GroupName"] = objects.add(groupName);
    root["CmdID"] = objects.add(cmdID);
    root["kCustomDic"] = objects.add(
        jsonObject({{"NS.keys", none},
                    {"NS.objects", none},
                    {"$class", objects.addClass("NSMutableDictionary", "NSDictionary")}}));
    for (const std::string& key : fields.getMemberNames()) {
        const Json::Value& value = fields[key];
        // This class leaves out a number that is 0 and a bool that is false. Texts are written
        // even when empty.
        if (className == "QKUniversalCmd" && !value.isString() && value.asDouble() == 0.0) continue;
        // Texts and lists become objects of their own and leave a reference here; numbers and
        // bools stand in the root itself.
        root[key] = value.isArray()    ? objects.addTexts(value)
                    : value.isString() ? objects.add(value)
                                       : value;
    }
    objects.all[1] = root;
    const Json::Value archive = jsonObject({{"$archiver", "NSKeyedArchiver"},
                                            {"$version", 100000},
                                            {"$top", top},
                                            {"$objects", objects.all}});
    // The archive is a complete property list of its own, carried as bytes inside the envelope.
    const Json::Value data = plistData(formatPlist(archive, PlistForm::Binary));
    return formatPlist(jsonObject({{"WATCH_COMMAND", data}}), PlistForm::Binary);
}

std::optional<WatchCommand> WatchCommand::fromPayload(std::string_view bytes) {
    const auto envelope = parsePlist(bytes);
    if (!envelope) return std::nullopt;
    const auto archive = parsePlist(dataIn(member(*envelope, "WATCH_COMMAND")).value_or(""));
    if (!archive) return std::nullopt;
    const Json::Value& objects = member(*archive, "$objects");
    const Json::Value& root = objectAt(objects, member(member(*archive, "$top"), "root"));
    const auto object = [&](const char* key) { return objectAt(objects, member(root, key)); };

    WatchCommand command{stringIn(member(object("$class"), "$classname")),
                         stringIn(textIn(object("GroupName"))), stringIn(textIn(object("CmdID")))};
    if (std::ranges::count(kClasses, command.className) == 0) return std::nullopt;
    for (const std::string& key : root.getMemberNames()) {
        const Json::Value& value = root[key];
        // Tested as a float, so that a double beyond that range, such as 1e300, is refused too.
        if (value.isDouble() && !std::isfinite(value.asFloat())) return std::nullopt;
        // isDouble() holds for whole numbers as well, so these are kept. Other values are skipped
        // here.
        if (value.isDouble() || value.isBool()) command.fields[key] = value;
    }
    // Texts are references in the root, so they have to be followed. Only these two keys are read;
    // lists of texts are not.
    for (const char* key : {"stringValue", "kGeneralString"}) {
        if (const Json::Value text = textIn(object(key)); !text.isNull())
            command.fields[key] = text;
    }
    return command;
}
