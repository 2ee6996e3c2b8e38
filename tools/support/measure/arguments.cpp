/*
 * Walks through the command line with a span that shrinks from the front. Each text is taken by
 * next(), which drops it from the span, so the order of calls must follow the order of the
 * arguments. What is missing or malformed goes to fail(), which leaves the program, so callers get
 * checked values and handle no errors.
 */
#include "measure/arguments.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

Arguments::Arguments(int count, char** texts, std::string usage)
    : m_rest(texts + 1, static_cast<std::size_t>(count - 1)),
      m_program(std::filesystem::path(texts[0]).filename()),
      m_usage(std::move(usage)) {
    // Counts only as the first argument; further on it is an option like others.
    if (!more() || std::string_view(m_rest[0]) != "--help") return;
    std::printf("usage: %s\n", m_usage.c_str());
    std::exit(0);
}

std::optional<std::string> Arguments::nextOption() {
    if (m_rest.empty() || !std::string_view(m_rest[0]).starts_with("--")) return {};
    return next("an option");
}

std::string Arguments::next(const std::string& what) {
    if (m_rest.empty()) fail(what + " is missing; usage: " + m_usage);
    const std::string text = m_rest[0];
    m_rest = m_rest.subspan(1);
    return text;
}

void Arguments::end() const {
    if (more()) fail(std::string("too much: ") + m_rest[0] + "; usage: " + m_usage);
}

int Arguments::wholeNumber(int lowest, int highest) {
    const std::string text = next("a number");
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops at the first character it can't use, so `end` must have reached the closing
    // null: "12x" stops at x and fails, and an empty text fails through `error`.
    if (error != std::errc{} || *end || value < lowest || value > highest) {
        fail("not a whole number from " + std::to_string(lowest) + " to " +
             std::to_string(highest) + ": " + text);
    }
    return value;
}

float Arguments::number() { return number(next("a number")); }

float Arguments::number(const std::string& text) const {
    float value = 0.0f;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || *end) fail("not a number: " + text);
    return value;
}

void Arguments::fail(const std::string& reason) const {
    std::fprintf(stderr, "%s: %s\n", m_program.c_str(), reason.c_str());
    std::exit(2);
}
