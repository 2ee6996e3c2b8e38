/*
 * Turns what happens in the console into analytics events, and times two things: how long the
 * console is shown and how long a category is viewed. trace() logs the message itself first, then
 * adds events for the four messages it knows. m_viewingCategory holds the category whose timer is
 * running, and is empty while none is.
 */
#include "screens/cloud/console/ConsoleUsage.h"

#include "core/formats/json.h"

namespace {
const std::string kCategory = "Loftwave";
const std::string kVisitTime = "LoftwaveCategoryVisitTime_";
}  // namespace

void ConsoleUsage::event(const std::string& name, const Json::Value& parameters) {
    m_usage.logEvent(name, parameters, kCategory);
}

void ConsoleUsage::trace(const std::string& message, const Json::Value& parameters) {
    event("Loftwave_" + message, parameters);
    if (message == "gotoCategory") {
        const std::string category = stringIn(member(parameters, "category"));
        // An empty optional equals no string, so the first category passes; the same one again
        // keeps its timer running.
        if (category == m_viewingCategory) return;
        // Must come before m_viewingCategory changes, because the timer's name is built from it:
        // going from "Rock" to "Metal" ends the timer of "Rock", then starts that of "Metal".
        endCategoryVisit();
        m_viewingCategory = category;
        event("LoftwaveCategoryVisitParameterized", parameters);
        m_usage.startTimedEvent(kVisitTime + category);
    } else if (message == "gotoHomePage") {
        endCategoryVisit();
    } else if (message == "search_presets") {
        endCategoryVisit();
        m_usage.logEvent("LoftwaveSearch");
        event("LoftwaveSearchParameterized", parameters);
    } else if (message == "viewArtist") {
        m_usage.logEvent("LoftwaveArtistPageVisit");
        event("LoftwaveArtistPageVisitParameterized", parameters);
    }
}

void ConsoleUsage::endCategoryVisit() {
    if (m_viewingCategory) m_usage.endTimedEvent(kVisitTime + *m_viewingCategory, {}, kCategory);
    m_viewingCategory.reset();
}

void ConsoleUsage::setShown(bool shown) {
    if (!shown) return m_usage.endTimedEvent("OpenLoftwaveTime", {}, kCategory);
    m_usage.logPageview("Loftwave", "HarvoCloudWebViewController");
    event("OpenLoftwave");
    m_usage.startTimedEvent("OpenLoftwaveTime");
}
