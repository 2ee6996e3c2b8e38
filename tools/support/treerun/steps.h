#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "measure/arguments.h"

/// What stands behind the "=" of a step. Asking for what it isn't ends the program as any wrong
/// command line does.
class StepValue {
public:
    StepValue(const Arguments& arguments, std::string step, std::optional<std::string> text)
        : m_arguments(arguments), m_step(std::move(step)), m_text(std::move(text)) {}

    void none() const;
    std::string text() const;
    double number(double lowest, double highest) const;
    int wholeNumber(int lowest, int highest) const;
    /// What stands before the first comma, and what after it.
    std::pair<StepValue, StepValue> pair() const;

private:
    [[noreturn]] void fail(const std::string& reason) const;

    const Arguments& m_arguments;
    std::string m_step;
    std::optional<std::string> m_text;
};

using StepAction = std::function<void()>;
/// Reads a value, before anything is played, and returns what to do when the time has come.
using StepWord = std::function<StepAction(const StepValue&)>;
using StepWords = std::map<std::string, StepWord>;

// The usual kinds of word.
StepWord plainWord(StepAction action);
StepWord numberWord(double lowest, double highest, std::function<void(double)> action);
StepWord wholeNumberWord(int lowest, int highest, std::function<void(int)> action);
StepWord textWord(std::function<void(const std::string&)> action);

struct Step {
    double seconds;
    std::string word;
    StepAction action;
};

/// Reads all that is left as SECONDS:WORD or SECONDS:WORD=VALUE, in rising order. The last step,
/// and no other, is "quit" or "kill".
std::vector<Step> readSteps(Arguments& arguments, const StepWords& words);
