#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Guards against path traversal: a name from a player, another program, the network or an archive
/// comes back unchanged as one component of a path. Nothing if it can't be one: blank, "." or "..",
/// with a slash, a backslash or a control character, not UTF-8, or longer than 200 bytes (which
/// leaves room for an extension).
std::optional<std::string> safeName(std::string_view name);

/// With a hyphen for each slash and backslash.
std::string withoutSlashes(std::string name);

/// For a player whose name was refused.
inline constexpr char kNameAdvice[] = "Use up to 200 letters, and no slash.";
