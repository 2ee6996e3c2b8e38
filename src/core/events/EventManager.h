#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/events/EventDescriptorDetail.h"
#include "core/events/Observers.h"

/// The registry of named events: the switchboard between what can be pressed, turned or received
/// (buttons, pedals, MIDI) and what can be controlled. Whoever can be controlled registers events
/// by name; inputs fire descriptors, which the table "EventDescriptors" turns into an event and its
/// fixed parameters. Main thread.
///
/// Parameters are JSON objects, or null for none; a state is a number, a bool, or null for none.
class EventManager {
public:
    /// Gets the descriptor's parameters and those given when firing.
    using Handler = std::function<void(const Json::Value& fixed, const Json::Value& fired)>;
    /// Tells the state of the event; the filter says of which effect, where there are several.
    using Getter = std::function<Json::Value(const Json::Value& filter)>;
    using StateCallback = std::function<void(const Json::Value& state)>;

    static EventManager& sharedInstance();

    /// Either may be empty. Replaces an earlier event of that name and forgets who followed it.
    void addEventHandler(Handler handler, Getter getter, const std::string& event);
    void removeEventHandler(const std::string& event);

    /// Nothing happens unless the event is registered.
    void fireEventDescriptor(const std::string& descriptor, const Json::Value& param = {});

    Json::Value valueForEvent(const std::string& event, const Json::Value& filter = {}) const;
    Json::Value valueForEventDescriptor(const std::string& descriptor) const;

    /// Follows the state of the event behind a descriptor for as long as the result is kept. The
    /// event must be registered already: otherwise the callback is never called.
    [[nodiscard]] Registration registerCallbackHandler(StateCallback callback,
                                                       const std::string& descriptor);
    /// Tells all who follow the event, but for descriptors whose parameters contradict the filter.
    /// Without a state, the event is asked for it.
    void notifyStateChanged(const std::string& event, const Json::Value& filter = {},
                            Json::Value state = {});

    EventDescriptorDetail detailOfEventDescriptor(const std::string& descriptor) const;
    /// The whole table: descriptor name to its entry.
    const Json::Value& descriptorDetails() const;

private:
    struct EventMapping {
        Handler handler;
        Getter getter;
        std::map<std::string, Observers<Json::Value>> registeredDescriptors;
    };
    /// Kept by whoever is in the middle of it: a handler may replace its own event.
    std::shared_ptr<EventMapping> mappingOf(const std::string& event) const;

    std::map<std::string, std::shared_ptr<EventMapping>> m_eventMappings;
    mutable Json::Value m_descriptorDetails;  // null until it could be read
};
