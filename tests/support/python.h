/*
 * Runs a script with the system's Python 3 and turns a nonzero exit into an exception.
 */
#pragma once

#include <stdexcept>

#include "support/shell.h"

/// What a Python script prints.
inline std::string python(const std::string& script) {
    auto [status, printed] = runShell("/usr/bin/python3 -c " + quoted(script));
    if (status != 0) throw std::runtime_error("Python refused " + script);
    return printed;
}
