/*
 * Registers the packs with the effect manager, each as a descriptor under its pack id, and leads
 * from ids and effects back to the models. start() has to prepare the folders before it lists
 * them, or packs copied for the first time would be missed.
 */
#include "packs/OlvexModelTable.h"

#include "core/text/formatWide.h"

namespace {

template <class Descriptor>
Descriptor* add(FxDescriptorManager& manager, const std::string& id, const char* category) {
    // An id that is known already isn't added twice. The result is null if it belongs to another
    // kind of descriptor.
    if (IFxDescriptor* known = manager.FindDescriptor(id)) return dynamic_cast<Descriptor*>(known);
    auto made = std::make_unique<Descriptor>(fromUtf8(id));
    // Taken before the move, after which the manager owns the descriptor.
    Descriptor* const descriptor = made.get();
    manager.AddDescriptor(std::move(made));
    Json::Value configuration;
    configuration[id]["Category"] = category;
    manager.AddConfiguration(formatJson(configuration));
    return descriptor;
}

}  // namespace

void OlvexModelTable::start() {
    OlvexAmpPack::amps().prepareFolder();
    OlvexAmpPack::distortions().prepareFolder();
    for (const std::string& id : OlvexAmpPack::amps().ids()) addAmp(id);
    for (const std::string& id : OlvexAmpPack::distortions().ids()) addDistortion(id);
}

OlvexAmpDescriptor* OlvexModelTable::addAmp(const std::string& id) {
    return add<OlvexAmpDescriptor>(m_manager, id, "Amp");
}

OlvexDistortionDescriptor* OlvexModelTable::addDistortion(const std::string& id) {
    return add<OlvexDistortionDescriptor>(m_manager, id, "STOMP");
}

void OlvexModelTable::remove(IFxDescriptor& pack) {
    // An amp's effect lives as long as the manager, but its stages needn't.
    if (AmpModel* amp = olvexAmpModelWithId(toUtf8(pack.GetId())))
        amp->sigPath().blocks().reset({});
    // Comes last, because the model above is found through this descriptor.
    m_manager.RemoveDescriptor(&pack);
}

AmpModel* OlvexModelTable::olvexAmpModelWithId(const std::string& id) {
    auto* const amp = dynamic_cast<OlvexAmpDescriptor*>(m_manager.FindDescriptor(id));
    // Null for an unknown id, for a pack that is no amp, and for an amp whose effect nobody has
    // asked for yet.
    return amp && amp->fx() ? static_cast<AmpModel*>(&amp->fx()->model()) : nullptr;
}

OlvexBaseModel* OlvexModelTable::modelOf(CFx* fx) {
    auto* const built = dynamic_cast<OlvexFx*>(fx);
    return built ? &built->model() : nullptr;
}
