#pragma once

#include <memory>

#include "engine/chain/FxDescriptor.h"
#include "packs/sound/OlvexFx.h"

// Packs as kinds of effects. Their ids are those of the packs.

/// An amp pack has one effect, which it keeps. Its document is read anew for everyone who asks.
class OlvexAmpDescriptor : public FxDescriptor {
public:
    using FxDescriptor::FxDescriptor;
    CFx* CreateFx() override;
    std::wstring GetTypeName() override { return L"OlvexAmp"; }
    /// Null until someone asked for it.
    OlvexAmp* fx() const { return m_fx.get(); }

private:
    std::unique_ptr<OlvexAmp> m_fx;
};

class OlvexDistortionDescriptor : public FxDescriptor {
public:
    using FxDescriptor::FxDescriptor;
    CFx* CreateFx() override;
    std::wstring GetTypeName() override { return L"OlvexDistortion"; }
};
