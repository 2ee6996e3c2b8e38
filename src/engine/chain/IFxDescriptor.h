#pragma once

#include <string>
#include <vector>

class CFx;
class FxDescriptorManager;
class IFxCategory;

/// One kind of effect that can stand in the chain.
class IFxDescriptor {
public:
    virtual ~IFxDescriptor() = default;
    virtual std::wstring GetId() = 0;
    /// A new effect, which the caller gives to a chain. Amp packs answer the same one every time;
    /// no chain deletes it.
    virtual CFx* CreateFx() = 0;
    virtual IFxCategory* GetCategory() = 0;  // or null
    virtual void SetProvider(FxDescriptorManager* provider) = 0;
    /// What presets store; "OlvexAmp" and "OlvexDistortion" for packs, else the id.
    virtual std::wstring GetTypeName() = 0;
};

/// A group of effects in the picker, which can take each other's place.
class IFxCategory {
public:
    virtual ~IFxCategory() = default;
    virtual const std::vector<IFxDescriptor*>& GetDescriptors() = 0;
    virtual void AddDescriptor(IFxDescriptor* descriptor) = 0;
    virtual void RemoveDescriptor(IFxDescriptor* descriptor) = 0;
    virtual std::wstring GetName() = 0;
    virtual bool IsAmpCategory() = 0;
};

inline bool isAmp(IFxDescriptor& descriptor) {
    IFxCategory* const category = descriptor.GetCategory();
    return category && category->IsAmpCategory();
}
