#pragma once

#include <json/json.h>

#include <string>
#include <string_view>

#include "core/Result.h"

/// Parses a whole JSON text, or says why it isn't one. Never throws.
Result<Json::Value> parseJson(std::string_view text);
/// Serialises JSON for people to read: indented, UTF-8 as it is. Numbers that aren't finite become
/// 0.
std::string formatJson(Json::Value value);

/// A member, or null when `from` is no object or doesn't have it. Outside data has any shape.
const Json::Value& member(const Json::Value& from, std::string_view name);

/// An object in one expression: jsonObject({{"name", name}, {"count", 3}}).
Json::Value jsonObject(std::initializer_list<std::pair<const char*, Json::Value>> members);

// Lenient conversions to another type: the text "0.5 dB" reads as the number 0.5, "YES" as true,
// and a list as 0, false and "".
double numberIn(const Json::Value& value);
bool boolIn(const Json::Value& value);
std::string stringIn(const Json::Value& value);
