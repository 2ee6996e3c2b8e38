#pragma once

#include <cstdarg>
#include <set>
#include <string>

/// A sink for log messages.
class IDebugOutputHandler {
public:
    virtual ~IDebugOutputHandler() = default;
    /// `format` and its arguments are those of printf; "%ls" takes wide text.
    virtual void Output(const char* file, int line, const char* format, va_list arguments) = 0;
};

// For handlers: the message in UTF-8, whatever the locale, cut after 2,047 bytes; and where it
// comes from, as "<tab>[file:line]".
std::string debugText(const char* format, va_list arguments);
std::string sourcePlace(const char* file, int line);

/// Prints "message<tab>[file:line]" to the standard output.
class StdOutputHandler : public IDebugOutputHandler {
public:
    void Output(const char* file, int line, const char* format, va_list arguments) override;
};

/// The interface of the router of debug messages.
class IDebugOutputManager {
public:
    virtual ~IDebugOutputManager() = default;
    virtual void AddHandler(IDebugOutputHandler* handler) = 0;
    virtual void Output(const char* file, int line, const char* format, va_list arguments) = 0;
};

/// Passes every message to every handler. Handlers are added before other threads have anything to
/// say.
class DebugOutputManager : public IDebugOutputManager {
public:
    void AddHandler(IDebugOutputHandler* handler) override { m_handlers.insert(handler); }
    void Output(const char* file, int line, const char* format, va_list arguments) override;

    static DebugOutputManager& global();

private:
    StdOutputHandler m_standard;
    std::set<IDebugOutputHandler*> m_handlers{&m_standard};
};

/// Used as debugOutput(__FILE__, __LINE__, "try load preset file : %s", path).
[[gnu::format(printf, 3, 4)]] void debugOutput(const char* file, int line, const char* format, ...);
