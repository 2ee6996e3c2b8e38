#include "app/desktop/mail.h"

#include <gtest/gtest.h>

#include <QTest>

#include "core/files/files.h"
#include "support/StandInPrograms.h"

TEST(composeMail, handsOverEveryWordAsItIsAndTellsFailures) {
    const struct {
        const char *desktopSays, *program;
        bool opens;
    } kCases[] = {
        {"true", "exit 0", false},
        {"echo mail.desktop", "exit 4", false},
        {"echo mail.desktop", R"(printf '%s|' "$@" > arguments)", true},
    };
    const StandInPrograms programs;
    for (const auto& [desktopSays, program, opens] : kCases) {
        programs.add("xdg-mime", desktopSays);
        programs.add("xdg-email", program);
        QObject context;
        std::vector<bool> told;
        composeMail({"a@example.org", "$(reboot); \"Ü\"", "", "/a b.m4a"}, &context,
                    [&told](const Result<void>& done) { told.push_back(bool(done)); });
        ASSERT_TRUE(QTest::qWaitFor([&told] { return !told.empty(); }, 20000));
        EXPECT_EQ(told, std::vector{opens}) << desktopSays << program;
    }
    EXPECT_EQ(*readWhole(programs.folder / "arguments", 999),
              "--utf8|--subject|$(reboot); \"Ü\"|--attach|/a b.m4a|a@example.org|");
}
