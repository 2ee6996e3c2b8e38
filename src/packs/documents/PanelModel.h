#pragma once

#include "model/QKCollection.h"

/// One control on the panel of a user-built amp or pedal. Properties: "type" ("knob"), "paramID",
/// "indexID" (the id of the block that it turns, or a list of such), "res" and "position" (how it
/// looks, and where), and "order", the place of a pedal's knob.
class ControlModel : public QKModel {
public:
    ControlModel();

    std::vector<std::string> blockIds() const;
    int parameter() const { return getInt("paramID"); }

    Json::Value serializeToJson() const override;
    Result<void> deserializeJson(const Json::Value& json) override;
};

/// The panel of a user-built amp: "elements", its controls, of which the first is parameter 0 of
/// the effect, and how it looks: "templateId", "panel", "corner", "cover", "case_material",
/// "handler" and "brand".
///
/// "iconImage" and "backgroundImage" name the pictures of the pack, and are empty if it has none.
/// They are set when a pack is read, and not part of the document.
class PanelModel : public QKModel {
public:
    PanelModel();

    QKCollection& elements() const { return *get("elements").as<QKCollection>(); }
    ControlModel& element(std::size_t index) const {
        return *elements().at(index).as<ControlModel>();
    }
    /// Whether a control is to be seen.
    virtual bool shows(std::size_t /*element*/) const { return true; }
    /// What each control turns, whatever its number is: the ids of its blocks and a parameter.
    std::map<int, std::string> turned() const;
    /// The numbers of the elements from the left to the right. One with an "order" takes that
    /// place, counted from 1; the others fill the free places.
    std::vector<int> elementsInOrder() const;

    Json::Value serializeToJson() const override;
    /// What the document lacks stays as it is.
    Result<void> deserializeJson(const Json::Value& json) override;

protected:
    PanelModel(QKValues look, bool isOrdered);

private:
    const bool m_isOrdered;
};

/// The panel of a user-built pedal: "elements", "font-family", "panelStyle", "Box", "Control" and
/// "showsKnobs", the number of knobs without an order that it has room for.
class DistortionPanelModel : public PanelModel {
public:
    DistortionPanelModel();

    bool shows(std::size_t element) const override;
};
