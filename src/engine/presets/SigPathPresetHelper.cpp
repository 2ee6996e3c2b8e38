/*
 * Turns a preset document into the chain's effects and back. Loading has two steps: the first
 * reads the entries and rehearses their moves on a list of descriptors to learn which effects must
 * be built, the second makes those moves on the real chain. Both take the entries in order and
 * search with the same function, so a change to one must be matched in the other. A built effect
 * belongs to its entry until the chain takes it.
 */
#include "engine/presets/SigPathPresetHelper.h"

#include <algorithm>

#include "core/debugOutput.h"
#include "core/files/files.h"
#include "engine/presets/PresetManager.h"

namespace {

Result<XmlDocument> readDocument(const std::filesystem::path& path) {
    const auto text = readWhole(path, kMostPresetBytes);
    auto document = text ? XmlDocument::parse(*text) : Failure{text.error()};
    if (!document) {
        debugOutput(__FILE__, __LINE__, "%s,%s", path.c_str(), document.error().c_str());
    }
    return document;
}

void build(PresetEntry& entry) {
    entry.fx.reset(entry.state.descriptor->CreateFx());
    entry.state.putInto(*entry.fx);
}

/// Whether one can take the other's place.
bool areAlike(IFxDescriptor* a, IFxDescriptor* b) {
    // Equal ids are enough. Otherwise both need a category and the names must match, so an effect
    // without one is alike only to its own id.
    if (a->GetId() == b->GetId()) return true;
    IFxCategory* category = a->GetCategory();
    IFxCategory* other = b->GetCategory();
    return category && other && category->GetName() == other->GetName();
}

using Chain = std::vector<IFxDescriptor*>;

Chain chainOf(const CFxs& fxs) {
    Chain chain;
    for (CFx& fx : fxs) chain.push_back(fx.GetDescriptor());
    return chain;
}

/// Where the chain has an effect for a preset's place `from`: there or later. Its length if
/// nowhere.
int findPlace(const Chain& chain, int from, IFxDescriptor* wanted) {
    // Places before `from` are settled already and aren't searched. `from` may equal the length,
    // which finds nothing, but must not exceed it.
    const auto start = chain.begin() + from;
    // An amp pack has one effect, which can't stand in two places.
    auto found = isAmpPack(wanted) ? std::find(start, chain.end(), wanted) : chain.end();
    if (found == chain.end()) {
        found = std::find_if(start, chain.end(), [&](auto* one) { return areAlike(one, wanted); });
    }
    return static_cast<int>(found - chain.begin());
}

}  // namespace

Result<ReadyPreset> SigPathPresetHelper::PreparePresetFile(const std::filesystem::path& path) {
    const auto document = readDocument(path);
    if (!document) return Failure{document.error()};
    debugOutput(__FILE__, __LINE__, "try load preset file : %s", path.c_str());
    return PreparePreset(*document);
}

Result<ReadyPreset> SigPathPresetHelper::PreparePreset(const XmlDocument& document) {
    auto preset = readPreset(document, *m_provider);
    if (preset) BuildMissing(*preset);
    return preset;
}

void SigPathPresetHelper::BuildMissing(ReadyPreset& preset) {
    const Chain playing = chainOf(m_sigPath->Fxs());
    Chain chain = playing;  // goes the way that the real one will go
    for (int i = 0; i < static_cast<int>(preset.size()); ++i) {
        PresetEntry& entry = preset[static_cast<std::size_t>(i)];
        IFxDescriptor* const descriptor = entry.state.descriptor;
        const int found = findPlace(chain, i, descriptor);
        if (found == static_cast<int>(chain.size())) {
            // Playing A, B and wanting B, C, none of them alike: B is found at 1 and swapped to 0,
            // giving B, A; C is found nowhere and goes in at 1, giving B, C, A. Only C is built,
            // because the null never equals a descriptor.
            chain.insert(chain.begin() + i, nullptr);
        } else {
            std::swap(chain[i], chain[found]);
        }
        // An alike effect with another descriptor gives up its place but can't serve as the wanted
        // one, which is then still to be built.
        const bool isThere = std::exchange(chain[i], descriptor) == descriptor;
        // The one effect of an amp pack is only touched while it is silent.
        const bool isBusy =
            isAmpPack(descriptor) && std::ranges::find(playing, descriptor) != playing.end();
        // A pack that is playing but no longer free, say because the preset names it twice, stays
        // unbuilt here; place() builds it in the silent step.
        if (!isThere && !isBusy) build(entry);
    }
}

CFx* SigPathPresetHelper::PlaceEffects(ReadyPreset preset) {
    CFxs& fxs = m_sigPath->Fxs();
    // Cleared before anything moves, since the selected effect may be replaced or removed below.
    m_sigPath->SetSelectedFx(nullptr, kSelectedByEngine);
    CFx* selected = nullptr;
    int count = 0;
    for (PresetEntry& entry : preset) {
        place(entry, count);
        // Looked up after placing, which may have put another object here. Later entries touch
        // only places from their own index on, so the pointer stays good; if several are marked,
        // the last wins.
        CFx* const fx = fxs.At(count++);
        if (entry.isSelected) selected = fx;
    }
    while (fxs.Count() > count) fxs.Remove(fxs.Count() - 1);
    return selected;
}

void SigPathPresetHelper::Select(CFx* fx) {
    if (fx) m_sigPath->SetSelectedFx(fx, kSelectedByEngine);
    m_sigPath->SelectDefaultFx();
}

bool SigPathPresetHelper::IsPlaying(const XmlDocument& preset) const {
    const auto entries = readPreset(preset, *m_provider);
    const CFxs& fxs = m_sigPath->Fxs();
    // Equal counts also keep the walk below from asking for a place past the chain's end.
    if (!entries || static_cast<int>(entries->size()) != fxs.Count()) return false;
    return std::ranges::all_of(*entries, [&, place = 0](const PresetEntry& entry) mutable {
        CFx& fx = *fxs.At(place++);
        return m_stateOf(fx).isLike(entry.state.in(fx));
    });
}

/// Brings the entry's effect to its place in the chain.
void SigPathPresetHelper::place(PresetEntry& entry, int index) {
    CFxs& fxs = m_sigPath->Fxs();
    const int found = findPlace(chainOf(fxs), index, entry.state.descriptor);
    const bool isNew = found == fxs.Count();
    const bool isOther = !isNew && fxs.At(found)->GetDescriptor() != entry.state.descriptor;
    if (!entry.fx && (isNew || isOther)) build(entry);  // the chain was edited meanwhile
    if (isNew) return fxs.Insert(index, entry.fx.release());
    // What stood at `index` moves to `found`, where a later entry can still pick it up.
    if (found != index) fxs.Exchange(found, index);
    if (entry.fx) return fxs.Replace(index, entry.fx.release(), false);
    fxs.At(index)->ReadAgain();
    entry.state.putInto(*fxs.At(index));
    fxs.At(index)->Clear();
}

bool SigPathPresetHelper::LoadPresetFile(const std::filesystem::path& path) {
    auto preset = PreparePresetFile(path);
    if (preset) ApplyPreset(std::move(*preset));
    return static_cast<bool>(preset);
}

bool SigPathPresetHelper::LoadPresetFromText(const std::string& text) {
    const auto document = XmlDocument::parse(text);
    return document && LoadPreset(*document);
}

bool SigPathPresetHelper::LoadPreset(const XmlDocument& document) {
    auto preset = PreparePreset(document);
    if (preset) ApplyPreset(std::move(*preset));
    return static_cast<bool>(preset);
}

void SigPathPresetHelper::WritePreset(XmlElement root) {
    XmlElement all = root.add("Fxs");
    for (CFx& fx : m_sigPath->Fxs()) {
        const FxState state = m_stateOf(fx);
        XmlElement entry = all.add("Fx");
        entry.set("active", state.isOn ? "true" : "false");
        // Compares addresses, not kinds, so of two equal effects only the selected one is marked.
        entry.set("selected", &fx == m_sigPath->SelectedFx() ? "true" : "false");
        writeEffect(entry, state);
    }
}

bool SigPathPresetHelper::PresetContainsOlvexAmp(const std::filesystem::path& path,
                                                 const std::string& packId) {
    const auto document = readDocument(path);
    // A file that can't be read counts as not containing it. Both attributes must match on the
    // same entry.
    return document && std::ranges::any_of(presetElements(*document), [&](const XmlElement& entry) {
               return entry.attribute("descriptor") == "OlvexAmp" &&
                      entry.attribute("ampId") == packId;
           });
}
