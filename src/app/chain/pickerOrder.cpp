#include "app/chain/pickerOrder.h"

#include <QStringList>
#include <map>

#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/chain/FxDescriptorManager.h"

namespace {

/// From gentle to wild; figures that aren't here come last.
int rankOf(const QString& figure) {
    static const QStringList order{"gate",    "compressor", "boost",     "overdrive", "distortion",
                                   "fuzz",    "equaliser",  "wah",       "cabinet",   "chorus",
                                   "flanger", "phaser",     "rotary",    "tremolo",   "pitch",
                                   "delay",   "echo",       "ping pong", "room",      "hall",
                                   "plate",   "spring"};
    const auto found = order.indexOf(figure);
    return static_cast<int>(found < 0 ? order.size() : found);
}

}  // namespace

PickerKey pickerKey(int storeSortKey, const QString& figure, const QString& kind,
                    const QString& name) {
    return {storeSortKey, rankOf(figure), kind, name};
}

IFxDescriptor* firstBuiltIn(FxDescriptorManager& manager, const std::string& category) {
    FxCategory* const offers = manager.FindCategory(category);
    if (!offers) return nullptr;
    std::map<PickerKey, IFxDescriptor*> sorted;
    for (IFxDescriptor* one : offers->GetDescriptors()) {
        const EffectEntry* const entry = findEffect(toUtf8(one->GetId()));
        if (!entry) continue;
        sorted.emplace(pickerKey(entry->storeSortKey, entry->figure, entry->kind, entry->name),
                       one);
    }
    return sorted.empty() ? nullptr : sorted.begin()->second;
}
