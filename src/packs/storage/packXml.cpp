/*
 * Turns the signal path and the panel of a pack from JSON into XML and back. The public functions
 * handle the outer element and hand the inner ones to writeBlock(), readBlock() or the templates
 * write() and read(). Those two templates share the key lists, so a key added there is both
 * written and read. Children with other element names are skipped on reading.
 */
#include "packs/storage/packXml.h"

#include "core/text/formatWide.h"
#include "core/text/numbers.h"

namespace {

/// The number that JSON gives the first parameter of a block whose data is number 0.
constexpr char kFirstBehindData[] = "100";

constexpr const char* kPanelKeys[] = {"templateId", "panel",         "corner", "cover",
                                      "brand",      "case_material", "handler"};
constexpr const char* kControlKeys[] = {"type", "paramID", "indexID", "res", "position"};

std::string attribute(const XmlElement& from, const char* name) {
    return from.attribute(name).value_or("");
}

template <std::size_t Count>
void write(const Json::Value& from, const char* const (&keys)[Count], XmlElement into) {
    for (const char* key : keys) into.set(key, stringIn(member(from, key)));
}

template <std::size_t Count>
Json::Value read(const XmlElement& from, const char* const (&keys)[Count]) {
    Json::Value made(Json::objectValue);
    // An attribute that is missing becomes an empty string, so each key is there.
    for (const char* key : keys) made[key] = attribute(from, key);
    return made;
}

void writeBlock(const Json::Value& block, XmlElement into) {
    into.set("id", stringIn(member(block, "id")));
    into.set("name", stringIn(member(block, "name")));
    into.set("active", boolIn(member(block, "isActive")) ? "true" : "false");
    into.set("selected", stringIn(member(block, "selected")));
    for (const Json::Value& one : member(block, "params")) {
        if (member(one, "value").isArray()) continue;  // data has no place in this form
        const double value = numberIn(member(one, "value"));
        const std::string id = stringIn(member(one, "id"));
        // Just one id changes: "100" is written as "0", while "101" stays "101". The value keeps
        // six significant digits, so 0.12345678 becomes 0.123457.
        into.add("Parameter")
            .set("id", id == kFirstBehindData ? "0" : id)
            .set("value", toUtf8(formatWide(L"%g", value)));
    }
}

Json::Value readBlock(const XmlElement& from) {
    Json::Value block;
    block["id"] = attribute(from, "id");
    block["name"] = from.attribute("name").value_or("Untitled");
    // Nothing but the exact text "true" turns a block on; a missing attribute leaves it off.
    block["isActive"] = attribute(from, "active") == "true";
    block["selected"] = attribute(from, "selected");
    // Set before the loop, so a block without parameters has an empty list and not null.
    block["params"] = Json::arrayValue;
    for (const XmlElement& one : from.children()) {
        if (one.name() != "Parameter") continue;
        Json::Value parameter;
        // An id that can't be read becomes 0, and the parameter stays in the list.
        parameter["id"] = parseInteger(attribute(one, "id")).value_or(0);
        parameter["value"] = parseNumber(attribute(one, "value")).value_or(0.0);
        block["params"].append(parameter);
    }
    return block;
}

}  // namespace

void writeSigPathXml(const Json::Value& sigPath, XmlElement into) {
    XmlElement all = into.add("SigPath");
    for (const Json::Value& block : member(member(sigPath, "blocks"), "items")) {
        writeBlock(block, all.add("Block"));
    }
}

Json::Value readSigPathXml(const XmlElement& sigPath) {
    Json::Value made;
    // Making the list here gives a path without blocks an empty one.
    Json::Value& items = made["blocks"]["items"] = Json::arrayValue;
    for (const XmlElement& block : sigPath.children()) {
        if (block.name() == "Block") items.append(readBlock(block));
    }
    return made;
}

void writePanelXml(const Json::Value& panel, XmlElement into) {
    XmlElement made = into.add("Panel");
    write(panel, kPanelKeys, made);
    for (const Json::Value& control : member(member(panel, "elements"), "items")) {
        write(control, kControlKeys, made.add("Control"));
    }
}

Json::Value readPanelXml(const XmlElement& panel) {
    Json::Value made = read(panel, kPanelKeys);
    // The controls go below "elements", where writePanelXml() looks for them.
    Json::Value& items = made["elements"]["items"] = Json::arrayValue;
    for (const XmlElement& control : panel.children()) {
        if (control.name() == "Control") items.append(read(control, kControlKeys));
    }
    return made;
}
