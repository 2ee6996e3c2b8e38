#pragma once

#include <cstdio>
#include <stdexcept>
#include <string>

/// What a Python script prints. It must not hold a single quote.
inline std::string python(const std::string& script) {
    std::FILE* const pipe = popen(("/usr/bin/python3 -c '" + script + "'").c_str(), "r");
    std::string printed;
    for (int c; pipe && (c = std::fgetc(pipe)) != EOF;) printed += static_cast<char>(c);
    if (!pipe || pclose(pipe) != 0) throw std::runtime_error("Python refused " + script);
    return printed;
}
