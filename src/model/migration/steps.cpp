/*
 * Finds blocks by their text id and parameters by their number, for the migration steps. The
 * lookups answer -1 or 0 when nothing matches; only paramsOf() changes what it is given.
 */
#include "model/migration/steps.h"

#include "core/text/numbers.h"

bool isBlock(const Json::Value& block, const std::string& id) { return member(block, "id") == id; }

bool beginsWith(const Json::Value& block, const char* id) {
    return stringIn(member(block, "id")).starts_with(id);
}

int lastBlock(const Json::Value& blocks, const char* id) {
    // Signed, so that an empty list starts at -1, which is already the answer.
    int i = static_cast<int>(blocks.size()) - 1;
    while (i >= 0 && !isBlock(blocks[i], id)) --i;
    return i;
}

Json::Value& paramsOf(Json::Value& block) {
    // Parameters that are no list are replaced too, and what they held is lost.
    if (!member(block, "params").isArray()) block["params"] = Json::arrayValue;
    return block["params"];
}

Json::Value param(int id, double value) {
    Json::Value made;
    made["id"] = id;
    made["value"] = value;
    return made;
}

int idOf(const Json::Value& param) {
    const Json::Value& id = member(param, "id");
    return id.isNumeric() ? toInt(id.asDouble()) : -1;
}

int indexOf(const Json::Value& params, int id) {
    const int count = params.isArray() ? static_cast<int>(params.size()) : 0;
    for (int i = 0; i < count; ++i) {
        if (idOf(params[i]) == id) return i;
    }
    return -1;
}

float valueOf(const Json::Value& params, int id) {
    const int index = indexOf(params, id);
    // A missing parameter can't be told from one at 0 here; indexOf() can tell.
    return index < 0 ? 0.0f : static_cast<float>(numberIn(member(params[index], "value")));
}
