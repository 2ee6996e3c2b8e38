/*
 * Takes a preset through the steps for versions it hasn't reached, in the order of the table, and
 * marks it as 2.0. The first failure ends this and is returned in place of the preset.
 */
#include "model/presetMigration.h"

#include "model/migration/steps.h"

namespace {

float versionOf(const Json::Value& preset) {
    // As a double, 1.6 is slightly less than 1.6f, and a preset of 1.6 would go through the steps
    // to 1.6 again.
    return static_cast<float>(numberIn(member(member(preset, "meta"), "version")));
}

constexpr float kCurrent = 2.0f;

// irLoader16To20 must precede cabAMCombine16To20, whose new loader has an id 8 but no 9 and would
// pass for an old one.
constexpr struct {
    float below;  // the version that has the new layout
    MigrationStep* step;
} kSteps[] = {
    {1.6f, noisegateTo16},      {1.6f, eqTo16},
    {1.6f, reverbTo16},         {kCurrent, transformer16To20},
    {kCurrent, irLoader16To20}, {kCurrent, toneMatching16To20},
    {kCurrent, cab16To20},      {kCurrent, cabAMCombine16To20},
};

}  // namespace

bool canMigratePreset(const Json::Value& preset) {
    return preset.isObject() && versionOf(preset) < kCurrent;
}

Result<Json::Value> migratePreset(Json::Value preset, const NewBlock& newBlock) {
    if (!preset.isObject()) return Failure{"This is no amp or pedal"};
    const float version = versionOf(preset);
    for (const auto& [below, step] : kSteps) {
        if (version >= below) continue;
        if (const auto done = step({preset, newBlock}); !done) return Failure{done.error()};
    }
    if (member(preset, "meta").isObject()) preset["meta"]["version"] = "2.0";
    return preset;
}
