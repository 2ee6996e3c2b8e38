#include "core/standardOutput.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>

#include "support/TempHome.h"

namespace {

/// In a process of its own, whose output is a pipe. The status says which step went wrong.
void printIntoAPipe() {
    int ends[2];
    if (pipe(ends) != 0 || dup2(ends[1], STDOUT_FILENO) < 0) std::_Exit(1);
    alarm(20);
    std::filesystem::remove_all(tempHome.path);
    const BackgroundOutput output;
    printOut("ADD %s\n", "Fuzz");
    char line[10] = {};
    if (read(ends[0], line, 9) != 9 || std::string(line) != "ADD Fuzz\n") std::_Exit(2);
    for (int i = 0; i < 5000; ++i) printOut("%1000d\n", i);  // nobody reads
    close(ends[0]);
    printOut("nobody listens\n");
    usleep(50000);
    std::_Exit(0);
}

}  // namespace

TEST(StandardOutput, neverStopsOrEndsTheProgram) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(printIntoAPipe(), testing::ExitedWithCode(0), "");
}
