/*
 * Goes through the blocks of a preset and raises the level of each "olvex.cab2" that is marked as
 * converted. Blocks without a level stay as they are.
 */
#include "packs/sound/convertedCabinets.h"

#include "model/migration/steps.h"

namespace {

enum CabinetParameter { kMicrophone = 4, kLevel = 5, kDistance = 9 };
constexpr float kCondenser = 0.004f;

/// Measured with driven guitars: less the further the microphone was off the middle, which became
/// its distance.
float missingDb(const Json::Value& params) {
    const float atMiddle = valueOf(params, kMicrophone) == kCondenser ? 3.6f : 2.2f;
    // A condenser at 0.0475 lacks 3.6 dB; at 0.1475 it lacks 0.8 less, 2.8 dB.
    return atMiddle - 8.0f * (valueOf(params, kDistance) - 0.0475f);
}

}  // namespace

void turnUpConvertedCabinets(Json::Value& preset) {
    const NewBlock none;
    Json::Value* const blocks = MigratingPreset{preset, none}.blocks();
    for (Json::ArrayIndex i = 0; blocks && i < blocks->size(); ++i) {
        if (!isBlock((*blocks)[i], "olvex.cab2")) continue;
        if (!boolIn(member((*blocks)[i], kIsConverted))) continue;
        Json::Value& params = paramsOf((*blocks)[i]);
        const int level = indexOf(params, kLevel);
        if (level < 0) continue;
        // One unit of the level stands for 60 dB, so 3.6 dB add 0.06.
        params[level]["value"] = valueOf(params, kLevel) + missingDb(params) / 60.0f;
    }
}
