#include "core/events/EventManager.h"

#include "core/debugOutput.h"
#include "core/files/files.h"
#include "core/files/folders.h"

namespace {

constexpr std::uintmax_t kTableLimit = 1 << 20;

Json::Value readTable() {
    const auto text = readWhole(resourcePath() / "EventDescriptors.json", kTableLimit);
    const auto table = text ? parseJson(*text) : Failure{text.error()};
    if (table && table->isObject()) return *table;
    debugOutput(__FILE__, __LINE__, "no event descriptors: %s",
                table ? "not an object" : table.error().c_str());
    return {};
}

/// 1, 1.0 and true are the same number.
bool isSame(const Json::Value& a, const Json::Value& b) {
    const auto isNumber = [](const Json::Value& v) { return v.isNumeric() || v.isBool(); };
    return isNumber(a) && isNumber(b) ? a.asDouble() == b.asDouble() : a == b;
}

/// Only a key that both have can make a difference.
bool contradict(const Json::Value& filter, const Json::Value& param) {
    if (!filter.isObject() || !param.isObject()) return false;
    for (const std::string& key : filter.getMemberNames()) {
        if (param.isMember(key) && !isSame(filter[key], param[key])) return true;
    }
    return false;
}

}  // namespace

EventManager& EventManager::sharedInstance() {
    static auto* const manager = new EventManager;  // outlives everything that may still fire
    return *manager;
}

void EventManager::addEventHandler(Handler handler, Getter getter, const std::string& event) {
    m_eventMappings[event] =
        std::make_shared<EventMapping>(EventMapping{std::move(handler), std::move(getter), {}});
}

void EventManager::removeEventHandler(const std::string& event) { m_eventMappings.erase(event); }

std::shared_ptr<EventManager::EventMapping> EventManager::mappingOf(
    const std::string& event) const {
    const auto found = m_eventMappings.find(event);
    return found == m_eventMappings.end() ? nullptr : found->second;
}

void EventManager::fireEventDescriptor(const std::string& descriptor, const Json::Value& param) {
    const EventDescriptorDetail detail = detailOfEventDescriptor(descriptor);
    const auto mapping = mappingOf(detail.eventName());
    if (mapping && mapping->handler) mapping->handler(detail.param(), param);
}

Json::Value EventManager::valueForEvent(const std::string& event, const Json::Value& filter) const {
    const auto mapping = mappingOf(event);
    return mapping && mapping->getter ? mapping->getter(filter) : Json::Value();
}

Json::Value EventManager::valueForEventDescriptor(const std::string& descriptor) const {
    const EventDescriptorDetail detail = detailOfEventDescriptor(descriptor);
    return valueForEvent(detail.eventName(), detail.param());
}

Registration EventManager::registerCallbackHandler(StateCallback callback,
                                                   const std::string& descriptor) {
    const auto mapping = mappingOf(detailOfEventDescriptor(descriptor).eventName());
    if (!mapping) return {};
    return mapping->registeredDescriptors[descriptor].add(std::move(callback));
}

void EventManager::notifyStateChanged(const std::string& event, const Json::Value& filter,
                                      Json::Value state) {
    const auto mapping = mappingOf(event);
    if (!mapping) return;
    for (const auto& [descriptor, followers] : mapping->registeredDescriptors) {
        if (contradict(filter, detailOfEventDescriptor(descriptor).param())) continue;
        if (state.isNull()) state = valueForEventDescriptor(descriptor);
        followers.call(state);
    }
}

EventDescriptorDetail EventManager::detailOfEventDescriptor(const std::string& descriptor) const {
    return {descriptor, member(descriptorDetails(), descriptor)};
}

const Json::Value& EventManager::descriptorDetails() const {
    if (m_descriptorDetails.isNull()) m_descriptorDetails = readTable();
    return m_descriptorDetails;
}
