/*
 * Finds and reads the packs of one kind, amps or distortions, in the user's folder and in the one
 * shipped with the program. prepareFolder() copies over the shipped packs that the user's folder
 * lacks. Lookups then go to the user's folder, and to the shipped one only while the other doesn't
 * exist. An id is checked before it becomes part of a path: below() answers with an empty path for
 * one that is no pack id, and isFolder() says no to that.
 */
#include "packs/OlvexAmpPack.h"

#include <fstream>

#include "core/files.h"
#include "core/folders.h"
#include "core/safeName.h"
#include "packs/PackWriter.h"
#include "packs/packId.h"

namespace fs = std::filesystem;

namespace {

fs::path below(const fs::path& folder, const std::string& id) {
    return isPackId(id) ? folder / id : fs::path();
}

bool isFolder(const fs::path& path) {
    std::error_code error;
    return !path.empty() && fs::is_directory(path, error);
}

/// A few bytes can claim to be a picture of any size.
bool isSmallPicture(const fs::path& file) {
    // The length is given because the text contains zero bytes, at which it would otherwise end.
    // These 16 bytes are the PNG signature and the head of its first chunk.
    constexpr std::string_view kStart("\x89PNG\r\n\x1A\n\0\0\0\rIHDR", 16);
    constexpr unsigned kMostPixels = 4096;  // across and down
    std::error_code error;
    // If the size can't be read, file_size() gives the largest number there is, so the file is
    // turned down.
    if (!fs::is_regular_file(file, error) || fs::file_size(file, error) > kMostPictureBytes) {
        return false;
    }
    std::string bytes(24, '\0');
    // A file shorter than 24 bytes fails the read: 16 for the start, 4 each for width and height.
    const bool isLong(std::ifstream(file, std::ios::binary).read(bytes.data(), 24));
    if (!isLong || !bytes.starts_with(kStart)) return false;
    const auto numberAt = [&](std::size_t at) {
        unsigned number = 0;
        for (std::size_t i = at; i < at + 4; ++i) {
            // The highest byte comes first: 0, 0, 4, 0 makes 1024. Without the cast, bytes from
            // 0x80 up could count as negative and spoil the number.
            number = number << 8 | static_cast<unsigned char>(bytes[i]);
        }
        return number;
    };
    return numberAt(16) <= kMostPixels && numberAt(20) <= kMostPixels;
}

}  // namespace

Result<Json::Value> readPackFile(const fs::path& file) {
    const auto text = readWhole(file, kMostTextBytes);
    return text ? parseJson(*text) : Failure{text.error()};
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

fs::path OlvexAmpPack::folder() const { return docPath() / m_name; }
fs::path OlvexAmpPack::factoryFolder() const { return resourcePath() / m_shippedIn; }

fs::path OlvexAmpPack::folderOf(const std::string& id) const {
    // The choice is made for the whole folder: once the user's exists, a pack missing there isn't
    // looked for among the shipped ones.
    return below(isFolder(folder()) ? folder() : factoryFolder(), id);
}

fs::path OlvexAmpPack::userFolderOf(const std::string& id) const { return below(folder(), id); }
bool OlvexAmpPack::isUserPack(const std::string& id) const { return isFolder(userFolderOf(id)); }
bool OlvexAmpPack::isShipped(const std::string& id) const {
    return isFolder(below(factoryFolder(), id));
}

std::vector<std::string> OlvexAmpPack::ids() const {
    std::vector<std::string> ids = namesIn(isFolder(folder()) ? folder() : factoryFolder());
    // Drops stray files and names that are no pack ids.
    std::erase_if(ids, [this](const std::string& id) { return !isFolder(folderOf(id)); });
    return ids;
}

std::string OlvexAmpPack::nameOf(const std::string& id) const {
    return stringIn(member(metaIn(folderOf(id)), "displayName"));
}

Json::Value OlvexAmpPack::metaIn(const fs::path& pack) {
    const auto meta = readPackFile(pack / "meta.json");
    return meta && meta->isObject() ? *meta : Json::Value();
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
    // Without the first test, an id that is no pack id would leave the bare tag, looked up in the
    // working directory.
    return !folderOf(id).empty() && fs::exists(folderOf(id) / tag, error);
}

Result<void> OlvexAmpPack::remove(const std::string& id) const {
    // Goes by the id, so the user's copy of a shipped pack can't be removed either.
    if (isShipped(id)) return Failure{nameOf(id) + " comes with the program"};
    // A pack that isn't there counts as removed.
    return isUserPack(id) ? PackWriter(userFolderOf(id)).removePack() : Result<void>();
}

void OlvexAmpPack::prepareFolder() const {
    std::error_code error;  // who saves there learns the reason
    fs::create_directories(folder(), error);
    PackWriter::removeLeftovers(folder());
    for (const std::string& id : namesIn(factoryFolder())) {
        // A copy that the user already has is kept, with whatever was changed in it.
        if (!isShipped(id) || isUserPack(id)) continue;
        PackWriter copy(userFolderOf(id));
        // A pack that can't be copied is left out, and the others still get their turn.
        if (copy.begin(factoryFolder() / id)) (void)copy.finish();
    }
}
