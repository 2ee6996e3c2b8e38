#pragma once

#include <cstdint>
#include <string>

/// Called once at every start. Says whether to ask the player for a rating now: from the eleventh
/// start of a version on, three days after its first, and once for each version.
bool isTimeToRate(const std::string& version, int64_t secondsSince1970);
