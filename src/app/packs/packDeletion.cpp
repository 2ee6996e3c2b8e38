#include "app/packs/packDeletion.h"

#include "app/chain/SoundFlowController.h"
#include "app/chain/cabinetSwitch.h"
#include "app/chain/pickerOrder.h"
#include "core/files/files.h"
#include "core/text/formatWide.h"
#include "core/text/numbers.h"
#include "engine/presets/PresetEntry.h"
#include "engine/presets/PresetManager.h"
#include "packs/OlvexModelTable.h"

namespace fs = std::filesystem;

namespace {

const OlvexAmpPack& packsOf(IFxDescriptor& pack) {
    return isAmpPack(&pack) ? OlvexAmpPack::amps() : OlvexAmpPack::distortions();
}

void writeEffect(XmlElement& entry, CFx& fx) {
    entry.set("descriptor", toUtf8(fx.GetDescriptorId())).removeAttribute("ampId");
    entry.child("Parameters").remove();
    XmlElement parameters = entry.add("Parameters");
    for (int index = 0; index < fx.GetParameterCount(); ++index) {
        parameters.add("Parameter")
            .set("index", std::to_string(index))
            .set("value", formatNumber(fx.GetParameter(index)));
    }
}

/// False for a preset that doesn't use the pack.
bool replaceIn(XmlDocument& preset, IFxDescriptor& pack, CFx& successor) {
    bool isUsed = false;
    std::vector<XmlElement> entries = presetElements(preset);
    for (int place = 0; place < std::ssize(entries); ++place) {
        XmlElement& entry = entries[static_cast<std::size_t>(place)];
        if (!isPack(entry.attribute("descriptor").value_or(""))) continue;
        if (entry.attribute("ampId") != toUtf8(pack.GetId())) continue;
        isUsed = true;
        writeEffect(entry, successor);
        if (isAmpPack(&pack)) {
            switchCabinetBehind(preset, place, needsCabinet(successor));
        } else {
            entry.set("active", "false");
        }
    }
    return isUsed;
}

/// New presets beside the old ones. Only when all are written do they take their places, so a full
/// disk changes none.
class Rewrites {
public:
    ~Rewrites() {
        std::error_code ignored;
        for (const Rewrite& one : m_all) fs::remove(one.sibling, ignored);
    }

    Result<void> add(const fs::path& file, const PresetSlot& slot, const XmlDocument& preset) {
        // Named like any unfinished file, so that the start after a crash removes it.
        const std::string name = ".voxari-" + std::to_string(100000 + m_all.size());
        m_all.push_back({file, file.parent_path() / name, slot});
        return writeWhole(m_all.back().sibling, preset.text());
    }

    Result<void> finish() const {
        for (const auto& [file, sibling, slot] : m_all) {
            if (auto moved = moveFile(sibling, file); !moved) return moved;
            if (slot.bank.empty()) continue;
            PresetManager::defaultManager().postPresetChangeNotification(slot);
        }
        return {};
    }

private:
    struct Rewrite {
        fs::path file, sibling;
        PresetSlot slot;
    };
    std::vector<Rewrite> m_all;
};

/// Downloaded presets have no slot.
std::vector<std::pair<fs::path, PresetSlot>> allPresets(const PresetManager& manager) {
    std::vector<std::pair<fs::path, PresetSlot>> all;
    for (const PresetSlot& slot : manager.allPresetsUnderBank()) {
        all.emplace_back(manager.filePathOfPresetNumber(slot.index, slot.bank), slot);
    }
    for (const std::string& file : manager.downloadedPresetFilePaths()) {
        all.emplace_back(manager.downloadedPresetDir() / file, PresetSlot());
    }
    return all;
}

Result<void> replaceInPresets(IFxDescriptor& pack, IFxDescriptor& successor) {
    const PresetManager& manager = PresetManager::defaultManager();
    const std::unique_ptr<CFx> fresh(SoundFlowController::createFx(successor));
    Rewrites rewrites;
    for (const auto& [file, slot] : allPresets(manager)) {
        auto preset = manager.openAsXmlDocAtPath(file);
        if (!preset || !replaceIn(*preset, pack, *fresh)) continue;
        if (auto added = rewrites.add(file, slot, *preset); !added) return added;
    }
    return rewrites.finish();
}

void replaceInChain(SoundFlowController& chain, IFxDescriptor& pack, IFxDescriptor& successor) {
    const CFxs& fxs = chain.model().Fxs();
    for (int place = 0; place < fxs.Count(); ++place) {
        if (fxs.At(place)->GetDescriptor() != &pack) continue;
        chain.replaceFx(place, successor, isAmpPack(&pack) && fxs.At(place)->active);
    }
    chain.saveStatus();
}

}  // namespace

bool isDeletablePack(IFxDescriptor& descriptor) {
    return isPack(toUtf8(descriptor.GetTypeName())) &&
           !packsOf(descriptor).isShipped(toUtf8(descriptor.GetId()));
}

Result<void> removeDescriptor(SoundFlowController& chain, IFxDescriptor& pack) {
    if (!isDeletablePack(pack)) return Failure{"It comes with Voxari."};
    FxDescriptorManager& manager = chain.model().Manager();
    IFxDescriptor* const successor = firstBuiltIn(manager, isAmpPack(&pack) ? "Amp" : "STOMP");
    if (!successor) return Failure{"No effect can take its place."};
    if (auto replaced = replaceInPresets(pack, *successor); !replaced) return replaced;
    replaceInChain(chain, pack, *successor);
    if (auto removed = packsOf(pack).remove(toUtf8(pack.GetId())); !removed) return removed;
    OlvexModelTable(manager).remove(pack);
    emit chain.offersChanged();
    return {};
}
