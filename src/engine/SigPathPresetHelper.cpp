/*
 * Turns preset XML into a chain of effects and the chain back into XML. Loading has two steps:
 * preparing reads the entries, plays the coming moves through on a plain list of descriptors and
 * builds the effects that the list lacks; applying makes the same moves on the real chain. Both
 * find places with findPlace, so they agree as long as nobody edits the chain in between. If
 * somebody did, place builds what is lacking on the spot. Amp packs need care throughout, since
 * each has a single effect that outlives presets and chain alike.
 */
#include "engine/SigPathPresetHelper.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/debugOutput.h"
#include "core/files.h"
#include "core/formatWide.h"
#include "core/numbers.h"

namespace {

// 4 << 20 is 4,194,304 bytes, the limit that readDocument hands to readWhole.
constexpr std::uintmax_t kMostBytes = 4 << 20;
constexpr std::size_t kMostEffects = 100;  // a chain that no player needs and no machine plays

/// Its one effect is kept for the life of the program.
bool isAmpPack(IFxDescriptor* descriptor) { return descriptor->GetTypeName() == L"OlvexAmp"; }

bool isPack(const std::string& type) { return type == "OlvexAmp" || type == "OlvexDistortion"; }

Result<XmlDocument> readDocument(const std::filesystem::path& path) {
    const auto text = readWhole(path, kMostBytes);
    // A failed read becomes a failed document, so one branch below logs and returns both kinds of
    // error.
    auto document = text ? XmlDocument::parse(*text) : Failure{text.error()};
    if (!document) {
        debugOutput(__FILE__, __LINE__, "%s,%s", path.c_str(), document.error().c_str());
    }
    return document;
}

/// The first "Fx" and all that follows it.
std::vector<XmlElement> entriesOf(const XmlDocument& document) {
    std::vector<XmlElement> entries = document.root().child("Fxs").children();
    // Without any "Fx" this is the end, and the erase empties the list. Elements after the first
    // "Fx" are kept whatever their name.
    const auto first = std::ranges::find(entries, std::string("Fx"), &XmlElement::name);
    entries.erase(entries.begin(), first);
    return entries;
}

std::string idOf(const XmlElement& entry) {
    // The type name doesn't tell one pack from another, so a pack is looked up by its "ampId" and
    // everything else by its type. A lacking attribute gives an empty id.
    const std::string type = entry.attribute("descriptor").value_or("");
    return isPack(type) ? entry.attribute("ampId").value_or("") : type;
}

/// 0 for what is no number, or none that a parameter can hold.
float valueOf(const XmlElement& parameter) {
    const double value = parseNumber(parameter.attribute("value").value_or("")).value_or(0.0);
    // Compared as double, before the cast: casting a value beyond float's range is undefined. 1e39
    // gives 0, and so does NaN, for which the comparison is false.
    return std::abs(value) <= std::numeric_limits<float>::max() ? static_cast<float>(value) : 0.0f;
}

std::vector<std::pair<int, float>> parametersOf(const XmlElement& entry) {
    std::vector<std::pair<int, float>> parameters;
    for (const XmlElement& one : entry.child("Parameters").children()) {
        const std::string index = one.attribute("index").value_or("");
        parameters.emplace_back(parseInteger(index).value_or(0), valueOf(one));
    }
    return parameters;
}

void setParameters(CFx& fx, const PresetEntry& entry) {
    // In the order of the document, so of two values for one index the later stays.
    for (const auto& [index, value] : entry.parameters) fx.SetParameter(index, value);
}

void build(PresetEntry& entry) {
    entry.fx.reset(entry.descriptor->CreateFx());
    setParameters(*entry.fx, entry);
}

/// Whether one can take the other's place.
bool areAlike(IFxDescriptor* a, IFxDescriptor* b) {
    if (a->GetId() == b->GetId()) return true;
    IFxCategory* category = a->GetCategory();
    IFxCategory* other = b->GetCategory();
    // An effect without a category is alike only to one with its own id.
    return category && other && category->GetName() == other->GetName();
}

using Chain = std::vector<IFxDescriptor*>;

Chain chainOf(const CFxs& fxs) {
    Chain chain;
    for (int i = 0; i < fxs.Count(); ++i) chain.push_back(fxs.At(i)->GetDescriptor());
    return chain;
}

/// Where the chain has an effect for a preset's place `from`: there or later. Its length if
/// nowhere.
int findPlace(const Chain& chain, int from, IFxDescriptor* wanted) {
    // `from` must not exceed the chain's length. Both callers keep to that, as each earlier entry
    // has filled one place.
    const auto start = chain.begin() + from;
    // An amp pack has one effect, which can't stand in two places.
    auto found = isAmpPack(wanted) ? std::find(start, chain.end(), wanted) : chain.end();
    // Say the chain holds amp packs A and B of one category, and B is wanted from 0. The search
    // above gives 1. Likeness alone would give 0, and B would end up at both places.
    if (found == chain.end()) {
        found = std::find_if(start, chain.end(), [&](auto* one) { return areAlike(one, wanted); });
    }
    return static_cast<int>(found - chain.begin());
}

}  // namespace

void PresetEntry::Dispose::operator()(CFx* fx) const {
    // Runs for effects that were built but never handed over, as when a prepared preset is
    // dropped. What place releases into the chain doesn't come here.
    if (!CFxs::IsKept(*fx)) delete fx;
}

Result<ReadyPreset> SigPathPresetHelper::PreparePresetFile(const std::filesystem::path& path) {
    const auto document = readDocument(path);
    if (!document) return Failure{document.error()};
    debugOutput(__FILE__, __LINE__, "try load preset file : %s", path.c_str());
    return PreparePreset(*document);
}

Result<ReadyPreset> SigPathPresetHelper::PreparePreset(const XmlDocument& document) {
    auto preset = readEntries(document);
    if (!preset) return preset;
    Chain chain = chainOf(m_sigPath->Fxs());  // goes the way that the real one will go
    // Take the chain X, Y and the preset Y, Z, all of different categories. Y is found at 1 and
    // swapped to 0, giving Y, X, and is reused. Z is found nowhere, so the list becomes Y, null, X
    // and Z is built. X is left over at the end, where ApplyPreset removes it.
    for (int i = 0; i < static_cast<int>(preset->size()); ++i) {
        PresetEntry& entry = (*preset)[static_cast<std::size_t>(i)];
        const int found = findPlace(chain, i, entry.descriptor);
        if (found == static_cast<int>(chain.size())) {
            // The null differs from every entry's descriptor, so the comparison below leads to a
            // build.
            chain.insert(chain.begin() + i, nullptr);
        } else {
            std::swap(chain[i], chain[found]);
        }
        // Where the descriptors are equal, entry.fx stays null, which tells place to reuse the
        // effect that stands there.
        if (std::exchange(chain[i], entry.descriptor) != entry.descriptor) build(entry);
    }
    return preset;
}

Result<ReadyPreset> SigPathPresetHelper::readEntries(const XmlDocument& document) {
    if (document.root().name() != "VoxariPreset") return Failure{"This is no preset"};
    ReadyPreset preset;
    for (const XmlElement& from : entriesOf(document)) {
        // An id without a descriptor drops its entry only; the rest of the preset still loads.
        IFxDescriptor* descriptor = m_provider->FindDescriptor(idOf(from));
        // Other effects may occur several times, but a second entry for the same amp pack is
        // dropped.
        const bool isThere = std::ranges::count(preset, descriptor, &PresetEntry::descriptor) > 0;
        if (!descriptor || (isThere && isAmpPack(descriptor))) continue;
        // Tested before adding: 100 entries fit, and one more fails the whole preset. Dropped
        // entries don't count.
        if (preset.size() == kMostEffects) return Failure{"The preset has too many effects"};
        preset.push_back({descriptor, parametersOf(from), from.isTrue("active"),
                          from.isTrue("selected"), nullptr});
    }
    return preset;
}

void SigPathPresetHelper::ApplyPreset(ReadyPreset preset) {
    CFxs& fxs = m_sigPath->Fxs();
    // Before the loop, which may delete the effect that is selected now.
    m_sigPath->SetSelectedFx(nullptr, kSelectedByEngine);
    // The place of the next entry, and after the loop the length to which the chain is cut. An
    // empty preset therefore empties the chain.
    int count = 0;
    for (PresetEntry& entry : preset) {
        place(entry, count);
        CFx* fx = fxs.At(count++);
        entry.active ? fx->ActivateFx() : fx->Deactivate();
        if (entry.selected) m_sigPath->SetSelectedFx(fx, kSelectedByEngine);
    }
    while (fxs.Count() > count) fxs.Remove(fxs.Count() - 1);
    m_sigPath->SelectDefaultFx();
}

/// Brings the entry's effect to its place in the chain.
void SigPathPresetHelper::place(PresetEntry& entry, int index) {
    CFxs& fxs = m_sigPath->Fxs();
    const int found = findPlace(chainOf(fxs), index, entry.descriptor);
    const bool isNew = found == fxs.Count();
    const bool isOther = !isNew && fxs.At(found)->GetDescriptor() != entry.descriptor;
    if (!entry.fx && (isNew || isOther)) build(entry);  // the chain was edited meanwhile
    // release() makes the chain the owner; otherwise Dispose would delete an effect that plays.
    if (isNew) return fxs.Insert(index, entry.fx.release());
    // Exchange clears both effects, so one that already stands right is left alone.
    if (found != index) fxs.Exchange(found, index);
    // After the exchange, so that the effect replaced is the one found, not the one that stood in
    // its way.
    if (entry.fx) return fxs.Replace(index, entry.fx.release(), false);
    // The reset comes first, so that it can't undo the preset's values.
    fxs.At(index)->ResetFx();
    setParameters(*fxs.At(index), entry);
}

bool SigPathPresetHelper::LoadPresetFile(const std::filesystem::path& path) {
    auto preset = PreparePresetFile(path);
    if (preset) ApplyPreset(std::move(*preset));
    // Only the list inside was moved out; the result still knows whether it succeeded.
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
    CFxs& fxs = m_sigPath->Fxs();
    for (int i = 0; i < fxs.Count(); ++i) {
        CFx& fx = *fxs.At(i);
        const std::string type = toUtf8(fx.GetDescriptor()->GetTypeName());
        XmlElement entry = all.add("Fx");
        entry.set("active", fx.active ? "true" : "false");
        // Compared by address, so of two effects of one kind only the selected one is marked.
        entry.set("selected", &fx == m_sigPath->SelectedFx() ? "true" : "false");
        entry.set("descriptor", type);
        // The counterpart of idOf, which needs this to find the pack again.
        if (isPack(type)) entry.set("ampId", toUtf8(fx.GetDescriptorId()));
        XmlElement parameters = entry.add("Parameters");
        for (int index = 0; index < fx.GetParameterCount(); ++index) {
            parameters.add("Parameter")
                .set("index", std::to_string(index))
                .set("value", formatNumber(fx.GetParameter(index)));
        }
    }
}

bool SigPathPresetHelper::PresetContainsOlvexAmp(const std::filesystem::path& path,
                                                 const std::string& packId) {
    // A file that can't be read or parsed counts as one without the pack. An "OlvexDistortion"
    // entry with the same "ampId" doesn't match either.
    const auto document = readDocument(path);
    return document && std::ranges::any_of(entriesOf(*document), [&](const XmlElement& entry) {
               return entry.attribute("descriptor") == "OlvexAmp" &&
                      entry.attribute("ampId") == packId;
           });
}
