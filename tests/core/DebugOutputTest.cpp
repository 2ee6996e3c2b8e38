/*
 * Checks the text that debug output prints, and that a manager passes each message once to each
 * handler added.
 */
#include "core/debugOutput.h"

#include <gtest/gtest.h>

#include <clocale>

TEST(DebugOutput, printsTheMessageAndWhereItCameFrom) {
    // In this locale the C library can't convert "ö" or "ß" for %ls, so the output must not depend
    // on it.
    std::setlocale(LC_ALL, "C");
    const auto printed = [](const char* file, const char* format, auto... arguments) {
        testing::internal::CaptureStdout();
        debugOutput(file, 16, format, arguments...);
        return testing::internal::GetCapturedStdout();
    };
    EXPECT_EQ(printed("Host/Path%s/Loader", "try %s %ls", "this", L"Größe"),
              "try this Größe\t[Loader:16]\n");
    // The file name holds format signs and must be printed as plain text, never used as a format.
    EXPECT_EQ(printed("%n%s", "100%%"), "100%\t[%n%s:16]\n");
    // The message is cut to 2047 characters, 2040 skipped and 7 shown, but its origin still
    // follows.
    EXPECT_EQ(printed("F", "%s", std::string(5000, 'x').c_str()).substr(2040), "xxxxxxx\t[F:16]\n");
    std::setlocale(LC_ALL, "");
}

TEST(DebugOutput, givesEveryHandlerTheMessageOnce) {
    struct Counter : IDebugOutputHandler {
        void Output(const char*, int, const char* format, va_list arguments) override {
            char text[64];
            std::vsnprintf(text, sizeof text, format, arguments);
            heard += text;
        }
        std::string heard;
    };
    static Counter first, second;  // there is no way to take them back
    DebugOutputManager manager;
    const auto output = [&manager](const char* format, ...) {
        va_list arguments;
        va_start(arguments, format);
        manager.Output("file", 1, format, arguments);
        va_end(arguments);
    };
    manager.AddHandler(&first);
    manager.AddHandler(&first);
    manager.AddHandler(&second);
    // Reading a va_list uses it up, so the second handler gets 7 and 8 only if it has its own
    // copy.
    output("%d,%d;", 7, 8);
    EXPECT_EQ(first.heard, "7,8;");
    EXPECT_EQ(second.heard, "7,8;");
}
