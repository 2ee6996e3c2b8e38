#pragma once

#include "packs/storage/OlvexAmpPack.h"
#include "screens/chain/EffectLook.h"
#include "screens/packs/PackPictures.h"

/// How the amps and pedals that players build look in the picker and in the chain, and what their
/// panels and tiles can do.
class PackFaces {
public:
    PackFaces();

private:
    EffectLook lookOf(const OlvexAmpPack& packs, const std::string& id);
    /// Its file, or nothing; then one may arrive later.
    std::string pictureOf(const OlvexAmpPack& packs, const std::string& id,
                          const std::string& panelStyle);

    PackPictures m_pictures;
};
