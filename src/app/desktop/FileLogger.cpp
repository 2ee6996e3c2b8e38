#include "app/desktop/FileLogger.h"

#include <fcntl.h>
#include <unistd.h>

#include <ctime>

#include "core/files/folders.h"

FileLogger& FileLogger::sharedInstance() {
    static auto* const logger = new FileLogger;  // others may have something to say until the end
    return *logger;
}

FileLogger::FileLogger()
    : m_file(open((docPath() / "application.log").c_str(),
                  O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0600)) {}

void FileLogger::log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    write(debugText(format, arguments));
    va_end(arguments);
}

void FileLogger::Output(const char* file, int line, const char* format, va_list arguments) {
    write(debugText(format, arguments) + sourcePlace(file, line));
}

/// In one call, so that lines from several threads stay whole. They survive the end of the program,
/// however it comes; waiting for the disk would hold up a change of presets.
void FileLogger::write(const std::string& message) {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    char stamp[32];
    std::strftime(stamp, sizeof stamp, "[%Y-%m-%d %H:%M:%S] ", localtime_r(&now, &local));
    const std::string line = stamp + message + "\n";
    [[maybe_unused]] const auto written = ::write(m_file, line.data(), line.size());
}
