/*
 * Sets up the model of a built amp and reads its pack. A pack older than 2.0 goes through the
 * migration first, with newBlock() as its source of blocks, and then is read like a current one.
 */
#include "packs/AmpModel.h"

#include "model/presetMigration.h"
#include "packs/keepLoudness.h"

namespace {

Json::Value newBlock(const std::string& id) {
    const auto block = BlockModel::createBlockWithId(id, OlvexType::Amp);
    // Null tells the migration that there is no such effect.
    return block ? block->serializeToJson() : Json::Value();
}

}  // namespace

AmpModel::AmpModel()
    : OlvexBaseModel(
          {OlvexType::Amp, "2.0", "com.corvanta.olvexamp.user", "com.corvanta.olvexamp.download"},
          OlvexAmpPack::amps(), {{"controlPanel", std::make_shared<PanelModel>()}}) {}

Result<void> AmpModel::deserializePack(const Json::Value& pack) {
    if (numberIn(member(pack["meta"], "version")) > 2.0) return Failure{"Need newer version"};
    if (!canMigratePreset(pack)) return OlvexBaseModel::deserializePack(pack);
    auto upgraded = migratePreset(pack, newBlock);
    if (!upgraded) return Failure{upgraded.error()};
    // Only for migrated packs, and after the migration, so it gets the new layout.
    keepLoudness(*upgraded);
    return OlvexBaseModel::deserializePack(*upgraded);
}
