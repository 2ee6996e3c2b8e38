#pragma once

#include <string>

/// A length as players read it: "1:15", from an hour on "01:00:00".
std::string qk_stringWithSeconds(int seconds);
