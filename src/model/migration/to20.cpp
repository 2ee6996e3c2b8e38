/*
 * Completes and renumbers the parameters of transformer, response loader and tone-matching blocks.
 * Each step first looks for a block in the old shape, known by the ids it lacks, and does nothing
 * without one. The transformer step then goes through all blocks of its kind, the other two change
 * only the first of theirs.
 */
#include "model/migration/steps.h"

namespace {

/// The parameters of the first such block.
Json::Value& firstParams(const MigratingPreset& document, const char* id) {
    // Callers must have found such a block with anyBlock() before; otherwise this would
    // dereference the end of the list.
    Json::Value& blocks = *document.blocks();
    return paramsOf(*std::find_if(blocks.begin(), blocks.end(),
                                  [id](const auto& block) { return isBlock(block, id); }));
}

void move(Json::Value& params, Json::ArrayIndex from, Json::ArrayIndex to) {
    Json::Value moved;
    params.removeIndex(from, &moved);
    // The target counts in the list without the moved element, so the old size less one puts it at
    // the end.
    params.insert(to, moved);
}

}  // namespace

Result<void> transformer16To20(const MigratingPreset& document) {
    const auto isOld = [](const Json::Value& block) {
        const Json::Value& params = member(block, "params");
        return isBlock(block, "olvex.transformer") && params.isArray() && params.size() == 9 &&
               indexOf(params, 9) < 0 && indexOf(params, 10) < 0;
    };
    if (!document.anyBlock(isOld)) return {};
    for (Json::Value& block : *document.blocks()) {
        if (!isBlock(block, "olvex.transformer")) continue;
        Json::Value& params = paramsOf(block);
        params.append(param(9, 0.0));
        params.append(param(10, 0.0));
        // One old transformer brings all of them here, so one that had other than nine parameters
        // ends in the failure.
        if (params.size() == 11) continue;
        return Failure{
            "There should be 11 parameters after Transformer migration. "
            "Please check your preset to correct this issue."};
    }
    return {};
}

/// The impulse response moves on by one, behind a new parameter.
Result<void> irLoader16To20(const MigratingPreset& document) {
    const auto isOld = [](const Json::Value& block) {
        const Json::Value& params = member(block, "params");
        return isBlock(block, "olvex.IRLoader") && indexOf(params, 8) >= 0 &&
               indexOf(params, 9) < 0;
    };
    if (!document.anyBlock(isOld)) return {};
    Json::Value& params = firstParams(document, "olvex.IRLoader");
    const int response = indexOf(params, 8);
    // The old block found above may be a later loader than this first one.
    if (response < 0) return Failure{"A block lacks its impulse response"};
    params[response]["id"] = 9;
    params.append(param(8, -1.0));
    // Ids 7, 8 have become 7, 9, 8 by now; moving the response to the end makes them 7, 8, 9.
    move(params, static_cast<Json::ArrayIndex>(response), params.size() - 1);
    return {};
}

/// The measured curve comes first.
Result<void> toneMatching16To20(const MigratingPreset& document) {
    const auto isOld = [](const Json::Value& block) {
        return isBlock(block, "olvex.toneMatching") && indexOf(member(block, "params"), 9) < 0;
    };
    if (!document.anyBlock(isOld)) return {};
    Json::Value& params = firstParams(document, "olvex.toneMatching");
    params.append(param(9, -1.0));
    // Searches from the back for the last value that is a list. The counter stays one past the
    // candidate, so 0 can mean none although it is unsigned.
    Json::ArrayIndex behind = params.size();
    while (behind > 0 && !member(params[behind - 1], "value").isArray()) --behind;
    if (behind == 0) return Failure{"A tone-matching block lacks its curve"};
    move(params, behind - 1, 0);
    return {};
}
