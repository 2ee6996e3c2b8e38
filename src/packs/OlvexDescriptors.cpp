#include "packs/OlvexDescriptors.h"

// A pack that can't be read must not keep a preset from loading: its effect passes the sound.

CFx* OlvexAmpDescriptor::CreateFx() {
    if (!m_fx) m_fx = std::make_unique<OlvexAmp>(this);
    m_fx->load();
    return m_fx.get();
}

CFx* OlvexDistortionDescriptor::CreateFx() {
    auto fx = std::make_unique<OlvexDistortion>(this);
    fx->load();
    return fx.release();
}
