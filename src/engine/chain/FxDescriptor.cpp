/*
 * Makes effects from the registry's entries, and registers a descriptor for each key along with a
 * configuration that gives its category.
 */
#include "engine/chain/FxDescriptor.h"

#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/chain/CFx.h"
#include "engine/chain/FxDescriptorManager.h"
#include "engine/chain/GuitarModelingFx.h"

CFx* FxDescriptor::CreateFx() {
    const EffectEntry* entry = findEffect(toUtf8(m_id));
    // An id that the registry doesn't know still gives a CFx, one that passes the sound unchanged.
    auto effect = entry ? std::make_unique<DSPLib::MultiChannelFx>(entry->create) : nullptr;
    if (entry && GuitarModelingFx::isFor(entry->key)) {
        return new GuitarModelingFx(this, std::move(effect));
    }
    return new CFx(this, std::move(effect));
}

IFxCategory* FxDescriptor::GetCategory() {
    return m_provider ? m_provider->GetCategoryOf(this) : nullptr;
}

void FxDescriptorManager::RegisterEffects() {
    Json::Value configuration(Json::objectValue);
    for (const std::string& key : listEffectKeys()) {
        AddDescriptor(std::make_unique<FxDescriptor>(fromUtf8(key)));
        const EffectEntry& effect = *findEffect(key);
        configuration[key]["Category"] = keyOf(effect.category);
        configuration[key]["Offered"] = effect.offered;
    }
    // Only after all descriptors were added: reading a configuration skips names that have none.
    LoadConfiguration(formatJson(configuration));
}
