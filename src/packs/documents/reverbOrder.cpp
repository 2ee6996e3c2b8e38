/*
 * Moves the last reverb of a JSON block list to the place right after the last transformer, and
 * reports a list without a reverb.
 */
#include "packs/documents/reverbOrder.h"

#include "model/migration/steps.h"

std::string moveReverbBehindTransformer(Json::Value& blocks) {
    const bool isList = member(blocks, "items").isArray();
    const int reverb = isList ? lastBlock(blocks["items"], "olvex.reverb") : -1;
    if (reverb < 0) {
        return "There is no Reverb block in the signal path. Please check your preset to correct "
               "this issue.";
    }
    Json::Value& items = blocks["items"];
    const int transformer = lastBlock(items, "olvex.transformer");
    if (transformer < 0 || reverb == transformer + 1) return {};
    Json::Value moved;
    items.removeIndex(static_cast<Json::ArrayIndex>(reverb), &moved);
    // Taking out a reverb that stood before the transformer shifts the latter down by one. With
    // the reverb at 1 and the transformer at 3, the transformer lands at 2 and the reverb goes in
    // at 3.
    const int behind = reverb < transformer ? transformer : transformer + 1;
    items.insert(static_cast<Json::ArrayIndex>(behind), moved);
    return {};
}
