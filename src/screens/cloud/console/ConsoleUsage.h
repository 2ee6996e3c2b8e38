#pragma once

#include <optional>

#include "app/services/OutsideServices.h"

/// Reports what the player does in the web console.
class ConsoleUsage {
public:
    explicit ConsoleUsage(AnalyticsService& usage) : m_usage(usage) {}

    void event(const std::string& name, const Json::Value& parameters = {});
    /// What the page says has happened. `parameters` is an object, or null.
    void trace(const std::string& message, const Json::Value& parameters);
    void setShown(bool shown);

private:
    void endCategoryVisit();

    AnalyticsService& m_usage;
    std::optional<std::string> m_viewingCategory;
};
