/*
 * Reads and writes JSON with JsonCpp and gives lenient access to values of any shape. Both
 * directions pass the whole tree through clearInfinite(): parseJson() refuses a text in which it
 * found something, formatJson() goes on with the zeros. The accessors check the type before they
 * convert, because JsonCpp throws on a wrong one.
 */
#include "core/formats/json.h"

#include <cmath>
#include <memory>

#include "core/text/numbers.h"

namespace {

/// JSON has no infinity: the library would write one that nobody can read again. Returns whether
/// there was any.
bool clearInfinite(Json::Value& value) {
    bool found = value.isDouble() && !std::isfinite(value.asDouble());
    if (found) value = 0.0;
    // Unlike ||, this calls the function for the remaining members even after one was found, so
    // none is left uncleared.
    for (Json::Value& inside : value) found |= clearInfinite(inside);
    return found;
}

}  // namespace

Result<Json::Value> parseJson(std::string_view text) {
    Json::CharReaderBuilder builder;
    // Otherwise "{} x" would pass, with the rest ignored.
    builder["failIfExtra"] = true;
    builder["collectComments"] = false;  // many in one line would take minutes
    const std::unique_ptr<Json::CharReader> reader(builder.newCharReader());
    Json::Value value;
    std::string errors;
    try {  // what is nested too deeply throws
        if (reader->parse(text.data(), text.data() + text.size(), &value, &errors)) {
            if (!clearInfinite(value)) return value;
            errors = "A number is too large.";
        }
    } catch (const Json::Exception& error) {
        errors = error.what();
    }
    return Failure{errors};
}

std::string formatJson(Json::Value value) {
    clearInfinite(value);
    Json::StreamWriterBuilder builder;
    builder["emitUTF8"] = true;
    builder["indentation"] = "  ";
    return Json::writeString(builder, value) + "\n";
}

// A member that was found lives only as long as `from`; the null is a shared one that outlives the
// call.
const Json::Value& member(const Json::Value& from, std::string_view name) {
    const Json::Value* const found =
        from.isObject() ? from.find(name.data(), name.data() + name.size()) : nullptr;
    return found ? *found : Json::Value::nullSingleton();
}

double numberIn(const Json::Value& value) {
    if (value.isString()) return parseNumber(value.asString()).value_or(0.0);
    return value.isConvertibleTo(Json::realValue) ? value.asDouble() : 0.0;
}

// The first letter decides for "yes" or "True"; other texts count as numbers, so "1" is true as
// well.
bool boolIn(const Json::Value& value) {
    const std::string text = value.isString() ? value.asString() : "";
    const bool saysYes = !text.empty() && std::string("YyTt").find(text[0]) != std::string::npos;
    return saysYes || numberIn(value) != 0.0;
}

std::string stringIn(const Json::Value& value) {
    return value.isConvertibleTo(Json::stringValue) ? value.asString() : "";
}

Json::Value jsonObject(std::initializer_list<std::pair<const char*, Json::Value>> members) {
    Json::Value object(Json::objectValue);
    for (const auto& [name, value] : members) object[name] = value;
    return object;
}
