#pragma once

#include "packs/documents/OlvexBaseModel.h"

/// An amp that a player built. It has two more properties, "inputLevel" and "outputLevel", in a
/// file of their own.
class AmpModel : public OlvexBaseModel {
public:
    AmpModel();

    /// {"sigPath": ...}
    Json::Value serializeToJson() const override { return serializeJsonProperties({"sigPath"}); }

    bool isPreinstalled() const {
        return OlvexAmpPack::amps().isTagged(ampId(), "com.corvanta.olvexamp.preinstalled");
    }

    /// False when the pack has none yet; then it gets those of this model.
    bool loadGlobalSetting() {
        return loadGlobalSettingWithPack(OlvexAmpPack::amps().userFolderOf(ampId()));
    }
    bool loadGlobalSettingWithPack(const std::filesystem::path& folder);
    Result<void> saveGlobalSetting() const;

private:
    /// Older packs are brought to the layout of today first.
    Result<Json::Value> upgraded(const Json::Value& pack) const override;
    std::shared_ptr<PanelModel> newPanel() const override { return std::make_shared<PanelModel>(); }
};
