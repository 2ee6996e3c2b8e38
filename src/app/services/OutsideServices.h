#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/formats/json.h"

// What the program asks of services on the net. Each can be replaced alone.

/// How the program is used.
class UsageReports {
public:
    virtual ~UsageReports() = default;
    /// Once, at the start.
    virtual void initializeServices() = 0;
    /// The program came to the front. No service asks for that.
    void trackAppLaunch() {}

    virtual void logPageview(const std::string& name, const std::string& screenClass) = 0;
    /// `parameters` is an object, or null.
    virtual void logEvent(const std::string& name, const Json::Value& parameters,
                          const std::string& category) = 0;
    void logEvent(const std::string& name) { logEvent(name, {}, "Default"); }

    /// Sends nothing yet. The start is kept over a restart, and replaces an earlier one.
    virtual void startTimedEvent(const std::string& name) = 0;
    /// Logs the event with its "time_event_duration" in seconds, if it was started.
    virtual void endTimedEvent(const std::string& name, const Json::Value& parameters,
                               const std::string& category) = 0;
};

/// Why the program died.
class CrashReports {
public:
    virtual ~CrashReports() = default;
    virtual void start() = 0;
};

struct PushMessage {
    std::string title;
    std::string content;
    Json::Value additionalData;  // may hold "url" and "index"
};

/// Messages from the makers to all players.
class PushService {
public:
    virtual ~PushService() = default;
    virtual void registerForNotifications() = 0;
    /// `opened` gets each message that the player opens, on the main thread.
    virtual void start(std::function<void(const PushMessage&)> opened) = 0;
};

/// The number on the program's icon.
class IconBadge {
public:
    virtual ~IconBadge() = default;
    virtual void setNumber(int number) = 0;
};

/// Asks the player what the program is worth.
class StoreReview {
public:
    virtual ~StoreReview() = default;
    virtual void ask() = 0;
};

/// Counts starts and activations for the social network.
class SocialNetwork {
public:
    virtual ~SocialNetwork() = default;
    virtual void launch() = 0;
    virtual void activate() = 0;
};

/// Knows tempo and key of songs, and wants its keys at every activation.
class MusicMetadata {
public:
    virtual ~MusicMetadata() = default;
    virtual void setKeys() = 0;
};

struct OutsideServices {
    std::unique_ptr<UsageReports> usage;
    std::unique_ptr<CrashReports> crashes;
    std::unique_ptr<PushService> push;
    std::unique_ptr<IconBadge> badge;
    std::unique_ptr<StoreReview> review;
    std::unique_ptr<SocialNetwork> social;
    std::unique_ptr<MusicMetadata> music;
};
