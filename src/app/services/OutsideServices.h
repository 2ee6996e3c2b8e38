#pragma once

#include <string>

#include "core/formats/json.h"

// What the program asks of services on the net: how it is used, why it died, messages from the
// makers and the like. None is joined so far, and nothing leaves the machine.

/// Writes a line of JSON into "services.jsonl" in statePath(). A service is off unless the secret
/// settings name an id for it: "Usage.Id", "CrashReports.Id", "Push.Id", "Badge.Id",
/// "StoreReview.Id", "Social.Id" or "MusicMetadata.Id".
void askService(const std::string& service, const std::string& what,
                const Json::Value& details = {}, const char* receiver = nullptr);

/// Reports how the program is used, to three receivers: "analytics" takes screens and events with
/// all their parameters, "tracker" hits with one label and value at most, and "crashes" keeps
/// events beside the reports of crashes. While it is off, it does nothing at all.
class AnalyticsService {
public:
    /// Once, at the start.
    void initializeServices();
    /// The program came to the front. No service asks for that.
    void trackAppLaunch() {}

    void logPageview(const std::string& name, const std::string& screenClass);
    /// `parameters` is an object, or null.
    void logEvent(const std::string& name, const Json::Value& parameters,
                  const std::string& category);
    void logEvent(const std::string& name) { logEvent(name, {}, "Default"); }

    /// Sends nothing yet. The start is kept over a restart, and replaces an earlier one.
    void startTimedEvent(const std::string& name);
    /// Logs the event with its "time_event_duration" in seconds, if it was started.
    void endTimedEvent(const std::string& name, const Json::Value& parameters,
                       const std::string& category);
};
