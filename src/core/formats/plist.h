#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/formats/json.h"

// Property lists, held as JSON values. Integers and reals stay apart. The two types that JSON lacks
// are objects of one member, made and read by the functions below. A date reads as its seconds
// since 2001.

enum class PlistForm { Xml, Binary };

/// Either form, from a stranger: refuses more than `limit` bytes, a nesting deeper than 32, and
/// more than 65,536 values once shared references are unfolded.
Result<Json::Value> parsePlist(std::string_view bytes, std::size_t limit = 1 << 16);
/// Members and elements that are null are left out.
std::string formatPlist(const Json::Value& value, PlistForm form = PlistForm::Xml);

/// Raw bytes.
Json::Value plistData(const std::string& bytes);
std::optional<std::string> dataIn(const Json::Value& value);
/// The reference to an object of a keyed archive.
Json::Value plistUid(std::uint64_t index);
std::optional<std::uint64_t> uidIn(const Json::Value& value);
