#pragma once

#include <string>

#include "core/formats/json.h"

/// What a descriptor stands for. A name that isn't in the table stands for the event of that name.
struct EventDescriptorDetail {
    std::string descriptorName;
    Json::Value dict;  // its entry in the table, or null

    std::string eventName() const {
        const std::string name = stringIn(member(dict, "event"));
        return name.empty() ? descriptorName : name;
    }
    const Json::Value& param() const { return member(dict, "param"); }
    /// "toggle", "action", "float", or "" if it suits no control.
    std::string type() const { return stringIn(member(dict, "type")); }
    /// Fired by presses, which have no value. All others take one.
    bool isForSwitches() const { return type() == "toggle" || type() == "action"; }
};
