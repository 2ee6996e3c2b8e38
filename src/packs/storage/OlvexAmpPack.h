#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "packs/storage/packJson.h"

/// Where the packs of one kind, amps or pedals, are kept: a folder each, named by its id. Reads the
/// disk at every call. What is no id has an empty path and no pack.
class OlvexAmpPack {
public:
    static const OlvexAmpPack& amps();
    static const OlvexAmpPack& distortions();
    /// They lie among the pedals, and have no folders of their own.
    static const OlvexAmpPack& delays();
    /// Places that the design programs know. Voxari keeps nothing there.
    static const OlvexAmpPack& roomAmps();
    static const OlvexAmpPack& localPresets();
    static std::filesystem::path tempImportingDelayPath();

    /// The player's folder, and the one that the program ships.
    std::filesystem::path folder() const;
    std::filesystem::path factoryFolder() const;
    /// Whether the player's folder exists, and whether anything lies in it.
    bool hasFolder() const;
    bool hasFiles() const;

    /// In the player's folder once that exists, else among those that the program ships.
    std::filesystem::path folderOf(const std::string& id) const;
    /// In the player's folder, whether it is there or not.
    std::filesystem::path userFolderOf(const std::string& id) const;
    std::filesystem::path factoryFolderOf(const std::string& id) const;
    /// Whether folderOf() is there.
    bool exists(const std::string& id) const;
    bool isUserPack(const std::string& id) const;
    bool isShipped(const std::string& id) const;

    std::filesystem::path metaJsonPathOf(const std::string& id) const;
    std::filesystem::path dataXmlPathOf(const std::string& id) const;
    std::filesystem::path templateXmlPathOf(const std::string& id) const;

    /// By their ids.
    std::vector<std::string> ids() const;
    std::string nameOf(const std::string& id) const;
    std::string versionOf(const std::string& id) const;
    std::string sortNameOf(const std::string& id) const;
    /// Of a pack: "id", "displayName", "description", "version"; null if there is none.
    static Json::Value metaIn(const std::filesystem::path& pack);
    /// The "displayName" as one that can be saved again: without slashes, and short enough for a
    /// screen to lay it out at once.
    static std::string nameIn(const Json::Value& meta);
    /// The name, or if another pack has it, the next one that is free: "Guest 2".
    std::string freeName(const std::string& name, const std::string& id) const;
    /// A pack of the player's gets this name, if it is free. All else in its meta.json stays.
    Result<void> rename(const std::string& id, const std::string& name) const;
    /// A PNG file of the pack that is small enough to be shown; else empty.
    std::filesystem::path pictureOf(const std::string& id, const std::string& file) const;
    /// The name of the picture behind the controls. A pedal has one for each style of its panel.
    static std::string backgroundFile(const std::string& panelStyle = {});
    /// A pack has a tag when a file of that name lies in it.
    bool isTagged(const std::string& id, const std::string& tag) const;

    /// Whole or not at all, and never one that the program ships. One that is gone is no failure.
    Result<void> remove(const std::string& id) const;

    /// Makes the player's folder and copies each file that the program ships and that he hasn't
    /// got. Then every pack has a name of its own.
    void prepareFolder() const;

private:
    OlvexAmpPack(const char* name, const char* shippedIn) : m_name(name), m_shippedIn(shippedIn) {}

    const char* m_name;  // null for delays
    const char* m_shippedIn;
};

/// The file that holds it: see OlvexBaseModel::turnedAtFirst. No archive brings one by this name.
inline constexpr char kFirstPanel[] = "template.first";

/// A JSON document of a pack.
Result<Json::Value> readPackFile(const std::filesystem::path& file);
