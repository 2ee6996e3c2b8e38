#include "core/debugOutput.h"

#include <cstdio>
#include <string_view>

#include "core/standardOutput.h"
#include "core/text/NeutralLocale.h"

std::string debugText(const char* format, va_list arguments) {
    const NeutralLocale locale;
    char message[2048] = {};
    std::vsnprintf(message, sizeof message, format, arguments);
    return message;
}

std::string sourcePlace(const char* file, int line) {
    const std::string_view path = file;
    return "\t[" + std::string(path.substr(path.rfind('/') + 1)) + ":" + std::to_string(line) + "]";
}

void StdOutputHandler::Output(const char* file, int line, const char* format, va_list arguments) {
    printOut("%s%s\n", debugText(format, arguments).c_str(), sourcePlace(file, line).c_str());
}

void DebugOutputManager::Output(const char* file, int line, const char* format, va_list arguments) {
    for (IDebugOutputHandler* handler : m_handlers) {
        va_list copy;
        va_copy(copy, arguments);
        handler->Output(file, line, format, copy);
        va_end(copy);
    }
}

DebugOutputManager& DebugOutputManager::global() {
    static DebugOutputManager manager;
    return manager;
}

void debugOutput(const char* file, int line, const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    DebugOutputManager::global().Output(file, line, format, arguments);
    va_end(arguments);
}
