#pragma once

#include <json/json.h>

#include <string>

#include "core/events/Observers.h"

/// A publish-subscribe message. It reaches whoever listens to its name, where sender and listener
/// don't know each other.
struct Notification {
    std::string name;
    std::string sender;  // what it is about, such as a settings key; often empty
    Json::Value info;    // an object, or null
};

/// Calls back at every notification of that name, from any sender, for as long as the result is
/// kept. Main thread.
[[nodiscard]] Registration observeNotification(const std::string& name,
                                               std::function<void(const Notification&)> callback);
/// Returns when all who listen have been called. Main thread.
void postNotification(const Notification& news);
