/*
 * Deletes an amp or pedal pack of the player's own after a built-in effect has taken its place
 * wherever it is used. removeDescriptor goes from the saved presets to the chain, then to the
 * pack's store and at last to the table of descriptors, and a step that fails ends the rest.
 * deletionNews words the question before it, with the same search for presets and the same choice
 * of successor.
 */
#include "app/packs/packDeletion.h"

#include <list>

#include "app/chain/SoundFlowController.h"
#include "app/chain/cabinetSwitch.h"
#include "app/chain/pickerOrder.h"
#include "core/events/notifications.h"
#include "core/files/files.h"
#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/presets/PresetEntry.h"
#include "engine/presets/PresetManager.h"
#include "packs/OlvexModelTable.h"

namespace fs = std::filesystem;

namespace {

const OlvexAmpPack& packsOf(IFxDescriptor& pack) {
    return isAmpPack(&pack) ? OlvexAmpPack::amps() : OlvexAmpPack::distortions();
}

bool isOf(const XmlElement& entry, IFxDescriptor& pack) {
    return isPack(entry.attribute("descriptor").value_or("")) &&
           entry.attribute("ampId") == toUtf8(pack.GetId());
}

bool isUsedIn(const XmlDocument& preset, IFxDescriptor& pack) {
    return std::ranges::any_of(presetElements(preset),
                               [&](const XmlElement& entry) { return isOf(entry, pack); });
}

/// As loud as if it had been picked there.
void replaceIn(XmlDocument& preset, IFxDescriptor& pack, CFx& successor) {
    // The elements are handles into the document, so what is written to them shows up in
    // preset.text() later.
    std::vector<XmlElement> entries = presetElements(preset);
    for (int place = 0; place < std::ssize(entries); ++place) {
        XmlElement& entry = entries[static_cast<std::size_t>(place)];
        if (!isOf(entry, pack)) continue;
        writeEffect(entry, FxState::of(successor));
        // The new amp may or may not need a cabinet, so the one behind this place is switched to
        // suit it.
        if (isAmpPack(&pack)) {
            switchCabinetBehind(preset, place, needsCabinet(successor));
        } else {
            entry.set("active", "false");
        }
    }
}

struct StoredPreset {
    fs::path file;
    XmlDocument preset;
};

std::vector<StoredPreset> presetsWith(IFxDescriptor& pack) {
    const PresetManager& manager = PresetManager::defaultManager();
    std::vector<StoredPreset> all;
    // A file that can't be opened as XML is passed over, so it is neither counted nor rewritten.
    const auto look = [&](const fs::path& file) {
        auto preset = manager.openAsXmlDocAtPath(file);
        if (preset && isUsedIn(*preset, pack)) all.push_back({file, std::move(*preset)});
    };
    for (const PresetSlot& slot : manager.allPresetsUnderBank()) {
        look(manager.filePathOfPresetNumber(slot));
    }
    for (const std::string& file : manager.downloadedPresetFilePaths()) {
        look(manager.downloadedPresetDir() / file);
    }
    return all;
}

Result<void> replaceInPresets(IFxDescriptor& pack, IFxDescriptor& successor) {
    const std::unique_ptr<CFx> fresh(SoundFlowController::createFx(successor));
    // A list doesn't move its elements as it grows, so each Draft stays where it was built.
    std::list<Draft>
        drafts;  // all are written before any takes its place: a full disk changes none
    for (auto& [file, preset] : presetsWith(pack)) {
        replaceIn(preset, pack, *fresh);
        const Draft& draft = drafts.emplace_back(file);
        if (auto written = writeWhole(draft.path(), preset.text()); !written) return written;
    }
    Result<void> done;
    // The first failure stops the rest, but presets finished before it keep the successor.
    for (const Draft& draft : drafts) {
        if (done) done = draft.finish();
    }
    // Posted after such a failure, too, because some files may have changed by then.
    postNotification({kPresetsRewritten, "", {}});
    return done;
}

IFxDescriptor* successorOf(SoundFlowController& chain, IFxDescriptor& pack) {
    return firstBuiltIn(chain.model().Manager(), isAmpPack(&pack) ? "Amp" : "STOMP");
}

void replaceInChain(SoundFlowController& chain, IFxDescriptor& pack, IFxDescriptor& successor) {
    const CFxs& fxs = chain.model().Fxs();
    for (int place = 0; place < fxs.Count(); ++place) {
        if (fxs.At(place)->GetDescriptor() != &pack) continue;
        // An amp stays on or off as it was, while the successor of a pedal is off in either case.
        chain.replaceFx(place, successor, isAmpPack(&pack) && fxs.At(place)->active);
    }
    chain.saveStatus();
}

}  // namespace

bool isDeletablePack(IFxDescriptor& descriptor) {
    // isPack must be asked first, as packsOf takes whatever is no amp pack for a distortion.
    return isPack(toUtf8(descriptor.GetTypeName())) &&
           !packsOf(descriptor).isShipped(toUtf8(descriptor.GetId()));
}

std::string deletionNews(SoundFlowController& chain, IFxDescriptor& pack) {
    const std::size_t count = presetsWith(pack).size();
    IFxDescriptor* const successor = successorOf(chain, pack);
    if (count == 0 || !successor) return "";
    const std::string presets =
        count == 1 ? "1 saved preset uses it, too, and gets "
                   : std::to_string(count) + " saved presets use it, too, and get ";
    const std::string name = findEffect(toUtf8(successor->GetId()))->name;
    return presets + '"' + name + "\" in its place" + (isAmpPack(&pack) ? "." : ", switched off.");
}

Result<void> removeDescriptor(SoundFlowController& chain, IFxDescriptor& pack) {
    if (!isDeletablePack(pack)) return Failure{"It comes with Voxari."};
    FxDescriptorManager& manager = chain.model().Manager();
    IFxDescriptor* const successor = successorOf(chain, pack);
    if (!successor) return Failure{"No effect can take its place."};
    if (auto replaced = replaceInPresets(pack, *successor); !replaced) return replaced;
    replaceInChain(chain, pack, *successor);
    // If this fails, presets and chain already have the successor, but the pack stays in the
    // table.
    if (auto removed = packsOf(pack).remove(toUtf8(pack.GetId())); !removed) return removed;
    // Not earlier, as the steps above still need the descriptor for its type and id.
    OlvexModelTable(manager).remove(pack);
    emit chain.offersChanged();
    return {};
}
