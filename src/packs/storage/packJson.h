#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/Result.h"
#include "core/formats/json.h"

// The documents of a pack, which may be a stranger's. A parsed value takes fifty times the room of
// its text. So a long list of numbers, such as a response, stays text: in memory it is a list of
// one string, in a file the plain list that it was.

// The largest files that a pack may hold.
inline constexpr std::uintmax_t kMostTextBytes = 4 << 20;
inline constexpr std::uintmax_t kMostPictureBytes = 16 << 20;

inline constexpr char kPackTooLarge[] = "The pack is too large.";

/// Refuses a document with far more values than any amp needs.
Result<Json::Value> parsePackJson(std::string_view text);
/// Refuses a document that couldn't be read again.
Result<std::string> formatPackJson(const Json::Value& document);

/// The numbers of a list, short or long. Those that are no finite floats are 0.
std::vector<float> floatsIn(const Json::Value& list);
Json::Value listOfFloats(std::span<const float> floats);
