#pragma once

#include "packs/OlvexBaseModel.h"

/// An amp that a player built.
class AmpModel : public OlvexBaseModel {
public:
    AmpModel();

    /// {"sigPath": ...}
    Json::Value serializeToJson() const override { return serializeJsonProperties({"sigPath"}); }

private:
    /// Older packs are brought to the layout of today first.
    Result<void> deserializePack(const Json::Value& pack) override;
    std::shared_ptr<PanelModel> newPanel() const override { return std::make_shared<PanelModel>(); }
};
