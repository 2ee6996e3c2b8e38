#pragma once

#include "app/services/OutsideServices.h"

// The three services that hear how the program is used.

/// Takes screens and events with all their parameters.
class AppAnalytics {
public:
    virtual ~AppAnalytics() = default;
    virtual void configure() = 0;
    virtual void setScreen(const std::string& name, const std::string& screenClass) = 0;
    virtual void logEvent(const std::string& name, const Json::Value& parameters) = 0;
};

/// Takes hits, each with one label and value at most.
class WebTracker {
public:
    virtual ~WebTracker() = default;
    virtual void start(const std::string& currencyCode) = 0;
    virtual void sendScreenView(const std::string& name) = 0;
    virtual void sendEvent(const std::string& category, const std::string& action,
                           const std::string& label, const Json::Value& value) = 0;
};

/// Keeps events beside the reports of crashes.
class CrashEvents {
public:
    virtual ~CrashEvents() = default;
    virtual void logCustomEvent(const std::string& name, const Json::Value& attributes) = 0;
};

/// Passes every report on to all three. While `isOn` says no, it does nothing at all.
class AnalyticsService final : public UsageReports {
public:
    struct Receivers {
        std::unique_ptr<AppAnalytics> app;
        std::unique_ptr<WebTracker> tracker;
        std::unique_ptr<CrashEvents> crashes;
    };
    AnalyticsService(Receivers receivers, std::function<bool()> isOn)
        : m_to(std::move(receivers)), m_isOn(std::move(isOn)) {}

    void initializeServices() override;
    void logPageview(const std::string& name, const std::string& screenClass) override;
    void logEvent(const std::string& name, const Json::Value& parameters,
                  const std::string& category) override;
    void startTimedEvent(const std::string& name) override;
    void endTimedEvent(const std::string& name, const Json::Value& parameters,
                       const std::string& category) override;

private:
    Receivers m_to;
    std::function<bool()> m_isOn;
};
