#pragma once

#include <string>
#include <vector>

#include "packs/documents/BlockModel.h"

/// A parameter by the label that panels show, and where it stands.
struct Setting {
    std::string label;
    float value;
};
struct DesignedBlock {
    std::string id;
    std::vector<Setting> settings;           // all others keep their initial values
    std::vector<std::string> controls = {};  // those that the player meets on the panel
    bool isOn = true;
};

/// How the picker shows a pack.
struct Listing {
    std::string kind;
    std::string figure;
    int storeSortKey = 0;
};

/// An amp or a pedal that the program ships.
struct Design {
    OlvexType type;
    std::string id;
    std::string name;
    Listing listing;
    std::vector<DesignedBlock> blocks;
};

const std::vector<Design>& designs();
