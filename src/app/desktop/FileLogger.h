#pragma once

#include "core/debugOutput.h"

/// Keeps the messages of this run, each with its time, in "application.log" beside the player's
/// documents. Any thread but the audio thread.
class FileLogger : public IDebugOutputHandler {
public:
    /// Begins a new log when it is first called.
    static FileLogger& sharedInstance();

    [[gnu::format(printf, 2, 3)]] void log(const char* format, ...);
    void Output(const char* file, int line, const char* format, va_list arguments) override;

private:
    FileLogger();
    void write(const std::string& message);

    const int m_file;
};
