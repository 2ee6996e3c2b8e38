/*
 * Joins the tables of the effect families into one list, and finds or creates effects by key. The
 * list is built at the first call and then stays unchanged, so the sorted index over it can hold
 * plain pointers to its rows. Lookup, creation and the list of keys go through that index.
 */
#include "effects/registry.h"

#include <map>

#include "effects/families.h"

namespace {

using Registry = std::map<std::string_view, const EffectEntry*>;

const Registry& registry() {
    static const Registry all = [] {
        Registry entries;
        // If two rows share a key, the first in list order stays: emplace() does not overwrite.
        for (const EffectEntry& entry : listEffects()) entries.emplace(entry.key, &entry);
        return entries;
    }();
    return all;
}

}  // namespace

std::span<const EffectEntry> listEffects() {
    static const std::vector<EffectEntry> all =
        joined({ampEffects(), builderEffects(), driveEffects(), modulationEffects(), delayEffects(),
                reverbEffects(), dynamicsEffects(), eqEffects(), pitchEffects(), utilityEffects()});
    return all;
}

const EffectEntry* findEffect(std::string_view key) {
    // "Whammy!2" looks up "Whammy". Without a '!' find() gives npos, and substr() keeps the whole
    // key.
    const auto found = registry().find(key.substr(0, key.find('!')));
    return found == registry().end() ? nullptr : found->second;
}

std::unique_ptr<IFxCommon> createEffect(std::string_view key) {
    const EffectEntry* entry = findEffect(key);
    return entry ? entry->create() : nullptr;
}

const std::vector<std::string>& listEffectKeys() {
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> all;
        for (const auto& [key, entry] : registry()) all.emplace_back(key);
        return all;
    }();
    return keys;
}
