#include "packs/OlvexDescriptors.h"

#include "core/debugOutput.h"

namespace {

/// A pack that can't be read must not keep a preset from loading.
void load(OlvexFx& fx) {
    const std::string id = fx.GetName();
    if (const auto loaded = fx.model().loadWithId(id); !loaded) {
        debugOutput(__FILE__, __LINE__, "Pack %s: %s", id.c_str(), loaded.error().c_str());
    }
}

}  // namespace

CFx* OlvexAmpDescriptor::CreateFx() {
    if (!m_fx) m_fx = std::make_unique<OlvexAmp>(this);
    load(*m_fx);
    return m_fx.get();
}

CFx* OlvexDistortionDescriptor::CreateFx() {
    auto fx = std::make_unique<OlvexDistortion>(this);
    load(*fx);
    return fx.release();
}
