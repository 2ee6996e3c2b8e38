#pragma once

#include "core/events/Observers.h"
#include "packs/OlvexModelTable.h"
#include "screens/chain/EffectLook.h"
#include "screens/packs/PackPictures.h"

/// The amps and pedals that players build, in the picker and in the chain. Made before the chain is
/// restored, as that may hold some.
class PackEffects {
public:
    explicit PackEffects(FxDescriptorManager& manager);

    OlvexModelTable table;

private:
    EffectLook lookOf(const OlvexAmpPack& packs, const std::string& id);
    /// Its file, or nothing; then one may arrive later.
    std::string pictureOf(const OlvexAmpPack& packs, const std::string& id,
                          const std::string& panelStyle);

    PackPictures m_pictures;
    Registration m_news;
};
