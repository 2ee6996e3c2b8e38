#include "core/debugOutput.h"

#include <cstdio>
#include <string_view>

#include "core/NeutralLocale.h"

void StdOutputHandler::Output(const char* file, int line, const char* format, va_list arguments) {
    char message[2048] = {};
    {
        const NeutralLocale locale;
        std::vsnprintf(message, sizeof message, format, arguments);
    }
    const std::string_view path = file;
    std::printf("%s\t[%s:%d]\n", message, file + path.rfind('/') + 1, line);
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
