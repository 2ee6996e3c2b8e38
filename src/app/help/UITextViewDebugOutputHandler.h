#pragma once

#include <functional>
#include <string>

#include "core/debugOutput.h"

/// Hands every debug message, as a line with its place in the sources, to a text view. Without a
/// view, the lines are dropped. Main thread.
class UITextViewDebugOutputHandler : public IDebugOutputHandler {
public:
    void Output(const char* file, int line, const char* format, va_list arguments) override {
        if (appendToView)
            appendToView(debugText(format, arguments) + sourcePlace(file, line) + "\n");
    }

    std::function<void(const std::string& line)> appendToView;
};
