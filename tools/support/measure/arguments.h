#pragma once

#include <optional>
#include <span>
#include <string>

/// Reads a command line from left to right. What is wrong ends the program with one clear line and
/// status 2; "--help" prints the usage, and ends it too.
class Arguments {
public:
    Arguments(int count, char** texts, std::string usage);

    /// The next text if it starts with "--".
    std::optional<std::string> nextOption();
    /// The next text; `what` says what is missing if there is none.
    std::string next(const std::string& what);
    bool more() const noexcept { return !m_rest.empty(); }
    /// Fails unless all has been read.
    void end() const;

    int wholeNumber(int lowest, int highest);
    float number();
    float number(const std::string& text) const;

    [[noreturn]] void fail(const std::string& reason) const;

private:
    std::span<char*> m_rest;
    std::string m_program;
    std::string m_usage;
};
