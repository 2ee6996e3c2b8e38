#pragma once

#include "packs/documents/OlvexBaseModel.h"

/// A pedal that a player built. It has one more property, "panelStyle".
class DistortionModel : public OlvexBaseModel {
public:
    DistortionModel();

    /// {"sigPath": ..., "panelStyle": ...}
    Json::Value serializeToJson() const override {
        return serializeJsonProperties({"sigPath", "panelStyle"});
    }

private:
    Result<void> deserializePack(const Json::Value& pack) override;
    std::shared_ptr<PanelModel> newPanel() const override {
        return std::make_shared<DistortionPanelModel>();
    }
};
