/*
 * Keeps descriptors by id and sorts them into categories as JSON configurations say. Reading a
 * configuration stores its JSON, from which GetCategoryOf answers later, and fills the categories'
 * lists at once. Descriptors must therefore be added before the configuration that names them, or
 * the lists go without them.
 */
#include "engine/chain/FxDescriptorManager.h"

#include "core/standardOutput.h"
#include "core/text/formatWide.h"

namespace {

/// The amps have one category, which is spelled in two ways.
std::string spelled(const std::string& category) { return category == "AMP" ? "Amp" : category; }

/// Empty when the entry doesn't say.
std::string categoryIn(const Json::Value& entry) {
    const Json::Value& name = member(entry, "Category");
    return name.isString() ? spelled(name.asString()) : "";
}

bool isOffered(const Json::Value& entry) { return member(entry, "Offered") != Json::Value(false); }

}  // namespace

void FxDescriptorManager::AddDescriptor(std::unique_ptr<IFxDescriptor> descriptor) {
    descriptor->SetProvider(this);
    // An earlier descriptor with this id loses its entry here but stays alive in m_all.
    m_descriptors[toUtf8(descriptor->GetId())] = descriptor.get();
    m_all.push_back(std::move(descriptor));
}

void FxDescriptorManager::RemoveDescriptor(IFxDescriptor* descriptor) {
    // Before the configurations lose the id, since they are what tells its category.
    if (FxCategory* category = GetCategoryOf(descriptor)) category->RemoveDescriptor(descriptor);
    const std::string id = toUtf8(descriptor->GetId());
    m_descriptors.erase(id);
    // The id may come back in another category.
    for (Json::Value& configuration : m_added) {
        if (configuration.isObject()) configuration.removeMember(id);
    }
}

IFxDescriptor* FxDescriptorManager::FindDescriptor(const std::string& id) {
    const auto found = m_descriptors.find(id);
    return found == m_descriptors.end() ? nullptr : found->second;
}

FxCategory* FxDescriptorManager::FindCategory(const std::string& name) {
    const auto found = m_categories.find(spelled(name));
    return found == m_categories.end() ? nullptr : &found->second;
}

FxCategory* FxDescriptorManager::GetCategoryOf(IFxDescriptor* descriptor) {
    const std::string id = toUtf8(descriptor->GetId());
    for (const Json::Value& configuration : m_added) {
        // A configuration that doesn't name the id gives an empty category, under which
        // readConfiguration files nothing, so the search goes on. Among added ones the earliest
        // wins.
        if (FxCategory* found = FindCategory(categoryIn(member(configuration, id)))) return found;
    }
    return FindCategory(categoryIn(member(m_loaded, id)));
}

bool FxDescriptorManager::LoadConfiguration(const std::string& text) {
    // Emptied here because a text that fails to parse leaves it untouched.
    m_loaded = Json::Value();
    return readConfiguration(text, m_loaded);
}

void FxDescriptorManager::AddConfiguration(const std::string& text) {
    // A text that fails leaves a null value in the list, so whoever walks it must expect entries
    // that are no objects.
    readConfiguration(text, m_added.emplace_back());
}

bool FxDescriptorManager::readConfiguration(const std::string& text, Json::Value& configuration) {
    auto parsed = parseJson(text);
    if (!parsed) {
        printOut("Failed to parse configuration\n%s", parsed.error().c_str());
        return false;
    }
    configuration = std::move(*parsed);
    // Valid JSON of another kind, such as a list, is stored but places nothing.
    if (!configuration.isObject()) return true;
    for (const std::string& name : configuration.getMemberNames()) {
        // "Overdrive!LEAD" looks up "Overdrive"; without a '!' substr takes the whole name.
        IFxDescriptor* descriptor = FindDescriptor(name.substr(0, name.find('!')));
        const std::string category = categoryIn(configuration[name]);
        if (!descriptor || category.empty()) continue;
        // Made even for an effect that isn't offered, so that GetCategoryOf finds the category
        // though its list lacks the effect.
        FxCategory& place = m_categories.try_emplace(category, fromUtf8(category)).first->second;
        if (isOffered(configuration[name])) place.AddDescriptor(descriptor);
    }
    return true;
}
