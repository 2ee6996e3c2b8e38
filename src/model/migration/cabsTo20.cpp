/*
 * Rewrites the last block of an older cabinet kind in place. The plain cabinet is replaced one for
 * one; the combined one becomes two neighbours, first a cabinet or a response loader, then tone
 * matching. Both ways to a cabinet go through upgradeCab(), which takes a new block from the
 * caller and fills in values worked out from the old parameters. A failure comes before the first
 * write, so the list of blocks is then as it was.
 */
#include <cmath>
#include <utility>

#include "core/text/numbers.h"
#include "model/migration/steps.h"

namespace {

/// The cabinet with one microphone becomes one with two, of which the second is off.
Result<Json::Value> upgradeCab(const Json::Value& old, const NewBlock& newBlock) {
    Json::Value cab = newBlock("olvex.cab2");
    if (cab.isNull()) return Failure{"There is no effect \"olvex.cab2\""};
    const Json::Value& params = member(old, "params");
    const float x = valueOf(params, 3) - 0.5f;
    const float y = valueOf(params, 4) - 0.5f;
    // Parameters 3 and 4 have their middle at 0.5. Values of 0.8 and 0.9 are off by 0.3 and 0.4, a
    // distance of 0.5, so r is about 0.667. A missing parameter reads as 0 and counts as off by
    // -0.5.
    const double r = static_cast<float>(std::sqrt(static_cast<double>(x * x + y * y)) *
                                        1.3333333730697632);  // how far off the middle
    // In a corner r reaches about 0.943. The curve for parameter 9 stops at 0.75, while the one
    // for parameter 7 takes r as it is.
    const double m = std::min(r, 0.75);
    // clang-format off
    const std::pair<int, double> kValues[] = {
        {0, valueOf(params, 0)},                                // cabinet
        {1, 0.0},                                               // open back
        {2, valueOf(params, 2) * 0.5f + 0.5f},                  // master level
        {3, 0.0},
        {4, valueOf(params, 1) == 0.0f ? 0.001 : 0.004},        // first microphone: type
        {5, 0.75},                                              // level
        {6, 0.0},                                               // mute
        {7, static_cast<float>(0.4999 + r * (0.0399 + r * (-0.4668 + r * (1.344 - r * 0.7366))))},
        {8, 0.5},                                               // position: across, up
        {9, static_cast<float>(0.0475 + m * (0.5573 + m * (-2.6388 + m * (5.8017 - m * 3.4166))))},
        {10, 0.0}, {11, 0.75}, {12, 1.0},                       // second microphone: muted
        {13, 0.8}, {14, 0.5}, {15, 0.1},
    };
    // clang-format on
    for (const auto& [id, value] : kValues) {
        const int index = indexOf(paramsOf(cab), id);
        // A parameter that the new block doesn't list is passed over, not added.
        if (index >= 0) paramsOf(cab)[index]["value"] = value;
    }
    // Flags that the old block lacks stay as newBlock made them, like the rest of the block.
    for (const char* kept : {"isActive", "selected"}) {
        if (old.isMember(kept)) cab[kept] = old[kept];
    }
    return cab;
}

/// What one block held of a cabinet, a response loader and tone matching.
struct CombinedCab {
    // The lists start as arrays, so that a part without parameters is written as an empty list and
    // not as null.
    Json::Value cab{Json::arrayValue};
    Json::Value loader{Json::arrayValue};
    Json::Value matching{Json::arrayValue};
    bool usesLoader = false;

    explicit CombinedCab(const Json::Value& params) {
        if (!params.isArray()) return;
        for (const Json::Value& one : params) sort(one, idOf(one));
    }

private:
    static void add(Json::Value& to, Json::Value parameter, int id) {
        // The parameter is a copy, so the old block keeps its own numbering.
        parameter["id"] = id;
        to.append(std::move(parameter));
    }
    void sort(const Json::Value& one, int id) {
        const bool isCab = (id >= 0 && id <= 5) || id == 100;
        if (isCab && member(one, "value").isArray()) {
            // A list among the cabinet's ids belongs to tone matching and becomes its parameter 0,
            // whichever id it had.
            add(matching, one, 0);
        } else if (isCab) {
            // Id 100 takes the place of 0. If both are there, indexOf() later finds the one that
            // came first.
            add(cab, one, id == 100 ? 0 : id);
        } else if (id >= 6 && id <= 10) {
            // 6 to 10 become 4 to 8, which leaves 1 to 3 for the values added at the end.
            add(matching, one, id - 2);
        } else if (id == 11) {
            // This one is only a switch between loader and cabinet, and is stored in neither.
            usesLoader = toInt(numberIn(member(one, "value"))) != 0;
        } else if (id >= 12 && id <= 18) {
            add(loader, one, id - 12);
        }
    }
};

}  // namespace

Result<void> cab16To20(const MigratingPreset& document) {
    if (!document.blocks()) return {};
    const int index = lastBlock(*document.blocks(), "olvex.cab");
    if (index < 0) return {};
    auto cab = upgradeCab((*document.blocks())[index], document.newBlock);
    if (!cab) return Failure{cab.error()};
    (*document.blocks())[index] = *cab;
    return {};
}

Result<void> cabAMCombine16To20(const MigratingPreset& document) {
    const auto isOld = [](const auto& block) { return beginsWith(block, "olvex.CabAMCombine"); };
    if (!document.anyBlock(isOld)) return {};
    Json::Value& blocks = *document.blocks();
    const int index = lastBlock(blocks, "olvex.CabAMCombine");
    // Gets here when an id begins with the name but goes on after it: the test above takes a
    // prefix, the search the exact id.
    if (index < 0) {
        return Failure{
            "There is no CabAMCombine block in signal path. "
            "Please check your preset to correct this issue."};
    }
    // A copy, because the block is overwritten below while the tone matching is still to be made
    // from it.
    const Json::Value old = blocks[index];
    CombinedCab parts(member(old, "params"));
    // Whatever the old block held besides id and parameters goes to both new blocks, such as
    // whether it was active.
    const auto like = [&old](const char* id, Json::Value& params,
                             std::initializer_list<Json::Value> more) {
        for (const Json::Value& one : more) params.append(one);
        Json::Value block = old;
        block["id"] = id;
        block["params"] = params;
        return block;
    };
    if (parts.usesLoader) {
        blocks[index] = like("olvex.IRLoader", parts.loader, {param(7, 1.0), param(8, -1.0)});
    } else {
        auto cab = upgradeCab(like("olvex.cab", parts.cab, {}), document.newBlock);
        if (!cab) return Failure{cab.error()};
        blocks[index] = *cab;
    }
    // The index still points at the block just replaced, so tone matching comes right behind it in
    // the signal.
    blocks.insert(
        static_cast<Json::ArrayIndex>(index + 1),
        like("olvex.toneMatching", parts.matching,
             {param(100, 0.4), param(1, 1.0), param(2, 1.0), param(3, 1.0), param(9, -1.0)}));
    return {};
}
