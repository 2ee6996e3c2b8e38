#include "app/desktop/FileLogger.h"

#include <gtest/gtest.h>

#include <regex>
#include <sstream>
#include <thread>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

TEST(FileLogger, keepsWholeLinesFromAllThreadsOfThisRunOnly) {
    ASSERT_TRUE(writeWhole(docPath() / "application.log", "from the run before\n"));
    const auto speak = [](const char* name) {
        for (int n = 0; n < 200; ++n) FileLogger::sharedInstance().log("%s says %d %%", name, n);
    };
    std::thread first(speak, "one"), second(speak, "two");
    first.join();
    second.join();

    std::istringstream log(*readWhole(docPath() / "application.log", 1 << 20));
    const std::regex form(R"(\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\] (one|two) says \d+ %)");
    int lines = 0;
    for (std::string line; std::getline(log, line); ++lines) {
        EXPECT_TRUE(std::regex_match(line, form)) << line;
    }
    EXPECT_EQ(lines, 400);
}
