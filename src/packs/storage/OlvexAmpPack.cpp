/*
 * Finds, reads and changes pack folders, with no state but the two names of a kind, so the answers
 * come from the disk as it is now. Paths to packs start in below(), which turns an id into a
 * folder or, if the text is no id, into an empty path that isFolder() treats as no pack.
 * folderOf() picks between the player's folder and the shipped one. Names come from meta.json by
 * way of metaIn(), and changes to them go through rename().
 */
#include "packs/storage/OlvexAmpPack.h"

#include <fstream>
#include <set>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "engine/presets/PresetManager.h"
#include "packs/storage/packId.h"

namespace fs = std::filesystem;

namespace {

// An id holds nothing but hexadecimal digits and hyphens, so the result can't lead out of the
// folder.
fs::path below(const fs::path& folder, const std::string& id) {
    return isPackId(id) && !folder.empty() ? folder / id : fs::path();
}

fs::path fileIn(const fs::path& pack, const char* name) {
    return pack.empty() ? pack : pack / name;
}

// With an error code, a folder that can't be looked up counts as absent instead of throwing.
bool isFolder(const fs::path& path) {
    std::error_code error;
    return !path.empty() && fs::is_directory(path, error);
}

/// A few bytes can claim to be a picture of any size.
bool isSmallPicture(const fs::path& file) {
    // The length is given since the text has zeros inside, where a plain literal would end.
    constexpr std::string_view kStart("\x89PNG\r\n\x1A\n\0\0\0\rIHDR", 16);
    constexpr unsigned kMostPixels = 4096;  // across and down
    std::error_code error;
    // If the size can't be read, file_size gives the largest number, which is refused here as
    // well.
    if (!fs::is_regular_file(file, error) || fs::file_size(file, error) > kMostFileBytes) {
        return false;
    }
    std::string bytes(24, '\0');
    // A file of fewer than 24 bytes makes the read fail, so numberAt() sees only bytes that were
    // read.
    const bool isLong(std::ifstream(file, std::ios::binary).read(bytes.data(), 24));
    if (!isLong || !bytes.starts_with(kStart)) return false;
    const auto numberAt = [&](std::size_t at) {
        unsigned number = 0;
        for (std::size_t i = at; i < at + 4; ++i) {
            // The high byte comes first: 00 00 10 00 gives 4096, which is just allowed.
            number = number << 8 | static_cast<unsigned char>(bytes[i]);
        }
        return number;
    };
    return numberAt(16) <= kMostPixels && numberAt(20) <= kMostPixels;
}

Result<void> addFile(const fs::path& from, const fs::path& to) {
    std::error_code error;
    // A file that is there already counts as success, and what the player changed in it stays.
    return fs::exists(to, error) ? Result<void>() : copyFile(from, to);
}

}  // namespace

Result<Json::Value> readPackFile(const fs::path& file) {
    const auto text = readWhole(file, kMostFileBytes);
    return text ? parsePackJson(*text) : Failure{text.error()};
}

const OlvexAmpPack& OlvexAmpPack::amps() {
    static const OlvexAmpPack kind("GlobalPresets", "OlvexAmp/DefaultOlvexAmp");
    return kind;
}

const OlvexAmpPack& OlvexAmpPack::distortions() {
    static const OlvexAmpPack kind("FactoryDefaultDistortions",
                                   "OlvexDistortion/DefaultOlvexDistortion");
    return kind;
}

const OlvexAmpPack& OlvexAmpPack::delays() {
    // Without a name both folders are empty paths, and folderOf() asks the pedals instead.
    static const OlvexAmpPack kind(nullptr, nullptr);
    return kind;
}

const OlvexAmpPack& OlvexAmpPack::roomAmps() {
    static const OlvexAmpPack kind("RoomDefaultAmps", "RoomDefaultAmps");
    return kind;
}

const OlvexAmpPack& OlvexAmpPack::localPresets() {
    static const OlvexAmpPack kind("ModulePresets", "FactoryDefaultLocalPresets");
    return kind;
}

fs::path OlvexAmpPack::tempImportingDelayPath() { return docPath() / "importingDelayTempFolder"; }

fs::path OlvexAmpPack::folder() const { return m_name ? docPath() / m_name : fs::path(); }

fs::path OlvexAmpPack::factoryFolder() const {
    return m_name ? resourcePath() / m_shippedIn : fs::path();
}

bool OlvexAmpPack::hasFolder() const { return isFolder(folder()); }
bool OlvexAmpPack::hasFiles() const { return hasFolder() && !namesIn(folder()).empty(); }

fs::path OlvexAmpPack::folderOf(const std::string& id) const {
    if (!m_name) return distortions().folderOf(id);
    // This is chosen for the whole kind, not for each id: once the player's folder exists, a pack
    // that lies only among the shipped ones isn't found here.
    return hasFolder() ? userFolderOf(id) : factoryFolderOf(id);
}

fs::path OlvexAmpPack::factoryFolderOf(const std::string& id) const {
    return below(factoryFolder(), id);
}

fs::path OlvexAmpPack::userFolderOf(const std::string& id) const { return below(folder(), id); }
bool OlvexAmpPack::isUserPack(const std::string& id) const { return isFolder(userFolderOf(id)); }
bool OlvexAmpPack::isShipped(const std::string& id) const { return isFolder(factoryFolderOf(id)); }
bool OlvexAmpPack::exists(const std::string& id) const { return isFolder(folderOf(id)); }

fs::path OlvexAmpPack::metaJsonPathOf(const std::string& id) const {
    return fileIn(folderOf(id), "meta.json");
}

fs::path OlvexAmpPack::dataXmlPathOf(const std::string& id) const {
    return fileIn(folderOf(id), "data.xml");
}

fs::path OlvexAmpPack::templateXmlPathOf(const std::string& id) const {
    return fileIn(folderOf(id), "template.xml");
}

std::vector<std::string> OlvexAmpPack::ids() const {
    std::vector<std::string> ids = namesIn(hasFolder() ? folder() : factoryFolder());
    // Drops loose files, and folders whose names are no ids.
    std::erase_if(ids, [this](const std::string& id) { return !exists(id); });
    return ids;
}

std::string OlvexAmpPack::nameOf(const std::string& id) const {
    return nameIn(metaIn(folderOf(id)));
}

std::string OlvexAmpPack::versionOf(const std::string& id) const {
    return stringIn(member(metaIn(folderOf(id)), "version"));
}

std::string OlvexAmpPack::sortNameOf(const std::string& id) const {
    const Json::Value name = member(metaIn(folderOf(id)), "sortID");
    return name.isNull() ? "VANTLE.000" : stringIn(name);
}

std::string OlvexAmpPack::nameIn(const Json::Value& meta) {
    return withoutSlashes(PresetManager::shownName(stringIn(member(meta, "displayName"))));
}

Json::Value OlvexAmpPack::metaIn(const fs::path& pack) {
    const auto meta = readPackFile(fileIn(pack, "meta.json"));
    // A file that is missing, broken or holds no object gives null, which rename() refuses.
    return meta && meta->isObject() ? *meta : Json::Value();
}

std::string OlvexAmpPack::freeName(const std::string& name, const std::string& id) const {
    std::set<std::string> taken;
    for (const std::string& other : ids()) {
        // The pack's own name doesn't count as taken, or saving it unchanged would number it.
        if (other != id) taken.insert(nameOf(other));
    }
    std::string free = name;
    // If "Guest" and "Guest 2" are taken, the result is "Guest 3".
    for (int number = 2; taken.contains(free); ++number) free = name + ' ' + std::to_string(number);
    return free;
}

Result<void> OlvexAmpPack::rename(const std::string& id, const std::string& name) const {
    if (!isUserPack(id)) return Failure{"The pack does not exist"};
    Json::Value meta = metaIn(userFolderOf(id));
    if (!meta.isObject()) return Failure{"Invalid file format"};
    meta["displayName"] = freeName(name, id);
    const auto text = formatPackJson(meta);
    return text ? writeWhole(userFolderOf(id) / "meta.json", *text) : Failure{text.error()};
}

fs::path OlvexAmpPack::pictureOf(const std::string& id, const std::string& file) const {
    const fs::path picture = folderOf(id) / file;
    return isSmallPicture(picture) ? picture : fs::path();
}

std::string OlvexAmpPack::backgroundFile(const std::string& panelStyle) {
    return safeName(panelStyle + "background.png").value_or("background.png");
}

bool OlvexAmpPack::isTagged(const std::string& id, const std::string& tag) const {
    std::error_code error;
    return !folderOf(id).empty() && fs::exists(folderOf(id) / tag, error);
}

Result<void> OlvexAmpPack::remove(const std::string& id) const {
    // Asked first, so a player's copy of a shipped pack is kept too.
    if (isShipped(id)) return Failure{nameOf(id) + " comes with the program"};
    if (!isUserPack(id)) return {};
    const fs::path pack = userFolderOf(id);
    // The Draft lives until the whole return expression is done, so the pack has been moved there
    // before the destructor runs.
    return renameIfFree(pack, Draft(pack).path());  // and vanishes there
}

void OlvexAmpPack::prepareFolder() const {
    std::error_code error;  // who saves there learns the reason
    fs::create_directories(folder(), error);
    for (const std::string& id : namesIn(factoryFolder())) {
        // One pack that fails to copy doesn't stop the others.
        if (isShipped(id)) (void)copyFolder(factoryFolderOf(id), userFolderOf(id), addFile);
    }
    std::set<std::string> names;  // earlier versions let packs share one
    for (const std::string& id : ids()) {
        const std::string name = nameOf(id);
        // rename() finds the free name itself: of two packs called "Guest", the first in ids()
        // stays and the other becomes "Guest 2" if that is free.
        if (!name.empty() && !names.insert(name).second) (void)rename(id, name);
    }
}
