#pragma once

#include <string>
#include <string_view>

#include "core/Result.h"
#include "core/formats/json.h"

// The documents of a pack, which may be a stranger's.

/// The largest file that a pack may hold.
inline constexpr std::uintmax_t kMostFileBytes = 16 << 20;

inline constexpr char kPackTooLarge[] = "The pack is too large.";

/// Refuses a document with far more values than any amp needs.
Result<Json::Value> parsePackJson(std::string_view text);
/// Refuses a document that couldn't be read again.
Result<std::string> formatPackJson(const Json::Value& document);
