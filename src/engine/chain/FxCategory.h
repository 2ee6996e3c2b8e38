#pragma once

#include <algorithm>
#include <utility>

#include "engine/chain/IFxDescriptor.h"

/// What the picker offers under one heading, in the order in which it was added.
class FxCategory : public IFxCategory {
public:
    explicit FxCategory(std::wstring name) : m_name(std::move(name)) {}

    const std::vector<IFxDescriptor*>& GetDescriptors() override { return m_descriptors; }
    void AddDescriptor(IFxDescriptor* descriptor) override { m_descriptors.push_back(descriptor); }
    /// Takes out the first entry with the same id.
    void RemoveDescriptor(IFxDescriptor* descriptor) override {
        const auto isSame = [id = descriptor->GetId()](auto* one) { return one->GetId() == id; };
        const auto found = std::ranges::find_if(m_descriptors, isSame);
        if (found != m_descriptors.end()) m_descriptors.erase(found);
    }
    std::wstring GetName() override { return m_name; }
    bool IsAmpCategory() override { return m_name == L"Amp"; }

private:
    const std::wstring m_name;
    std::vector<IFxDescriptor*> m_descriptors;  // the manager owns them
};
