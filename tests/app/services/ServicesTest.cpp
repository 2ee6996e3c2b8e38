/*
 * Checks when a rating is asked for, which push messages lead to a web page, and what usage events
 * leave in the log. Services write to a log that the fixture reads with lines() and events(); it
 * grows through a test, so counts include earlier calls. Nothing is logged before switchOn().
 */
#include <gtest/gtest.h>

#include "app/services/PushMessages.h"
#include "app/services/ratingPrompt.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "support/UsageLog.h"

namespace {

using PushMessagesTest = UsageLogTest;

}  // namespace

TEST(isTimeToRate, onceAVersionFromTheEleventhStartAndTheFourthDayOn) {
    constexpr int64_t kHour = 3600;
    struct Case {
        const char* version;
        int64_t hoursBetweenStarts;
        int askedAt;  // start, counted from 1; 0 for never
    };
    // At 24 hours apart the eleventh start decides. At 6 hours the eleventh comes after only 60,
    // so it waits for the thirteenth, 12 * 6 = 72 hours after the first. At 1 hour, 30 starts span
    // just 29.
    constexpr Case kCases[] = {{"1.0", 24, 11}, {"1.1", 6, 13}, {"1.2", 1, 0}};
    for (const auto& [version, hours, askedAt] : kCases) {
        SCOPED_TRACE(version);
        for (int start = 1; start <= 30; ++start) {
            const int64_t now = 4000000000 + start * hours * kHour;
            // The call itself counts the start, so it is made exactly once in each round.
            EXPECT_EQ(isTimeToRate(version, now), start == askedAt) << start;
        }
    }
}

TEST_F(PushMessagesTest, leadToWebPagesOnly) {
    AnalyticsService usage;
    PushMessages push(usage);
    push.show({"Unheard", "", {}});
    EXPECT_TRUE(lines().empty());  // off until it is configured
    switchOn();

    // A link needs the scheme http or https, in upper or lower case, and a host; the one with
    // three slashes has none.
    constexpr std::pair<const char*, bool> kUrls[] = {{"https://example.org/news", true},
                                                      {"HTTP://example.org", true},
                                                      {"", false},
                                                      {"file:///etc/passwd", false},
                                                      {"javascript:alert(1)", false},
                                                      {"https:///etc/passwd", false},
                                                      {"-https://example.org", false}};
    for (const auto& [url, isLink] : kUrls) {
        PushMessage message{"News", "Read", {}};
        message.additionalData["url"] = url;
        EXPECT_EQ(PushMessages::linkOf(message).isValid(), isLink) << url;
    }
    PushMessage message{"News", "Read", {}};
    message.additionalData["index"] = "7";
    push.show(message);
    push.answer(message, false);
    EXPECT_EQ(AppPreference::intValueOf("main.news.lastIndex", 0), 7);
    EXPECT_EQ(events(), std::vector<std::string>({"Push_display"}));
    // Declining was not logged while the message had no link; with one, the same answer is.
    message.additionalData["url"] = "https://example.org";
    push.answer(message, false);
    EXPECT_EQ(events(), std::vector<std::string>({"Push_display", "Push_skipUrl"}));
}

TEST_F(UsageLogTest, anEventIsOneHitOfTheTrackerAndOneMoreForEachParameter) {
    switchOn();
    AnalyticsService usage;
    usage.logEvent("Plain");
    ASSERT_EQ(lines("tracker").size(), 1u);
    EXPECT_EQ(lines("tracker")[0]["details"]["category"], "Default");

    const Json::Value three = jsonObject({{"a", 1}, {"b", "two"}, {"c", true}});
    usage.logEvent("Rich", three, "Kind");
    const auto hits = lines("tracker");
    // One hit from Plain, then one for Rich and three for its parameters. Index 3 is therefore b,
    // after Plain, Rich and a.
    ASSERT_EQ(hits.size(), 1u + 4u);
    EXPECT_EQ(hits[3]["details"], jsonObject({{"category", ""}, {"label", "b"}, {"value", "two"}}));
    EXPECT_EQ(lines("analytics").back()["details"], three);
    EXPECT_EQ(lines("crashes").back()["details"], three);
}

TEST_F(UsageLogTest, aTimedEventEndsOnceAlsoAfterARestart) {
    const std::string key = "AnalyticsService.time.event.key";
    AppPreference::removeValueOf(key);
    AnalyticsService().startTimedEvent("Unheard");
    EXPECT_TRUE(AppPreference::file().value(key).isNull());

    switchOn();
    AnalyticsService().startTimedEvent("Timed");
    EXPECT_TRUE(lines().empty());
    const double start = AppPreference::file().value(key)["Timed"].asDouble();
    // Moves the start 100 seconds back instead of waiting, and adds an entry that is no number,
    // which must end without an event.
    AppPreference::file().set(key, jsonObject({{"Timed", start - 100.0}, {"Odd", "yesterday"}}));

    // A new object, so the start time can come only from the stored preference.
    AnalyticsService restarted;
    for (const char* name : {"Timed", "Timed", "Odd", "Unheard"}) {
        restarted.endTimedEvent(name, jsonObject({{"a", 1}}), "Kind");
    }
    ASSERT_EQ(events(), std::vector<std::string>{"Timed"});
    const Json::Value details = lines("analytics")[0]["details"];
    EXPECT_EQ(details["a"], 1);
    // Allows for 100 to 110 seconds, as the test itself takes time, with a hundredth to spare for
    // rounding.
    EXPECT_NEAR(details["time_event_duration"].asDouble(), 105.0, 5.01);
}
