/*
 * Translates the id of a block into the key of the effect that plays it, with one table for amps
 * and one for pedals. Several numbered blocks may share one effect.
 */
#include "packs/documents/blockTypes.h"

#include <algorithm>
#include <span>

namespace {

struct BlockType {
    const char* id;
    const char* key;
};

// What isn't listed has the same name as its effect.
// clang-format off
constexpr BlockType kAmpBlocks[] = {
    {"olvex.eq1",             "olvex.eq"},
    {"olvex.eq2",             "olvex.eq"},
    {"olvex.peaveyeq1",       "olvex.peaveyeq"},
    {"olvex.peaveyeq2",       "olvex.peaveyeq"},
    {"olvex.filter1",         "olvex.filter"},
    {"olvex.filter2",         "olvex.filter"},
    {"olvex.filter3",         "olvex.filter"},
    {"olvex.cab",             "olvex.cab2"},
};
// Ids found in both tables can lead to different effects: "olvex.eq1" is "XD.GEQ" here, but
// "olvex.eq" in an amp.
constexpr BlockType kPedalBlocks[] = {
    {"olvex.bdeq1",           "XD.EQ"},
    {"olvex.bdeq2",           "XD.EQ"},
    {"olvex.bdeq3",           "XD.EQ"},
    {"olvex.eq1",             "XD.GEQ"},
    {"olvex.eq2",             "XD.GEQ"},
    {"olvex.eq3",             "XD.GEQ"},
    {"olvex.filter1",         "XD.Filter"},
    {"olvex.filter2",         "XD.Filter"},
    {"olvex.filter3",         "XD.Filter"},
    {"olvex.peaveyeq1",       "olvex.peaveyeq"},
    {"olvex.peaveyeq2",       "olvex.peaveyeq"},
    {"olvex.peaveyeq3",       "olvex.peaveyeq"},
    {"olvex.predistortion",   "XD.PreDist"},
    {"olvex.postdistortion",  "XD.PostDist"},
    {"olvex.power",           "XD.Power"},
};
// clang-format on

}  // namespace

std::string effectKeyOf(const std::string& blockId, OlvexType type) {
    // The tables differ in length and so in type; a span lets one search serve both.
    const std::span<const BlockType> types =
        type == OlvexType::Amp ? std::span<const BlockType>(kAmpBlocks) : kPedalBlocks;
    const auto found = std::ranges::find(types, blockId, &BlockType::id);
    // In an amp "olvex.cab" gives "olvex.cab2"; a pedal's table doesn't list it, so there the id
    // comes back unchanged.
    return found == types.end() ? blockId : found->key;
}
