#pragma once

#include <string>

/// What the player is told of a failure of files.h: "No space left on device", without the path.
/// Other failures stay as they are.
inline std::string failureReason(const std::string& error) {
    const std::size_t pathEnd = error.rfind("\": ");
    return pathEnd == error.npos ? error : error.substr(pathEnd + 3);
}
