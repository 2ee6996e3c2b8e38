/*
 * Imports, stores and exports packs, with one set of functions for amps and pedals that differ
 * only in the fields of their Packer. An import unpacks into the importing folder and is checked
 * there; processAnyImported() then merges the waiting files into the pack through a PackWriter and
 * empties the folder. The merged pack has to load in a trial model before the writer finishes.
 * Each new import discards the one that was still waiting.
 */
#include "packs/exchange/Packer.h"

#include <algorithm>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "packs/documents/AmpModel.h"
#include "packs/documents/DistortionModel.h"
#include "packs/exchange/packArchive.h"
#include "packs/storage/PackWriter.h"
#include "packs/storage/packId.h"

namespace fs = std::filesystem;

namespace {

template <class Model>
std::shared_ptr<OlvexBaseModel> make() {
    return std::make_shared<Model>();
}

// Runs after unpacking and once more before storing, since time passes between the two steps and
// the other packs may have changed.
Result<void> checkWaiting(const Packer& packer) {
    const Json::Value meta = OlvexAmpPack::metaIn(packer.importingFolder());
    if (meta.isNull()) return Failure{"The archive has no meta.json that can be read."};
    const std::string id = stringIn(member(meta, "id"));
    if (!isPackId(id)) return Failure{"The pack has no valid id."};
    if (packer.otherPacks().isUserPack(id) || packer.otherPacks().isShipped(id)) {
        return Failure{"An amplifier and a pedal can't have the same id."};
    }
    // The limit itself is still accepted: with 2.0 as the highest version, 2.0 passes and 2.1
    // doesn't.
    if (numberIn(member(meta, "version")) > packer.highestVersion) return Failure{kNeedsUpdate};
    if (OlvexAmpPack::nameIn(meta).empty()) return Failure{"The pack has no name."};
    return {};
}

/// Older presets know the controls of a pack only by their numbers on this panel.
Result<void> keepFirstPanel(const Packer& packer, const fs::path& pack, PackWriter& writer) {
    std::error_code ignored;
    // Only the first panel is ever kept; a later import must not overwrite it, or the numbers in
    // older presets would point at other controls.
    if (fs::exists(writer.workFolder() / kFirstPanel, ignored)) return {};
    const auto panel = packer.newModel()->panelIn(pack);
    return panel ? writer.write(kFirstPanel, *panel) : Result<void>();
}

/// Merges the waiting files with those of the pack that has this id already.
Result<void> store(const Packer& packer, const std::string& id) {
    if (auto checked = checkWaiting(packer); !checked) return checked;
    const fs::path from = packer.importingFolder();
    const fs::path pack = packer.packs().userFolderOf(id);
    PackWriter writer(pack);
    if (auto begun = writer.begin(pack); !begun) return begun;
    // Has to come before the waiting files are moved in, because it reads the panel that the pack
    // has had so far. A pack without one simply gets no such file.
    if (auto kept = keepFirstPanel(packer, pack, writer); !kept) return kept;
    for (const std::string& name : namesIn(from)) {
        if (auto moved = writer.move(from / name); !moved) return moved;
    }
    // Read after the move, so it is the meta.json of the imported pack. It is written again only
    // if the id or the name differs, for example when KeepBoth has given a new id.
    Json::Value meta = OlvexAmpPack::metaIn(writer.workFolder());
    const std::string name = packer.packs().freeName(OlvexAmpPack::nameIn(meta), id);
    if (meta["id"] != id || OlvexAmpPack::nameIn(meta) != name) {
        meta["id"] = id;
        meta["displayName"] = name;
        if (auto written = writer.write("meta.json", meta); !written) return written;
    }
    // Loads the merged files as a whole, since old and new ones may not fit together. On failure
    // finish() isn't reached.
    const auto trial = packer.newModel();
    if (auto loaded = trial->loadWithPack(writer.workFolder()); !loaded) return loaded;
    return writer.finish();
}

}  // namespace

// clang-format off
const Packer AmpPacker{
    "olvexamp", "com.corvanta.olvexamp", "ReadOlvexAmp", "importing", "ampData",
    2.0, OlvexAmpPack::amps, OlvexAmpPack::distortions, make<AmpModel>};
// The two pack lists are swapped against those of the amps, so each kind checks its ids against
// the other.
const Packer DistortionPacker{
    "olvexdistortion", "com.corvanta.olvexdistortion", "ReadOlvexDistortion", "importingDistortion", "distortionData",
    1.0, OlvexAmpPack::distortions, OlvexAmpPack::amps, make<DistortionModel>};
// clang-format on

Result<fs::path> Packer::packWithId(const std::string& id) const {
    if (OlvexAmpPack::metaIn(packs().folderOf(id)).isNull() || !isPackId(id)) {
        return Failure{"The pack does not exist"};
    }
    // One fixed name for each kind, so a caller who wants to keep the archive has to copy it
    // before the next export.
    const fs::path archive = docPath() / (std::string("tmp.") + extension);
    if (auto packed = packArchive(packs().folderOf(id), archive); !packed) {
        return Failure{packed.error()};
    }
    return archive;
}

Result<void> Packer::importWithZipPath(const fs::path& archive) const {
    discardImported();
    std::error_code ignored;  // writing tells the reason
    fs::create_directories(importingFolder(), ignored);
    Result<void> done = unpackArchive(archive, importingFolder());
    if (done) done = checkWaiting(*this);
    if (!done) discardImported();
    return done;
}

Result<void> Packer::importWithZipData(std::string_view archive) const {
    const fs::path file = tmpPath() / (std::string("handed-over.") + extension);
    Result<void> done = writeWhole(file, archive);
    if (done) done = importWithZipPath(file);
    std::error_code ignored;
    // Removed after success and failure alike; the import has unpacked what it needs by then.
    fs::remove(file, ignored);
    return done;
}

fs::path Packer::importingFolder() const { return docPath() / importing; }

std::string Packer::idOfNewlyImported() const {
    return stringIn(member(OlvexAmpPack::metaIn(importingFolder()), "id"));
}

bool Packer::wouldChangePack() const {
    const std::string id = idOfNewlyImported();
    const auto differs = [&](const std::string& name) {
        const auto waiting = readWhole(importingFolder() / name, kMostFileBytes);
        const auto stored = readWhole(packs().userFolderOf(id) / name, kMostFileBytes);
        // A file that can't be read on either side counts as a difference, which covers files that
        // the stored pack lacks. Files that only the stored pack has aren't compared, because
        // storing merges and leaves them alone.
        return !waiting || !stored || *waiting != *stored;
    };
    return packs().isUserPack(id) && std::ranges::any_of(namesIn(importingFolder()), differs);
}

Result<std::string> Packer::processAnyImported(ReplaceOption option) const {
    std::string id = idOfNewlyImported();
    if (option == ReplaceOption::KeepBoth) id = newPackId();
    const Result<void> stored = store(*this, id);
    // Empties the folder even if storing failed, so a second try needs a new import. The id was
    // read above, as it can't be found afterwards.
    discardImported();
    if (!stored) return Failure{stored.error()};
    return id;
}

void Packer::discardImported() const {
    std::error_code ignored;
    fs::remove_all(importingFolder(), ignored);
}

Json::Value Packer::dataForShare(const OlvexBaseModel& model, const Json::Value& meta) const {
    Json::Value share;
    share[dataKey] = model.serializeToJson();
    share["panelData"] = model.controlPanel().serializeToJson();
    share["metaData"] =
        meta.isObject() ? meta : OlvexAmpPack::metaIn(packs().folderOf(model.ampId()));
    // The name of the model wins over the one in the meta data, including meta data that the
    // caller passed in.
    share["metaData"]["displayName"] = model.ampName();
    if (const QKValue url = model.get("BackgroundURL")) share["backgroundURL"] = url.plain();
    return share;
}
