#include <gtest/gtest.h>

#include <sstream>

#include "app/services/PushMessages.h"
#include "app/services/ratingPrompt.h"
#include "app/services/recordedServices.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files.h"
#include "core/folders.h"
#include "support/TempHome.h"

namespace {

/// What was recorded so far.
std::vector<std::string> recorded() {
    const auto text = readWhole(statePath() / "services.jsonl", 1 << 20);
    std::istringstream lines(text ? *text : "");
    std::vector<std::string> all;
    for (std::string line; std::getline(lines, line);) {
        all.push_back(stringIn(member(*parseJson(line), "what")));
    }
    return all;
}

}  // namespace

TEST(isTimeToRate, onceAVersionFromTheEleventhStartAndTheFourthDayOn) {
    constexpr int64_t kHour = 3600;
    struct Case {
        const char* version;
        int64_t hoursBetweenStarts;
        int askedAt;  // start, counted from 1; 0 for never
    };
    constexpr Case kCases[] = {{"1.0", 24, 11}, {"1.1", 6, 13}, {"1.2", 1, 0}};
    for (const auto& [version, hours, askedAt] : kCases) {
        SCOPED_TRACE(version);
        for (int start = 1; start <= 30; ++start) {
            const int64_t now = 4000000000 + start * hours * kHour;
            EXPECT_EQ(isTimeToRate(version, now), start == askedAt) << start;
        }
    }
}

TEST(PushMessages, leadToWebPagesOnly) {
    const OutsideServices services = recordedServices();
    PushMessages push(*services.usage);
    push.show({"Unheard", "", {}});
    EXPECT_TRUE(recorded().empty());  // off until it is configured
    secretSettings().set("Usage.Id", "some id");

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
    EXPECT_EQ(recorded(), std::vector<std::string>({"Push_display"}));
    message.additionalData["url"] = "https://example.org";
    push.answer(message, false);
    EXPECT_EQ(recorded(), std::vector<std::string>({"Push_display", "Push_skipUrl"}));
}
