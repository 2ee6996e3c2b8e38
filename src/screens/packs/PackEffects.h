#pragma once

#include "core/Observers.h"
#include "packs/OlvexModelTable.h"

/// The amps and pedals that players build, in the picker and in the chain. Made before the chain is
/// restored, as that may hold some.
class PackEffects {
public:
    explicit PackEffects(FxDescriptorManager& manager);

    OlvexModelTable table;

private:
    Registration m_news;
};
