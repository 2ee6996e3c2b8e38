/*
 * Brings a preset to the layout of 1.6: a noise gate beside the blocks, a new scale for one
 * equalizer parameter and a reverb behind the transformer. Gate and reverb are added only where
 * there is none, but the equalizer is rescaled on every call, so eqTo16() must run just once for a
 * preset.
 */
#include "model/migration/steps.h"

Json::Value defaultNoisegate() {
    Json::Value gate;
    gate["id"] = "olvex.noisegate";
    gate["isActive"] = true;
    gate["name"] = "Untitled";
    gate["selected"] = "false";
    for (const Json::Value& one : {param(0, 0.06), param(1, 0.16), param(2, 1.0)}) {
        gate["params"].append(one);
    }
    return gate;
}

Result<void> noisegateTo16(const MigratingPreset& document) {
    Json::Value* sigPath = document.sigPath();
    if (sigPath && member(*sigPath, "noisegate").isNull()) {
        (*sigPath)["noisegate"] = defaultNoisegate();
    }
    return {};
}

Result<void> eqTo16(const MigratingPreset& document) {
    if (!document.blocks()) return {};
    for (Json::Value& block : *document.blocks()) {
        if (!beginsWith(block, "olvex.eq")) continue;
        const int index = indexOf(paramsOf(block), 1);
        if (index < 0) continue;
        Json::Value& value = paramsOf(block)[index]["value"];
        // Squeezes 0 to 1 into 0.3 to 0.7 around the middle: 0.5 stays 0.5, and 1 becomes 0.7.
        value = static_cast<float>(numberIn(value)) * 0.4f + 0.3f;
    }
    return {};
}

Result<void> reverbTo16(const MigratingPreset& document) {
    const auto isReverb = [](const auto& block) { return beginsWith(block, "olvex.reverb"); };
    if (!document.blocks() || document.anyBlock(isReverb)) return {};
    const int transformer = lastBlock(*document.blocks(), "olvex.transformer");
    if (transformer < 0) {
        return Failure{
            "There is no Transformer block in signal path. "
            "Please check your preset to correct this issue."};
    }
    Json::Value reverb = document.newBlock("olvex.reverb");
    if (reverb.isNull()) return Failure{"There is no effect \"olvex.reverb\""};
    // Switched off, as the preset had no reverb until now.
    reverb["isActive"] = false;
    // With the transformer last, this index equals the size, and the reverb is appended.
    document.blocks()->insert(static_cast<Json::ArrayIndex>(transformer + 1), reverb);
    return {};
}
