#pragma once

#include <memory>
#include <string_view>

#include "packs/documents/OlvexBaseModel.h"

/// Why a pack whose version is above the limit isn't stored.
inline constexpr char kNeedsUpdate[] =
    "This preset from OLVEX isn't supported in the current version of Voxari. Please update Voxari "
    "and import it again from OLVEX.";

/// What becomes of a pack that has the id of an imported one.
enum class ReplaceOption { Replace, KeepBoth };

/// Brings packs of one kind into archives and out of them. An import has two steps, between which
/// the pack waits in the importing folder. What fails leaves the player's packs as they were.
/// Main thread.
struct Packer {
    const char* extension;       // of its archives
    const char* pasteboardType;  // under which programs hand them to each other
    const char* action;          // the query of a launch URL
    const char* importing;       // the name of its importing folder
    const char* dataKey;         // in a share dictionary
    double highestVersion;
    const OlvexAmpPack& (*packs)();
    const OlvexAmpPack& (*otherPacks)();
    std::shared_ptr<OlvexBaseModel> (*newModel)();

    /// Answers the archive, which the next one replaces.
    Result<std::filesystem::path> packWithId(const std::string& id) const;

    // The first step. Afterwards a pack with a valid id and version waits, or none.
    Result<void> importWithZipPath(const std::filesystem::path& archive) const;
    Result<void> importWithZipData(std::string_view archive) const;

    std::filesystem::path importingFolder() const;
    /// Empty while no pack waits.
    std::string idOfNewlyImported() const;
    /// Whether the player has a pack of that id whose files would not stay as they are.
    bool wouldChangePack() const;

    /// The second step: answers the id under which the pack was stored. Afterwards none waits.
    Result<std::string> processAnyImported(ReplaceOption option = ReplaceOption::Replace) const;
    void discardImported() const;

    /// The documents of a model in one object. Without `meta`, that of its pack is taken.
    Json::Value dataForShare(const OlvexBaseModel& model, const Json::Value& meta = {}) const;
};

extern const Packer AmpPacker;
extern const Packer DistortionPacker;
