#pragma once

#include <algorithm>
#include <string>

#include "core/Result.h"
#include "model/presetMigration.h"

/// A model preset on its way to the next version.
struct MigratingPreset {
    Json::Value& preset;
    const NewBlock& newBlock;

    /// Null if it isn't there, or is no object.
    Json::Value* sigPath() const { return inside(inside(&preset, "data"), "sigPath"); }
    /// The blocks in the order of the signal. Null if they aren't there, or are no list.
    Json::Value* blocks() const {
        Json::Value* holder = inside(sigPath(), "blocks");
        return holder && member(*holder, "items").isArray() ? &(*holder)["items"] : nullptr;
    }
    template <class Test>
    bool anyBlock(Test&& test) const {
        return blocks() && std::any_of(blocks()->begin(), blocks()->end(), test);
    }

private:
    static Json::Value* inside(Json::Value* from, const char* name) {
        return from && member(*from, name).isObject() ? &(*from)[name] : nullptr;
    }
};

/// Brings a preset one step on. Looks for itself whether there is anything to do.
using MigrationStep = Result<void>(const MigratingPreset&);

// clang-format off
MigrationStep noisegateTo16, eqTo16, reverbTo16;
MigrationStep transformer16To20, irLoader16To20, toneMatching16To20, cab16To20, cabAMCombine16To20;
// clang-format on

bool isBlock(const Json::Value& block, const std::string& id);
bool beginsWith(const Json::Value& block, const char* id);
/// The index of the last block with exactly this id, or -1.
int lastBlock(const Json::Value& blocks, const char* id);
/// The parameters of a block; it gets an empty list if it has none.
Json::Value& paramsOf(Json::Value& block);

Json::Value param(int id, double value);
/// -1 for what is no parameter.
int idOf(const Json::Value& param);
/// The index of the first parameter with this id, or -1.
int indexOf(const Json::Value& params, int id);
/// 0 if there is none with this id.
float valueOf(const Json::Value& params, int id);
