#pragma once

#include <utility>

#include "engine/chain/IFxDescriptor.h"

/// An effect of the registry, or a variant of one: "KEY!VARIANT".
class FxDescriptor : public IFxDescriptor {
public:
    explicit FxDescriptor(std::wstring id) : m_id(std::move(id)) {}

    std::wstring GetId() override { return m_id; }
    CFx* CreateFx() override;
    IFxCategory* GetCategory() override;
    void SetProvider(FxDescriptorManager* provider) override { m_provider = provider; }
    std::wstring GetTypeName() override { return m_id; }

private:
    const std::wstring m_id;
    FxDescriptorManager* m_provider = nullptr;
};
