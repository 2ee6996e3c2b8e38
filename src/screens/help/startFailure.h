#pragma once

#include <string>

/// Says why the program can't start: in the log, on the terminal, and in a small window, which it
/// waits for. Returns the program's status.
int tellStartFailure(const std::string& reason);
