#pragma once

#include "engine/chain/FxDescriptorManager.h"
#include "packs/OlvexDescriptors.h"

/// The amps and pedals that players build, among the effects of the chain. Main thread.
///
/// A pack is a folder with three JSON documents: data.json lists the blocks, template.json the
/// controls, meta.json says who it is. `OlvexAmp` and `OlvexDistortion` are effects like any other.
/// Each owns its document, which lives as long, and the document owns the stages that make the
/// sound. So whoever changes the document is heard at once, and its save() keeps the change:
///
///     OlvexModelTable::modelOf(fx)->sigPath().findBlock("olvex.tonestack")->set("#1", 0.7f);
///
/// Those that ship are described in tools/generate/packs/designs.cpp; `voxari-packs resources`
/// writes them and tells how loud they are.
class OlvexModelTable {
public:
    explicit OlvexModelTable(FxDescriptorManager& manager) : m_manager(manager) {}

    /// At the start, and after a backup was restored: gives the player the packs that the program
    /// ships, and the chain all that he has.
    void start();

    // A new pack takes its place among the effects; one that is there already stays.

    OlvexAmpDescriptor* addAmp(const std::string& id);
    OlvexDistortionDescriptor* addDistortion(const std::string& id);
    /// Of a pack that no longer stands in the chain.
    void remove(IFxDescriptor& pack);

    /// Null for an id without a pack, and until an effect was made from it.
    AmpModel* olvexAmpModelWithId(const std::string& id);
    /// The document of an amp or a pedal that a player built; null for all other effects.
    static OlvexBaseModel* modelOf(CFx* fx);

private:
    FxDescriptorManager& m_manager;
};
