#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Result.h"
#include "core/formats/json.h"

// The documents of a pack, which may be a stranger's.
//
// A long list of numbers, such as an impulse response, stays text in a parsed document: an array
// with the one string "long list: 0.5 0.25 ...", since numbers as JSON values take fifty times as
// much memory. In a file it is a plain list. Nobody needs to know which it is: floatsIn hands out
// the numbers of any list, and listOfFloats makes one.

// The largest files that a pack may hold.
inline constexpr std::uintmax_t kMostTextBytes = 4 << 20;
inline constexpr std::uintmax_t kMostPictureBytes = 16 << 20;

inline constexpr char kPackTooLarge[] = "The pack is too large.";

/// Refuses a document with far more values than any amp needs.
Result<Json::Value> parsePackJson(std::string_view text);
/// Refuses a document that couldn't be read again.
Result<std::string> formatPackJson(const Json::Value& document);

/// The numbers of a list, however it is kept. Those that are no finite floats are 0.
std::vector<float> floatsIn(const Json::Value& list);
Json::Value listOfFloats(std::span<const float> floats);
