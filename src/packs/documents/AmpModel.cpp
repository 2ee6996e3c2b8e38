/*
 * Adds to the common document what is special to amps: packs of an older layout are migrated
 * before they are read, and two levels are kept in a file beside the pack's documents. The base
 * calls upgraded() while it loads; the levels are read and saved by calls of their own.
 */
#include "packs/documents/AmpModel.h"

#include "core/files/files.h"
#include "model/presetMigration.h"
#include "packs/sound/convertedCabinets.h"

namespace {

constexpr char kLevelFile[] = "global.json";
constexpr const char* kLevels[] = {"inputLevel", "outputLevel"};

Json::Value newBlock(const std::string& id) {
    const auto block = BlockModel::createBlockWithId(id, OlvexType::Amp);
    if (!block) return {};
    Json::Value json = block->serializeToJson();
    json[kIsConverted] = true;
    return json;
}

}  // namespace

AmpModel::AmpModel()
    : OlvexBaseModel(
          {OlvexType::Amp, "2.0", "com.corvanta.olvexamp.user", "com.corvanta.olvexamp.download"},
          OlvexAmpPack::amps(), {{"controlPanel", std::make_shared<PanelModel>()}}) {}

Result<Json::Value> AmpModel::upgraded(const Json::Value& pack) const {
    // 2.0 itself passes, 2.1 is refused.
    if (numberIn(member(pack["meta"], "version")) > 2.0) return Failure{"Need newer version"};
    if (!canMigratePreset(pack)) return pack;
    auto migrated = migratePreset(pack, newBlock);
    if (migrated) turnUpConvertedCabinets(*migrated);
    return migrated;
}

bool AmpModel::loadGlobalSettingWithPack(const std::filesystem::path& folder) {
    const auto levels = readPackFile(folder / kLevelFile);
    // A file that can't be read counts as missing. Writing may fail too, as for a pack that isn't
    // the player's, and the answer is false either way.
    if (!levels) {
        (void)saveGlobalSetting();
        return false;
    }
    for (const char* key : kLevels) set(key, member(member(*levels, key), "level"));
    return true;
}

Result<void> AmpModel::saveGlobalSetting() const {
    if (!OlvexAmpPack::amps().isUserPack(ampId())) return Failure{"The pack does not exist"};
    Json::Value levels;
    for (const char* key : kLevels) {
        levels[key] = Json::objectValue;
        // A level that was never set leaves an empty object under its key.
        if (const QKValue level = get(key)) levels[key]["level"] = level.plain();
    }
    return writeWhole(OlvexAmpPack::amps().userFolderOf(ampId()) / kLevelFile, formatJson(levels));
}
