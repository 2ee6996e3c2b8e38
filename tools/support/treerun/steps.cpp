/*
 * Turns the rest of the command line into a list of timed actions. For each argument, the text
 * before the colon gives the time and the word picks a parser from the caller's map, which checks
 * the value at once and returns a closure to run later. A bad value thus ends the program before
 * any step has run.
 */
#include "treerun/steps.h"

#include <charconv>
#include <cmath>

#include "core/text/numbers.h"

namespace {

constexpr double kLatestSeconds = 6000.0;  // what is played until then fits into a WAV file

Step readStep(Arguments& arguments, const StepWords& words, double earliest) {
    const std::string text = arguments.next("a last step, such as 10:quit,");
    const std::size_t colon = text.find(':');
    if (colon == text.npos) arguments.fail("not SECONDS:WORD or SECONDS:WORD=VALUE: " + text);
    // Without "=", equals is npos and the length below stays huge, so substr stops at the end of
    // the text: "10:quit" gives "quit".
    const std::size_t equals = text.find('=', colon);
    const std::string word = text.substr(colon + 1, equals - colon - 1);
    if (!words.contains(word)) arguments.fail("unknown word: " + text);
    const StepValue time(arguments, text, text.substr(0, colon));
    const double seconds = time.number(0.0, kLatestSeconds);
    // Equal times pass, so several steps can share one moment and keep their order.
    if (seconds < earliest) arguments.fail("earlier than the step before: " + text);
    std::optional<std::string> value;
    if (equals != text.npos) value = text.substr(equals + 1);
    return {seconds, word, words.at(word)({arguments, text, value})};
}

}  // namespace

void StepValue::fail(const std::string& reason) const { m_arguments.fail(reason + ": " + m_step); }

void StepValue::none() const {
    if (m_text) fail("takes no value");
}

std::string StepValue::text() const {
    if (!m_text) fail("needs a value");
    return *m_text;
}

double StepValue::number(double lowest, double highest) const {
    const std::string all = text();
    // from_chars takes a minus sign but no plus, so a leading one is skipped.
    const char* const begin = all.data() + all.starts_with('+');
    double value = 0.0;
    const auto [end, error] = std::from_chars(begin, all.data() + all.size(), value);
    // The string's closing null makes *end zero only if all was read, so "12x" fails. from_chars
    // also accepts "inf" and "nan", and a NaN would slip through both comparisons below.
    if (error != std::errc{} || *end || !std::isfinite(value)) fail("not a number");
    if (value < lowest || value > highest) {
        fail("not from " + formatNumber(lowest, 2) + " to " + formatNumber(highest, 2));
    }
    return value;
}

int StepValue::wholeNumber(int lowest, int highest) const {
    const double value = number(lowest, highest);
    if (value != std::floor(value)) fail("not a whole number");
    return static_cast<int>(value);
}

std::pair<StepValue, StepValue> StepValue::pair() const {
    const std::string all = text();
    // Only the first comma splits: "1,2,3" gives "1" and "2,3", which can be split again.
    const std::size_t comma = all.find(',');
    if (comma == all.npos) fail("needs two values with a comma between");
    return {{m_arguments, m_step, all.substr(0, comma)},
            {m_arguments, m_step, all.substr(comma + 1)}};
}

StepWord plainWord(StepAction action) {
    return [=](const StepValue& value) {
        value.none();
        return action;
    };
}

StepWord numberWord(double lowest, double highest, std::function<void(double)> action) {
    // The number is read here, while bind keeps it for the later call.
    return [=](const StepValue& value) { return std::bind(action, value.number(lowest, highest)); };
}

StepWord wholeNumberWord(int lowest, int highest, std::function<void(int)> action) {
    return [=](const StepValue& value) {
        return std::bind(action, value.wholeNumber(lowest, highest));
    };
}

StepWord textWord(std::function<void(const std::string&)> action) {
    return [=](const StepValue& value) { return std::bind(action, value.text()); };
}

std::vector<Step> readSteps(Arguments& arguments, const StepWords& words) {
    std::vector<Step> steps;
    do {
        steps.push_back(readStep(arguments, words, steps.empty() ? 0.0 : steps.back().seconds));
    } while (steps.back().word != "quit" && steps.back().word != "kill");
    arguments.end();
    return steps;
}
