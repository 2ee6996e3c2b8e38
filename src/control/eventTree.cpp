/*
 * Reads the tree of assignable events once and answers from it, with a filtered copy to choose
 * from or with the title of one descriptor. Both walk the nodes recursively; the filter asks
 * EventManager for the type of each leaf.
 */
#include "control/eventTree.h"

#include "core/events/EventManager.h"
#include "core/files/folders.h"
#include "core/keptFile.h"

namespace {

const Json::Value& tree() {
    static const Json::Value root =
        readDictionary(resourcePath() / "EventDescriptorTree.json", parseJson);
    return root;
}

Json::Value fitting(const Json::Value& folder, const std::set<std::string>& types,
                    const std::string& except) {
    Json::Value found(Json::arrayValue);
    // Each node is a copy, so the edits below leave the shared tree as it was.
    for (Json::Value node : member(folder, "children")) {
        const std::string id = stringIn(member(node, "id"));
        // An empty `except` would be a prefix of every id, hence the check. A folder whose id
        // matches goes with all that it holds.
        if (!node.isObject() || (!except.empty() && id.starts_with(except))) continue;
        // Set before the descent, so an icon is inherited through several levels of folders.
        if (!node.isMember("icon")) node["icon"] = member(folder, "icon");
        if (node.isMember("children")) {
            node["children"] = fitting(node, types, except);
            if (!node["children"].empty()) found.append(node);
        } else if (types.contains(
                       EventManager::sharedInstance().detailOfEventDescriptor(id).type())) {
            found.append(node);
        }
    }
    return found;
}

const Json::Value* find(const Json::Value& node, const std::string& id) {
    if (member(node, "id") == id) return &node;
    for (const Json::Value& child : member(node, "children")) {
        if (const Json::Value* found = find(child, id)) return found;
    }
    return nullptr;
}

}  // namespace

Json::Value eventsOfTypes(const std::set<std::string>& types, const std::string& except) {
    return fitting(tree(), types, except);
}

std::string titleOfEvent(const std::string& descriptor) {
    if (descriptor.empty()) return {};
    const Json::Value* node = find(tree(), descriptor);
    return node ? stringIn(member(*node, "title")) : "Other control";
}
