/*
 * Adds the panel style to the common document of a pedal, and refuses a pack that lacks it.
 */
#include "packs/documents/DistortionModel.h"

DistortionModel::DistortionModel()
    : OlvexBaseModel(
          {OlvexType::Distortion, "1.0", "com.corvanta.olvexdistortion.user",
           "com.corvanta.olvexdistortion.download"},
          OlvexAmpPack::distortions(),
          {{"controlPanel", std::make_shared<DistortionPanelModel>()}, {"panelStyle", "default"}}) {
}

Result<void> DistortionModel::deserializePack(const Json::Value& pack) {
    const Json::Value& style = member(pack["data"], "panelStyle");
    // Checked before the base reads the pack, because that changes the sound; the style is set
    // only after the base has succeeded.
    const bool isWhole = !style.isNull() && !member(pack["data"], "sigPath").isNull();
    if (!isWhole) return Failure{"Invalid file format"};
    auto read = OlvexBaseModel::deserializePack(pack);
    if (read) set("panelStyle", style);
    return read;
}
