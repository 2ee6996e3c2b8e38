#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/formats/json.h"
#include "engine/chain/FxCategory.h"

class IFxDescriptorProvider {
public:
    virtual ~IFxDescriptorProvider() = default;
    /// Null for an id that nobody knows.
    virtual IFxDescriptor* FindDescriptor(const std::string& id) = 0;
};

/// Knows every kind of effect by its id, and every category by its name. Which effect belongs where
/// is said by configurations, JSON texts such as {"Overdrive": {"Category": "STOMP"}}. A member may
/// add "Offered": false for an effect that has a category, but no place in the picker. Main thread.
class FxDescriptorManager : public IFxDescriptorProvider {
public:
    /// Every effect of the registry, with the category that its family gives it.
    void RegisterEffects();

    /// Takes the place of an earlier one with the same id.
    void AddDescriptor(std::unique_ptr<IFxDescriptor> descriptor);
    /// The descriptor is found no more, but lives on: effects made from it may still play.
    void RemoveDescriptor(IFxDescriptor* descriptor);
    IFxDescriptor* FindDescriptor(const std::string& id) override;
    /// "AMP" finds "Amp".
    FxCategory* FindCategory(const std::string& name);
    /// Added configurations come before the loaded one.
    FxCategory* GetCategoryOf(IFxDescriptor* descriptor);
    /// By their names, in ascending byte order.
    std::map<std::string, FxCategory>& GetCategories() { return m_categories; }

    /// Replaces the one loaded before. False, and nothing placed, when the text isn't JSON.
    bool LoadConfiguration(const std::string& text);
    void AddConfiguration(const std::string& text);

private:
    bool readConfiguration(const std::string& text, Json::Value& configuration);

    std::map<std::string, FxCategory> m_categories;
    std::map<std::string, IFxDescriptor*> m_descriptors;
    std::vector<std::unique_ptr<IFxDescriptor>> m_all;
    Json::Value m_loaded;
    std::vector<Json::Value> m_added;
};
