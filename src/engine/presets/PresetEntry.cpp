/*
 * Translates between preset XML and the states of effects. readPreset checks the sizes first, then
 * looks up a descriptor for each entry and reads its switch, trim and parameters; writeEffect goes
 * the other way for a single entry. A bad number falls back to a default, but a wrong root name or
 * an excessive size fails the whole preset.
 */
#include "engine/presets/PresetEntry.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/text/formatWide.h"
#include "core/text/numbers.h"
#include "engine/chain/CFxs.h"

namespace {

constexpr std::size_t kMostEffects = 100;  // a chain that no player needs and no machine plays
constexpr std::size_t kMostParameters = 1000;

std::string idOf(const XmlElement& entry) {
    const std::string type = entry.attribute("descriptor").value_or("");
    // The descriptor attribute of a pack names only its type, so the lookup needs the ampId
    // instead.
    return isPack(type) ? entry.attribute("ampId").value_or("") : type;
}

/// 0 for what is no number, or none that a parameter can hold.
float valueOf(const XmlElement& parameter) {
    const double value = parseNumber(parameter.attribute("value").value_or("")).value_or(0.0);
    // Checked before the cast, because 1e39 fits a double but no float. NaN fails the comparison
    // as well and becomes 0.
    return std::abs(value) <= std::numeric_limits<float>::max() ? static_cast<float>(value) : 0.0f;
}

/// From the first one of this name on, whatever the others are called.
std::vector<XmlElement> childrenFrom(const char* name, const XmlElement& parent) {
    std::vector<XmlElement> all = parent.children();
    // If no child has this name, find returns the end, everything is erased and the result is
    // empty.
    all.erase(all.begin(), std::ranges::find(all, std::string(name), &XmlElement::name));
    return all;
}

/// 1 for what is no number, or none that the program writes.
float trimOf(const XmlElement& entry) {
    const double trim = parseNumber(entry.attribute("trim").value_or("")).value_or(1.0);
    return trim >= CFx::kLeastTrim && trim <= CFx::kMostTrim ? static_cast<float>(trim) : 1.0f;
}

// Comes before any descriptor is looked up or state built. Exactly 100 entries with 1000
// parameters each still pass, and children count whatever their names are.
Result<void> checkSize(const XmlDocument& document) {
    if (document.root().name() != "VoxariPreset") return Failure{"This is no preset"};
    const std::vector<XmlElement> entries = presetElements(document);
    if (entries.size() > kMostEffects) return Failure{"The preset has too many effects"};
    const auto hasTooMany = [](const XmlElement& entry) {
        return entry.child("Parameters").children().size() > kMostParameters;
    };
    if (std::ranges::none_of(entries, hasTooMany)) return {};
    return Failure{"An effect of the preset has too many values"};
}

}  // namespace

void PresetEntry::Dispose::operator()(CFx* fx) const {
    // Kept effects outlive the entry, so the pointer lets go of them without deleting.
    if (!CFxs::IsKept(*fx)) delete fx;
}

bool isAmpPack(IFxDescriptor* descriptor) { return descriptor->GetTypeName() == L"OlvexAmp"; }
bool isPack(const std::string& type) { return type == "OlvexAmp" || type == "OlvexDistortion"; }

std::vector<XmlElement> presetElements(const XmlDocument& document) {
    return childrenFrom("Fx", document.root().child("Fxs"));
}

void writeEffect(XmlElement entry, const FxState& state) {
    // Both are written below only when needed. One left from the previous effect would otherwise
    // be read back as part of the new one.
    for (const char* old : {"ampId", "trim"}) entry.removeAttribute(old);
    if (XmlElement old = entry.child("Parameters")) old.remove();
    const std::string type = toUtf8(state.descriptor->GetTypeName());
    entry.set("descriptor", type);
    if (isPack(type)) entry.set("ampId", toUtf8(state.descriptor->GetId()));
    const std::string trim = formatNumber(state.trim);
    // Compared as text, so a trim that would be written just like 1 is left out too. trimOf reads
    // a missing one as 1.
    if (trim != formatNumber(1.0)) entry.set("trim", trim);
    writeParameters(entry.add("Parameters"), state);
}

void writeParameters(XmlElement into, const FxState& state) {
    for (const auto& [index, value] : state.values) {
        XmlElement one = into.add("Parameter");
        one.set("index", std::to_string(index)).set("value", formatNumber(value));
        // Only parameters that have an entry in turned get this attribute, and readParameters
        // restores it only where it is present.
        const auto turned = state.turned.find(index);
        if (turned != state.turned.end()) one.set("turns", turned->second);
    }
}

void readParameters(const XmlElement& from, FxState& into) {
    for (const XmlElement& one : childrenFrom("Parameter", from)) {
        // A missing or unreadable index becomes 0. When two parameters share an index, the value
        // of the later one stays.
        const int index = parseInteger(one.attribute("index").value_or("")).value_or(0);
        into.values[index] = valueOf(one);
        if (const auto turned = one.attribute("turns")) into.turned[index] = *turned;
    }
}

IFxDescriptor* descriptorOf(const XmlElement& entry, IFxDescriptorProvider& provider) {
    return provider.FindDescriptor(idOf(entry));
}

Result<ReadyPreset> readPreset(const XmlDocument& document, IFxDescriptorProvider& provider) {
    if (const auto sized = checkSize(document); !sized) return Failure{sized.error()};
    ReadyPreset preset;
    for (const XmlElement& from : presetElements(document)) {
        IFxDescriptor* descriptor = descriptorOf(from, provider);
        const bool isThere = std::ranges::any_of(
            preset, [&](const PresetEntry& one) { return one.state.descriptor == descriptor; });
        // An amp pack has a single effect that can't stand in two places, so the first entry wins
        // and repeats are dropped. Other effects may appear several times.
        if (!descriptor || (isThere && isAmpPack(descriptor))) continue;
        preset.push_back({{descriptor, from.isTrue("active"), trimOf(from), {}},
                          from.isTrue("selected"),
                          nullptr});
        // Fills the state inside the list, since push_back has already moved the entry there with
        // no values.
        readParameters(from.child("Parameters"), preset.back().state);
    }
    return preset;
}

Result<ReadyPreset> readPlayablePreset(const XmlDocument& document,
                                       IFxDescriptorProvider& provider) {
    auto preset = readPreset(document, provider);
    // A failure of readPreset passes through unchanged; this message is for a preset that was read
    // but came out empty.
    if (preset && preset->empty()) return Failure{"None of the preset's effects is known here"};
    return preset;
}
